/*
 * Shows the drill library, from categories down to single drills, and then what can be done with
 * one drill. DrillPage provides the menu and its entries, and most steps begin at the same first
 * drill. Entries without an address reuse the drill or dialog already on the screen, as the report
 * of a comment does with the comments.
 */
import type { Page } from '@playwright/test';
import { DrillPage, FIRST_DRILL } from '../pages/drill.page.ts';
import { checkScreens, instead } from '../support/screens.ts';

const CATEGORY = '/app/drills/Hockey/passing-and-receiving';
const VIDEOS = '/app/drills/Swimming/front-crawl';
const staff = 'staff@kestrova.test';
/** The page is blank for a moment before the drill appears. */
const open = (page: Page) => new DrillPage(page).menuButton().waitFor();

checkScreens('the drills', [
  { name: 'categories', at: '/app/drills/Hockey' },
  { name: 'a category', at: CATEGORY },
  { name: 'an empty category', at: '/app/drills/Hockey/indoor-hockey' },
  { name: 'a drill that is gone', at: `${CATEGORY}/gone-H1.jsp` },
  { name: 'a video', at: `${VIDEOS}/catch-up-S28003.jsp`, open },
  { name: 'a drawing', at: `${VIDEOS}/three-five-seven-S28007.jsp`, open },
]);

/**
 * Turns the name of a menu entry into an open step, so the list below needs only the name.
 */
const use = (entry: string) => instead((page) => new DrillPage(page).use(entry));

checkScreens('a drill', [
  { name: 'the drill', at: FIRST_DRILL, open },
  {
    name: 'its menu',
    shows: 'Add to Clipboard',
    open: (page) => new DrillPage(page).menuButton().click(),
  },
  { name: 'sharing', shows: 'Open in a new tab', open: use('Share') },
  { name: 'rating', shows: 'Cancel', open: use('Rate Me') },
  { name: 'a question', at: FIRST_DRILL, open: use('Ask a Question') },
  { name: 'comments', shows: 'they beg for it', open: use('Comment') },
  {
    name: 'the report of a comment',
    shows: 'If you feel that this Comment',
    // Finds the comment by its text, which the previous entry has just brought up. Without the
    // open comments there is nothing to report.
    open: (page) => new DrillPage(page).commentOption('they beg for it', /Report/),
  },
  {
    name: 'a related drill',
    at: FIRST_DRILL,
    // The search stays inside the related drills, since cards may also stand elsewhere on the
    // page.
    open: (page) => page.locator('app-drills-related app-drill-card').first().click(),
  },
  {
    name: 'the options of staff',
    at: FIRST_DRILL,
    user: staff,
    open: (page) => new DrillPage(page).button('Staff options').click(),
  },
]);
