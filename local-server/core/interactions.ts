import { collection } from '../store.ts';

/** What users did with content, oldest first. The trending feed uses it. */
export const interactions = collection<{
  sportCodeId: number;
  contentId: number;
  contentType: string;
}>('interactions', () => []);
