/** The drills that the user looked at last, for pages of other sections. */
export { RecentDrillsSliderComponent } from './recent/recent-drills-slider.component';
