import type { Routes } from '@angular/router';
import { AnswersMainComponent } from './home/answers-main.component';

/** One page shows every address of the section, and stays when they change. */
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
