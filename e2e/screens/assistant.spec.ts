import type { Page } from '@playwright/test';
import { AssistantPage } from '../pages/assistant.page.ts';
import { checkScreens } from '../support/screens.ts';

/** Opens the chat, and asks something of it until the reply stands there. */
const asking = (question?: string, reply?: string) => async (page: Page) => {
  const bot = new AssistantPage(page);
  await bot.open();
  if (!question) return;
  await bot.ask(question);
  if (reply) await bot.lastReply.getByText(reply).waitFor();
  await bot.chat.locator('ion-spinner').waitFor({ state: 'detached' });
};

const coach = { at: '/app/home', user: 'coach@kestrova.test', menu: true };

checkScreens('the assistant', [
  { ...coach, name: 'the first greeting', open: asking(), shows: 'What are you coaching' },
  {
    ...coach,
    name: 'a search and its results',
    open: asking('Some passing drills', 'This is the best'),
  },
  { ...coach, name: 'links that lead nowhere', open: asking('invent', 'You are right') },
  { ...coach, name: 'a failure', open: asking('A page, please', 'something went wrong') },
]);
