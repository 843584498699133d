import { inject, Service } from '@angular/core';
import { OverlayService } from '../../ui/modal/overlay.service';
import type { AnswerThread, ForumMessage } from '../answer-thread';

/** Lets whoever asked choose the best answer, and say how good it is. */
@Service()
export class TopAnswerService {
  private readonly overlays = inject(OverlayService);

  /** Whether the thread has a new top answer. */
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
