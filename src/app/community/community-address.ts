import type { SportDefinition } from '../core/sports/sport-definition';
import type { SportDefinitionsService } from '../core/sports/sport-definitions.service';

/**
 * The sport that an address of the community names: the page writes its hyphenated name there, the
 * viewer its folder, and links that people type its name. An unknown one leads to the first sport.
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
