/*
 * Shows one of the user's groups as a banner and lets the user switch to another. An effect picks
 * the first group with a picture whenever the user changes, and may replace it with the
 * organisation from the settings once the schools section has loaded. The pictures, the fallback
 * style and the right to manage all derive from this current group.
 */
import { Component, computed, effect, inject, input, output, signal } from '@angular/core';
import type { UserDetails, VoucherGroup } from '../../account/user-details';
import { fileAddress } from '../../core/http/own-addresses';
import { pictureBack } from '../../core/load-when-wanted';
import { SETTINGS } from '../../core/settings';
import type { Sport } from '../../core/sports/sport-definition';
import { GroupToolsService } from '../../frame/group-tools.service';
import { SectionServices } from '../../frame/sections';
import { IconComponent } from '../../ui/icon/icon.component';
import { SanitiseTextPipe } from '../../ui/pipes/sanitise-text.pipe';
import { sportBanner } from '../../ui/sport-banner.component';
import { groupPicture, managedGroups, shownGroups } from './hub-groups';

/** The user's club or school, with a button for the folders that it shares. */
@Component({
  selector: 'app-sports-hub-banner',
  imports: [IconComponent, SanitiseTextPipe],
  templateUrl: './sports-hub-banner.component.html',
  styleUrl: './sports-hub-banner.component.scss',
})
export class SportsHubBannerComponent {
  readonly currentUser = input.required<UserDetails>();
  readonly currentSport = input.required<Sport>();
  readonly resourcesClicked = output<true>();

  private readonly settings = inject(SETTINGS);
  private readonly sections = inject(SectionServices);
  private readonly tools = inject(GroupToolsService);

  /**
   * A new user object may carry the same array with changed content. The default comparison would
   * then see no change, and the lists derived from it would stay as they were.
   */
  protected readonly groups = computed(() => this.currentUser().voucherGroups ?? [], {
    equal: () => false,
  });
  protected readonly voucherArray = computed(() => shownGroups(this.groups()));
  private readonly voucherAdminArray = computed(() => managedGroups(this.groups()));
  protected readonly currentVoucher = signal<VoucherGroup | undefined>(undefined);

  protected readonly icon = computed(() => this.addressOf(this.currentVoucher()?.groupIcon));
  protected readonly picture = computed(() => this.addressOf(this.currentVoucher()?.bannerImage));
  protected readonly sportStyle = computed(() =>
    this.picture() ? '' : sportBanner(this.currentSport()),
  );
  /**
   * `organisation` copies no `voucherAdmin`, so this is false while the organisation is shown.
   */
  protected readonly canManage = computed(
    () =>
      this.tools.isAvailable &&
      !!this.currentVoucher()?.voucherAdmin &&
      !this.currentUser().userProfile,
  );

  constructor() {
    // Only the user and the list derived from it are read here, so setting `currentVoucher` does
    // not run the effect again and a choice made by hand survives until the user changes.
    effect((onCleanup) => {
      const user = this.currentUser();
      const [first] = this.voucherArray();
      if (!user.voucherGroups) return;
      this.currentVoucher.set(first);
      // The section may arrive after the user has changed. The flag keeps that late answer from
      // replacing the newer user's group.
      let isOver = false;
      onCleanup(() => (isOver = true));
      void this.sections.get('schools').then((schools) => {
        if (!isOver && schools?.isFenk(user)) this.currentVoucher.set(this.organisation());
      });
    });
  }

  private organisation(): VoucherGroup {
    const { title, groupIcon } = this.settings.organisationHub;
    return { title, groupIcon, sponsorIcon: '', bannerImage: '' };
  }

  /**
   * An undefined or empty path comes back unchanged, which lets `sportStyle` fall back to the
   * sport's banner.
   */
  private addressOf(path: string | undefined): string | undefined {
    return path && groupPicture(path, this.settings.mainServer);
  }

  /** Hides a picture that did not load until it can be loaded. */
  protected async awaitPicture(picture: HTMLImageElement): Promise<void> {
    // Keeps the address that failed, since the element may be given another picture during the
    // wait. `isWanted` compares against it, and also turns false when the element has left the
    // page.
    const { src, style } = picture;
    style.visibility = 'hidden';
    picture.addEventListener('load', () => style.removeProperty('visibility'), { once: true });
    const isWanted = () => picture.isConnected && picture.src === src;
    if (await pictureBack(src, isWanted)) picture.src = fileAddress(src);
  }

  /**
   * `index` counts in `groups`, not in the shown list. A number beyond its end clears the current
   * group.
   */
  protected changeVoucher(index: string): void {
    const group = this.groups()[Number(index)];
    const { voucherCode } = this.settings.organisationHub;
    // Without the test for a code, a group that has none would equal an organisation that has
    // none.
    const isOrganisation = !!voucherCode && group?.voucherCode === voucherCode;
    this.currentVoucher.set(isOrganisation ? this.organisation() : group);
  }

  /** Opens the tools with the shown group, which the list lacks if it has no picture. */
  protected openVoucherTools(): void {
    const shown = this.currentVoucher();
    if (!shown) return;
    // The managed list holds the same objects as `groups`, so comparing by identity is enough to
    // avoid passing the shown group twice.
    const others = this.voucherAdminArray().filter((group) => group !== shown);
    void this.tools.open([shown, ...others]);
  }
}
