import { Component, computed, ElementRef, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { MenuController } from '@ionic/angular/menu-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { EMPTY, filter, from, skip, switchMap } from 'rxjs';
import { UserAccountService } from '../../../account/user-account.service';
import { AssistantLauncher } from '../../assistant/assistant-launcher.service';
import { IconComponent } from '../../../ui/icon/icon.component';
import { searchAddress } from '../../search-address';
import { type RecentSearch, type SearchTerm, SectionServices } from '../../sections';
import { injectSport } from '../../../account/signed-in';
import { shownCloud } from './search-cloud';

/** The search box of wide windows; while it is in use, suggestions open below it. */
@Component({
  selector: 'app-search-box',
  imports: [IconComponent, IonSpinner],
  templateUrl: './search-box.component.html',
  styleUrl: './search-box.component.scss',
  host: {
    '(focusout)': 'leave($event)',
    '(keydown.escape)': 'blur()',
  },
})
export class SearchBoxComponent {
  private readonly sections = inject(SectionServices);
  private readonly account = inject(UserAccountService);
  private readonly nav = inject(NavController);
  private readonly menus = inject(MenuController);
  private readonly assistant = inject(AssistantLauncher);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');

  protected readonly currentSport = injectSport();
  protected readonly searchTerm = signal('');
  readonly searchHasFocus = signal(false);
  protected readonly searchCloud = signal<SearchTerm[] | undefined>(undefined);
  protected readonly recentSearches = signal<RecentSearch[]>([]);
  protected readonly canAskBot = computed(
    () => this.assistant.isOffered() && this.searchTerm().length > 5,
  );

  constructor() {
    this.account.sportService.currentSport
      .pipe(
        filter(({ sportName }) => !!sportName),
        switchMap((sport) => {
          this.searchCloud.set(undefined);
          return from(this.sections.get('search')).pipe(
            // The stream begins with what was asked for before, maybe for another sport.
            switchMap((search) => search?.getSearchCloud(sport).pipe(skip(1)) ?? EMPTY),
          );
        }),
        takeUntilDestroyed(),
      )
      .subscribe((terms) => terms && this.searchCloud.set(shownCloud(terms, this.currentSport())));
    void this.sections
      .get('recentSearches')
      .then((service) =>
        service?.viewRecentSearches.subscribe((list) => this.recentSearches.set(list)),
      );
  }

  closeSearch(): void {
    this.searchHasFocus.set(false);
  }

  protected blur(): void {
    this.field().nativeElement.blur();
    this.closeSearch();
  }

  /** By the keyboard one leaves the suggestions without a press. */
  protected leave({ relatedTarget }: FocusEvent): void {
    if (relatedTarget && !this.host.contains(relatedTarget as Node)) this.closeSearch();
  }

  protected async goSearch(event: Event): Promise<void> {
    event.preventDefault();
    void this.search(this.searchTerm());
    void this.menus.close();
    if (!this.account.currentUser().notificationSummary?.usedSearch) {
      void this.sections.get('levelUp').then((service) => service?.getlevelUp());
    }
    this.blur();
  }

  protected async search(term: string): Promise<void> {
    this.closeSearch();
    await this.nav.navigateRoot(searchAddress(term));
  }

  protected async askBot(): Promise<void> {
    const question = this.searchTerm();
    this.closeSearch();
    const channel = (await this.sections.get('recentSearches'))?.botInstructions;
    if (channel) channel.next(question);
    else await this.assistant.openBot(undefined, question);
  }
}
