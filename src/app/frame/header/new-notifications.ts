import { inject, Service, type Signal, signal } from '@angular/core';
import { SectionServices } from '../sections';

/** Whether there are notifications, as the dots of the frame show it. */
@Service()
export class NewNotifications {
  private readonly present = signal(false);
  readonly showSpot: Signal<boolean> = this.present.asReadonly();

  constructor() {
    void inject(SectionServices)
      .get('notifications')
      .then((service) =>
        service?.getNotifications().subscribe((list) => this.present.set(!!list?.length)),
      );
  }
}
