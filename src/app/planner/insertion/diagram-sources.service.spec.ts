import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import { SportChoiceService } from '../../account/sport-choice.service';
import { SportDefinitionsService } from '../../core/sports/sport-definitions.service';
import { SearchLauncher } from '../../frame/tabs/search-box/search-launcher.service';
import { FabService } from '../../ui/fab.service';
import { OverlayService } from '../../ui/modal/overlay.service';
import { StepsBackService } from '../../ui/steps-back.service';
import { DiagramSourcesService } from './diagram-sources.service';

it.each([
  ['with a library', { fullSport: true, isLeft: true, isSwitched: true }],
  ['without a library', { fullSport: false, isLeft: true, isSwitched: false }],
  ['whose coach stays on the page', { fullSport: true, isLeft: false, isSwitched: false }],
])('looks for drills of the sport of a plan %s', async (_, { fullSport, isLeft, isSwitched }) => {
  const setSport = vi.fn();
  const search = vi.fn();
  const findSport = async () => ({ sportCodeId: 1001, fullSport });
  TestBed.configureTestingModule({
    providers: [
      { provide: FabService, useValue: { setVisilibility: () => undefined } },
      { provide: OverlayService, useValue: {} },
      { provide: SearchLauncher, useValue: { search } },
      { provide: SportChoiceService, useValue: { setSport } },
      { provide: SportDefinitionsService, useValue: { findSport } },
      { provide: StepsBackService, useValue: { putAway: async () => isLeft } },
    ],
  });
  await TestBed.inject(DiagramSourcesService).goTo('search', 1001);
  expect(setSport.mock.calls).toEqual(isSwitched ? [[1001]] : []);
  expect(search).toHaveBeenCalledTimes(isLeft ? 1 : 0);
});
