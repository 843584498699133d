/*
 * Opens screens of other sections in overlays, filled with sample data instead of the state they
 * normally get from the app. Each method imports its component dynamically, gathers the data the
 * component needs and then passes both to the overlay service. Category data is fetched as text
 * from the production server and goes through the lenient reader, while plans come from the plan
 * loader.
 */
import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { UserDetails } from '../../account/user-details';
import { ApiService } from '../../core/api.service';
import { readLenient } from '../../core/lenient-reader';
import type { IDrill } from '../../core/records/drill';
import type { Person } from '../../core/records/person';
import { SETTINGS } from '../../core/settings';
import type { SportCategory } from '../../drills/drill';
import { PlanLoaderService } from '../../planner/plan-loader.service';
import { BaseModalNavComponent } from '../../ui/modal/base-modal-nav.component';
import { OverlayService } from '../../ui/modal/overlay.service';
import { VIEWER_SECTIONS } from '../../viewer/sections';
import { type DeveloperValues, feedRecords } from '../developer-values.service';

/**
 * Serves both as the inputs of the category list and as the base of the sport passed to the
 * category page, so the two agree on the sport.
 */
export const HOCKEY = { sportCodeId: 1001, sportName: 'Hockey' };

/** Opens single screens of other sections with sample data. */
@Service()
export class SingleScreens {
  private readonly api = inject(ApiService);
  private readonly overlays = inject(OverlayService);
  private readonly plans = inject(PlanLoaderService);
  /** The sample data is on this server, whatever server the app uses. */
  private readonly server = inject(SETTINGS).productionServer;
  private readonly profile = inject(VIEWER_SECTIONS).slides.USER;
  /**
   * False if no profile section is registered. In that case othersProfile() does nothing, so
   * callers can check this first.
   */
  readonly hasProfiles = !!this.profile;

  async openDrill({ sampleFeed }: DeveloperValues): Promise<void> {
    const { DrillsComponent } = await import('../../drills/drill-page/drills.component');
    // Takes the last record: of two, the second is used. If the feed can't be parsed, the list is
    // empty and the component gets an undefined drill.
    const drill = feedRecords(sampleFeed).at(-1)?.content;
    const componentProps = { drill, render: true };
    await this.overlays.open({ component: DrillsComponent, componentProps });
  }

  /** Loads a sport's categories and the headings between them. */
  async categories(sportName: string): Promise<SportCategory[]> {
    // For 'Hockey' the path is /drills/Hockey/catJSON.js, so the name must match the server's
    // folder.
    const address = `${this.server}/drills/${sportName}/catJSON.js`;
    return readLenient(await firstValueFrom(this.api.getKvText(address))) as SportCategory[];
  }

  async openCategoryPage({ catTitle = '', catFolder }: Partial<SportCategory>): Promise<void> {
    const { CategoryPageComponent } =
      await import('../../drills/category-page/category-page.component');
    // The drills are loaded before the dialog opens, so it never shows a loading state. A failed
    // request becomes undefined and sets hasFailed below. An empty list is truthy and therefore
    // counts as loaded, not as failed.
    const drills = await this.drillsIn(catFolder).catch(() => undefined);
    await this.overlays.open({
      component: CategoryPageComponent,
      componentProps: {
        cat: { catTitle, catFolder },
        currentSport: { ...HOCKEY, drillsDirectory: 'Hockey' },
        drills,
        hasFailed: !drills,
      },
      cssClass: 'categoryPageModal',
    });
  }

  private async drillsIn(folder: string | undefined): Promise<IDrill[]> {
    const address = `${this.server}/drills/Hockey/${folder}/jsonIndex.jsp`;
    const reply = readLenient(await firstValueFrom(this.api.getKvText(address)));
    // The casts check nothing at runtime. A reply without practices gives undefined, which
    // openCategoryPage() treats like a failure.
    return (reply as { practices: IDrill[] }).practices;
  }

  /**
   * The plan is loaded while the overlay's options are being built. If that fails, the promise
   * rejects and no dialog opens.
   */
  async openSessionPage({ plan }: DeveloperValues): Promise<void> {
    const { SessionSummaryComponent } =
      await import('../../plans/summary/session-summary.component');
    await this.overlays.open({
      component: SessionSummaryComponent,
      componentProps: { session: await this.plans.load(plan) },
      cssClass: 'sessionPageModal',
    });
  }

  async openCompetition(): Promise<void> {
    const { OrvelCompComponent } = await import('../../folders/orvel-comp/orvel-comp.component');
    await this.overlays.open({ component: OrvelCompComponent, cssClass: 'orvel-modal' });
  }

  async openLevelUp(currentUser: UserDetails): Promise<void> {
    const { LevelUpModalComponent } = await import('../../home/level-up/level-up-modal.component');
    await this.overlays.open({ component: LevelUpModalComponent, componentProps: { currentUser } });
  }

  /**
   * Opens another user's profile in a modal with its own navigation, with the profile page as its
   * root.
   */
  async othersProfile(user: Person): Promise<void> {
    // Gives undefined if no section is registered, and then no empty modal is opened.
    const root = await this.profile?.();
    if (!root) return;
    await this.overlays.open({
      component: BaseModalNavComponent,
      componentProps: { root, rootParams: { user }, rootId: 'profileModal' },
      cssClass: 'otherUserModal',
    });
  }
}
