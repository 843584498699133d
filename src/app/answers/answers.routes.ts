import type { Routes } from '@angular/router';
import { AnswersMainComponent } from './home/answers-main.component';

/** All addresses of the section share one page, which isn't recreated when they change. */
export const answersRoutes: Routes = [
  {
    path: '',
    component: AnswersMainComponent,
    children: [
      { path: 'search/:index', children: [] },
      { path: 'open/:threadId', children: [] },
      { path: ':sportFolder/:answerCat/:fileName', children: [] },
      { path: ':sportName', children: [] },
    ],
  },
];
