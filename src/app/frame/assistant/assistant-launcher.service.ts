import { computed, inject, Service } from '@angular/core';
import { PopoverController } from '@ionic/angular/popover-controller';
import { filter, firstValueFrom } from 'rxjs';
import { UserAccountService } from '../../account/user-account.service';
import { UserAttributesService } from '../../account/user-attributes.service';
import { pause } from '../../core/pause';
import { isNarrow } from '../../ui/screen-width';
import { FabService } from '../../ui/fab.service';
import { anchorAt, isInSight } from '../../ui/modal/anchor';
import { showBubble } from '../../ui/modal/bubble';
import { OverlayService } from '../../ui/modal/overlay.service';
import { SIDE_PANEL } from '../../ui/related/related-nav-modal.service';
import { PromptGate } from '../../ui/modal/prompt-gate.service';
import type { Sport } from '../../core/sports/sport-definition';
import { FRAME_SECTIONS, SectionServices } from '../sections';
import { injectSport, injectUser } from '../../account/signed-in';

const CHAT = 'botModal';
/** How long the introduction rests after it was shown; ms. */
const WEEK = 604_800_000;
/** How soon it tries again when it was not its turn; ms. */
const AGAIN = 5000;

/** Opens the sport's assistant, after an introduction for those who never used it. */
@Service()
export class AssistantLauncher {
  private readonly pages = inject(FRAME_SECTIONS).pages;
  private readonly sections = inject(SectionServices);
  private readonly account = inject(UserAccountService);
  private readonly attributes = inject(UserAttributesService);
  private readonly fab = inject(FabService);
  private readonly gate = inject(PromptGate);
  private readonly overlays = inject(OverlayService);
  private readonly popovers = inject(PopoverController);
  private readonly sport = injectSport();
  private readonly user = injectUser();
  private isFollowing = false;

  readonly isOffered = computed(() => {
    const { user } = this.user();
    return !!this.pages.assistant && !!this.sport().hasAIBot && !!user && !user.isStudentUser;
  });

  /** From now on, opens the chat for each question that a screen hands over. */
  async followQuestions(): Promise<void> {
    if (this.isFollowing) return;
    this.isFollowing = true;
    const channel = (await this.sections.get('recentSearches'))?.botInstructions;
    channel?.pipe(filter((question) => !!question)).subscribe((question) => {
      // The channel holds what it was last told; the next user is not to see it.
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
    // Questions are asked on pages over the chat, too: it comes back to the top.
    await this.overlays.closeDownTo(CHAT);
    await this.overlays.open({
      component,
      componentProps: inputs,
      cssClass: `${CHAT} ${SIDE_PANEL}`,
    });
  }

  /** Points at the assistant's button. It opens by itself, and so has its turn like every prompt. */
  async showBotIntro(button: Element | undefined): Promise<void> {
    const sport = this.sport();
    const isMeant = () => !!button && isInSight(anchorAt(button)) && this.sport() === sport;
    if (!button || !isMeant()) return;
    const component = await this.pages.assistantIntro?.();
    if (!component) return;
    // Before its turn: while it is being made, a question could come to lie under it.
    const popover = await this.popovers.create({
      component,
      componentProps: { sport },
      cssClass: 'botIntro',
      ...(isNarrow() && { side: 'top', arrow: false }),
      event: anchorAt(button) as Event,
    });
    let answer: unknown;
    const hadTurn = await this.gate.passLater(
      async () => {
        answer = await showBubble(popover);
      },
      // Who has found the assistant meanwhile needs no introduction.
      () => pause(AGAIN).then(() => isMeant() && this.isIntroDue(sport)),
    );
    if (!hadTurn) popover.remove();
    if (answer === 'go') await this.openBot();
  }

  /** Whether the user never used the sport's assistant, nor saw its introduction within a week. */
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
