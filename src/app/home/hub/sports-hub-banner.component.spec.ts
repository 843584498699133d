/*
 * Drives the banner through its rendered select element, with the settings, the sections and the
 * group tools replaced by stubs. The first test covers the switch from the organisation to a group
 * of the user's own, the second the order in which groups are handed to the tools.
 */
import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import { defaultSettings, SETTINGS } from '../../core/settings';
import { GroupToolsService } from '../../frame/group-tools.service';
import { SectionServices } from '../../frame/sections';
import { SportsHubBannerComponent } from './sports-hub-banner.component';

it('lets a member of the organisation choose the first group', async () => {
  const settings = defaultSettings('http://host');
  settings.organisationHub = { title: 'Schools', groupIcon: '/s.svg', voucherCode: 'schools' };
  TestBed.configureTestingModule({
    providers: [
      { provide: SETTINGS, useValue: settings },
      { provide: SectionServices, useValue: { get: async () => ({ isFenk: () => true }) } },
      { provide: GroupToolsService, useValue: {} },
    ],
  });
  const banner = TestBed.createComponent(SportsHubBannerComponent);
  const voucherGroups = ['School', 'Club'].map((title) => ({ title, groupIcon: '/a.svg' }));
  banner.componentRef.setInput('currentUser', { voucherGroups });
  banner.componentRef.setInput('currentSport', { sportNameHypenated: 'hockey' });
  // The organisation replaces the first group only after the promise for the section has resolved,
  // so the text is polled.
  await expect.poll(() => banner.nativeElement.textContent).toContain('Schools');

  const choice: HTMLSelectElement = banner.nativeElement.querySelector('select');
  expect(choice.selectedOptions[0].text).toBe('Schools');
  // Index 0 is the user's own first group, School. The organisation is not among `voucherGroups`,
  // so it has no index there.
  choice.selectedIndex = 0;
  choice.dispatchEvent(new Event('change'));
  await banner.whenStable();
  expect(banner.nativeElement.querySelector('label span').textContent).toBe('School');
  expect(choice.options).toHaveLength(2);
});

it('opens the tools with the shown group first, even if it has no picture', async () => {
  const open = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      { provide: SETTINGS, useValue: defaultSettings('http://host') },
      { provide: SectionServices, useValue: { get: async () => undefined } },
      { provide: GroupToolsService, useValue: { isAvailable: true, open } },
    ],
  });
  const banner = TestBed.createComponent(SportsHubBannerComponent);
  // League has no picture, so `managedGroups` leaves it out, yet it can be chosen because a choice
  // counts in the full list of groups.
  const [club, juniors, league] = [
    { title: 'Club', groupIcon: '/a.svg', voucherAdmin: true },
    { title: 'Juniors', groupIcon: '/b.svg', voucherAdmin: true },
    { title: 'League', voucherAdmin: true },
  ];
  banner.componentRef.setInput('currentUser', { voucherGroups: [club, juniors, league] });
  banner.componentRef.setInput('currentSport', { sportNameHypenated: 'hockey' });
  await banner.whenStable();
  const choice: HTMLSelectElement = banner.nativeElement.querySelector('select');
  // At index 1, Juniors moves to the front and is not repeated, which leaves Club. At index 2,
  // League is put before the two managed groups, which keep their order.
  for (const [index, shown] of [
    [1, [juniors, club]],
    [2, [league, club, juniors]],
  ] as const) {
    choice.selectedIndex = index;
    choice.dispatchEvent(new Event('change'));
    await banner.whenStable();
    banner.nativeElement.querySelector('[aria-label="Group management"]').click();
    expect(open).toHaveBeenLastCalledWith(shown);
  }
});
