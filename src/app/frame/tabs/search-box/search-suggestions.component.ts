import {
  afterRenderEffect,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  output,
  signal,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { EMPTY, filter, from, skip, switchMap } from 'rxjs';
import { injectSport } from '../../../account/signed-in';
import { UserAccountService } from '../../../account/user-account.service';
import { RowKeysDirective } from '../../../ui/directives/row-keys.directive';
import { IconComponent } from '../../../ui/icon/icon.component';
import { AssistantLauncher } from '../../assistant/assistant-launcher.service';
import { type RecentSearch, type SearchTerm, SectionServices } from '../../sections';
import { shownCloud } from './search-cloud';
import { SearchLauncher } from './search-launcher.service';

/** Minimum length of a text that can be asked as a question. */
const MIN_QUESTION_LENGTH = 6;

/** Suggestions below a search box: the assistant, recent searches and popular searches. */
@Component({
  selector: 'app-search-suggestions',
  imports: [IconComponent, IonSpinner],
  templateUrl: './search-suggestions.component.html',
  styleUrl: './search-suggestions.component.scss',
  hostDirectives: [RowKeysDirective],
})
export class SearchSuggestionsComponent {
  /** Text in the search box. */
  readonly term = input.required<string>();
  /** How much larger than its weight a popular search is shown, in px. */
  readonly enlarged = input(2);
  /** Emits when the user has chosen a suggestion. */
  readonly chosen = output<void>();

  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly launcher = inject(SearchLauncher);
  private readonly assistant = inject(AssistantLauncher);
  protected readonly currentSport = injectSport();
  protected readonly searchCloud = signal<SearchTerm[] | undefined>(undefined);
  protected readonly recentSearches = signal<RecentSearch[]>([]);
  protected readonly canAskBot = computed(
    () => this.assistant.isOffered() && this.term().length >= MIN_QUESTION_LENGTH,
  );

  constructor() {
    const sections = inject(SectionServices);
    afterRenderEffect(() => {
      this.searchCloud();
      this.recentSearches();
      this.canAskBot();
      // Tab stops at the list only once; arrow keys move within it.
      const [first, ...others] = this.host.querySelectorAll('button');
      if (first) first.tabIndex = 0;
      for (const button of others) button.tabIndex = -1;
    });
    inject(UserAccountService)
      .sportService.currentSport.pipe(
        filter(({ sportName }) => !!sportName),
        switchMap((sport) => {
          this.searchCloud.set(undefined);
          return from(sections.get('search')).pipe(
            // The first value belongs to the last request, maybe for another sport.
            switchMap((search) => search?.getSearchCloud(sport).pipe(skip(1)) ?? EMPTY),
          );
        }),
        takeUntilDestroyed(),
      )
      .subscribe(
        (terms) =>
          terms && this.searchCloud.set(shownCloud(terms, this.currentSport(), this.enlarged())),
      );
    from(sections.get('recentSearches'))
      .pipe(
        switchMap((service) => service?.viewRecentSearches ?? EMPTY),
        takeUntilDestroyed(),
      )
      .subscribe((list) => this.recentSearches.set(list));
  }

  /** Moves the focus to the first suggestion, if there is one. */
  enter(): void {
    this.host.querySelector('button')?.focus();
  }

  protected search(term: string): void {
    this.chosen.emit();
    void this.launcher.search(term);
  }

  protected askBot(): void {
    const question = this.term();
    this.chosen.emit();
    void this.launcher.ask(question);
  }
}
