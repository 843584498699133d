import type { SportDefinition } from './sport-definition';
import type { SportDefinitionsService } from './sport-definitions.service';

/**
 * Finds the sport that an address names: by its folder, as in links of the library, by one of its
 * names, or by the hyphenated name, as in links to tabs.
 */
export function sportInAddress(
  sports: SportDefinitionsService,
  name: string,
): SportDefinition | undefined {
  return (
    sports.getSportByFolderName(name) ??
    sports.getSportDefByName(name) ??
    sports.getAllSports().find(({ sportNameHypenated }) => sportNameHypenated === name)
  );
}
