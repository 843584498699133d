import { inject, Service } from '@angular/core';
import type { AlertOptions } from '@ionic/angular';
import { TranslateService } from '@ngx-translate/core';
import { AlertService } from '../core/alert.service';
import { SETTINGS } from '../core/settings';

/** Shows alerts about a restart of the server and about a locked account. */
@Service()
export class AnnouncementsService {
  private readonly alerts = inject(AlertService);
  private readonly texts = inject(TranslateService);
  private readonly support = inject(SETTINGS).supportAddress;
  private lockOutShown = false;
  private restart: HTMLIonAlertElement | undefined;

  /** Shows an alert about a restart, in place of the former one. */
  async warnOfRestart(time: string, duration?: string): Promise<void> {
    void this.restart?.dismiss();
    const text = (key: string) => this.texts.instant(`restartWarning.langres_admin_${key}`);
    const logo = Object.assign(new Image(160), {
      src: './assets/gfx/kestrovaLogo.svg',
      alt: 'Kestrova',
    });
    const effect = duration
      ? ['The site will be unusable for around ', part('b', 'duration', duration), '.']
      : [text('brieflyUnusable')];
    const lines = [
      part('p', '', logo),
      part('p', '', `${text('scheduledUpdate')}...`),
      part('p', 'time', `${time}.`),
      part('p', '', ...effect),
      part('p', 'apart', text('beAware')),
    ];
    const options = { cssClass: 'restart', buttons: [text('continue')] };
    await this.show(options, lines, (alert) => (this.restart = alert));
  }

  async showLockOut(): Promise<void> {
    if (this.lockOutShown) return;
    this.lockOutShown = true;
    const header = 'Your account has been locked';
    await this.show({ header, cssClass: 'lockUser', backdropDismiss: false }, [
      part(
        'p',
        '',
        "I'm sorry, but your account is currently locked. This is due to Kestrova having detected some inappropriate activity from your account.",
      ),
      part(
        'p',
        'lockUserSmallPrint',
        'Please contact Kestrova on ',
        part('span', 'black', this.support),
        ' for technical support.',
      ),
    ]);
  }

  /** Ionic accepts only plain text, so replace it with the formatted lines afterwards. */
  private async show(
    options: AlertOptions,
    lines: HTMLElement[],
    note?: (alert: HTMLIonAlertElement) => void,
  ): Promise<void> {
    const message = lines.map((line) => line.textContent).join('\n');
    await this.alerts.open({ ...options, message }, (alert) => {
      alert.querySelector('.alert-message')?.replaceChildren(...lines);
      note?.(alert);
    });
  }
}

function part(tag: 'p' | 'b' | 'span', className: string, ...content: (string | Node)[]) {
  const element = document.createElement(tag);
  element.className = className;
  element.append(...content);
  return element;
}
