import { loadOnce } from '../load-once';
import { sleep, unhurried } from '../timing';

/**
 * Dialog code is loaded only after this time, so that the first page has the network to itself; ms
 * since its start.
 */
const LOAD_DELAY_MS = 3000;

const ONCE = { once: true };

/** Loads the code of one kind of dialog. */
export type DialogCode = () => Promise<{ defineCustomElement(): void }>;

/** Ionic's controller for one kind of dialog. */
interface Maker<Options, Dialog> {
  create(options: Options): Promise<Dialog>;
  getTop(): Promise<Dialog | undefined>;
}

/**
 * Opens one kind of dialog. Ionic's own controllers include the code of their dialogs, which would
 * delay the first page. Here that code is loaded after the first page, or with the first dialog.
 * There is no method to close the topmost dialog, which may belong to other code: a dialog closes
 * itself.
 */
export class LateController<Options, Dialog extends HTMLElement> {
  private readonly load: () => Promise<void>;

  constructor(
    private readonly maker: Maker<Options, Dialog>,
    code: DialogCode,
  ) {
    this.load = loadOnce(() => code().then(({ defineCustomElement }) => defineCustomElement()));
    // Load the code early, because the device may be offline later.
    void sleep(Math.max(0, LOAD_DELAY_MS - performance.now()))
      .then(() => unhurried())
      .then(() => this.load())
      .catch(() => addEventListener('online', () => this.load().catch(() => undefined), ONCE));
  }

  async create(options: Options): Promise<Dialog> {
    await this.load();
    return this.maker.create(options);
  }

  getTop(): Promise<Dialog | undefined> {
    return this.maker.getTop();
  }
}
