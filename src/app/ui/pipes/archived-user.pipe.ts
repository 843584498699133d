import { inject, Pipe, type PipeTransform } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { SportService } from '../../core/sports/sport.service';

/** Removed accounts are shown as a coach of the current sport: "Hockey Coach". */
@Pipe({ name: 'archivedUser' })
export class ArchivedUserPipe implements PipeTransform {
  private readonly sport = toSignal(inject(SportService).currentSport);

  transform(name: string | undefined): string {
    if (name !== 'Archived User') return name ?? '';
    return `${this.sport()?.sportName ?? ''} Coach`.trimStart();
  }
}
