/*
 * Walks through the places where people write in the forum: questions, answers, scores, staff
 * corrections and the entry for a video. The steps go through WritingPage where it offers the
 * control, and through plain button names elsewhere. Some entries start afresh at an address,
 * while others continue from the dialog or menu that the previous entry left open, so they can't
 * be moved on their own.
 */
import type { Page } from '@playwright/test';
import { WritingPage } from '../pages/writing.page.ts';
import { checkScreens } from '../support/screens.ts';

const STAFF = 'staff@kestrova.test';
const THREAD = '/app/answers/open/52000';
/**
 * Only the start is fixed, so the pattern fits whatever follows these words in the label.
 */
const QUESTION = /^Options for the question/;

/**
 * Ends only when the field for the question is there, so the screen isn't judged while the form is
 * still opening.
 */
const ask = async (page: Page) => {
  await page.getByRole('button', { name: 'ASK A QUESTION' }).first().click();
  await new WritingPage(page).ask.waitFor();
};

/**
 * Takes the menu entry first and the page later, which gives the shape that an entry's open step
 * needs.
 */
const choose = (entry: string) => (page: Page) => new WritingPage(page).choose(QUESTION, entry);

checkScreens('what people write in the forum', [
  { name: 'a new question', at: '/app/answers', open: ask },
  {
    name: 'where an attachment comes from',
    open: (page) => page.getByRole('button', { name: 'Add Attachment / Video' }).click(),
    shows: 'Insert diagram or drill',
  },
  {
    name: 'an answer that is too short',
    at: THREAD,
    // "Yes" has 3 characters, well under the 10 that the message names.
    open: async (page) => {
      const writer = new WritingPage(page);
      await writer.reply();
      await writer.answerText.fill('Yes');
    },
    shows: 'Answer must be longer than 10 characters',
  },
  {
    name: 'the stars of a top answer',
    at: THREAD,
    user: 'jonas@kestrova.test',
    open: (page) =>
      new WritingPage(page).thread.getByRole('button', { name: 'Top answer' }).first().click(),
    shows: 'Please give this answer a score',
  },
  {
    name: 'the menu of staff',
    at: THREAD,
    user: STAFF,
    open: (page) => new WritingPage(page).thread.getByRole('button', { name: QUESTION }).click(),
    shows: 'Admin Only',
  },
  {
    name: 'a text in correction',
    shows: 'Toggle HTML',
    // Needs the staff menu from the entry before, and looks for Edit inside that menu alone.
    open: (page) =>
      page.locator('app-answers-options').getByRole('button', { name: 'Edit' }).click(),
  },
  {
    name: 'a formatted text in correction',
    shows: 'Toggle HTML',
    open: async (page) => {
      // The text must already be in correction. The Bold button then tells that the formatted
      // editor has appeared.
      await page.getByRole('button', { name: 'Toggle HTML' }).click();
      await page.getByRole('button', { name: 'Bold' }).waitFor();
    },
  },
  {
    name: 'moving a question to another category',
    at: THREAD,
    user: STAFF,
    open: choose('Change Sport / Category'),
    shows: 'Currently:',
  },
  {
    name: 'adding a video from YouTube',
    at: '/app/home',
    menu: true,
    open: async (page) => {
      await page.getByRole('button', { name: 'Create', exact: true }).click();
      await page.getByRole('button', { name: 'Insert YouTube' }).click();
    },
    shows: 'Paste video URL from YouTube',
  },
]);
