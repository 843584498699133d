import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { ApiService } from '../../../core/api.service';
import { hasValues } from '../../../core/compare';
import { sendAndConfirm, failureMessage } from '../../../core/http/send-and-confirm';
import { LoadingOverlayService } from '../../../core/loading-overlay.service';
import { ToastService } from '../../../core/toast.service';
import { IconComponent } from '../../../ui/icon/icon.component';
import { ModalBarComponent } from '../../../ui/modal/modal-bar.component';
import { injectClose } from '../../../ui/modal/own-overlay';
import { ForumPostsService } from '../forum-posts.service';

/** A category of one sport's forum. */
export interface SportCategoryLanguage {
  id: number;
  sportLanguage: { languageName: string };
  categoryLanguage: { languageName: string };
}

const ERROR_MESSAGE = 'Sorry there was an error, please refresh and try again...';

/** Moves a question to another sport or category. */
@Component({
  selector: 'app-change-sport-category',
  imports: [IconComponent, ModalBarComponent],
  template: `
    <app-modal-bar heading="Answer Sport and Category Changer" (closed)="close()" />
    <main>
      <label for="sport-category">Sport and category</label>
      <div class="box">
        <select id="sport-category" #choice (change)="chosen.set(+choice.value)">
          <option value="0" disabled selected>Please select</option>
          @for (entry of sportCategoryLanguages(); track entry.id) {
            <option [value]="entry.id">
              {{ entry.sportLanguage.languageName }} : : {{ entry.categoryLanguage.languageName }}
            </option>
          }
        </select>
        <app-icon name="far-chevron-down" />
      </div>
      <p>Currently: {{ current().sport }} -> {{ current().category }}</p>
      <p role="status">{{ status() }}</p>
    </main>
    <footer>
      <button type="button" class="wide-button" (click)="close()">Cancel</button>
      <button
        type="button"
        class="wide-button main"
        [disabled]="!chosen()"
        (click)="saveChanges(chosen())"
      >
        Save Changes
      </button>
    </footer>
  `,
  styleUrls: ['../../../ui/fields/field-box.scss', './change-sport-category.component.scss'],
})
export class ChangeSportCategoryComponent {
  private readonly api = inject(ApiService);
  private readonly loading = inject(LoadingOverlayService);
  private readonly posts = inject(ForumPostsService);
  private readonly toasts = inject(ToastService);
  protected readonly close = injectClose();

  readonly threadId = input.required<number>();
  readonly sportName = input<string>();
  readonly categoryName = input<string>();
  readonly sportCategoryLanguages = input<SportCategoryLanguage[]>([]);

  protected readonly chosen = signal(0);
  protected readonly status = signal('');
  private readonly named = computed(() => ({
    sport: this.sportName(),
    category: this.categoryName(),
  }));
  protected readonly current = linkedSignal(() => this.named());

  protected async saveChanges(id: number): Promise<void> {
    const entry = this.sportCategoryLanguages().find((one) => one.id === id);
    if (!entry) return;
    const { languageName: sport } = entry.sportLanguage;
    const { languageName: category } = entry.categoryLanguage;
    this.status.set('');
    const query = { tId: this.threadId(), fsclId: id, forward: 'ajax' };
    const request = this.api.getKvText('drills/AnswersForum/ChangeCategory.do', query);
    try {
      const moved = { sportName: sport, categoryName: category };
      const find = async () => hasValues(await this.posts.read(this.threadId()), moved);
      await this.loading.during(() => sendAndConfirm(request, { refusal: /error\.jsp/, find }));
    } catch (error) {
      void this.toasts.presentToast(failureMessage(error, ERROR_MESSAGE, 'the question was moved'));
      return;
    }
    this.status.set('All good, saved!!');
    this.current.set({ sport, category });
  }
}
