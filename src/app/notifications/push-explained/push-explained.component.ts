import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe } from '@ngx-translate/core';

/** Tells what notifications bring, before the system asks for the permission. */
@Component({
  selector: 'app-push-explained',
  imports: [IonContent, IonFooter, TranslatePipe],
  templateUrl: './push-explained.component.html',
  styleUrl: './push-explained.component.scss',
})
export class PushExplainedComponent {
  private readonly modals = inject(ModalController);

  protected close(): void {
    void this.modals.dismiss();
  }
}
