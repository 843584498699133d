import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { FabService } from '../../ui/fab.service';
import { IconComponent } from '../../ui/icon/icon.component';
import { ModalBarComponent } from '../../ui/modal/modal-bar.component';
import { OverlayService } from '../../ui/modal/overlay.service';
import { injectClose } from '../../ui/modal/own-overlay';
import { OldKestrovaSlaveService } from '../old-kestrova-slave.service';
import { injectSport, injectUser } from '../signed-in';
import { SportChoiceService } from '../sport-choice.service';
import type { UserSportInterest } from '../user-details';
import { EditMySportsComponent } from './edit-my-sports.component';
import { chooserSports, sportIcon } from './sport-lists';

/** Switches the current sport among the user's own. */
@Component({
  selector: 'app-change-sport',
  imports: [IconComponent, ModalBarComponent, TranslatePipe],
  templateUrl: './change-sport.component.html',
  styleUrl: './change-sport.component.scss',
})
export class ChangeSportComponent {
  private readonly sportChoice = inject(SportChoiceService);
  private readonly parentPage = inject(OldKestrovaSlaveService);
  private readonly overlays = inject(OverlayService);
  protected readonly closeModal = injectClose<{ selectedSport: number }>();
  private readonly user = injectUser();
  protected readonly currentSport = injectSport();
  protected readonly sports = computed(() => {
    const interests = this.user().usi?.userSportInterests;
    return interests && chooserSports(interests);
  });
  protected readonly sportIcon = sportIcon;
  protected readonly sportsSkeleton = [1, 2, 3, 4];

  constructor() {
    inject(FabService).fabMessages.next('closeIfOpen');
  }

  protected changeToSport({ sportCodeId }: UserSportInterest): void {
    if (this.currentSport().sportCodeId !== sportCodeId) {
      void this.sportChoice.setSport(sportCodeId, true);
      this.parentPage.setSport(sportCodeId, false);
    }
    void this.closeModal({ selectedSport: sportCodeId });
  }

  protected async editMySports(): Promise<void> {
    const component = EditMySportsComponent;
    await this.overlays.open({ component, cssClass: 'editMySportsModal' });
  }
}
