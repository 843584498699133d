/*
 * Fills a developers' page with sample values, the loaded sports and a list of actions that open
 * single screens. The constructor starts its loads without waiting for one another, and the
 * signals stay undefined until their data arrives. Apart from the sport categories, which are
 * opened here, the actions are carried out by SingleScreens. Dialogs opened this way are closed
 * again when the page is left.
 */
import {
  CdkVirtualScrollViewport,
  CdkVirtualForOf,
  CdkFixedSizeVirtualScroll,
} from '@angular/cdk/scrolling';
import { DatePipe, UpperCasePipe } from '@angular/common';
import { Component, inject, signal } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { filter, firstValueFrom } from 'rxjs';
import { SignInService } from '../../account/sign-in.service';
import { injectUser } from '../../account/signed-in';
import type { SportDefinition } from '../../core/sports/sport-definition';
import { SportDefinitionsService } from '../../core/sports/sport-definitions.service';
import { HeaderToolbarComponent } from '../../frame/header/header-toolbar.component';
import { ProfileThumbComponent } from '../../ui/cards/profile-thumb.component';
import { FollowSizeDirective } from '../../ui/directives/follow-size.directive';
import type { IconName } from '../../ui/icon/icon-name';
import { IconComponent } from '../../ui/icon/icon.component';
import { OverlayService } from '../../ui/modal/overlay.service';
import { type DeveloperValues, DeveloperValuesService } from '../developer-values.service';
import { HOCKEY, SingleScreens } from './single-screens.service';

const ICONS: [style: string, names: IconName[]][] = [
  ['Duotone', ['fad-user', 'fad-folders', 'fad-stars', 'fad-thumbs-up']],
  ['Regular', ['far-smile', 'far-star', 'far-copy', 'far-search']],
];

/** Opens single screens with sample data, and lists the loaded sports. */
@Component({
  selector: 'app-home',
  imports: [
    CdkFixedSizeVirtualScroll,
    CdkVirtualForOf,
    CdkVirtualScrollViewport,
    DatePipe,
    FollowSizeDirective,
    HeaderToolbarComponent,
    IconComponent,
    IonContent,
    ProfileThumbComponent,
    RouterLink,
    TranslatePipe,
    UpperCasePipe,
  ],
  templateUrl: './home.page.html',
  styleUrl: '../developer-page.scss',
})
export class HomePage {
  private readonly overlays = inject(OverlayService);
  private readonly sports = inject(SportDefinitionsService);
  protected readonly screens = inject(SingleScreens);
  /**
   * Taken once when the page is created, so it doesn't advance while the page is shown.
   */
  protected readonly nowTimestamp = Date.now();
  protected readonly loggedInUser = injectUser();
  protected readonly values = signal<DeveloperValues | undefined>(undefined);
  protected readonly sportList = signal<SportDefinition[] | undefined>(undefined);
  protected readonly icons = ICONS;

  constructor() {
    // Runs in the background, so the sports appear whenever they are ready and don't hold up the
    // user or the sample values.
    void this.getSportDefs();
    // This page has no guard that loads the signed-in user, whom most screens need.
    if (!this.loggedInUser().user) void inject(SignInService).getUserProperties(true, false);
    void inject(DeveloperValuesService)
      .read()
      .then((values) => this.values.set(values));
  }

  /** Closes all dialogs, so that a page opened by a link in one of them isn't covered. */
  async ionViewWillLeave(): Promise<void> {
    // Each round dismisses the dialog that is on top at that moment. The loop ends when there is
    // none, because undefined is falsy, or when dismiss() gives false, so a dialog that refuses to
    // close can't keep it running forever.
    while (await (await this.overlays.top())?.dismiss());
  }

  /** Reads the loaded list again, without a request to the server. */
  protected async getSportDefs(): Promise<void> {
    // Skips falsy values and resolves at the first truthy one, so the list isn't read before the
    // sports have loaded.
    await firstValueFrom(this.sports.didLoad.pipe(filter(Boolean)));
    // The copy is a new array. A signal ignores a value identical to its current one, so setting
    // the same array after a change inside it would not update the page.
    this.sportList.set([...this.sports.sportDefinitions]);
  }

  /**
   * Pairs each screen's name with the function that opens it. The drill is listed only if there is
   * a feed to take it from. The user is read when "level up" is opened, not when the list is
   * built, so a user who was loaded in between is passed on.
   */
  protected screensFor(values: DeveloperValues): { name: string; open: () => Promise<void> }[] {
    const { screens } = this;
    const drill = { name: 'drill', open: () => screens.openDrill(values) };
    return [
      ...(values.sampleFeed ? [drill] : []),
      { name: 'sport categories', open: () => this.openSportCategories() },
      { name: 'category page', open: () => screens.openCategoryPage(values.category) },
      { name: 'session page', open: () => screens.openSessionPage(values) },
      { name: 'competition entry', open: () => screens.openCompetition() },
      { name: 'level up', open: () => screens.openLevelUp(this.loggedInUser()) },
    ];
  }

  /**
   * HOCKEY supplies the component's sportCodeId and sportName inputs. Without the code, the
   * component would not request any categories.
   */
  private async openSportCategories(): Promise<void> {
    const { SportCategoriesTobrenComponent } = await import('./sport-categories-tobren.component');
    await this.overlays.open({
      component: SportCategoriesTobrenComponent,
      componentProps: HOCKEY,
      cssClass: 'sportCategoriesTobrenModal',
    });
  }
}
