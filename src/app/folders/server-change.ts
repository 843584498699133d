import { catchError, firstValueFrom, type Observable, of } from 'rxjs';
import { accepted } from '../core/http/accepted';

/** The server's reply when it did what it was asked; nothing for a failure or a refusal. */
export async function changed<T extends object | string>(
  request: Observable<T | null>,
): Promise<T | undefined> {
  const reply = await firstValueFrom(request.pipe(catchError(() => of(null))));
  const isDone = typeof reply === 'string' ? accepted(reply) : accepted(reply as object | null);
  return isDone ? (reply as T) : undefined;
}
