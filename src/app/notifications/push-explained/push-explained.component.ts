import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { TranslatePipe } from '@ngx-translate/core';
import { injectClose } from '../../ui/modal/own-overlay';

/** Explains what notifications are for, before the system asks for the permission. */
@Component({
  selector: 'app-push-explained',
  imports: [IonContent, IonFooter, TranslatePipe],
  templateUrl: './push-explained.component.html',
  styleUrl: './push-explained.component.scss',
})
export class PushExplainedComponent {
  protected readonly close = injectClose();
}
