import { Component, computed, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { filter, switchMap } from 'rxjs';
import { FolderSportsService } from '../../account/folder-sports.service';
import type { FolderSport } from '../../account/user-details';
import type { SportDefinition } from '../../core/sports/sport-definition';
import { SessionThumbComponent } from '../../ui/cards/session-thumb.component';
import { StarRowComponent } from '../../ui/cards/star-row.component';
import { CardSliderComponent } from '../../ui/carousel/card-slider.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { SportBannerComponent } from '../../ui/sport-banner.component';
import { RecentDrillsSliderComponent } from './recent-drills-slider.component';
import { weekPlans } from './week-plans';

/**
 * Shown beside the categories on wide windows: the sport, the user's last drills and this week's
 * plans.
 */
@Component({
  selector: 'app-recently-viewed',
  imports: [
    CardSliderComponent,
    IconComponent,
    IonContent,
    RecentDrillsSliderComponent,
    RouterLink,
    SessionThumbComponent,
    SportBannerComponent,
    StarRowComponent,
    TranslatePipe,
  ],
  templateUrl: './recently-viewed.component.html',
  styleUrl: './recently-viewed.component.scss',
})
export class RecentlyViewedComponent {
  private readonly folderSports = inject(FolderSportsService);

  readonly currentSport = input<Partial<SportDefinition>>({});

  private readonly record = toSignal(
    toObservable(this.currentSport).pipe(
      filter(({ subscriptionSportName }) => !!subscriptionSportName),
      switchMap((sport) => this.folderSports.getSOW(sport)),
    ),
  );
  protected readonly plans = computed(() => {
    const record = this.record() as FolderSport | undefined;
    // After a change of sport, the stream holds the old sport's plans until the new ones arrive.
    const isOwn = Number(record?.sportCodeId) === this.currentSport().sportCodeId;
    return weekPlans(isOwn ? record : undefined);
  });
}
