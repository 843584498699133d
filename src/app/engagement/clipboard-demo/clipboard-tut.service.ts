import { inject, Service } from '@angular/core';
import { take } from 'rxjs';
import { ClipboardService } from '../../clipboard/clipboard.service';
import type { IDrill } from '../../core/records/drill';
import { RightBarService } from '../../frame/right-bar.service';
import type { AnchorEvent } from '../../ui/modal/anchor';
import { OverlayService } from '../../ui/modal/overlay.service';
import { PromptScheduler } from '../../ui/modal/prompt-scheduler.service';
import { UserHistory } from '../user-history.service';
import { ClipboardPointer } from './clipboard-pointer.service';
import { SAMPLE_SIZE, withDrill } from './sample';

const SEEN = 'seenClipboardDemo';
const USED = 'usedClipboard';

/** Demonstrates the clipboard once to each user, with the first three drills that they open. */
@Service()
export class ClipboardTutService {
  private readonly clipboard = inject(ClipboardService);
  private readonly prompts = inject(PromptScheduler);
  private readonly userHistory = inject(UserHistory);
  private readonly overlays = inject(OverlayService);
  private readonly pointer = inject(ClipboardPointer);
  private readonly rightBar = inject(RightBarService);

  /** True if the demonstration was shown, or isn't needed because the clipboard is in use. */
  private hasSeenTut = false;
  private clipboardTutSample: readonly IDrill[] = [];
  private interactButEv: AnchorEvent | undefined;
  private demoShowing = false;

  getDemoShowing(): boolean {
    return this.demoShowing;
  }

  updateDemoShowing(isShowing: boolean): void {
    this.demoShowing = isShowing;
  }

  /** Call this when a drill is opened. `anchor` is its interaction button. */
  async checkIfUsed(drill: IDrill, anchor: AnchorEvent): Promise<void> {
    this.interactButEv = anchor;
    if (this.hasSeenTut) return;
    const actions = await this.userHistory.read();
    if (this.hasSeenTut) return;
    this.hasSeenTut = [SEEN, USED].some((name) => Object.hasOwn(actions, name));
    if (!this.hasSeenTut) await this.collect(drill);
  }

  private async collect(drill: IDrill): Promise<void> {
    const before = this.clipboardTutSample;
    const sample = withDrill(before, drill);
    if (sample === before) return;
    this.clipboardTutSample = sample;
    if (sample.length < SAMPLE_SIZE) return;
    if (this.isClipboardUsed()) this.hasSeenTut = true;
    // A dialog is open, so forget this drill and try again with the next one.
    else if (!(await this.prompts.show(() => this.open(sample)))) this.clipboardTutSample = before;
  }

  /** A clipboard that isn't loaded yet counts as empty. */
  private isClipboardUsed(): boolean {
    let isUsed = false;
    this.clipboard
      .getClipboard()
      .pipe(take(1))
      .subscribe((held) => {
        isUsed = !!held?.sessionPractices?.some(({ deleted }) => !deleted);
      });
    return isUsed;
  }

  private async open(sample: readonly IDrill[]): Promise<void> {
    const { ClipboardTutModalComponent } = await import('./clipboard-tut-modal.component');
    this.rightBar.updateRightBar('close');
    this.hasSeenTut = true;
    this.demoShowing = true;
    this.userHistory.note(SEEN);
    const { data } = await this.overlays.open({
      component: ClipboardTutModalComponent,
      cssClass: 'clip-tut-modal',
      backdropDismiss: false,
    });
    const anchor = data === 'start' && this.interactButEv;
    const isShown = anchor && (await this.pointer.demonstrate(sample, anchor));
    this.demoShowing = false;
    if (isShown) await this.pointer.fill(sample);
  }
}
