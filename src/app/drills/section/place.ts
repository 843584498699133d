import type { SportDefinition } from '../../core/sports/sport-definition';
import type { SportDefinitionsService } from '../../core/sports/sport-definitions.service';

/** What an address names of the library: a sport's folder, a category's, and a drill's page. */
export interface DrillsPlace {
  sportName?: string;
  catHypenated?: string;
  fileName?: string;
}

/**
 * The sport that an address names: by its folder, as links of this section do, by any of its names,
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
