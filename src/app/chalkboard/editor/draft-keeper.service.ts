import { inject, Injectable } from '@angular/core';
import { claim } from '../../core/device/tabs';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import { StorageService, unsaved } from '../../core/storage.service';
import { sleep } from '../../core/timing';
import { newUuid } from '../../core/uuid';
import type { ChalkCanvas } from '../board/chalk-canvas';
import { documentOf, type DrawingDocument, type TemplateRecord } from '../board/drawing-document';
import type { ChalkBoardUserParams, SentDrawing } from './open-drawing';

/** An unsaved drawing, as stored on the device. */
export interface Draft {
  /** The whole document as JSON. */
  text: string;
  record: CustomPracticeBean | undefined;
  /** Whether the title was changed in the editor. */
  isRenamed?: boolean;
  /** The last save, if the server didn't answer it. */
  sent?: SentDrawing;
}

/** The parts of a draft that are not in the drawing's document. */
type OpenDrawing = Omit<Draft, 'text'> & { template?: TemplateRecord };

/** Interval between saves of the draft; ms. */
const SAVE_INTERVAL_MS = 1500;
const TIMEOUT_MS = 2000;

/**
 * Keeps an unsaved drawing on the device in case the app ends before it is saved, for example by a
 * reload, an empty battery or a lost session. The draft is deleted when the drawing is saved or
 * discarded, and only its owner can open it. Each open editor has its own draft, because two tabs
 * may draw at once.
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
   * Returns the draft left by an earlier editor if the user wants it; otherwise deletes it. Skips
   * drafts that another tab is still using.
   */
  async restore(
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

  /**
   * Saves the draft whenever the drawing has changed. `current` returns nothing if there are no
   * unsaved changes.
   */
  follow(canvas: ChalkCanvas, current: () => OpenDrawing | undefined): void {
    let isTouched = false;
    // Don't create a draft until the drawing differs from what was opened.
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
    // Saving during a drag would make it stutter.
    this.timer = setInterval(() => canvas.isBusy || void this.write(), SAVE_INTERVAL_MS);
    // Phones may end a hidden app without notice, and a closing page can't write to the store any
    // more. So save early.
    const { signal } = this.listeners;
    for (const end of ['visibilitychange', 'beforeunload']) {
      addEventListener(end, () => void this.write(), { signal, capture: true });
    }
  }

  /** Saves the draft now, but waits at most `TIMEOUT_MS` ms for a slow store. */
  async keep(): Promise<void> {
    await Promise.race([this.write(), sleep(TIMEOUT_MS)]);
  }

  async drop(): Promise<void> {
    await this.storage.removeItem(this.key);
  }

  /** Saves the last changes and stops, when the editor closes. */
  stop(): void {
    if (this.listeners.signal.aborted) return;
    void this.write();
    clearInterval(this.timer);
    this.listeners.abort();
  }
}

const labelsOf = (open?: OpenDrawing) => ({ title: open?.record?.title, sent: open?.sent });

/**
 * Returns the drawing as text for comparison, without `selectable`, which changes when a tool is
 * chosen.
 */
const drawnIn = (drawing: DrawingDocument): string =>
  JSON.stringify(drawing, (name, value) => (name === 'selectable' ? undefined : value));
