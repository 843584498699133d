import { effect, inject, type Signal, untracked } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { SportDefinitionsService } from '../core/sports/sport-definitions.service';
import { sportInAddress } from '../core/sports/sport-in-address';
import { injectSport } from './signed-in';
import { SportChoiceService } from './sport-choice.service';

/**
 * Makes the sport in a section's address current each time the user comes to that address. A sport
 * that the user chooses later stays. `unknown` is the id for a name that no sport has.
 */
export function followSportOf<Params extends object>(
  params: Signal<Params>,
  nameIn: (params: Params) => string | undefined,
  unknown?: number,
): void {
  const choice = inject(SportChoiceService);
  const sport = injectSport();
  const sports = inject(SportDefinitionsService);
  const haveSports = toSignal(sports.didLoad, { initialValue: false });
  const take = (name: string | undefined) => {
    const { sportCodeId, subscriptionSportName } = sport();
    if (!name || name === subscriptionSportName) return;
    const wanted = sportInAddress(sports, name)?.sportCodeId ?? unknown;
    if (wanted !== undefined && wanted !== sportCodeId) void choice.setSport(wanted);
  };
  effect(() => {
    const name = nameIn(params());
    if (haveSports()) untracked(() => take(name));
  });
}
