import { inject, Service, type Type } from '@angular/core';
import { PlayerRegistryService } from '../../core/player-registry.service';

/** Opens pages over the current one, stacked in the one modal of related content. */
@Service()
export class RelatedNavModalService {
  private readonly players = inject(PlayerRegistryService);

  async show(_page: Type<unknown>, _inputs?: Record<string, unknown>): Promise<void> {
    this.players.pauseCurent();
  }
}
