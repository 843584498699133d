/*
 * Offers four tools for one group picked from the groups passed in. The list is a local copy of
 * the input, and an index held beside it selects the current group, so the two change
 * independently. Choosing a tool pushes a second screen onto the surrounding ion-nav and hands it
 * the current group and the name of the page.
 */
import {
  Component,
  computed,
  ElementRef,
  inject,
  input,
  linkedSignal,
  signal,
} from '@angular/core';
import type { VoucherGroup } from '../../account/user-details';
import { IconComponent } from '../../ui/icon/icon.component';
import { StackBarComponent } from '../../ui/modal/stack-bar.component';
import { PageMessageComponent } from '../../ui/page-message.component';
import { SanitiseTextPipe } from '../../ui/pipes/sanitise-text.pipe';
import { type GroupPage, VoucherToolsTwoComponent } from './voucher-tools-two.component';

/** Lists the tasks for the admin of a group, with a choice of groups. */
@Component({
  selector: 'app-voucher-tools',
  imports: [IconComponent, PageMessageComponent, SanitiseTextPipe, StackBarComponent],
  templateUrl: './voucher-tools.component.html',
  styleUrls: ['../../ui/fields/field-box.scss', './voucher-tools.component.scss'],
})
export class VoucherToolsComponent {
  readonly voucherAdminArray = input<VoucherGroup[]>([]);

  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  protected readonly tools = [
    { page: 'edit', text: 'Edit voucher name', icon: 'fas-pencil-alt' },
    { page: 'logo', text: 'Upload group icon', icon: 'far-plus' },
    { page: 'banner', text: 'Upload banner image', icon: 'far-image' },
    { page: 'review', text: 'Review', icon: 'fal-chart-line' },
  ] as const;
  private readonly chosenIndex = signal(0);
  protected readonly groups = linkedSignal(() => [...this.voucherAdminArray()]);
  /**
   * The group at the index can be the same object with changed contents, which the default
   * comparison would take for no change. With equality switched off, each recomputation reaches
   * the readers. An empty list or an index past its end gives undefined.
   */
  protected readonly currentVoucher = computed(
    (): VoucherGroup | undefined => this.groups()[this.chosenIndex()],
    { equal: () => false },
  );

  /** Updates the list, because the group may have been renamed. */
  ionViewWillEnter(): void {
    // The copy matters: a signal ignores an update that returns the same array.
    this.groups.update((groups) => [...groups]);
  }

  protected changeVoucher(index: string): void {
    this.chosenIndex.set(Number(index));
  }

  protected next(page: GroupPage): void {
    const voucherData = this.currentVoucher();
    void this.host.closest('ion-nav')?.push(VoucherToolsTwoComponent, { voucherData, page });
  }
}
