/** What the pages of drills have in common with those of user-made items. */
export { DrillsDescriptionComponent } from './drill-page/description/drills-description.component';
export { whenNeverDone } from './drill-page/first-time';
export { InteractionButtonComponent } from './drill-page/interaction/interaction-button.component';
export { PageBarComponent } from './drill-page/page-bar/page-bar.component';
export { PageMenusService } from './drill-page/page-menus.service';
export { DrillsQuestionsComponent } from './drill-page/questions/drills-questions.component';
export { DrillsRelatedComponent } from './drill-page/related/drills-related.component';
export { WaitingDraftsService } from './drill-page/waiting-drafts.service';
