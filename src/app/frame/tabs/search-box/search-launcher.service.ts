import { inject, Service } from '@angular/core';
import { MenuController } from '@ionic/angular/menu-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { UserAccountService } from '../../../account/user-account.service';
import { BackNavigationService } from '../../../ui/back-navigation.service';
import { AssistantLauncher } from '../../assistant/assistant-launcher.service';
import { searchAddress } from '../../search-address';
import { SectionServices } from '../../sections';

/** Opens the search page or the assistant from a search box. */
@Service()
export class SearchLauncher {
  private readonly account = inject(UserAccountService);
  private readonly assistant = inject(AssistantLauncher);
  private readonly menus = inject(MenuController);
  private readonly nav = inject(NavController);
  private readonly sections = inject(SectionServices);
  private readonly backNavigation = inject(BackNavigationService);

  async search(term: string): Promise<void> {
    // Cancels an older link whose page is still being looked up.
    this.backNavigation.beginJump();
    // An item from the last search may still be open, and would cover the page on a phone.
    const results = await this.sections.get('search').catch(() => undefined);
    results?.closeItem();
    await this.nav.navigateRoot(searchAddress(term));
  }

  /** Searches for a typed term. A user's first search also counts for their checklist. */
  searchTyped(term: string): void {
    void this.search(term);
    void this.menus.close();
    if (this.account.currentUser().notificationSummary?.usedSearch) return;
    void this.sections.get('levelUp').then((service) => service?.getlevelUp());
  }

  async ask(question: string): Promise<void> {
    const channel = (await this.sections.get('recentSearches'))?.botInstructions;
    if (channel) channel.next(question);
    else await this.assistant.openBot(question);
  }
}
