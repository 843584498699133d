import { Component } from '@angular/core';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';

/** Holds the signed-in sections. */
@Component({
  selector: 'app-tabs-outlet',
  imports: [IonRouterOutlet],
  template: `<ion-router-outlet />`,
})
export class TabsOutletPage {}
