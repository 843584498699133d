import { inject, Service } from '@angular/core';
import { ENVIRONMENT } from '../core/environment';
import type { Person } from '../core/records/person';

/** An account that is only used for tests. */
export interface TestAccount {
  userName: string;
  password: string;
  name: string;
}

/** Sample values for the developers' pages. */
export interface DeveloperValues {
  /** Initial text in the field for the user name. */
  userName: string;
  testAccount?: TestAccount;
  /** Ids of a stored drawing and of a plan. */
  drawing: number;
  plan: number;
  sharedAddress: string;
  /** Page name to send to the analytics, and the person who checks that it arrives. */
  pageName: string;
  tester: string;
  /** Two records of the feed as JSON, separated by a comma. */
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

/**
 * Reads sample values from the deployment's `developer.json`, which most deployments don't have.
 */
@Service()
export class DeveloperValuesService {
  private readonly isProduction = inject(ENVIRONMENT).production;

  /**
   * Returns the sample values. Production builds never get the test account, because it has a
   * password.
   */
  async read(): Promise<DeveloperValues> {
    const given: Partial<DeveloperValues> = await fetch('developer.json')
      .then((reply) => (reply.ok ? reply.json() : {}))
      .catch(() => ({}));
    const { testAccount, ...values } = { ...DEFAULTS, ...given };
    return this.isProduction ? values : { ...values, testAccount };
  }
}

/** Parses the sample drills as JSON, so that no code in them can run. */
export function feedRecords(sampleFeed: string): { content: unknown }[] {
  try {
    return JSON.parse(`[${sampleFeed}]`);
  } catch {
    return [];
  }
}
