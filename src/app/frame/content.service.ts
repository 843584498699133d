import { Service } from '@angular/core';
import { BehaviorSubject } from 'rxjs';

/** Heading in the header of phones, remembered for each tab. */
@Service()
export class ContentService {
  private readonly lastHeadingForTab = new Map<string, string>();
  private readonly mobileHeading = new BehaviorSubject('');
  readonly currentMobileHeading = this.mobileHeading.asObservable();

  setHeading(text: string, tab?: string, _label?: string): void {
    this.mobileHeading.next(text);
    if (tab) this.lastHeadingForTab.set(tab, text);
  }

  setHeadingFromLast(tab: string): void {
    const heading = this.lastHeadingForTab.get(tab);
    if (heading !== undefined) this.mobileHeading.next(heading);
  }
}
