/*
 * Shows the menu of things to create and dismisses its modal with the chosen answer as data. It
 * starts nothing itself; the opener acts on the answer. Which entries appear depends on the window
 * width, the user, the sport and the hideAnim input.
 */
import { Component, computed, inject, input } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { UserAccountService } from '../../account/user-account.service';
import type { Sport } from '../../core/sports/sport-definition';
import { CreateService } from '../../frame/create.service';
import type { IconName } from '../../ui/icon/icon-name';
import { IconComponent } from '../../ui/icon/icon.component';
import { ModalBarComponent } from '../../ui/modal/modal-bar.component';
import { isNarrow } from '../../ui/screen-width';

export type CreateAnswer = 'plan' | 'chalkboard' | 'animator' | 'upload' | 'film';

/**
 * The template tracks entries by heading, so headings must differ. The answer wouldn't do as a
 * key, since image and video share "upload".
 */
interface Entry {
  answer: CreateAnswer;
  icon: IconName;
  heading: string;
  line: string;
}

/** Wide windows have a button of its own for it. */
const plan: Entry = {
  answer: 'plan',
  icon: 'fas-plans',
  heading: 'Session Plan',
  line: 'Put drills, times and notes together for your next session',
};

/**
 * The order here is the order in the menu.
 */
const entries: Entry[] = [
  {
    answer: 'chalkboard',
    icon: 'fas-chalkboard',
    heading: 'Chalkboard',
    line: 'Get your drill ideas down virtually with arrows, players and equipment',
  },
  {
    answer: 'animator',
    icon: 'fas-play',
    heading: 'Animator',
    line: 'Bring your drills to life by animating your ideas in real time',
  },
  {
    answer: 'upload',
    icon: 'far-photo-video',
    heading: 'Upload Image',
    line: 'Add an image to your folders to supplement your planning',
  },
  {
    answer: 'film',
    icon: 'fab-youtube',
    heading: 'Insert YouTube',
    line: 'Upload a video from YouTube to your folders to use in your plans',
  },
  {
    answer: 'upload',
    icon: 'fas-video-plus',
    heading: 'Upload Video',
    line: 'Add your own video to your folders to include in your plans',
  },
];

/** The menu of what a coach can make; it closes with the choice. */
@Component({
  selector: 'app-answer-attachment-modal',
  imports: [IconComponent, ModalBarComponent],
  template: `
    <app-modal-bar [heading]="canPlan ? 'Create' : 'Create a drill'" (closed)="close()" />
    <ul>
      @for (entry of entries(); track entry.heading) {
        <li>
          <button type="button" (click)="close(entry.answer)">
            <app-icon [name]="entry.icon" />
            <span>
              <strong>{{ entry.heading }}</strong>
              {{ entry.line }}
            </span>
          </button>
        </li>
      }
    </ul>
  `,
  styleUrl: './answer-attachment-modal.component.scss',
})
export class AnswerAttachmentModalComponent {
  private readonly modals = inject(ModalController);
  private readonly account = inject(UserAccountService);

  readonly currentSport = input<Sport>();
  readonly hideAnim = input(false);

  /**
   * Read once, when the menu is created, so a later change of the window width doesn't alter the
   * open menu. In a wide window CreateService isn't even injected.
   */
  protected readonly canPlan = isNarrow() && inject(CreateService).canPlan;
  /**
   * Inside the function the bare name means the list above, not this member. A coach whose sport
   * has the animator gets its five entries, a student four, and a plan in a narrow window adds one
   * in front. Without a signed-in user the student rule doesn't apply.
   */
  protected readonly entries = computed(() => {
    const isStudent = this.account.currentUser().user?.isStudentUser;
    const canAnimate = this.currentSport()?.hasAnimator && !isStudent && !this.hideAnim();
    const drills = entries.filter(({ answer }) => answer !== 'animator' || canAnimate);
    return this.canPlan ? [plan, ...drills] : drills;
  });

  /**
   * The bar at the top calls this without an answer, so the opener receives undefined and knows
   * that nothing was chosen.
   */
  protected close(answer?: CreateAnswer): void {
    void this.modals.dismiss(answer);
  }
}
