/*
 * Answers store requests one at a time, in the order received, by chaining each onto the last.
 */
import { LokiService } from './loki.service';
import { answerRequest, type StoreRequest } from './store-requests';

const store = new LokiService();
let last: Promise<void> = Promise.resolve();

addEventListener('message', ({ data }: MessageEvent<StoreRequest>) => {
  last = last.then(async () => postMessage(await answerRequest(store, data)));
});
