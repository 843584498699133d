import { inject, Service } from '@angular/core';
import { BehaviorSubject, filter, map, type Observable, take } from 'rxjs';
import { type IncomingMessage, toSocketData } from './incoming';
import { LiveIdentity } from './live-identity';
import type { SocketData } from './socket-data';

/** Gives the sections access to incoming messages. */
@Service()
export class LiveRecords {
  private readonly identity = inject(LiveIdentity);
  private readonly records = new BehaviorSubject<SocketData>({});
  /**
   * Emits every message, beginning with the latest one. An empty record replaces an outdated
   * message.
   */
  readonly socketData = this.records.asObservable();

  /**
   * Passes a message on to the sections. Returns false if it is for a club that the user has left.
   */
  publish(message: IncomingMessage): boolean {
    const record = toSocketData(message, this.identity);
    if (!this.isRightClub(record)) return false;
    this.records.next(record);
    return true;
  }

  clear(): void {
    this.records.next({});
  }

  private isRightClub({ clubCode }: SocketData): boolean {
    const mine = this.identity.clubCode;
    const forAll = !clubCode || clubCode === 'corvane' || clubCode === 'support';
    return forAll || clubCode === mine || !mine || mine === 'support';
  }

  /** Emits the next reply of a method or, with `uuid`, the reply to that call. */
  getCleanFirst_R(method: string, uuid?: string): Observable<SocketData> {
    return this.firstOf(`r_${method}`, uuid);
  }

  getCleanFirst_B(method: string): Observable<SocketData> {
    return this.firstOf(`b_${method}`);
  }

  private firstOf(name: string, uuid?: string): Observable<SocketData> {
    if (!uuid && this.records.value.method === name) this.clear();
    return this.socketData.pipe(
      filter((record) => record.method === name && (!uuid || record.metadata?.uuid === uuid)),
      take(1),
      map((record) => this.getRightClub(record, name)),
    );
  }

  private getRightClub(record: SocketData, name: string): SocketData {
    if (record.method === name && this.isRightClub(record)) return record;
    const responseMessage = 'Wrong Club - Data received after changing clubs, please try again';
    return { method: name, responseType: 'error', responseMessage };
  }

  /** Emits at every message: the message if it is a reply of this method, otherwise undefined. */
  getR(method: string): Observable<SocketData | undefined> {
    const name = `r_${method}`;
    return this.socketData.pipe(
      map((record) => (record.method === name ? this.getRightClub(record, name) : undefined)),
    );
  }

  /** Returns a message's data if it belongs to the method, otherwise undefined. */
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- each method has its own payload
  getMyData(method: string, record: SocketData, broadcast = false): any {
    if (record.method !== `${broadcast ? 'b_' : 'r_'}${method}`) return undefined;
    if (record.responseType === 'error') {
      return { error: 'error', errorMessage: record.responseMessage };
    }
    if (record.userAccountId !== this.identity.userAccountId) return undefined;
    if (broadcast) return record.broadcastData;
    return this.isRightClub(record) ? record.data : undefined;
  }

  // eslint-disable-next-line @typescript-eslint/no-explicit-any
  getData(method: string, broadcast = false): Observable<any> {
    return this.socketData.pipe(
      map((record) => this.getMyData(method, record, broadcast)),
      filter((data) => data !== undefined),
    );
  }
}
