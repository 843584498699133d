import { pause, unhurried } from '../pause';

/** Leaves the network to the first page; ms since its start. */
const HEAD_START = 3000;

const ONCE = { once: true };

/** Where the code of one kind of dialog comes from. */
export type DialogCode = () => Promise<{ defineCustomElement(): void }>;

/** The toolkit's part that makes dialogs of one kind. */
interface Maker<Options, Dialog> {
  create(options: Options): Promise<Dialog>;
  getTop(): Promise<Dialog | undefined>;
}

/**
 * Opens one kind of dialog. The toolkit's own controllers bring the code of their dialogs along, and
 * every first page would wait for it; here it comes after the first page, or with the first dialog.
 * None of them closes "the topmost", which may be somebody else's: a dialog closes itself.
 */
export class LateController<Options, Dialog> {
  private loading: Promise<void> | undefined;

  constructor(
    private readonly maker: Maker<Options, Dialog>,
    private readonly code: DialogCode,
  ) {
    // Later there may be no line.
    void pause(Math.max(0, HEAD_START - performance.now()))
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

  /** What did not come is asked for again by the next dialog. */
  private load(): Promise<void> {
    this.loading ??= this.code().then(
      ({ defineCustomElement }) => defineCustomElement(),
      (error) => {
        this.loading = undefined;
        throw error;
      },
    );
    return this.loading;
  }
}
