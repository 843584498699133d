import {
  afterNextRender,
  Component,
  ElementRef,
  inject,
  Injector,
  signal,
  viewChild,
} from '@angular/core';
import { Router } from '@angular/router';
import { IconComponent } from '../../../ui/icon/icon.component';
import { injectNavigations } from '../../../ui/route-params';
import { searchedTerm } from '../../search-address';
import { FRAME_SECTIONS } from '../../sections';
import { SearchLauncher } from './search-launcher.service';
import { SearchSuggestionsComponent } from './search-suggestions.component';

/** Search box of wide windows, with suggestions below it while it is used. */
@Component({
  selector: 'app-search-box',
  imports: [IconComponent, SearchSuggestionsComponent],
  templateUrl: './search-box.component.html',
  styleUrl: './search-box.component.scss',
  host: {
    '(focusout)': 'leave($event)',
    '(keydown.escape)': 'leaveList($event)',
    '(keydown.arrowdown)': 'enterList($event)',
  },
})
export class SearchBoxComponent {
  private readonly launcher = inject(SearchLauncher);
  private readonly pages = inject(FRAME_SECTIONS).pages;
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly injector = inject(Injector);
  private readonly suggestions = viewChild.required(SearchSuggestionsComponent);
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');

  protected readonly searchTerm = signal('');
  readonly searchHasFocus = signal(false);

  constructor() {
    const router = inject(Router);
    const showTerm = () => {
      const term = searchedTerm(router.parseUrl(router.url));
      if (term !== undefined && !this.searchHasFocus()) this.searchTerm.set(term);
    };
    showTerm();
    injectNavigations().subscribe(showTerm);
  }

  protected openSearch(): void {
    this.searchHasFocus.set(true);
    // Preloads the search page.
    this.pages.search?.().catch(() => undefined);
  }

  closeSearch(): void {
    this.searchHasFocus.set(false);
  }

  protected leaveList(event: Event): void {
    // The browser would empty the field.
    event.preventDefault();
    this.field().nativeElement.focus();
    this.closeSearch();
  }

  protected enterList(event: Event): void {
    if (event.target !== this.field().nativeElement) return;
    event.preventDefault();
    this.openSearch();
    afterNextRender(() => this.suggestions().enter(), { injector: this.injector });
  }

  private blur(): void {
    this.field().nativeElement.blur();
    this.closeSearch();
  }

  /** Closes the suggestions when the keyboard moves the focus out of them. */
  protected leave({ relatedTarget }: FocusEvent): void {
    if (relatedTarget && !this.host.contains(relatedTarget as Node)) this.closeSearch();
  }

  protected goSearch(event: Event): void {
    event.preventDefault();
    this.launcher.searchTyped(this.searchTerm());
    this.blur();
  }
}
