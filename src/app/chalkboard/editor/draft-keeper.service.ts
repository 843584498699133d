import { inject, Injectable } from '@angular/core';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import { StorageService, unsaved } from '../../core/storage.service';
import type { ChalkCanvas } from '../board/chalk-canvas';
import { documentOf, type DrawingDocument, type TemplateRecord } from '../board/drawing-document';
import type { ChalkBoardUserParams } from './open-drawing';

/** A drawing as it was when the editor was last seen. */
export interface Draft {
  /** JSON text of the whole document. */
  text: string;
  record: CustomPracticeBean | undefined;
}

/** How often an unsaved drawing is written down; ms. */
const EVERY = 1500;

/**
 * Keeps an unsaved drawing on the device, for the times when the app is gone before it was saved:
 * a reload, an empty battery, a lost session. It goes when the drawing is saved or discarded; nobody
 * but its owner gets to see it.
 */
@Injectable()
export class DraftKeeperService {
  private readonly storage = inject(StorageService);
  private key = '';
  private timer: ReturnType<typeof setInterval> | undefined;
  private isStopped = false;

  /** The draft of a drawing, if its editor was not closed the last time. */
  find(
    customPracticeId: number,
    sportCodeId: number,
    { userAccountId, userProfileId }: ChalkBoardUserParams = {},
  ): Promise<Draft | undefined> {
    const drawing = customPracticeId > 0 ? customPracticeId : `new-${sportCodeId}`;
    const owner = [userAccountId, userProfileId].join('/');
    this.key = unsaved(`drawing ${drawing} of ${owner}`);
    return this.storage.getItem<Draft>(this.key);
  }

  /** Writes the drawing down whenever it changed, as long as `current` says that it is unsaved. */
  follow(
    canvas: ChalkCanvas,
    current: () =>
      { record: CustomPracticeBean | undefined; template?: TemplateRecord } | undefined,
  ): void {
    const read = () => JSON.stringify(documentOf(canvas));
    let isTouched = false;
    // A drawing that was only looked at is no draft.
    let written = { drawn: read(), title: current()?.record?.title };
    canvas.on('after:render', () => (isTouched = true));
    this.timer = setInterval(() => {
      const open = canvas.live ? undefined : current();
      const title = open?.record?.title;
      if (!open || !(isTouched || title !== written.title)) return;
      isTouched = false;
      const drawn = read();
      if ((drawn === written.drawn && title === written.title) || this.isStopped) return;
      written = { drawn, title };
      const { record, template } = open;
      const text = JSON.stringify({ ...documentOf(canvas), template } satisfies DrawingDocument);
      void this.storage.setItem(this.key, { text, record: record && { ...record } });
    }, EVERY);
  }

  async drop(): Promise<void> {
    await this.storage.removeItem(this.key);
  }

  /** The editor is closed. */
  stop(): void {
    this.isStopped = true;
    clearInterval(this.timer);
  }
}
