import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { IonContent, NavController } from '@ionic/angular';
import { PageMessageComponent } from '../shared/components/page-message.component';

/** Stands where a section is still to come. */
@Component({
  selector: 'app-section-placeholder',
  imports: [IonContent, PageMessageComponent],
  template: `
    <ion-content>
      <app-page-message
        [heading]="(data().section ?? 'This page') + ' is still to come'"
        text="The drills library is open: find your next drill there."
        button="Go to Drills"
        (pressed)="openDrills()"
      />
    </ion-content>
  `,
})
export class SectionPlaceholderComponent {
  private readonly nav = inject(NavController);
  protected readonly data = toSignal(inject(ActivatedRoute).data, {
    initialValue: {} as { section?: string },
  });

  protected openDrills(): void {
    void this.nav.navigateRoot('/app/drills');
  }
}
