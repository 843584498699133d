import { inject, Service } from '@angular/core';
import { UserAccountService } from '../../account/user-account.service';
import { firstSignedInUser, ownerOf } from '../../account/user-record';
import { GeneralUtilsService } from '../../core/general-utils.service';
import { readJson } from '../../core/read-json';
import { StorageService } from '../../core/storage.service';
import { readTexts } from '../../item/drill-fields';
import type { BotAttachment } from './bot-attachment';

const KEY = 'botAttachments';
const OWNER_KEY = 'botAttachmentsOwner';
const WRITE_DELAY_MS = 500;
/** How many links are stored. All are read and written together. */
const MAX_LINKS = 300;

/**
 * Checked links by their address. Good ones are stored on the device, but only for this user,
 * because they may lead to private plans.
 */
@Service()
export class VerifiedLinks {
  private readonly storage = inject(StorageService);
  private readonly utils = inject(GeneralUtilsService);
  private links = new Map<string, BotAttachment>();
  private owner = '';
  private pending: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    inject(UserAccountService)
      .loggedInUser.pipe(firstSignedInUser())
      .subscribe((user) => void this.load((this.owner = ownerOf(user))));
  }

  get(url: string): BotAttachment | undefined {
    return this.links.get(url);
  }

  keep(attachment: BotAttachment): void {
    // Moves a link that was checked again to the end.
    this.links.delete(attachment.url);
    this.links.set(attachment.url, attachment);
    this.pending ??= setTimeout(() => this.write(), WRITE_DELAY_MS);
  }

  private write(): void {
    this.pending = undefined;
    const good = [...this.links].filter(([, { data }]) => data.content).slice(-MAX_LINKS);
    void this.storage.setItem(OWNER_KEY, this.owner);
    void this.storage.setItem(KEY, JSON.stringify(good));
  }

  private async load(owner: string): Promise<void> {
    if ((await this.storage.getItem(OWNER_KEY)) !== owner) return;
    const text = await this.storage.getItem<string>(KEY);
    const stored = typeof text === 'string' ? readJson<[string, BotAttachment][]>(text) : undefined;
    if (!Array.isArray(stored)) return;
    // Earlier versions have stored drills as the server sent them.
    for (const [, link] of stored)
      if (link?.type === 'drill' && link.data?.content)
        readTexts(link.data.content, (text) => this.utils.insertXML(text));
    // Results of this session are newer than the stored ones.
    this.links = new Map([...stored.filter(([, link]) => link?.data?.content), ...this.links]);
  }
}
