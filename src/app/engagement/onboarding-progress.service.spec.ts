/*
 * Tests how slide progress is saved, confirmed and read back, with stubs in place of the attribute
 * store and the translations. Both tests load the attribute before they save, in the order that
 * lets the service reuse an existing attribute's id.
 */
import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { NEVER, of } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { UserAttributesService } from '../account/user-attributes.service';
import { OnboardingProgressService } from './onboarding-progress.service';

const hockey = {
  drillsDirectory: 'Hockey',
  drillsBoast: '700+',
  plansBoast: '120+',
  fullSport: true,
};

const name = 'KvOnboardingSlideProgress';

/**
 * The sport has to be set first, because the service recognises the end by its slide count: six
 * for this sport plus two fixed ones make 8.
 */
function progressWith(attributes: object): OnboardingProgressService {
  TestBed.configureTestingModule({
    providers: [
      { provide: UserAttributesService, useValue: attributes },
      { provide: TranslateService, useValue: { instant: (key: string) => key } },
    ],
  });
  const progress = TestBed.inject(OnboardingProgressService);
  progress.setDisplaySportName(hockey);
  return progress;
}

it('saves the slide that the user has reached, and hides the card after the last one', async () => {
  const stored = { attributeId: 410_100, name, value: '3' };
  // Echoes what was saved. A call without an id would get 410_200, so seeing 410_100 twice below
  // shows that the stored id was reused.
  const setAttribute = vi.fn((name: string, value: string, attributeId?: number) =>
    of({ attribute: { name, value, attributeId: attributeId ?? 410_200 } }),
  );
  const attributes = { hasKvAttribute: () => of(undefined, [stored]), setAttribute };
  const progress = progressWith(attributes);
  await progress.readAttribute();
  progress.updateUserAttribute(7);
  expect(progress.card.value).toBe('show');
  progress.updateUserAttribute(8);
  expect(progress.card.value).toBe('hide');
  expect(setAttribute.mock.calls).toEqual([
    [name, '7', 410_100],
    [name, 'end', 410_100],
  ]);
});

it("sends unsaved progress again, and doesn't treat the user as new until it is saved", async () => {
  // The first save is never confirmed, so its value stays pending until the next read sends it
  // again.
  const setAttribute = vi
    .fn((_: string, value: string) => of({ attribute: { name, value, attributeId: 410_200 } }))
    .mockReturnValueOnce(NEVER as never);
  const progress = progressWith({ hasKvAttribute: () => of('none found'), setAttribute });
  expect(await progress.readAttribute()).toBe('none found');
  progress.updateUserAttribute(8);
  expect(await progress.readAttribute()).toEqual({ value: 'end' });
  expect(setAttribute).toHaveBeenCalledTimes(2);
  // The second save was confirmed at once, so the store's own answer counts again.
  expect(await progress.readAttribute()).toBe('none found');
});
