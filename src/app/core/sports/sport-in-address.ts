import type { SportDefinition } from './sport-definition';
import type { SportDefinitionsService } from './sport-definitions.service';

/**
 * The sport that an address names: by its folder, as links of the library do, by any of its names,
 * or by the hyphenated one that the tabs use.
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
