import type { SportDefinition } from '../core/sports/sport-definition';
import type { SportDefinitionsService } from '../core/sports/sport-definitions.service';

/**
 * Returns the sport named in an address. This page uses the hyphenated name, the viewer the folder,
 * and people who type a link the plain name. An unknown name leads to the first sport.
 */
export function communitySport(
  sports: SportDefinitionsService,
  name: string,
): SportDefinition | undefined {
  const all = sports.getAllSports();
  return (
    sports.getSportDefByName(name) ??
    all.find(({ sportNameHypenated }) => sportNameHypenated === name) ??
    sports.getSportByFolderName(name) ??
    all[0]
  );
}
