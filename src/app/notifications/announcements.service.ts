import { inject, Service } from '@angular/core';
import type { AlertOptions } from '@ionic/angular';
import { AlertController } from '@ionic/angular/alert-controller';
import { TranslateService } from '@ngx-translate/core';
import { SETTINGS } from '../core/settings';

/** Shows alerts about a restart of the server and about a locked account. */
@Service()
export class AnnouncementsService {
  private readonly alerts = inject(AlertController);
  private readonly texts = inject(TranslateService);
  private readonly support = inject(SETTINGS).supportAddress;
  private lockOutShown = false;
  private lastRestart = '';

  /** Shows one alert for each announced time, because each reply repeats it. */
  async warnOfRestart(time: string, duration?: string): Promise<void> {
    if (time === this.lastRestart) return;
    this.lastRestart = time;
    const text = (key: string) => this.texts.instant(`restartWarning.langres_admin_${key}`);
    const logo = Object.assign(new Image(160), {
      src: './assets/gfx/kestrovaLogo.svg',
      alt: 'Kestrova',
    });
    const effect = duration
      ? ['The site will be unusable for around ', part('b', 'duration', duration), '.']
      : [text('brieflyUnusable')];
    return this.show({ cssClass: 'restart', buttons: [text('continue')] }, [
      part('p', '', logo),
      part('p', '', `${text('scheduledUpdate')}...`),
      part('p', 'time', `${time}.`),
      part('p', '', ...effect),
      part('p', 'apart', text('beAware')),
    ]);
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

  /** The toolkit accepts only plain text, so replace it with the formatted lines afterwards. */
  private async show(options: AlertOptions, lines: HTMLElement[]): Promise<void> {
    const message = lines.map((line) => line.textContent).join('\n');
    const alert = await this.alerts.create({ ...options, message });
    alert.querySelector('.alert-message')?.replaceChildren(...lines);
    await alert.present();
  }
}

function part(tag: 'p' | 'b' | 'span', className: string, ...content: (string | Node)[]) {
  const element = document.createElement(tag);
  element.className = className;
  element.append(...content);
  return element;
}
