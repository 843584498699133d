import { inject, Service } from '@angular/core';
import { ENVIRONMENT } from '../core/environment';
import type { Person } from '../core/records/person';

/** An account that exists for tests alone. */
export interface TestAccount {
  userName: string;
  password: string;
  name: string;
}

/** With what the developers' pages try the app. */
export interface DeveloperValues {
  /** Stands in the field for the user name. */
  userName: string;
  testAccount?: TestAccount;
  /** A stored drawing, and a plan. */
  drawing: number;
  plan: number;
  sharedAddress: string;
  /** Told to the analytics, and who looks for it there. */
  pageName: string;
  tester: string;
  /** Two records of the feed, written one after the other with a comma between. */
  sampleFeed: string;
  sampleUser?: Person;
  /** A category of the hockey library. */
  category: { catTitle: string; catFolder: string };
}

const DEFAULTS: DeveloperValues = {
  userName: '',
  drawing: 9_688_349,
  plan: 17_088_554,
  sharedAddress: 'https://corvane.test',
  pageName: '/developer-test',
  tester: 'Tobren',
  sampleFeed: '',
  category: { catTitle: "Tobren's Category", catFolder: 'Eliminating-a-Player' },
};

/** Reads what the deployment says in `developer.json`, beside its settings; most say nothing. */
@Service()
export class DeveloperValuesService {
  private readonly isProduction = inject(ENVIRONMENT).production;

  /** No build for users signs anybody in with a password that it was given. */
  async read(): Promise<DeveloperValues> {
    const given: Partial<DeveloperValues> = await fetch('developer.json')
      .then((reply) => (reply.ok ? reply.json() : {}))
      .catch(() => ({}));
    const { testAccount, ...values } = { ...DEFAULTS, ...given };
    return this.isProduction ? values : { ...values, testAccount };
  }
}

/** The sample drills: the text is read as data and never run. */
export function feedRecords(sampleFeed: string): { content: unknown }[] {
  try {
    return JSON.parse(`[${sampleFeed}]`);
  } catch {
    return [];
  }
}
