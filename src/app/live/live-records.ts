import { inject, Service } from '@angular/core';
import { BehaviorSubject, filter, map, type Observable, take } from 'rxjs';
import { type IncomingMessage, toSocketData } from './incoming';
import { LiveIdentity } from './live-identity';
import type { SocketData } from './socket-data';

/** The incoming messages, as the sections read them. */
@Service()
export class LiveRecords {
  private readonly identity = inject(LiveIdentity);
  private readonly records = new BehaviorSubject<SocketData>({});
  /** Every message, the last one at once; an empty record clears a stale one. */
  readonly socketData = this.records.asObservable();

  /** Shows the sections a message; false when it is for a club that was left. */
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

  /** The first reply of a method from now on, or that of one call. */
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

  /** For every message: the message when it is a reply of the method, else absent. */
  getR(method: string): Observable<SocketData | undefined> {
    const name = `r_${method}`;
    return this.socketData.pipe(
      map((record) => (record.method === name ? this.getRightClub(record, name) : undefined)),
    );
  }

  /** What a message holds for one method; absent when it belongs to another. */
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
