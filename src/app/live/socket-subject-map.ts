import { Service } from '@angular/core';
import { BehaviorSubject } from 'rxjs';

export interface SharedReply<T> {
  /** When the last shared request started; epoch ms, 0 before the first. */
  lastStart: number;
  /** The reply to that request; undefined until it arrives. */
  socketBehaviourSubject: BehaviorSubject<T | undefined>;
}

/** Lets callers that request the same data within a short time share one request. */
@Service()
export class SocketSubjectMap {
  private readonly entries = new Map<string, SharedReply<unknown>>();

  getSubject<T>(method: string, id: number | string): SharedReply<T> {
    const key = `${method}_${id}`;
    let entry = this.entries.get(key);
    if (!entry) {
      entry = { lastStart: 0, socketBehaviourSubject: new BehaviorSubject<unknown>(undefined) };
      this.entries.set(key, entry);
    }
    return entry as SharedReply<T>;
  }
}
