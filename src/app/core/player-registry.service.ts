import { Service } from '@angular/core';

/** The parts of a player, of any kind, that other code controls. */
export interface ActivePlayer {
  unique: string;
  playing: boolean;
  muted: boolean;
  pause(): unknown;
}

/** Lists all players on the pages, so that whatever covers them can pause them. */
@Service()
export class PlayerRegistryService {
  readonly activePlayers: ActivePlayer[] = [];

  addPlayer(player: ActivePlayer): void {
    this.activePlayers.push(player);
  }

  removePlayer({ unique }: Pick<ActivePlayer, 'unique'>): void {
    const others = this.activePlayers.filter((player) => player.unique !== unique);
    this.activePlayers.splice(0, Infinity, ...others);
  }

  pauseCurent(): void {
    for (const player of this.activePlayers) if (player.playing) player.pause();
  }

  lastPlayerMuted(): boolean {
    return this.activePlayers.at(-1)?.muted ?? true;
  }
}
