/*
 * Visits the forum as readers and staff see it: its lists, questions with and without answers, the
 * reply form and the help centre. Most entries load an address of their own, but the whole list is
 * opened from the forum's front page, which must come just before it.
 */
import type { Page } from '@playwright/test';
import { checkScreens } from '../support/screens.ts';

/**
 * Makes an open step that presses the first button whose name fits. A string also fits as a part
 * of a longer name.
 */
const press = (name: string | RegExp) => (page: Page) =>
  page.getByRole('button', { name }).first().click();

checkScreens('answers', [
  { name: 'the forum', at: '/app/answers', shows: 'UNANSWERED' },
  { name: 'a whole list', shows: 'Newest questions', open: press('View All: Newest') },
  { name: 'a question with answers', at: '/app/answers/open/52005', shows: 'Top Answer' },
  { name: 'a question without answers', at: '/app/answers/open/52009', shows: 'No answers' },
  {
    name: 'writing an answer',
    at: '/app/answers/open/52001',
    open: (page) => page.getByRole('button', { name: 'Reply', exact: true }).last().click(),
  },
  {
    name: 'watching a question',
    at: '/app/answers/open/52007',
    open: press('Watch this question'),
  },
  { name: 'the help centre', at: '/app/helpCenter', shows: 'GETTING STARTED' },
  {
    name: 'the forum for staff',
    at: '/app/answers',
    user: 'staff@kestrova.test',
    open: press('Options for staff'),
  },
]);
