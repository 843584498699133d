/*
 * Lets a group admin rename the group, replace its icon or banner, or look at its activity,
 * depending on the `page` input. The heading and the image settings follow from that input, and
 * the work itself is done by the admin service. Tasks run through one helper that keeps the
 * loading flag. A successful change shows a message and leaves the page, while a failed one shows
 * an error and stays.
 */
import { Component, computed, ElementRef, inject, input, type OnInit, signal } from '@angular/core';
import { form, FormField, maxLength, required } from '@angular/forms/signals';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { longEnough } from '../../account/person-name';
import type { VoucherGroup } from '../../account/user-details';
import { failureMessage } from '../../core/http/send-and-confirm';
import { ToastService } from '../../core/toast.service';
import { CropperService } from '../../ui/cropper/cropper.service';
import { BusyTextComponent } from '../../ui/fields/busy-text.component';
import { TextFieldComponent } from '../../ui/fields/text-field.component';
import { StackBarComponent } from '../../ui/modal/stack-bar.component';
import { PageMessageComponent } from '../../ui/page-message.component';
import { GroupAdminService, type GroupReview } from './group-admin.service';

export type GroupPage = 'edit' | 'logo' | 'banner' | 'review';

/**
 * The `Record` type makes the compiler demand a heading for each page that is added to
 * `GroupPage`.
 */
const HEADINGS: Record<GroupPage, string> = {
  edit: 'Edit Voucher Name',
  logo: 'Change Your Group Icon',
  banner: 'Change Your Group Banner',
  review: 'Review Your Voucher',
};

/**
 * The width and height go to the cropper. The keys must remain page names, because `updateImage`
 * also sends them to the server as the image type.
 */
const IMAGES = {
  logo: { title: 'New Group Image', width: 300, height: 300, name: 'icon' },
  banner: { title: 'New Banner Image', width: 475, height: 172, name: 'banner' },
};

const FAILED = 'Sorry there was an error saving the new name, please try again...';
const IMAGE_FAILED =
  'Sorry there was an error uploading your image, please refresh and try again...';

/** The page for one task of a group admin. */
@Component({
  selector: 'app-voucher-tools-two',
  imports: [
    BusyTextComponent,
    FormField,
    IonSpinner,
    PageMessageComponent,
    StackBarComponent,
    TextFieldComponent,
  ],
  templateUrl: './voucher-tools-two.component.html',
  styleUrls: ['./voucher-tools.component.scss', './voucher-tools-two.component.scss'],
})
export class VoucherToolsTwoComponent implements OnInit {
  /** The same object as in the list of groups, so that a new name appears there, too. */
  readonly voucherData = input.required<VoucherGroup>();
  readonly page = input.required<GroupPage>();

  private readonly admin = inject(GroupAdminService);
  private readonly cropper = inject(CropperService);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly toasts = inject(ToastService);

  protected readonly heading = computed(() => HEADINGS[this.page()]);
  /**
   * Undefined on the other two pages, which makes `updateImage` stop at once. The comparison also
   * narrows `page` to the keys of `IMAGES`.
   */
  protected readonly image = computed(() => {
    const page = this.page();
    return page === 'logo' || page === 'banner' ? { page, ...IMAGES[page] } : undefined;
  });
  protected readonly loading = signal(false);
  protected readonly reviewData = signal<GroupReview | undefined>(undefined);
  private readonly typed = signal({ title: '' });
  protected readonly titleForm = form(this.typed, ({ title }) => {
    required(title);
    longEnough(title, 4, 'Name must be longer than 3 characters');
    // Counts the text as typed, before `edit` trims it: 100 characters pass and 101 do not.
    maxLength(title, 100, { message: 'Name cant be longer than 100 characters' });
  });

  ngOnInit(): void {
    // Done here because the required input has no value yet during construction.
    this.typed.set({ title: this.voucherData().title ?? '' });
    if (this.page() === 'review') void this.review();
  }

  protected async edit(event: Event): Promise<void> {
    // Without this the browser would submit the form itself and load a page.
    event.preventDefault();
    if (this.titleForm().invalid() || !this.titleForm().dirty() || this.loading()) return;
    const title = this.typed().title.trim();
    try {
      await this.during(this.admin.rename(this.voucherData(), title));
      // Runs only after the rename was confirmed. If it rejects, the shared object, and with it
      // the list of groups, keeps the old title.
      this.voucherData().title = title;
      this.finish('Group title has been updated!');
    } catch (error) {
      void this.toasts.presentToast(failureMessage(error, FAILED, 'the new name was saved'));
    }
  }

  protected async updateImage(file: HTMLInputElement): Promise<void> {
    const image = this.image();
    if (!image) return;
    const group = this.voucherData();
    const result = await this.cropper.getImage(file, {
      updateId: group.voucherId ?? group.noltVoucherId ?? 0,
      title: image.title,
      width: image.width,
      height: image.height,
      whose: 'voucherImage',
    });
    // Ends without a message if the cropper delivered no image data.
    if (typeof result !== 'object' || !result.imageData) return;
    try {
      await this.during(this.admin.changeImage(group, image.page, result.imageData));
      this.finish('Group image has been saved!');
    } catch (error) {
      void this.toasts.presentToast(failureMessage(error, IMAGE_FAILED, 'your image was saved'));
    }
  }

  protected async review(): Promise<void> {
    // Needs no `catch` for a failed request: the service turns that into undefined, and
    // `reviewData` then holds no review.
    this.reviewData.set(await this.during(this.admin.review(this.voucherData())));
  }

  /**
   * Clears the flag after a failure too, and passes the rejection on, so the `catch` blocks of the
   * callers still run.
   */
  private during<T>(work: Promise<T>): Promise<T> {
    this.loading.set(true);
    return work.finally(() => this.loading.set(false));
  }

  private finish(message: string): void {
    void this.toasts.presentSuccess(message);
    // Goes back in the nearest surrounding `ion-nav`; outside of one, nothing happens.
    void this.host.closest('ion-nav')?.pop();
  }
}
