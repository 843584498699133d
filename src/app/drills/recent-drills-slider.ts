/** Exported for pages of other sections. */
export { RecentDrillsSliderComponent } from './recent/recent-drills-slider.component';
