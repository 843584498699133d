import { computed, inject, Service } from '@angular/core';
import { PopoverController } from '@ionic/angular/popover-controller';
import { filter, firstValueFrom } from 'rxjs';
import { injectSport, injectUser } from '../../account/signed-in';
import { UserAccountService } from '../../account/user-account.service';
import { UserAttributesService } from '../../account/user-attributes.service';
import { loadWithRetry } from '../../core/load-when-wanted';
import type { Sport } from '../../core/sports/sport-definition';
import { sleep } from '../../core/timing';
import { FabService } from '../../ui/fab.service';
import { anchorAt, isInSight } from '../../ui/modal/anchor';
import { showBubble } from '../../ui/modal/bubble';
import { OverlayService } from '../../ui/modal/overlay.service';
import { PromptScheduler } from '../../ui/modal/prompt-scheduler.service';
import { RELATED_MODAL } from '../../ui/related/related-modal-nav.component';
import { SIDE_PANEL } from '../../ui/related/related-nav-modal.service';
import { isNarrow } from '../../ui/screen-width';
import { FRAME_SECTIONS, SectionServices } from '../sections';

const CHAT = 'botModal';
/** Time in ms until the introduction may be shown again. */
const WEEK = 604_800_000;
/** Time in ms until the introduction tries again, if it could not be shown. */
const RETRY_DELAY_MS = 5000;

/** Opens the current sport's assistant, and introduces it to users who never used it. */
@Service()
export class AssistantLauncher {
  private readonly pages = inject(FRAME_SECTIONS).pages;
  private readonly sections = inject(SectionServices);
  private readonly account = inject(UserAccountService);
  private readonly attributes = inject(UserAttributesService);
  private readonly fab = inject(FabService);
  private readonly prompts = inject(PromptScheduler);
  private readonly overlays = inject(OverlayService);
  private readonly popovers = inject(PopoverController);
  private readonly sport = injectSport();
  private readonly user = injectUser();
  private isFollowing = false;

  readonly isOffered = computed(() => {
    const { user } = this.user();
    return !!this.pages.assistant && !!this.sport().hasAIBot && !!user && !user.isStudentUser;
  });

  /** Starts to open the chat for each question that a screen hands over. */
  async followQuestions(): Promise<void> {
    if (this.isFollowing) return;
    this.isFollowing = true;
    const searches = await loadWithRetry(() => this.sections.get('recentSearches'));
    const channel = searches?.botInstructions;
    channel?.pipe(filter((question) => !!question)).subscribe((question) => {
      // The channel keeps its last value, which the next user must not see.
      channel.next('');
      if (typeof question === 'string') void this.openBot(question);
      else void this.openBot(question.question, question.sport);
    });
  }

  async openBot(question?: string, sport = this.sport()): Promise<void> {
    if (!this.pages.assistant) return;
    this.fab.fabMessages.next('closeIfOpen');
    const inputs = {
      sport,
      currentUser: this.account.currentUser(),
      botQuestion: question,
    };
    const component = await this.pages.assistant();
    // Questions can also be asked on pages above the chat, so close both and open the chat again.
    await this.overlays.closeDownTo(CHAT);
    // The chat opens its results in this dialog, which must not lie below it.
    await this.overlays.closeDownTo(RELATED_MODAL);
    await this.overlays.open({
      component,
      componentProps: inputs,
      cssClass: `${CHAT} ${SIDE_PANEL}`,
    });
  }

  /**
   * Shows the introduction beside the assistant's button. It opens by itself, so it has to wait
   * like every prompt.
   */
  async showBotIntro(button: Element | undefined): Promise<void> {
    const sport = this.sport();
    const isMeant = () => !!button && isInSight(anchorAt(button)) && this.sport() === sport;
    if (!button || !isMeant()) return;
    const component = await this.pages.assistantIntro?.();
    if (!component) return;
    // Created before its turn: a dialog that opened in the meantime would be covered by it.
    const popover = await this.popovers.create({
      component,
      componentProps: { sport },
      cssClass: 'botIntro',
      ...(isNarrow() && { side: 'top', arrow: false }),
      event: anchorAt(button) as Event,
    });
    let answer: unknown;
    const hadTurn = await this.prompts.showLater(
      async () => {
        answer = await showBubble(popover);
      },
      // The user may have found the assistant in the meantime.
      () => sleep(RETRY_DELAY_MS).then(() => isMeant() && this.isIntroDue(sport)),
    );
    if (!hadTurn) popover.remove();
    if (answer === 'go') await this.openBot();
  }

  /**
   * Whether the user has never used the sport's assistant, and has not seen its introduction for a
   * week.
   */
  async isIntroDue({ sportName }: Sport): Promise<boolean> {
    if (!this.isOffered() || !this.pages.assistantIntro) return false;
    if ((await this.attribute(`used${sportName}Bot`)) !== 'none found') return false;
    const watched = await this.attribute(`bot${sportName}IntroWatched`);
    if (watched === 'none found') return true;
    return !!watched?.length && Date.now() - watched[0].edited > WEEK;
  }

  private async attribute(name: string) {
    const answers = this.attributes.hasKvAttribute(name);
    return answers && firstValueFrom(answers.pipe(filter((answer) => answer !== undefined)));
  }
}
