import {
  Component,
  computed,
  effect,
  inject,
  input,
  output,
  signal,
  untracked,
} from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { SportChoiceService } from '../../account/sport-choice.service';
import { SportDefinitionsService } from '../../core/sports/sport-definitions.service';
import { searchAddress } from '../../frame/search-address';
import {
  type BotSearchAction,
  resultsCount,
  type StoredResults,
} from '../../search/search-results';
import { SearchService } from '../../search/search.service';
import { IconComponent } from '../../ui/icon/icon.component';
import type { ContentItem } from '../../viewer/content-item';
import type { BotVideo } from '../links/bot-attachment';
import { videoItem } from '../links/found-content';
import { FoundContentService } from '../links/found-content.service';
import { BotSearchService } from './bot-search.service';
import type { BotToolAction } from './bot-tools.service';
import { displayedGroups, hasFailed, type ShownGroup } from './result-groups';
import { readWish } from './search-wish';

/** Only searches with more results than this link to the search page. */
const MAX_RESULTS_SHOWN = 5;

/** Progress and results of one search by the assistant. */
@Component({
  selector: 'app-bot-search',
  imports: [IconComponent, IonSpinner],
  templateUrl: './bot-search.component.html',
  styleUrl: './bot-search.component.scss',
})
export class BotSearchComponent {
  readonly tool = input.required<BotToolAction>();
  readonly sportName = input('');
  /** Epoch ms. Old requests are skipped; one that still waits for its results has no age. */
  readonly messageTime = input(0);
  readonly complete = output<true>();

  private readonly searches = inject(BotSearchService);
  private readonly sportChoice = inject(SportChoiceService);
  private readonly sports = inject(SportDefinitionsService);
  private readonly content = inject(FoundContentService);
  private readonly page = inject(SearchService);

  private readonly state = signal<BotSearchAction | undefined>(undefined);
  protected readonly query = computed(() => this.state()?.arguments.query ?? '');
  protected readonly results = computed(() => this.state()?.results ?? {});
  protected readonly failed = computed(() => hasFailed(this.results()));
  protected readonly status = computed(() =>
    this.failed() ? 'incomplete' : (this.state()?.status ?? 'pending'),
  );
  protected readonly groups = computed(() => displayedGroups(this.results()));
  protected readonly totalResults = computed(() => resultsCount(this.results() as StoredResults));
  protected readonly hasPage = computed(
    () => this.state()?.action === 'search' && this.totalResults() > MAX_RESULTS_SHOWN,
  );

  constructor() {
    effect((onCleanup) => {
      const tool = this.tool();
      untracked(() => this.begin(tool));
      const following = tool.data.subscribe((state) => {
        this.state.set(state);
        if (state.status !== 'complete') return;
        tool.completed = true;
        this.complete.emit(true);
      });
      onCleanup(() => following.unsubscribe());
    });
  }

  /** Starts the search, unless it was started before. */
  private begin({ arguments: text, data }: BotToolAction): void {
    if (data.value.status !== 'pending') return;
    const sportName = this.sportName();
    const wish = readWish(text, sportName);
    if (!wish) {
      // The assistant waits for an answer even if its request can't be read.
      data.next({ ...data.value, status: 'complete' });
      return;
    }
    const sportCodeId = this.sports.getSportCodeId(sportName) ?? -1;
    const wanted = { query: wish.query, sportName, sportCodeId };
    data.next({ status: 'queued', action: wish.action, results: [], arguments: wanted });
    void this.searches.pushToActionsQueue(data, this.messageTime());
  }

  protected async openSearchResults(): Promise<void> {
    this.page.closeItem();
    // The question may have been about another sport than the current one.
    const sport = Number(this.state()?.arguments.sportCodeId);
    if (sport > 0) await this.sportChoice.setSport(sport);
    await this.content.leaveFor(searchAddress(this.query()));
  }

  protected browseResults({ contentType, items, key }: ShownGroup): void {
    const sportCodeId = this.state()?.arguments.sportCodeId;
    const list = items.map((item): ContentItem => {
      const { data } = item as { data?: object };
      if ('kvVidId' in (item as object)) return videoItem(item as BotVideo, sportCodeId);
      return { contentType: contentType ?? '', content: { ...data } };
    });
    void this.content.show(list, 0, key === 'myPlanResults');
  }
}
