import { inject, Service } from '@angular/core';
import { firstValueFrom, timeout } from 'rxjs';
import { ApiService } from '../../core/api.service';
import { saysNoRole } from '../../core/http/lost-session';
import { LoadingOverlayService } from '../../core/loading-overlay.service';
import { readJson } from '../../core/read-json';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import { DrawingQuestionsService } from '../editor/drawing-questions.service';

/** For a small question, before a save that takes longer; ms. */
const PATIENCE = 10_000;

/** Sees to it that no drawing replaces one that another device or tab has saved meanwhile, unasked. */
@Service()
export class OtherDevicesService {
  private readonly api = inject(ApiService);
  private readonly overlay = inject(LoadingOverlayService);
  private readonly questions = inject(DrawingQuestionsService);

  /** The record under which a drawing is to be saved; "none" where the coach would rather not. */
  async recordToSave<T extends CustomPracticeBean | undefined>(record: T) {
    if (!record || record.customPracticeId < 1) return record;
    const change = await this.overlay.during(() => this.changeOf(record));
    if (!change) return record;
    const answer = await this.questions.askWhichStays(change === 'gone');
    if (answer === 'copy') return { ...record, customPracticeId: -1 };
    return answer === 'replace' ? record : 'none';
  }

  /** What has become of a drawing on the server since its record was read. */
  private async changeOf({
    customPracticeId,
    modified,
  }: CustomPracticeBean): Promise<'changed' | 'gone' | undefined> {
    const request = this.api.getKvText('drills/JSON/CustomPractice.do', {
      cpId: customPracticeId,
      fw: 'js',
    });
    const reply = await firstValueFrom(request.pipe(timeout(PATIENCE))).catch(() => 'no role');
    // Who can't be asked can't save either, and the coach is told then.
    if (saysNoRole(reply)) return undefined;
    const now = readJson<CustomPracticeBean>(reply);
    if (!now?.customPracticeId) return 'gone';
    return now.modified === modified ? undefined : 'changed';
  }
}
