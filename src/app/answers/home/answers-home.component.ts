import {
  Component,
  computed,
  type ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { injectSport, injectUser } from '../../account/signed-in';
import { SportDefinitionsService } from '../../core/sports/sport-definitions.service';
import { SearchService } from '../../search/search.service';
import { CloseMenuOnScrollDirective } from '../../ui/directives/close-menu-on-scroll.directive';
import { IconComponent } from '../../ui/icon/icon.component';
import { OverlayService } from '../../ui/modal/overlay.service';
import { PageMessageComponent } from '../../ui/page-message.component';
import { injectMedia, WIDE } from '../../ui/screen-width';
import { ResultSectionComponent } from '../../viewer/result-section/result-section.component';
import { closeGroupOnBack } from '../../viewer/split-view/all-groups';
import { AnswerCardComponent } from '../answer-card.component';
import { AnswerSearchComponent } from '../answer-search.component';
import { type AnswerThread, threadAddress } from '../answer-thread';
import { AskModalService } from '../ask-question/ask-modal.service';
import { AnswersHomeService, HELP_CENTRE, nameOf } from '../lists/answers-home.service';
import { PublicPageService } from '../writing/public-page.service';
import { type ForumGroup, forumGroups, type ListedQuestion } from './forum-groups';

/**
 * Start page of a sport's forum, or of the help centre: lists of questions, a search, and a button
 * to ask.
 */
@Component({
  selector: 'app-answers-home',
  imports: [
    AnswerCardComponent,
    AnswerSearchComponent,
    CloseMenuOnScrollDirective,
    IconComponent,
    PageMessageComponent,
    ResultSectionComponent,
    TranslatePipe,
  ],
  templateUrl: './answers-home.component.html',
  styleUrls: ['../../ui/fields/search-field.scss', './answers-home.component.scss'],
})
export class AnswersHomeComponent {
  private readonly asking = inject(AskModalService);
  private readonly pages = inject(PublicPageService);
  private readonly overlays = inject(OverlayService);
  private readonly questions = inject(AnswersHomeService);
  private readonly searches = inject(SearchService);
  private readonly sports = inject(SportDefinitionsService);

  /** Whether this is the help centre, which has questions about the app. */
  readonly helpCenter = input(false);
  /** Address of the question that was tapped. */
  readonly chosen = output<string>();

  protected readonly isWide = injectMedia(`(width >= ${WIDE}px)`);
  protected readonly user = injectUser();
  private readonly sport = injectSport();
  private readonly name = computed(() => nameOf(this.sport(), this.helpCenter()));
  protected readonly forum = computed(() => this.questions.forum(this.name()));
  protected readonly groups = computed(() => forumGroups(this.forum()));
  /** Key of the list that is shown in full. Another sport starts with the overview. */
  private readonly openKey = linkedSignal<string, string | undefined>({
    source: this.name,
    computation: () => undefined,
  });
  protected readonly openGroup = computed(() =>
    this.groups().find(({ key }) => key === this.openKey()),
  );

  /** The submitted search term; empty while the lists are shown. */
  protected readonly searchTerm = linkedSignal<string, string>({
    source: this.name,
    computation: () => '',
  });
  protected readonly isSearching = signal(false);
  protected readonly hasSearchFailed = signal(false);
  private readonly part = computed(() => (this.helpCenter() ? 'helpCenter' : 'answers'));
  private readonly found = {
    answers: toSignal(this.searches.forumSearches.answers, { requireSync: true }),
    helpCenter: toSignal(this.searches.forumSearches.helpCenter, { requireSync: true }),
  };
  protected readonly results = computed(() => this.found[this.part()]().answerResults ?? []);
  /** Whether a single list or the search results are shown instead of the overview. */
  protected readonly isPart = computed(() => !!this.openGroup() || !!this.searchTerm());

  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');
  private readonly lists = viewChild<ElementRef<HTMLElement>>('lists');

  constructor() {
    closeGroupOnBack({
      name: this.name,
      isPart: this.isPart,
      showAll: () => this.back(),
      scrollArea: () => this.lists()?.nativeElement,
    });
  }

  protected async answerSearch(event: Event, field: HTMLInputElement): Promise<void> {
    event.preventDefault();
    const term = field.value.trim();
    field.blur();
    if (!term) return;
    this.openKey.set(undefined);
    this.searchTerm.set(term);
    await this.searchAgain();
  }

  protected async searchAgain(): Promise<void> {
    const term = this.searchTerm();
    this.isSearching.set(true);
    const isAnswered = await this.searches.getAnswerSearchResults(term, this.sport(), this.part());
    if (this.searchTerm() !== term) return;
    this.hasSearchFailed.set(!isAnswered);
    this.isSearching.set(false);
  }

  protected back(): void {
    this.field().nativeElement.value = '';
    this.searchTerm.set('');
    this.openKey.set(undefined);
  }

  protected showViewAll({ key }: ForumGroup): void {
    this.openKey.set(key);
  }

  protected open(question: ListedQuestion): void {
    const address = threadAddress(question);
    if (address) this.chosen.emit(address);
  }

  protected openResult(index: number): void {
    this.chosen.emit(`/app/${this.part()}/search/${index}`);
  }

  protected ask(): void {
    const asked = this.helpCenter() ? this.sports.getSportDefByName(HELP_CENTRE) : this.sport();
    void this.asking.open({ currentSport: asked });
  }

  protected load(): void {
    void this.questions.getQuestionLists(this.sport(), this.helpCenter());
  }

  protected async adminOptions(event: Event): Promise<void> {
    const { AnswerAdminOptionsComponent } = await import('./answer-admin-options.component');
    if (!(await this.overlays.choose(event, AnswerAdminOptionsComponent))) return;
    const pageName = `/drills/answers/${this.name()}/Popular/1/index.jsp`;
    this.pages.render({ pageName } as AnswerThread);
  }
}
