/*
 * Checks the sentence built for three accounts and a club, character by character, and the empty
 * result when there are no accounts.
 */
import { expect, it } from 'vitest';
import { competitionText, plainText } from './competition-text';

it('names the accounts for the sport, and the club as the user typed it', () => {
  const paragraphs = competitionText(['own', 'partner', 'maker'], '@a<b> & c');
  expect(plainText(paragraphs)).toBe(
    'WIN an Orvel camera for the club! All you need to do is follow @own, @partner and @maker on Instagram. Then tag @@a<b> & c in the @own pre-season posts!',
  );
  // Own is bold twice; partner, maker and the club once each.
  expect(paragraphs.flat().filter(({ bold }) => bold)).toHaveLength(5);
  expect(plainText(competitionText(undefined, 'club'))).toBe('');
});
