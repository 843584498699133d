import { Component, inject, input, type OnInit, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { ApiService } from '../../core/api.service';
import { BusyTextComponent } from '../../ui/fields/busy-text.component';
import { DialogFootComponent } from '../../ui/modal/dialog-foot.component';
import { ModalBarComponent } from '../../ui/modal/modal-bar.component';
import { injectClose } from '../../ui/modal/own-overlay';
import { BasicDetailsService } from '../basic-details.service';
import type { UserAccount } from '../user-details';
import { type Country, countryTable } from './country-table';
import { preferredCountries } from './preferred-countries';

/** Letters with a longer pause between them begin a new search; ms. */
const TYPING_PAUSE_MS = 1000;

/**
 * The picker's result if it doesn't save the choice; both fields are empty if nothing was chosen.
 */
export interface ChosenCountry {
  id: string;
  name: string;
}

/** A dialog with all countries. Saves the choice in the account, or returns it. */
@Component({
  selector: 'app-edit-country',
  imports: [DialogFootComponent, ModalBarComponent, IonContent, BusyTextComponent, TranslatePipe],
  templateUrl: './edit-country.component.html',
  styleUrl: './edit-country.component.scss',
  host: { '(keydown)': 'goToLetters($event)' },
})
export class EditCountryComponent implements OnInit {
  private readonly api = inject(ApiService);
  private readonly details = inject(BasicDetailsService);
  protected readonly dismissModal = injectClose<ChosenCountry>();

  readonly user = input<UserAccount>();
  readonly saveToDB = input(true);
  /** Translation key for the text of the button that finishes. */
  readonly finishedButton = input('save');

  protected lists: { legend: string; name: string; countries: readonly Country[] }[] = [];
  protected readonly newId = signal('');
  protected readonly isSaving = signal(false);
  private newName = '';
  /** The letters typed so far to find a country, and when the last one came, in ms. */
  private letters = '';
  private typedAt = 0;

  ngOnInit(): void {
    const account = this.user();
    this.newId.set(String(account?.countryId ?? ''));
    this.newName = account?.countryName ?? '';
    this.lists = [
      { legend: 'Often chosen', name: 'preferred-country', countries: preferredCountries(account) },
      { legend: 'All countries', name: 'country', countries: countryTable },
    ];
  }

  protected radioGroupChange([id, name]: Country): void {
    this.newId.set(id);
    this.newName = name;
  }

  /**
   * Chooses the country that begins with the typed letters, as in a browser's own list.
   * The same letter again leads to the next country.
   */
  protected goToLetters(event: KeyboardEvent): void {
    const { key, target, currentTarget, timeStamp } = event;
    if (event.ctrlKey || event.metaKey || event.altKey || key.length > 1) return;
    const letters = timeStamp - this.typedAt < TYPING_PAUSE_MS ? this.letters : '';
    // A space chooses the country, unless it is part of a name.
    if (key === ' ' && !letters) return;
    if (key === ' ') event.preventDefault();
    [this.letters, this.typedAt] = [letters + key.toLowerCase(), timeStamp];
    const isRepeated = /^(.)\1*$/.test(this.letters);
    const start = isRepeated ? this.letters[0] : this.letters;
    const labels = [...(currentTarget as Element).querySelectorAll('label')];
    const current = labels.findIndex((label) => label.contains(target as Node));
    const index = isRepeated ? current + 1 : Math.max(0, current);
    const next = [...labels.slice(index), ...labels.slice(0, index)].find(({ textContent }) =>
      textContent.trim().toLowerCase().startsWith(start),
    );
    const radio = next?.querySelector('input');
    radio?.focus();
    radio?.click();
  }

  protected async saveCountry(): Promise<void> {
    const chosen: ChosenCountry = { id: this.newId(), name: this.newName };
    if (!this.saveToDB() || !this.user()) {
      await this.dismissModal(this.saveToDB() ? undefined : chosen);
      return;
    }
    if (this.isSaving()) return;
    this.isSaving.set(true);
    const country = { countryId: chosen.id, countryName: chosen.name };
    const isSaved = await this.details.save(country, {
      saved: 'Your country has been saved!',
      failed: 'There was an error updating your country',
      heading: 'Country Update Failed',
    });
    this.isSaving.set(false);
    if (!isSaved) return;
    this.getRegion();
    await this.dismissModal();
  }

  /** Makes the server work out the user's region. The answer isn't needed. */
  protected getRegion(): void {
    const path = 'drills/i/v5/layout/tiles/usersCountry.jsp';
    this.api.getKvText(path, {}).subscribe({ error: () => undefined });
  }
}
