/*
 * Hands out one Conversation per sport name, building it on the first request and keeping it in a
 * map that nothing here empties. A new conversation gets the site, the bot and link services,
 * callbacks for analytics and toasts, and a ConversationMemory tied to the sport and the user's
 * account id. The user passed to `of` therefore counts only in the call that creates the
 * conversation.
 */
import { inject, Service } from '@angular/core';
import { UserAccountService } from '../../account/user-account.service';
import { UserAttributesService } from '../../account/user-attributes.service';
import type { UserDetails } from '../../account/user-details';
import { AnalyticsService } from '../../core/analytics.service';
import { SETTINGS } from '../../core/settings';
import type { Sport } from '../../core/sports/sport-definition';
import { StorageService } from '../../core/storage.service';
import { ToastService } from '../../core/toast.service';
import { BotService } from '../bot.service';
import { BotUtilsService } from '../links/bot-utils.service';
import { Conversation } from './conversation';
import { ConversationMemory } from './conversation-memory';

/** The user's conversations, one for each sport. They continue while the chat is closed. */
@Service()
export class ConversationsService {
  private readonly account = inject(UserAccountService);
  private readonly analytics = inject(AnalyticsService);
  private readonly attributes = inject(UserAttributesService);
  private readonly bot = inject(BotService);
  private readonly links = inject(BotUtilsService);
  private readonly site = inject(SETTINGS).mainServer;
  private readonly storage = inject(StorageService);
  private readonly toasts = inject(ToastService);
  private readonly conversations = new Map<string, Conversation>();

  of(sport: Sport, { user }: UserDetails): Conversation {
    // Sports are told apart by name alone, so two objects with the same sportName share a
    // conversation.
    const name = sport.sportName ?? '';
    const known = this.conversations.get(name);
    if (known) return known;
    // Inside the getter below, `this` is the object literal and not the service, so the account
    // needs a local name.
    const { account } = this;
    const conversation = new Conversation({
      sport,
      // Read anew at each access, so a changed first name is picked up, unlike the account id in
      // `memory`.
      get firstName() {
        return account.currentUser().user?.firstName ?? '';
      },
      site: this.site,
      bot: this.bot,
      links: this.links,
      countQuestion: () => this.analytics.logEvent('bot_message', { sport: name }),
      notify: (text) => void this.toasts.presentToast(text),
      memory: new ConversationMemory(name, user?.userAccountId, this.attributes, this.storage),
    });
    this.conversations.set(name, conversation);
    return conversation;
  }
}
