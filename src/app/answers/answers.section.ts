/*
 * Plugs the questions pages into the app: routes, a tab, a viewer slide and the parts for an
 * item's page. Three paths share one set of child routes, and the imports inside functions load
 * their code when first called.
 */
import type { Route } from '@angular/router';
import { authGuard } from '../account/auth.guard';
import type { Section } from '../section';

const answersAt = (path: string): Route => ({
  path,
  loadChildren: () => import('./answers.routes').then((m) => m.answersRoutes),
});

/**
 * The redirects must precede `answers`, because the router takes the first match. The longer one
 * comes first since "answers/Support" matches by prefix and would otherwise catch
 * "answers/Support/a/b" too.
 */
export const answersSection: Section = {
  tabRoutes: [
    // Questions about the app belong to the help centre, although their page names begin with
    // "answers".
    {
      path: 'answers/Support/:answerCat/:fileName',
      redirectTo: 'helpCenter/Support/:answerCat/:fileName',
    },
    { path: 'answers/Support', redirectTo: 'helpCenter' },
    answersAt('answers'),
    { ...answersAt('helpCenter'), data: { helpCenter: true } },
  ],
  routes: [{ ...answersAt('answer'), canActivate: [authGuard] }],
  tab: {
    name: 'answers',
    label: 'tabs.answers',
    icon: 'fas-comments-alt',
    quietIcon: 'fad-comments-alt',
    needs: 'answers',
  },
  viewer: {
    slides: {
      QUESTION: () => import('./thread/answers.component').then((m) => m.AnswersComponent),
    },
  },
  item: {
    addTargets: {
      question: () => import('./about-item/draft-targets').then((m) => m.QuestionTarget),
      answer: () => import('./about-item/draft-targets').then((m) => m.AnswerTarget),
    },
    questions: () =>
      import('./about-item/drills-questions.component').then((m) => m.DrillsQuestionsComponent),
  },
};
