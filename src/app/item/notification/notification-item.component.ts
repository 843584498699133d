/*
 * Derives what a notification's row shows from its inputs: read state, portrait, plan, badge, time
 * and text. The text is either the translated chat sentence or a list of pieces. Everything is
 * computed from the notification, so the row follows its inputs without any call. A click goes to
 * the parent, except on the content's own page, where it opens the acting user's profile.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { UserDetails } from '../../account/user-details';
import { ClockService } from '../../core/clock.service';
import { NavWithParamsService } from '../../core/nav-with-params.service';
import { SETTINGS } from '../../core/settings';
import { SportDefinitionsService } from '../../core/sports/sport-definitions.service';
import { relativeTime } from '../../core/written-dates';
import { DrillThumbComponent } from '../../ui/cards/drill-thumb.component';
import { ProfileThumbComponent } from '../../ui/cards/profile-thumb.component';
import { SessionThumbComponent } from '../../ui/cards/session-thumb.component';
import { SketchThumbComponent } from '../../ui/cards/sketch-thumb.component';
import { StarRowComponent } from '../../ui/cards/star-row.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { SafePipe } from '../../ui/pipes/safe.pipe';
import { chatSentence } from './chat-sentence';
import type { InteractionNotification } from './interaction-notification';
import { badgeOf } from './notification-badge';
import { mergeCampaign, sentence } from './notification-sentence';

/** Shows a notification: the user, what they did, and a picture of the content. */
@Component({
  selector: 'app-notification-item',
  imports: [
    DrillThumbComponent,
    IconComponent,
    ProfileThumbComponent,
    SafePipe,
    SessionThumbComponent,
    SketchThumbComponent,
    StarRowComponent,
  ],
  templateUrl: './notification-item.component.html',
  styleUrl: './notification-item.component.scss',
  host: { '[class.viewed]': 'viewed()', '[class.on-content]': 'objectPresent()' },
})
export class NotificationItemComponent {
  private readonly now = inject(ClockService).now;
  private readonly sports = inject(SportDefinitionsService);
  private readonly texts = inject(TranslateService);
  private readonly profiles = inject(NavWithParamsService);
  protected readonly staffPortrait = inject(SETTINGS).staffPortrait;

  readonly not = input.required<InteractionNotification>();
  /**
   * May be missing. Then a campaign's name marker is removed, and no plan counts as the user's
   * own.
   */
  readonly currentUser = input<UserDetails>();
  /** A separate input, so that the row changes when the notification is marked as read. */
  readonly viewedMillis = input<string | number | null>();
  /**
   * The default suits a user's own notifications. `app-came-by` passes false, because the viewer
   * needn't own the item.
   */
  readonly personal = input(true);
  readonly objectPresent = input(false);
  readonly clicked = output<InteractionNotification>();

  /**
   * Undefined gives NaN, and null or an empty string gives 0, so all three count as unread.
   */
  protected readonly viewed = computed(() => Number(this.viewedMillis()) > 0);
  protected readonly actor = computed(() => this.not().interactionUsers?.[0]?.userAccount);
  /** Removes the "looking for work" sign, because the badge needs its place. */
  protected readonly portrait = computed(() => {
    // A copy is changed here, so the user in the notification keeps the status.
    const user = this.actor();
    return user && { ...user, profileStatus: undefined };
  });
  /** The plan shown behind the user's portrait, unless the user only shared or rated it. */
  protected readonly plan = computed(() => {
    const { contentType, interactionType, session } = this.not();
    if (!session || ['shared', 'rated'].includes(interactionType.name)) return undefined;
    // Other content types show no plan, even if the record carries a session.
    return ['SessionEntity', 'SessionEntityPop'].includes(contentType) ? session : undefined;
  });
  protected readonly badge = computed(() => badgeOf(this.not()));
  /** The text of a chat notification, which replaces the usual sentence. */
  protected readonly chat = computed(() => {
    // This local name hides the imported `sentence` function within the callback.
    const sentence = chatSentence(this.not());
    if (!sentence) return undefined;
    const { key, params } = sentence;
    const text: string = this.texts.instant(key, params);
    // `instant` returns the key itself if there is no translation. An action without a text of its
    // own then gets the general sentence with the same parameters.
    return text === key ? this.texts.instant('notifications.sentences.other', params) : text;
  });
  protected readonly pieces = computed(() => {
    const not = this.not();
    // Must run before `sentence`, which reads only the merged message of a campaign and shows an
    // empty text without it.
    mergeCampaign(not, this.currentUser()?.user?.firstName);
    return sentence(not, {
      personal: this.personal(),
      objectPresent: this.objectPresent(),
      sessionSport: this.sports.getSportName(Number(not.session?.sportCodeId)),
      userAccountId: this.currentUser()?.user?.userAccountId,
    });
  });
  protected readonly when = computed(() => {
    // The time may come as a string or a number. A missing one becomes the text "undefined", which
    // parses to NaN, fails the check below and leaves the time blank.
    const time = parseInt(String(this.not().lastInteractionMillis), 10);
    return time > 0 ? relativeTime(time, this.now()) : '';
  });

  protected onClick(): void {
    if (!this.objectPresent()) {
      this.clicked.emit(this.not());
      return;
    }
    // Without an acting user there is no profile to open, so the click does nothing.
    const user = this.actor();
    if (user) this.profiles.doNav({ profile: user.userAccountId }, { user });
  }
}
