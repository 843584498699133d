/*
 * Takes the assistant through a greeting, a search, a reply about bad links and a failure. Only
 * the greeting has an address; the later entries go on asking in the same open chat, so they
 * depend on its being first.
 */
import type { Page } from '@playwright/test';
import { AssistantPage } from '../pages/assistant.page.ts';
import { checkScreens } from '../support/screens.ts';

/** Asks a question, and waits until the reply is complete. */
const asking = (question: string, reply?: string) => async (page: Page) => {
  const bot = new AssistantPage(page);
  await bot.ask(question);
  // Right after the question there may be no spinner yet, and the wait below would then end at
  // once. The reply's text rules that out.
  if (reply) await bot.lastReply.getByText(reply).waitFor();
  await bot.chat.locator('ion-spinner').waitFor({ state: 'detached' });
};

checkScreens('the assistant', [
  {
    name: 'the first greeting',
    at: '/app/home',
    menu: true,
    open: (page) => new AssistantPage(page).open(),
    shows: 'What are you coaching',
  },
  {
    name: 'a search and its results',
    shows: 'This is the best',
    open: asking('Some passing drills', 'This is the best'),
  },
  {
    name: 'links that lead nowhere',
    shows: 'You are right',
    open: asking('invent', 'You are right'),
  },
  {
    name: 'a failure',
    shows: 'something went wrong',
    open: asking('A page, please', 'something went wrong'),
  },
]);
