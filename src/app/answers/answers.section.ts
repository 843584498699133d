import type { Section } from '../section';

export const answersSection: Section = {
  viewer: {
    slides: {
      QUESTION: () => import('./thread/answers.component').then((m) => m.AnswersComponent),
    },
  },
  item: {
    takers: {
      question: () => import('./about-item/draft-takers').then((m) => m.QuestionTaker),
      answer: () => import('./about-item/draft-takers').then((m) => m.AnswerTaker),
    },
    questions: () =>
      import('./about-item/drills-questions.component').then((m) => m.DrillsQuestionsComponent),
  },
};
