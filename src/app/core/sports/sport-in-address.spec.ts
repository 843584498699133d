/*
 * Checks which sport a name in an address leads to, using three fixed sports and the real lookup
 * methods.
 */
import { expect, it } from 'vitest';
import type { SportDefinition } from './sport-definition';
import { SportDefinitionsService } from './sport-definitions.service';
import { sportInAddress } from './sport-in-address';

/**
 * Built from the prototype so that the constructor, which requests the list, does not run; the
 * lookups need only `sportDefinitions`.
 */
const sports: SportDefinitionsService = Object.assign(
  Object.create(SportDefinitionsService.prototype),
  {
    sportDefinitions: [
      {
        sportCodeId: 1,
        sportName: 'Hockey',
        subscriptionSportName: 'Hockey',
        drillsDirectory: 'Hockey',
      },
      {
        sportCodeId: 2,
        sportName: 'Ice Hockey',
        subscriptionSportName: 'Ice Hockey',
        sportNameHypenated: 'Ice-Hockey',
        drillsDirectory: 'iceHockey',
      },
      {
        sportCodeId: 3,
        sportName: 'Small Games',
        subscriptionSportName: 'Games',
        drillsDirectory: 'ssg',
      },
    ] as SportDefinition[],
  },
);

// 'Ice-Hockey' is found only by the hyphenated name, and 'Small Games' only by `sportName`,
// because its folder and subscription name differ.
it.each([
  ['iceHockey', 2],
  ['Ice Hockey', 2],
  ['Ice-Hockey', 2],
  ['Small Games', 3],
  ['Hockey', 1],
  ['hurling', undefined],
])('finds the sport of "%s" in an address', (name, id) => {
  expect(sportInAddress(sports, name)?.sportCodeId).toBe(id);
});
