import { Component, computed, inject, input, output } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { IconComponent } from '../../../ui/icon/icon.component';
import { hasNoDrills } from '../../../core/sports/sport-definition';
import { injectMedia } from '../../../ui/screen-width';
import { RecentsComponent } from '../../menus/recents/recents.component';
import { injectSport, injectUser } from '../../../account/signed-in';
import { favourites, folders, mainTabs } from '../tab-list';
import { FeedbackOffer } from './feedback-offer.service';

/** The sections at the left edge of wide windows; low ones leave some to the side menu. */
@Component({
  selector: 'app-tab-rail',
  imports: [IconComponent, RecentsComponent, RouterLink, TranslatePipe],
  templateUrl: './tab-rail.component.html',
  styleUrl: './tab-rail.component.scss',
})
export class TabRailComponent {
  readonly currentTab = input.required<string>();
  readonly chosen = output<string>();

  protected readonly feedback = inject(FeedbackOffer);
  protected readonly hasRoom = injectMedia('(height >= 700px)');
  private readonly user = injectUser();
  private readonly sport = injectSport();
  protected readonly isCoach = computed(() => {
    const { user } = this.user();
    return !!user && !user.isStudentUser;
  });
  protected readonly tabs = computed(() => [
    ...mainTabs(this.isCoach(), !hasNoDrills(this.sport()), !!this.sport().hasAnswers),
    folders,
  ]);
  protected readonly favourites = favourites;
}
