import { Service } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { PopoverController } from '@ionic/angular/popover-controller';
import { BehaviorSubject, of } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { UserAccountService } from '../../account/user-account.service';
import { UserAttributesService } from '../../account/user-attributes.service';
import { type BotQuestion, FRAME_SECTIONS } from '../sections';
import { AssistantLauncher } from './assistant-launcher.service';

const DAY = 86_400_000;
const sport = { sportName: 'Hockey', hasAIBot: true };

class Chat {}

@Service()
class Searches {
  static readonly questions = new BehaviorSubject<BotQuestion>('');
  readonly botInstructions = Searches.questions;
}

function launcher(attributes: Record<string, { edited: number }[]> = {}, isStudentUser = false) {
  const user = { user: { userAccountId: 1, isStudentUser } };
  const closed = async () => ({});
  const layer = { present: async () => {}, onWillDismiss: closed, onDidDismiss: closed };
  const create = vi.fn(async () => layer);
  const getTop = async () => document.querySelector('ion-modal') ?? undefined;
  TestBed.configureTestingModule({
    providers: [
      {
        provide: UserAccountService,
        useValue: {
          loggedInUser: new BehaviorSubject(user),
          currentUser: () => user,
          sportService: { currentSport: new BehaviorSubject(sport) },
        },
      },
      {
        provide: UserAttributesService,
        useValue: {
          hasKvAttribute: (name: string) => of(undefined, attributes[name] ?? 'none found'),
        },
      },
      { provide: ModalController, useValue: { create, getTop } },
      { provide: PopoverController, useValue: {} },
      {
        provide: FRAME_SECTIONS,
        useValue: {
          pages: { assistant: async () => Chat, assistantIntro: async () => Chat },
          services: { recentSearches: async () => Searches },
        },
      },
    ],
  });
  return { launcher: TestBed.inject(AssistantLauncher), create };
}

interface Introduction {
  name: string;
  used?: boolean;
  watchedDaysAgo?: number;
  isStudent?: boolean;
  due: boolean;
}

it.each<Introduction>([
  { name: 'never used, never introduced', due: true },
  { name: 'used', used: true, due: false },
  { name: 'introduced 6 days ago', watchedDaysAgo: 6, due: false },
  { name: 'introduced 8 days ago', watchedDaysAgo: 8, due: true },
  { name: 'a pupil', isStudent: true, due: false },
])("decides whether the assistant's introduction is due, $name: $due", async (test) => {
  const { used, watchedDaysAgo, isStudent } = test;
  const { launcher: bot } = launcher(
    {
      ...(used && { usedHockeyBot: [{ edited: 0 }] }),
      ...(watchedDaysAgo && {
        botHockeyIntroWatched: [{ edited: Date.now() - watchedDaysAgo * DAY }],
      }),
    },
    isStudent,
  );
  expect(await bot.isIntroDue(sport)).toBe(test.due);
});

it('opens the chat once for each question', async () => {
  const { launcher: bot, create } = launcher();
  Searches.questions.next('How do I teach the drag flick?');
  await bot.followQuestions();
  await expect.poll(() => create).toHaveBeenCalledOnce();
  const [options] = create.mock.calls[0] as unknown as [{ componentProps: object }];
  const asked = { botQuestion: 'How do I teach the drag flick?', sport };
  expect(options.componentProps).toMatchObject(asked);
  expect(Searches.questions.value).toBe('');

  const netball = { sportName: 'Netball' };
  Searches.questions.next({ question: 'Who may shoot?', sport: netball });
  await expect.poll(() => create).toHaveBeenCalledTimes(2);
  const [other] = create.mock.lastCall as unknown as [{ componentProps: object }];
  expect(other.componentProps).toMatchObject({ botQuestion: 'Who may shoot?', sport: netball });
});

it('closes the related items below the chat, because its results open in their dialog', async () => {
  const below = document.createElement('ion-modal');
  below.className = 'relatedModal';
  const dismiss = vi.fn(async () => {
    below.remove();
    return true;
  });
  document.body.append(Object.assign(below, { dismiss }));
  await launcher().launcher.openBot();
  expect(below.isConnected).toBe(false);
});
