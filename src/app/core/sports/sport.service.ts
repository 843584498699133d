import { inject, Service } from '@angular/core';
import { BehaviorSubject, filter, firstValueFrom, take } from 'rxjs';
import type { SportDefinition } from './sport-definition';
import { SportDefinitionsService } from './sport-definitions.service';

/**
 * The current sport, which every section follows. What changes it on the user's behalf goes through
 * `UserAccountService.setSport`.
 */
@Service()
export class SportService {
  private readonly definitions = inject(SportDefinitionsService);
  private readonly current = new BehaviorSubject<Partial<SportDefinition>>({});
  /** The empty record until a sport is chosen. */
  readonly currentSport = this.current.asObservable();
  private sports: SportDefinition[] = [];

  constructor() {
    this.whenLoaded(() => (this.sports = this.definitions.sportDefinitions));
  }

  /** Chooses by id; an unknown id gives the first sport of the list. */
  nextCurrentSport(id: number): void {
    this.whenLoaded(() =>
      this.setCurrentSport(this.definitions.getSportDefById(id) ?? this.getSports()[0]),
    );
  }

  setCurrentSport(definition: SportDefinition | undefined): void {
    if (definition && definition.sportCodeId !== this.current.value.sportCodeId) {
      this.current.next(definition);
    }
  }

  getSports(): SportDefinition[] {
    return this.sports;
  }

  async getLoadedSports(): Promise<SportDefinition[]> {
    if (!this.sports.length) await firstValueFrom(this.definitions.didLoad.pipe(filter(Boolean)));
    return this.sports;
  }

  private whenLoaded(work: () => void): void {
    this.definitions.didLoad.pipe(filter(Boolean), take(1)).subscribe(work);
  }
}
