import { inject, Service, type Signal, signal } from '@angular/core';
import { FirstPageService } from '../../core/first-page.service';
import { SectionServices } from '../sections';

/** Whether there are notifications, which the frame shows by dots, and whether any is unread. */
@Service()
export class NewNotifications {
  private readonly present = signal(false);
  private readonly unread = signal(false);
  readonly showSpot: Signal<boolean> = this.present.asReadonly();
  readonly hasUnread: Signal<boolean> = this.unread.asReadonly();

  constructor() {
    const services = inject(SectionServices);
    void inject(FirstPageService)
      .whole.then(() => services.get('notifications'))
      .then((service) =>
        service?.getNotifications().subscribe((list) => {
          this.present.set(!!list?.length);
          this.unread.set(!!list?.some(({ viewedMillis }) => !viewedMillis));
        }),
      );
  }
}
