import { inject, Injectable } from '@angular/core';
import { claim } from '../../core/device/tabs';
import { pause } from '../../core/pause';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import { StorageService, unsaved } from '../../core/storage.service';
import { newUuid } from '../../core/uuid';
import type { ChalkCanvas } from '../board/chalk-canvas';
import { documentOf, type DrawingDocument, type TemplateRecord } from '../board/drawing-document';
import type { SentDrawing } from '../keeping/unanswered-saves.service';
import type { ChalkBoardUserParams } from './open-drawing';

/** A drawing as it was when the editor was last seen. */
export interface Draft {
  /** JSON text of the whole document. */
  text: string;
  record: CustomPracticeBean | undefined;
  /** Whether the title was changed in the editor. */
  isRenamed?: boolean;
  /** The last save, if it got no answer. */
  sent?: SentDrawing;
}

/** What of an open drawing is not in its document. */
type OpenDrawing = Omit<Draft, 'text'> & { template?: TemplateRecord };

/** How often an unsaved drawing is written down; ms. */
const EVERY = 1500;
const PATIENCE = 2000;

/**
 * Keeps an unsaved drawing on the device, for the times when the app is gone before it was saved:
 * a reload, an empty battery, a lost session. It goes when the drawing is saved or discarded; nobody
 * but its owner gets to see it. Each opening of the editor has a draft of its own: two tabs may draw
 * at once.
 */
@Injectable()
export class DraftKeeperService {
  private readonly storage = inject(StorageService);
  private key = '';
  private timer: ReturnType<typeof setInterval> | undefined;
  private write = (): Promise<unknown> | undefined => undefined;
  private readonly listeners = new AbortController();
  private readonly stopped = new Promise<void>((resolve) =>
    this.listeners.signal.addEventListener('abort', () => resolve()),
  );

  /**
   * The draft that an earlier opening left of the drawing, if the coach wants it; unwanted ones go.
   * What another tab is drawing is not left.
   */
  async takeUp(
    customPracticeId: number,
    sportCodeId: number,
    { userAccountId, userProfileId }: ChalkBoardUserParams = {},
    isWanted: (draft: Draft) => Promise<boolean>,
  ): Promise<Draft | undefined> {
    const drawing = customPracticeId > 0 ? customPracticeId : `new-${sportCodeId}`;
    const owner = [userAccountId, userProfileId].join('/');
    const start = unsaved(`drawing ${drawing} of ${owner} `);
    for (const key of await this.storage.keysFrom(start)) {
      if (!(await claim(key, this.stopped))) continue;
      const draft = await this.storage.getItem<Draft>(key);
      if (!draft) continue;
      this.key = key;
      if (await isWanted(draft)) return draft;
      await this.drop();
    }
    this.key = start + newUuid();
    await claim(this.key, this.stopped);
    return undefined;
  }

  /** Writes the drawing down whenever it changed, as long as `current` says that it is unsaved. */
  follow(canvas: ChalkCanvas, current: () => OpenDrawing | undefined): void {
    let isTouched = false;
    // A drawing that was only looked at is no draft.
    let written = { drawn: drawnIn(documentOf(canvas)), ...labelsOf(current()) };
    canvas.on('after:render', () => (isTouched = true));
    this.write = () => {
      const open = current();
      const { title, sent } = labelsOf(open);
      const isRelabelled = title !== written.title || sent !== written.sent;
      if (!open || !(isTouched || isRelabelled)) return undefined;
      isTouched = false;
      const drawing = documentOf(canvas);
      const drawn = drawnIn(drawing);
      if (drawn === written.drawn && !isRelabelled) return undefined;
      written = { drawn, title, sent };
      const { isRenamed, record, template } = open;
      const text = JSON.stringify({ ...drawing, template } satisfies DrawingDocument);
      const draft: Draft = { text, record: record && { ...record }, isRenamed, sent };
      return this.storage.setItem(this.key, draft);
    };
    // A drag would falter.
    this.timer = setInterval(() => canvas.isBusy || void this.write(), EVERY);
    // A phone may end an app that is out of sight without a further word, and once a page is being
    // left, the store takes nothing more.
    const { signal } = this.listeners;
    for (const end of ['visibilitychange', 'beforeunload']) {
      addEventListener(end, () => void this.write(), { signal, capture: true });
    }
  }

  /** Writes the drawing down now; a store that takes its time holds up nobody for long. */
  async keep(): Promise<void> {
    await Promise.race([this.write(), pause(PATIENCE)]);
  }

  async drop(): Promise<void> {
    await this.storage.removeItem(this.key);
  }

  /** The editor is closed: the last strokes are written down too. */
  stop(): void {
    if (this.listeners.signal.aborted) return;
    void this.write();
    clearInterval(this.timer);
    this.listeners.abort();
  }
}

const labelsOf = (open?: OpenDrawing) => ({ title: open?.record?.title, sent: open?.sent });

/** What a coach changes of a drawing: a chosen tool only keeps its objects from being selected. */
const drawnIn = (drawing: DrawingDocument): string =>
  JSON.stringify(drawing, (name, value) => (name === 'selectable' ? undefined : value));
