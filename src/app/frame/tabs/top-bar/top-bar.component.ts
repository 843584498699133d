import { Component } from '@angular/core';
import { ProfileMenuButtonComponent } from '../../header/profile-menu-button.component';
import { SportIndicatorComponent } from '../../header/sport-indicator.component';
import { injectUser } from '../../signed-in';

/** The bar above the sections on wide windows. */
@Component({
  selector: 'app-top-bar',
  imports: [ProfileMenuButtonComponent, SportIndicatorComponent],
  templateUrl: './top-bar.component.html',
  styleUrl: './top-bar.component.scss',
})
export class TopBarComponent {
  protected readonly loggedInUser = injectUser();
}
