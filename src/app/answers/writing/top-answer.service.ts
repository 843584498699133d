import { inject, Service } from '@angular/core';
import { OverlayService } from '../../ui/modal/overlay.service';
import type { AnswerThread, ForumMessage } from '../answer-thread';

/** Lets the asker choose the best answer and rate it. */
@Service()
export class TopAnswerService {
  private readonly overlays = inject(OverlayService);

  /** Resolves to true if the top answer was saved. */
  async rate(answer: AnswerThread, message: ForumMessage): Promise<boolean> {
    const { RateTopAnswerComponent } = await import('./rate-top-answer.component');
    const { data } = await this.overlays.open<{ updated: true }>({
      component: RateTopAnswerComponent,
      componentProps: { answer, message },
      cssClass: 'rateDrillModal',
      htmlAttributes: { 'aria-label': 'Make Top Answer' },
    });
    return !!data?.updated;
  }
}
