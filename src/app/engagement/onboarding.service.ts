import { inject, Service } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { filter, firstValueFrom, timeout } from 'rxjs';
import { UserAttributesService } from '../account/user-attributes.service';
import { OverlayService } from '../ui/modal/overlay.service';
import { PromptScheduler } from '../ui/modal/prompt-scheduler.service';
import type { Tutorial } from '../ui/tutorial/tutorial-modal.component';
import { PROGRESS } from './onboarding-slides/onboarding-progress';
import { FEATURE_TUTORIALS, type TutorialSet } from './tutorials';
import { UserHistory } from './user-history.service';

/** Tutorials start only after the user has reached this slide. */
const FAR_ENOUGH = ['7', 'end'];
/** Timeout in ms, because a request without a reply would block all later tutorials. */
const TIMEOUT_MS = 30_000;

/**
 * Shows tutorials, which explain an area of the app on a few slides. Only one is open at a time.
 */
@Service()
export class OnboardingService {
  private readonly attributes = inject(UserAttributesService);
  private readonly prompts = inject(PromptScheduler);
  private readonly userHistory = inject(UserHistory);
  private readonly overlays = inject(OverlayService);
  private readonly platform = inject(Platform);
  private started = false;

  /**
   * Opens a tutorial if the user hasn't seen it and has reached the end of the onboarding slides.
   */
  async checkForTutorial(tag: string): Promise<void> {
    const set = Object.hasOwn(FEATURE_TUTORIALS, tag) ? FEATURE_TUTORIALS[tag] : undefined;
    if (!set) return;
    await this.runIfIdle(async () => {
      if (await this.isDue(set)) await this.prompts.show(() => this.openMod(set));
    });
  }

  /** Opens a tutorial even if the user has already seen it. */
  async showAnyway(tag: string): Promise<void> {
    const set = Object.hasOwn(FEATURE_TUTORIALS, tag) ? FEATURE_TUTORIALS[tag] : undefined;
    if (set) await this.runIfIdle(() => this.openMod(set));
  }

  /** Opens the given slides. */
  async show(tutorial: Tutorial): Promise<void> {
    await this.runIfIdle(() => this.openMod(tutorial));
  }

  private async runIfIdle(work: () => Promise<void>): Promise<void> {
    if (this.started) return;
    this.started = true;
    await work().finally(() => (this.started = false));
  }

  private async isDue({ actionName = '' }: TutorialSet): Promise<boolean> {
    const known = this.attributes.hasKvAttribute(PROGRESS);
    if (!known) return false;
    try {
      const progress = await firstValueFrom(known.pipe(filter(Boolean), timeout(TIMEOUT_MS)));
      if (progress === 'none found' || !FAR_ENOUGH.includes(progress[0].value)) return false;
      const actions = this.userHistory.follow().pipe(timeout(TIMEOUT_MS));
      return !Object.hasOwn(await firstValueFrom(actions), actionName);
    } catch {
      return false;
    }
  }

  private async openMod(set: TutorialSet): Promise<void> {
    const { TutorialModalComponent } = await import('../ui/tutorial/tutorial-modal.component');
    const isLarge = this.platform.is('tablet') || this.platform.is('desktop');
    const closed = this.overlays.open({
      component: TutorialModalComponent,
      componentProps: { tutorial: set, platform: isLarge ? 'Desktop' : 'Mobile' },
      cssClass: isLarge ? 'tutModal' : 'tutModalMobile',
      backdropDismiss: false,
      // Needs a label, because the slides' headings load later.
      htmlAttributes: { 'aria-label': 'Tutorial' },
    });
    if (set.actionName) this.userHistory.note(set.actionName);
    await closed;
  }
}
