/*
 * Checks that `goTo` opens the search only if `closeOverlays` resolves to true, with the services
 * around it replaced by stubs.
 */
import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import { SearchLauncher } from '../../frame/tabs/search-box/search-launcher.service';
import { BackNavigationService } from '../../ui/back-navigation.service';
import { FabService } from '../../ui/fab.service';
import { OverlayService } from '../../ui/modal/overlay.service';
import { DiagramSourcesService } from './diagram-sources.service';

it.each([true, false])(
  'opens the search unless the coach stays on the page: %s',
  async (isLeft) => {
    const search = vi.fn();
    // The stubs hold just what the search path uses. `goTo` returns before it asks for tabs, so
    // the stub for `FabService` needs no `hasTabs` or `currentTab`.
    TestBed.configureTestingModule({
      providers: [
        { provide: FabService, useValue: { setVisilibility: () => undefined } },
        { provide: OverlayService, useValue: {} },
        { provide: SearchLauncher, useValue: { search } },
        { provide: BackNavigationService, useValue: { closeOverlays: async () => isLeft } },
      ],
    });
    await TestBed.inject(DiagramSourcesService).goTo('search');
    expect(search).toHaveBeenCalledTimes(isLeft ? 1 : 0);
  },
);
