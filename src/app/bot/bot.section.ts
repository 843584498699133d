import type { Section } from '../section';

export const botSection: Section = {
  pages: {
    assistant: () => import('./chat/bot.component').then((m) => m.BotComponent),
    assistantIntro: () => import('./intro/bot-intro.component').then((m) => m.BotIntroComponent),
  },
};
