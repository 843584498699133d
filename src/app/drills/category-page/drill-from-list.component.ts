import { Component, computed, effect, inject, input, untracked, viewChild } from '@angular/core';
import { Router } from '@angular/router';
import type { IDrill } from '../../core/records/drill';
import { drillPath } from '../../item/drill-fields';
import { PageMessageComponent } from '../../ui/page-message.component';
import { injectNavigations } from '../../ui/route-params';
import type { ContentItem, MoreProps } from '../../viewer/content-item';
import { SlideShapesComponent } from '../../viewer/slides/slide-shapes.component';
import { VirtualContentSwiperComponent } from '../../viewer/virtual-content-swiper.component';
import { DrillsService } from '../drills.service';

/** Shows all drills of a category in the viewer, starting with the one in the address. */
@Component({
  selector: 'app-drill-from-list',
  imports: [PageMessageComponent, SlideShapesComponent, VirtualContentSwiperComponent],
  templateUrl: './drill-from-list.component.html',
  styles: `
    :host {
      display: grid;
      height: 100%;
      grid-template-rows: minmax(0, 1fr);
    }
  `,
})
export class DrillFromListComponent {
  private readonly service = inject(DrillsService);
  private readonly router = inject(Router);

  readonly fileName = input.required<string>();
  readonly currentCatPractices = input<IDrill[]>();

  /** -1 if the category has no such drill. */
  protected readonly currentIndex = computed(() =>
    (this.currentCatPractices() ?? []).findIndex(({ linkHref }) =>
      linkHref?.includes(this.fileName()),
    ),
  );
  protected readonly content = computed(() =>
    this.currentCatPractices()?.map((content): ContentItem => ({ contentType: 'DRILL', content })),
  );
  protected readonly moreProps = computed((): MoreProps => {
    const [first] = this.currentCatPractices() ?? [];
    const page = first ? drillPath(first) : '';
    return { parentFolder: page.slice(0, Math.max(0, page.lastIndexOf('/'))) };
  });
  private readonly viewer = viewChild(VirtualContentSwiperComponent);

  constructor() {
    effect(() => {
      const index = this.currentIndex();
      if (index < 0) return;
      untracked(() => {
        this.service.setCurrentIndex(index);
        this.show(index);
      });
    });
    // A link may lead to this drill again after the viewer has gone on to another one.
    injectNavigations().subscribe((address) => {
      if (decodeURIComponent(address).includes(`/${this.fileName()}`))
        this.show(this.currentIndex());
    });
  }

  private show(index: number): void {
    this.viewer()?.show(index);
  }

  protected toCategory(): void {
    void this.router.navigateByUrl(`/app/${this.moreProps().parentFolder}`);
  }
}
