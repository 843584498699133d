import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { expect, it, vi } from 'vitest';
import { AlertService } from '../core/alert.service';
import { AnnouncementsService } from './announcements.service';

it('shows the newest warning of a restart in place of the former one', async () => {
  const shown = new Set<HTMLElement>();
  const open = async (_options: object, prepare: (alert: HTMLElement) => void) => {
    const alert = document.createElement('div');
    alert.innerHTML = '<p class="alert-message"></p>';
    Object.assign(alert, { dismiss: vi.fn(async () => shown.delete(alert)) });
    prepare(alert);
    shown.add(alert);
  };
  TestBed.configureTestingModule({
    providers: [provideTranslateService(), { provide: AlertService, useValue: { open } }],
  });
  const service = TestBed.inject(AnnouncementsService);
  for (const time of ['22:00', '22:00', '23:00']) await service.warnOfRestart(time);
  expect([...shown].map((alert) => alert.querySelector('.time')?.textContent)).toEqual(['23:00.']);
});
