import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { AlertService } from '../../core/alert.service';
import { ApiService } from '../../core/api.service';
import type { AnimatorMessage } from './animator-message';

const CHANGED = 'This animation was saved on another device or page since you opened it.';
const MISSED =
  'The saved animation did not load when you opened it. If you save now, your drawing replaces it.';
const GONE =
  'This animation was deleted on another device or page, or is no longer shared with you. Yours is still here.';

/** Reads animations from the server, and notices when another device has changed one. */
@Service()
export class AnimationVersionsService {
  private readonly api = inject(ApiService);
  private readonly alerts = inject(AlertService);
  /**
   * The versions that were opened or sent from here, by the animation's id. Several, if the server
   * has not confirmed the last one.
   */
  private readonly versions = new Map<number | undefined, readonly string[]>();
  /** The titles that the editor has shown when it opened or saved an animation. */
  private readonly titles = new Map<number | undefined, string | undefined>();

  /**
   * Loads an animation, or creates an item for a new one. Resolves to nothing if the server doesn't
   * answer.
   */
  async fetch(
    { uaId, folderId, privateContent, sportId }: AnimatorMessage,
    animatorId: number | undefined,
  ): Promise<AnimatorMessage | undefined> {
    const query = { animatorId, uaId, folderId, privateContent, sportId };
    const request = this.api.getKv<AnimatorMessage>('drills/Animator/Open.do', query);
    return firstValueFrom(request).catch(() => undefined);
  }

  /** Call this if a stored animation could not be opened, so that no save replaces it unasked. */
  missed({ animatorId }: AnimatorMessage): void {
    this.versions.set(animatorId, []);
  }

  /** Call this before sending a version. */
  willSend({ animatorId, data }: AnimatorMessage): void {
    if (data) this.versions.set(animatorId, [...this.known(animatorId), plain(data)]);
  }

  /** Call this when the server is known to have a version. */
  confirm({ animatorId, data, title }: AnimatorMessage): void {
    this.titles.set(animatorId, title);
    // An empty document is not sent, and leaves the stored one as it is.
    if (data || !this.versions.has(animatorId)) this.versions.set(animatorId, [plain(data)]);
  }

  /**
   * Resolves to what to save under the id of a stored animation. If another device has changed or
   * deleted it, the user decides: "copy" means a new animation, nothing that they cancelled.
   * "unread": the server's version could not be read.
   */
  async prepare(
    message: AnimatorMessage,
  ): Promise<AnimatorMessage | 'copy' | 'unread' | undefined> {
    const { animatorId } = message;
    const before = this.known(animatorId);
    if (!this.versions.has(animatorId)) return message;
    const stored = await this.fetch(message, animatorId);
    if (!stored) return 'unread';
    if (stored.errorCode) return this.alerts.choose(GONE, [['Save as a new animation', 'copy']]);
    // Another save from here may have been confirmed meanwhile.
    const known = [...before, ...this.known(animatorId)];
    const isKnown = !stored.data || known.includes(plain(stored.data));
    // Keep a title that another device has changed, unless it was changed here, too.
    const isRenamed = message.title !== this.titles.get(animatorId);
    const replacing = isRenamed ? message : { ...message, title: stored.title };
    if (isKnown) return replacing;
    return this.alerts.choose<'copy' | AnimatorMessage>(known.length ? CHANGED : MISSED, [
      ['Save as a new animation', 'copy'],
      ['Replace the other one', replacing],
    ]);
  }

  private known(animatorId: number | undefined): readonly string[] {
    return this.versions.get(animatorId) ?? [];
  }
}

/** Forms change line breaks on their way to the server. */
const plain = (data = ''): string => data.replace(/\r\n?/g, '\n');
