import { ApplicationRef, createComponent, inject, Service } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { liveRegion } from './announce';
import type { IconName } from './icon/icon-name';
import { NoticeComponent } from './notice.component';

/**
 * Shows for a second that something was saved: an icon above a word, which doesn't block the page.
 */
@Service()
export class NoticeService {
  private readonly app = inject(ApplicationRef);
  private readonly texts = inject(TranslateService);

  show(icon: IconName, textKey: string, ms = 1000): void {
    const notice = createComponent(NoticeComponent, { environmentInjector: this.app.injector });
    notice.setInput('icon', icon);
    notice.setInput('text', this.texts.instant(textKey));
    this.app.attachView(notice.hostView);
    liveRegion().append(notice.location.nativeElement);
    setTimeout(() => notice.destroy(), ms);
  }
}
