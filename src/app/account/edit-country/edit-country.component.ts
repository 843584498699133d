import { Component, inject, input, type OnInit, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { basicDetailsUpdate } from '../basic-details-update';
import type { UserAccount } from '../user-details';
import { AlertService } from '../../core/alert.service';
import { ApiService } from '../../core/api.service';
import { accepted } from '../../core/http/accepted';
import { ToastService } from '../../core/toast.service';
import { type Country, countryTable } from './country-table';
import { preferredCountries } from './preferred-countries';

/** What the picker hands back when it does not save; both empty when nothing was chosen. */
export interface ChosenCountry {
  id: string;
  name: string;
}

/** The world's countries in a modal: saves the choice in the account, or hands it back. */
@Component({
  selector: 'app-edit-country',
  imports: [IonContent, IonFooter, IonHeader, IonTitle, IonToolbar, TranslatePipe],
  templateUrl: './edit-country.component.html',
  styleUrl: './edit-country.component.scss',
})
export class EditCountryComponent implements OnInit {
  private readonly alerts = inject(AlertService);
  private readonly api = inject(ApiService);
  private readonly modals = inject(ModalController);
  private readonly toasts = inject(ToastService);

  readonly user = input<UserAccount>();
  readonly saveToDB = input(true);
  /** Catalogue key of the finishing button's text. */
  readonly finishedButton = input('save');

  protected preferredCountriesList: readonly Country[] = [];
  protected readonly countries = countryTable;
  protected readonly newId = signal('');
  private newName = '';

  ngOnInit(): void {
    const account = this.user();
    this.newId.set(String(account?.countryId ?? ''));
    this.newName = account?.countryName ?? '';
    this.preferredCountriesList = preferredCountries(account);
  }

  protected radioGroupChange([id, name]: Country): void {
    this.newId.set(id);
    this.newName = name;
  }

  protected async saveCountry(): Promise<void> {
    const chosen: ChosenCountry = { id: this.newId(), name: this.newName };
    const account = this.user();
    if (!this.saveToDB() || !account) {
      await this.modals.dismiss(this.saveToDB() ? undefined : chosen);
      return;
    }
    const country = { countryId: chosen.id, countryName: chosen.name };
    const params = basicDetailsUpdate(account, country);
    const request = this.api.getKvText('drills/UpdateBasicUserDetails.do', params);
    if (!accepted(await firstValueFrom(request).catch(() => undefined))) {
      await this.alerts.say('There was an error updating your country', 'Country Update Failed');
      return;
    }
    Object.assign(account, country);
    this.getRegion();
    void this.toasts.presentSuccess('Your country has been saved!');
    await this.modals.dismiss();
  }

  /** The server works out the region when it is asked; nobody waits for it. */
  protected getRegion(): void {
    const path = 'drills/i/v5/layout/tiles/usersCountry.jsp';
    this.api.getKvText(path, {}).subscribe({ error: () => undefined });
  }

  protected dismissModal(): void {
    void this.modals.dismiss();
  }
}
