import { Component, computed, effect, inject, input, signal, untracked } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TextDraftsService } from '../../account/text-drafts.service';
import { loadWhenWanted } from '../../core/load-when-wanted';
import { SETTINGS } from '../../core/settings';
import { IconComponent } from '../../ui/icon/icon.component';
import { AnchorMePipe } from '../../ui/pipes/anchor-me.pipe';
import { CleanTextPipe } from '../../ui/pipes/clean-text.pipe';
import { BIO_DRAFT_KEY, bioOf, contactLink, type PersonProfile, statusOf } from '../person-profile';
import { EditBioComponent } from './edit-bio.component';

/** A person's bio, with a note if they are available for work. */
@Component({
  selector: 'app-bio',
  imports: [AnchorMePipe, CleanTextPipe, EditBioComponent, IconComponent, TranslatePipe],
  templateUrl: './bio.component.html',
  styleUrl: './bio.component.scss',
})
export class BioComponent {
  readonly profile = input.required<PersonProfile>();
  readonly canEdit = input(false);

  private readonly office = inject(SETTINGS).coachContactAddress;
  protected readonly account = computed(() => this.profile().userAccount);
  protected readonly about = computed(() => bioOf(this.account()));
  protected readonly isAvailable = computed(() => !!statusOf(this.account()).availableForWork);
  protected readonly mail = computed(() => contactLink(this.office, this.account() ?? {}));
  protected readonly bioOpen = signal(false);
  protected readonly editTextMode = signal(false);
  /** Whether the user opened the editor. It takes the focus only then. */
  protected readonly hasAsked = signal(false);
  /** Loads the editor only when it is needed, because its library is large. */
  protected readonly hasEditor = loadWhenWanted(
    () => import('./edit-bio.component'),
    this.editTextMode,
  );

  constructor() {
    const textDrafts = inject(TextDraftsService);
    effect(() => {
      // If the bio could not be saved last time, open the editor with it again.
      if (this.canEdit() && textDrafts.owner() && untracked(() => textDrafts.read(BIO_DRAFT_KEY)))
        this.editTextMode.set(true);
    });
  }

  protected edit(): void {
    this.hasAsked.set(true);
    this.editTextMode.set(true);
  }
}
