import { inject, Service } from '@angular/core';
import { BehaviorSubject, filter, firstValueFrom, take } from 'rxjs';
import type { SportDefinition } from './sport-definition';
import { SportDefinitionsService } from './sport-definitions.service';

/**
 * The current sport, which every section follows. To change it for the user, call
 * `UserAccountService.setSport`.
 */
@Service()
export class SportService {
  private readonly definitions = inject(SportDefinitionsService);
  private readonly current = new BehaviorSubject<Partial<SportDefinition>>({});
  /** Empty until a sport is chosen. */
  readonly currentSport = this.current.asObservable();
  private sports: SportDefinition[] = [];

  constructor() {
    this.whenLoaded(() => (this.sports = this.definitions.sportDefinitions));
  }

  /** Chooses a sport by its id. An unknown id chooses the first sport of the list. */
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
