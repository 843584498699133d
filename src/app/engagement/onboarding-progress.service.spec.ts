import { TestBed } from '@angular/core/testing';
import { of, Subject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { UserAccountService } from '../account/user-account.service';
import { UserAttributesService } from '../account/user-attributes.service';
import { OnboardingProgressService } from './onboarding-progress.service';

const hockey = {
  drillsDirectory: 'Hockey',
  drillsBoast: '700+',
  plansBoast: '120+',
  fullSport: true,
};

it('keeps how far each user came apart, and knows when somebody has seen it all', async () => {
  const signingOut = new Subject<void>();
  const stored = { attributeId: 410_100, name: 'KvOnboardingSlideProgress', value: '3' };
  const setAttribute = vi.fn((name: string, value: string, attributeId?: number) =>
    of({ attribute: { name, value, attributeId: attributeId ?? 410_200 } }),
  );
  const attributes = { hasKvAttribute: () => of(undefined, [stored]), setAttribute };
  TestBed.configureTestingModule({
    providers: [
      { provide: UserAccountService, useValue: { signingOut } },
      { provide: UserAttributesService, useValue: attributes },
    ],
  });
  const progress = TestBed.inject(OnboardingProgressService);
  expect(progress.setDisplaySportName(hockey)).toHaveLength(6);
  await progress.readAttribute();
  progress.updateUserAttribute(7);
  expect(progress.card.value).toBe('show');
  signingOut.next();
  expect([progress.card.value, progress.getOnboardingProgressSlide()]).toEqual([undefined, 1]);
  progress.updateUserAttribute(8);
  expect(progress.card.value).toBe('hide');
  const name = 'KvOnboardingSlideProgress';
  expect(setAttribute.mock.calls).toEqual([
    [name, '7', 410_100],
    [name, 'end', undefined],
  ]);
});
