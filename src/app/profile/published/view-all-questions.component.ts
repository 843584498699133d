/*
 * Shows the full list of threads that a person has asked or answered, with a bar, a total and a
 * search component. One flag, myQuestions, decides both the wording and the list, so they can't
 * disagree. A chosen thread opens in the viewer.
 */
import { Component, computed, inject, input } from '@angular/core';
import { AnswerSearchComponent } from '../../answers/answer-search.component';
import { StackBarComponent } from '../../ui/modal/stack-bar.component';
import type { ShownPerson } from '../../ui/portrait';
import type { PersonProfile } from '../person-profile';
import { PublishedItemsService } from './published-items.service';

/** All questions that a person has asked, or all that they have answered. */
@Component({
  selector: 'app-view-all-questions',
  imports: [AnswerSearchComponent, StackBarComponent],
  template: `
    <app-stack-bar
      [heading]="profile().userAccount?.fullName ?? ''"
      [line]="kind()"
      [person]="user()"
    />
    <main>
      <h2>Total: {{ list().length }} {{ kind() }}</h2>
      <app-answer-search
        [answerResults]="list()"
        [isViewAll]="true"
        (openAnswer)="goToAnswer($event)"
      />
    </main>
  `,
  styleUrl: './view-all.scss',
})
export class ViewAllQuestionsComponent {
  readonly profile = input.required<PersonProfile>();
  readonly user = input<ShownPerson>();
  readonly myQuestions = input(true);

  private readonly items = inject(PublishedItemsService);
  protected readonly kind = computed(() => (this.myQuestions() ? 'Questions' : 'Answers'));
  /**
   * A profile may lack either list; the empty array then gives a total of 0.
   */
  protected readonly list = computed(
    () => (this.myQuestions() ? this.profile().questions : this.profile().answers) ?? [],
  );

  protected goToAnswer(index: number): void {
    const heading = { profile: this.user(), subHeading: this.kind() };
    // Asked and answered threads both open as "QUESTION", since the two lists hold the same type.
    // Only the subheading tells them apart.
    void this.items.open('QUESTION', this.list(), index, heading);
  }
}
