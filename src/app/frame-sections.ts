import type { FrameSections } from './frame/sections';

/*
 * What the frame opens and reads of the sections: a button or menu entry appears with the entry
 * that it needs. Each section adds its own here.
 */
export const frameSections: FrameSections = {
  pages: {
    notifications: () =>
      import('./notifications/notifications.component').then((m) => m.NotificationsComponent),
    changeSport: () =>
      import('./account/sports/change-sport.component').then((m) => m.ChangeSportComponent),
    studentProfiles: () =>
      import('./account/student/student-modal.component').then((m) => m.StudentModalComponent),
    clipboard: () =>
      import('./planner/clipboard/clipboard.component').then((m) => m.ClipboardComponent),
  },
  services: {
    notifications: () =>
      import('./notifications/notifications.service').then((m) => m.NotificationsService),
    clipboard: () => import('./planner/clipboard.service').then((m) => m.ClipboardService),
    drills: () => import('./drills/drills.service').then((m) => m.DrillsService),
    recentPlans: () => import('./planner/recent-plans.service').then((m) => m.RecentPlansService),
    search: () => import('./search/search.service').then((m) => m.SearchService),
  },
};
