import {
  Component,
  computed,
  type ElementRef,
  inject,
  input,
  output,
  viewChild,
} from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { injectSport, injectUser } from '../../../account/signed-in';
import { IconComponent } from '../../../ui/icon/icon.component';
import { injectMedia } from '../../../ui/screen-width';
import { RecentsComponent } from '../../menus/recents/recents.component';
import { FRAME_SECTIONS } from '../../sections';
import { mainTabs } from '../tab-list';
import { FeedbackOffer } from './feedback-offer.service';

/**
 * The sections at the left edge of wide windows. In low windows, some are in the side menu instead.
 */
@Component({
  selector: 'app-tab-rail',
  imports: [IconComponent, RecentsComponent, RouterLink, TranslatePipe],
  templateUrl: './tab-rail.component.html',
  styleUrl: './tab-rail.component.scss',
})
export class TabRailComponent {
  readonly currentTab = input.required<string>();
  readonly chosen = output<string>();

  protected readonly recentsButton = viewChild<ElementRef<HTMLElement>>('recentsButton');
  protected readonly feedback = inject(FeedbackOffer);
  protected readonly hasRoom = injectMedia('(height >= 700px)');
  private readonly user = injectUser();
  private readonly sport = injectSport();
  protected readonly isCoach = computed(() => {
    const { user } = this.user();
    return !!user && !user.isStudentUser;
  });
  private readonly all = inject(FRAME_SECTIONS).tabs;
  protected readonly tabs = computed(() => [
    ...mainTabs(this.all, this.isCoach(), this.sport()),
    ...this.all.filter(({ name }) => name === 'folders'),
  ]);
  protected readonly favourites = this.all.find(({ name }) => name === 'favourites');
}
