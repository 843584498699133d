import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { AlertService } from '../../../core/alert.service';
import { saveFile } from '../../../core/device/files';
import { fileAddress, linkAddress } from '../../../core/http/own-addresses';
import type { IDrill } from '../../../core/records/drill';
import { isSet } from '../../../core/records/drill';
import { SETTINGS } from '../../../core/settings';
import {
  VideoAddressesService,
  type VideoRecord,
} from '../../../viewer/player/video-addresses.service';

/** A drill, or a user-made item used like one. */
export type VideoItem = IDrill & VideoRecord;

/** Files up to this size (in bytes) hold an error message instead of a video. */
const EMPTY = 1000;

/**
 * Downloads a drill's video as an MP4 file for staff. If that fails, offers an older stored file.
 */
@Service()
export class VideoFileService {
  private readonly addresses = inject(VideoAddressesService);
  private readonly alerts = inject(AlertService);
  private readonly publicSite = inject(SETTINGS).publicSite;

  /** Resolves after the download, or after the user has seen a message about why there is none. */
  async getFile(item: VideoItem): Promise<void> {
    let hasFailed = false;
    try {
      const request = this.addresses.getEmbedableTempUrlForSketch(item);
      const { expiringUrl } = await firstValueFrom(request);
      if (expiringUrl) return saveFile(await download(expiringUrl), `${item.fileName}.mp4`);
    } catch {
      hasFailed = true;
    }
    if (isSet(item.hasMp4)) return this.findOlder(item);
    const missing = 'This looks like an old drill with no mp4 so we cant get you the file.';
    const sorry = hasFailed ? 'The video could not be fetched.' : missing;
    await this.alerts.say(sorry, 'Nope Sorry');
  }

  private async findOlder(item: VideoItem): Promise<void> {
    for (const folder of ['mp4/master', 'mp4']) {
      const address = `${this.publicSite}/${item.baseDir}/${folder}/${item.fileName}.mp4`;
      const video = await download(address).catch(() => undefined);
      if (video && video.size > EMPTY) return this.offer(address);
    }
    await this.alerts.say('Unable to find video');
  }

  private async offer(address: string): Promise<void> {
    const link = document.createElement('a');
    Object.assign(link, { href: linkAddress(address), target: '_blank', rel: 'noopener' });
    link.textContent = 'click here';
    const options = { header: 'Older MP4', message: ' ', buttons: ['OK'] };
    await this.alerts.open(options, (alert) =>
      alert.querySelector('.alert-message')?.replaceChildren(link),
    );
  }
}

async function download(address: string): Promise<Blob> {
  const safe = fileAddress(address);
  if (!safe) throw new Error('This is no video.');
  const reply = await fetch(safe);
  if (!reply.ok) throw new Error(`The video answered ${reply.status}.`);
  return reply.blob();
}
