/*
 * Shows up to two rows of threads from one profile, asked and answered, and leaves out a row
 * without items. Pressing a thread opens the viewer on that row's list, while "view all" opens a
 * full list of the same kind. Both go through overlays that receive the profile's data as inputs.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { AnswerCardComponent } from '../../answers/answer-card.component';
import type { AnswerThread } from '../../answers/answer-thread';
import type { ShownPerson } from '../../ui/portrait';
import { RelatedNavModalService } from '../../ui/related/related-nav-modal.service';
import type { ResultSection } from '../../viewer/result-section/result-section';
import { ResultSectionComponent } from '../../viewer/result-section/result-section.component';
import type { PersonProfile } from '../person-profile';
import { PublishedItemsService } from './published-items.service';

/** The questions that a person has asked or answered. */
@Component({
  selector: 'app-profile-questions',
  imports: [AnswerCardComponent, ResultSectionComponent],
  template: `
    @for (row of rows(); track row.counted) {
      <app-result-section
        [section]="row"
        (viewAll)="openViewAll(row.counted === 'Questions')"
        (opened)="viewAnswer($event, row.items, row.counted)"
      >
        <ng-template let-thread>
          <app-answer-card [question]="thread" />
        </ng-template>
      </app-result-section>
    }
    @if (isSilent()) {
      <p>
        {{ profile().userAccount?.fullName }} hasn't answered or asked any coaching questions yet!
      </p>
    }
  `,
  styles: `
    p {
      padding: 0 var(--space-4);
    }
  `,
})
export class ProfileQuestionsComponent {
  readonly profile = input.required<PersonProfile>();
  readonly user = input<ShownPerson>();
  readonly isOther = input(false);

  private readonly items = inject(PublishedItemsService);
  private readonly related = inject(RelatedNavModalService);
  private readonly texts = inject(TranslateService);

  protected readonly rows = computed(() => {
    const { questions, answers } = this.profile();
    return [
      this.rowOf('Questions', 'asked', questions),
      this.rowOf('Answers', 'answered', answers),
    ].filter(({ items }) => items.length);
  });
  /**
   * The sentence about silence needs both lists to be missing, and it appears only if the parent
   * has set isOther.
   */
  protected readonly isSilent = computed(
    () => this.isOther() && !this.profile().questions && !this.profile().answers,
  );

  /**
   * The default turns a missing list into an empty one, so the filter in rows can read its length.
   * The value of counted has three uses: key of the row, subheading in the viewer, and the text
   * "Questions" that the template compares to choose the full list. Change it in both places
   * together.
   */
  private rowOf(counted: string, title: string, items: readonly AnswerThread[] = []) {
    const heading: string = this.texts.instant(`profile.questions.${title}`);
    const looks = { viewAllAbove: 5, first: 5, cardWidth: 288 };
    // With satisfies, counted stays a plain string. As a ResultSection it would be optional, and
    // viewAnswer takes a string.
    return { heading, items, counted, ...looks } satisfies ResultSection;
  }

  /**
   * The index counts within the given list, so both must come from the same row.
   */
  protected viewAnswer(index: number, list: readonly unknown[], subHeading: string): void {
    void this.items.open('QUESTION', list, index, { profile: this.user(), subHeading });
  }

  protected async openViewAll(myQuestions: boolean): Promise<void> {
    const { ViewAllQuestionsComponent } = await import('./view-all-questions.component');
    const inputs = { profile: this.profile(), user: this.user(), myQuestions };
    await this.related.show(ViewAllQuestionsComponent, inputs);
  }
}
