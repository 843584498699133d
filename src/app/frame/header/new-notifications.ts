/*
 * Turns the stream of notifications into one signal that tells whether something is unread. The
 * service is requested after the promise of FirstPageService has resolved, and the signal stays
 * false until a list arrives.
 */
import { inject, Service, type Signal, signal } from '@angular/core';
import { FirstPageService } from '../../core/first-page.service';
import { loadWithRetry } from '../../core/load-when-wanted';
import { SectionServices } from '../sections';

/** Whether there are unread notifications, which the frame shows by dots. */
@Service()
export class NewNotifications {
  private readonly unread = signal(false);
  readonly hasUnread: Signal<boolean> = this.unread.asReadonly();

  constructor() {
    const services = inject(SectionServices);
    void inject(FirstPageService)
      .whole.then(() => loadWithRetry(() => services.get('notifications')))
      .then((service) =>
        service?.getNotifications().subscribe((list) => {
          // One entry whose viewedMillis is missing or 0 is enough; an empty or missing list gives
          // false.
          this.unread.set(!!list?.some(({ viewedMillis }) => !viewedMillis));
        }),
      );
  }
}
