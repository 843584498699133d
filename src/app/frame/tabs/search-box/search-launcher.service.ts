import { inject, Service } from '@angular/core';
import { MenuController } from '@ionic/angular/menu-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { UserAccountService } from '../../../account/user-account.service';
import { AssistantLauncher } from '../../assistant/assistant-launcher.service';
import { searchAddress } from '../../search-address';
import { SectionServices } from '../../sections';

/** Leads from a search box to the search page, or to the assistant. */
@Service()
export class SearchLauncher {
  private readonly account = inject(UserAccountService);
  private readonly assistant = inject(AssistantLauncher);
  private readonly menus = inject(MenuController);
  private readonly nav = inject(NavController);
  private readonly sections = inject(SectionServices);

  /** What was typed in a box that went before it was sent, as when the device was turned. */
  private unsent = '';

  keep(term: string): void {
    this.unsent = term;
  }

  /** For the box that takes its place. */
  takeKept(): string {
    const { unsent } = this;
    this.unsent = '';
    return unsent;
  }

  async search(term: string): Promise<void> {
    await this.nav.navigateRoot(searchAddress(term));
  }

  /** What was typed also counts for the checklist of those who had never searched. */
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
