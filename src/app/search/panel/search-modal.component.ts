/*
 * Holds the typed term in a signal and hands it to the launcher when the form is submitted.
 * Closing works on the menu around the form, which is found by its id.
 */
import { Component, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { MenuController } from '@ionic/angular/menu-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { SearchLauncher } from '../../frame/tabs/search-box/search-launcher.service';
import { SearchSuggestionsComponent } from '../../frame/tabs/search-box/search-suggestions.component';
import { IconComponent } from '../../ui/icon/icon.component';

/** The search form in the right-hand menu on phones. */
@Component({
  selector: 'app-search-modal',
  imports: [IconComponent, IonContent, SearchSuggestionsComponent, TranslatePipe],
  templateUrl: './search-modal.component.html',
  styleUrls: ['../search-form.scss', './search-modal.component.scss'],
})
export class SearchModalComponent {
  private readonly launcher = inject(SearchLauncher);
  private readonly menus = inject(MenuController);
  protected readonly searchTerm = signal('');

  /**
   * Enabling is awaited first, because Ionic ignores a request to close a disabled menu.
   */
  protected async close(): Promise<void> {
    await this.menus.enable(true, 'rightMenu');
    await this.menus.close('rightMenu');
  }

  /** Starts a search. Removing the focus from the field closes the phone's keyboard. */
  protected goSearch(event: Event, field: HTMLInputElement): void {
    // Keeps the browser from submitting the form itself, which would reload the page.
    event.preventDefault();
    // The term comes from the signal, not from the field, so the template must keep the two in
    // step.
    this.launcher.searchTyped(this.searchTerm());
    field.blur();
  }
}
