import { Component } from '@angular/core';
import { IonNav } from '@ionic/angular/ion-nav';
import { GetFeedbackOneComponent } from './get-feedback-one.component';

/** Dialog that asks in two steps how the user likes the app. */
@Component({
  selector: 'app-get-feedback-nav',
  imports: [IonNav],
  template: `<ion-nav id="get-feedback-nav" [root]="root" />`,
  styleUrl: './get-feedback-dialog.scss',
})
export class GetFeedbackNavComponent {
  protected readonly root = GetFeedbackOneComponent;
}
