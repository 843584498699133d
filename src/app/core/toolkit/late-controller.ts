import { OverlayBaseController } from '@ionic/angular/common';
import { pause, unhurried } from '../pause';

/** Leaves the network to the first page; ms since its start. */
const HEAD_START = 3000;

const ONCE = { once: true };

/** Where the code of one kind of dialog comes from. */
export type DialogCode = () => Promise<{ defineCustomElement(): void }>;

/**
 * Opens one kind of dialog. The toolkit's own controllers bring the code of their dialogs along, and
 * every first page would wait for it; here it comes after the first page, or with the first dialog.
 */
export class LateController<Options, Dialog> extends OverlayBaseController<Options, Dialog> {
  private loading: Promise<void> | undefined;

  constructor(
    controller: ConstructorParameters<typeof OverlayBaseController<Options, Dialog>>[0],
    private readonly code: DialogCode,
  ) {
    super(controller);
    // Later there may be no line.
    void pause(Math.max(0, HEAD_START - performance.now()))
      .then(() => unhurried())
      .then(() => this.load())
      .catch(() => addEventListener('online', () => this.load().catch(() => undefined), ONCE));
  }

  override async create(options?: Options): Promise<Dialog> {
    await this.load();
    return super.create(options);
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
