import { collection } from '../store.ts';

/** What people did with content, for the trending feed: the latest last. */
export const interactions = collection<{
  sportCodeId: number;
  contentId: number;
  contentType: string;
}>('interactions', () => []);
