import { inject, Service, type Signal, signal } from '@angular/core';
import { FirstPageService } from '../../core/first-page.service';
import { SectionServices } from '../sections';

/** Whether there are notifications, which the frame shows by dots. */
@Service()
export class NewNotifications {
  private readonly present = signal(false);
  readonly showSpot: Signal<boolean> = this.present.asReadonly();

  constructor() {
    const services = inject(SectionServices);
    void inject(FirstPageService)
      .whole.then(() => services.get('notifications'))
      .then((service) =>
        service?.getNotifications().subscribe((list) => this.present.set(!!list?.length)),
      );
  }
}
