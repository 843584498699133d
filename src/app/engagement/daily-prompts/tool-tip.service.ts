import { inject, Service } from '@angular/core';
import { PopoverController } from '@ionic/angular/popover-controller';
import { map, Subject, switchMap, take } from 'rxjs';
import { UserAccountService } from '../../account/user-account.service';
import { findInFront, isShown } from '../../core/focus/in-use';
import { type AnchorEvent, anchorAt, isInSight } from '../../ui/modal/anchor';
import { showBubble } from '../../ui/modal/bubble';
import { PromptScheduler } from '../../ui/modal/prompt-scheduler.service';
import { ClipboardTutService } from '../clipboard-demo/clipboard-tut.service';
import { UserHistory } from '../user-history.service';
import {
  drillRule,
  favouritesRule,
  type PromptType,
  questionRule,
  searchRule,
} from './prompt-rules';

type Rule = typeof drillRule;

/** Time for the user to return from a menu to the page, in ms. */
const FAVOURITES_DELAY = 1500;
const SEARCH_DELAY = 15_000;
/** What leads to the favourites: the rail, the round menu of phones, or low windows' side menu. */
const TO_FAVOURITES = ['app-tab-rail .favourites', 'app-circular-menu .main', '.app-prof-menu'];

/** Shows small bubbles that point at features the user hasn't found yet, one at a time. */
@Service()
export class ToolTipService {
  private readonly account = inject(UserAccountService);
  private readonly demo = inject(ClipboardTutService);
  private readonly prompts = inject(PromptScheduler);
  private readonly userHistory = inject(UserHistory);
  private readonly popovers = inject(PopoverController);
  /** The latest check. It is repeated after each action of the user. */
  private readonly questions = new Subject<{ rule: Rule; anchor?: AnchorEvent }>();
  private isWaiting = false;

  constructor() {
    const answers = this.questions.pipe(
      switchMap(({ rule, anchor }) =>
        this.userHistory.follow().pipe(
          map((actions) => ({ type: rule(actions, Date.now()), anchor })),
          take(anchor ? Infinity : 1),
        ),
      ),
    );
    answers.subscribe(({ type, anchor }) => void this.showDue(type, anchor));
  }

  startDrillToolTipCheck(anchor: AnchorEvent): void {
    this.questions.next({ rule: drillRule, anchor });
  }

  startAskQuestionToolTip(anchor: AnchorEvent): void {
    this.questions.next({ rule: questionRule, anchor });
  }

  checkFavouritesToolTip(): void {
    this.questions.next({ rule: favouritesRule });
  }

  async searchToolTip(anchor: AnchorEvent): Promise<void> {
    if (!(await this.userHistory.waitWhileSignedIn(SEARCH_DELAY))) return;
    this.questions.next({ rule: searchRule, anchor });
  }

  async multipleSports(): Promise<void> {
    const [button] = findInFront('.changeButtonMultipleSports');
    if (button) await this.showToolTip(anchorAt(button), 'multipleSports');
  }

  private async showDue(type?: PromptType, anchor?: AnchorEvent): Promise<void> {
    if (!type || (anchor && !isInSight(anchor))) return;
    // Pupils have no favourites.
    if (type === 'favourite' && this.account.currentUser().user?.isStudentUser) return;
    if (type === 'favourite') await this.showFavourites();
    else if (anchor) {
      const look = type === 'search' ? 'search-tool-tip' : undefined;
      await this.checkSomethingElseOpen(anchor, type, look);
    }
  }

  private async showFavourites(): Promise<void> {
    if (this.isWaiting) return;
    this.isWaiting = true;
    const isStillOpen = await this.userHistory.waitWhileSignedIn(FAVOURITES_DELAY);
    this.isWaiting = false;
    const element = TO_FAVOURITES.flatMap(findInFront).find(isShown);
    if (!isStillOpen || !element) return;
    await this.checkSomethingElseOpen(anchorAt(element), 'favourite', 'search-tool-tip');
  }

  /**
   * Shows the bubble unless something else is open. In that case nothing is recorded, so the bubble
   * is shown another time.
   */
  async checkSomethingElseOpen(
    anchor: AnchorEvent,
    type: PromptType,
    look?: string,
  ): Promise<void> {
    if (this.demo.getDemoShowing() || !isInSight(anchor)) return;
    await this.prompts.show(() => this.showToolTip(anchor, type, look));
  }

  /** Resolves when the bubble has closed. */
  async showToolTip(anchor: AnchorEvent | undefined, type: PromptType, look = ''): Promise<void> {
    if (!anchor) return;
    const { PopoverPromptComponent } = await import('./popover-prompt.component');
    if (!isInSight(anchor)) return;
    const popover = await this.popovers.create({
      component: PopoverPromptComponent,
      componentProps: { type },
      cssClass: `popover-prompt ${look}`.trim(),
      event: anchor as Event,
      mode: 'ios',
      translucent: false,
      showBackdrop: false,
      keyboardClose: true,
      backdropDismiss: true,
    });
    // The bubble would cover a menu that was opened in the meantime.
    if (await this.popovers.getTop()) return popover.remove();
    await showBubble(popover);
  }
}
