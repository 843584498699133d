import { Component, computed, effect, inject, input, linkedSignal, signal } from '@angular/core';
import { Subscription } from 'rxjs';
import { injectUser } from '../account/signed-in';
import { isPupilMissing } from '../account/user-record';
import { whenReturned } from '../core/offline.service';
import type { Person } from '../core/records/person';
import { IconComponent } from '../ui/icon/icon.component';
import { OverlayService } from '../ui/modal/overlay.service';
import { PlanSharingService } from './plan-sharing.service';
import type { PlanSummary } from './published-plan';
import {
  type SharedCommentData,
  SharedCommentsService,
  type SharedItem,
} from './shared-comments.service';
import { peopleOf } from './threads/thread-people';
import { ThreadPictureComponent } from './threads/thread-picture.component';

/** Time between two requests for new comments in ms: with an open chat, and without one. */
const OPEN_CHAT_INTERVAL_MS = 4000;
const CLOSED_CHAT_INTERVAL_MS = 20_000;
const COLOURS = 5;

/** The conversations about a plan, shown beside it. Each has a bubble that opens its chat. */
@Component({
  selector: 'app-shared-comments',
  imports: [IconComponent, ThreadPictureComponent],
  host: { '[class.hide]': 'hide()', '[class.filled]': 'bubbles().length' },
  templateUrl: './shared-comments.component.html',
  styleUrl: './shared-comments.component.scss',
})
export class SharedCommentsComponent {
  readonly session = input.required<PlanSummary>();

  private readonly comments = inject(SharedCommentsService);
  private readonly overlays = inject(OverlayService);
  private readonly sharing = inject(PlanSharingService);
  private readonly user = injectUser();
  /**
   * -1 for visitors with a public link, who have no conversations. A class counts as a visitor until
   * a pupil has signed in, because its session may still belong to the last pupil.
   */
  private readonly userRoleId = computed(() => {
    const record = this.user();
    return isPupilMissing(record) ? -1 : Number(record.user?.roleId ?? -1);
  });
  private readonly planId = computed(() => Number(this.session().sessionEntityId));

  private readonly data = signal<SharedCommentData | undefined>(undefined);
  private readonly items = computed(() => this.data()?.sharedComments ?? []);
  /** Whether to ask for comments again: if there are some, or if none have loaded yet. */
  private readonly isFollowed = computed(
    () => this.planId() > 0 && this.userRoleId() >= 0 && (!this.data() || this.items().length > 0),
  );
  /** The colour of each conversation, by its id. */
  private readonly colours = new Map<number, number>();
  protected readonly bubbles = computed(() =>
    this.items().map((item) => ({
      item,
      people: peopleOf(item, this.userRoleId()),
      rndInt: this.colourOf(item),
    })),
  );
  protected readonly hide = signal(false);
  /** Id of the open conversation; -1 if there is none. */
  protected readonly chatOpen = signal(-1);
  private readonly openItem = linkedSignal<SharedItem | undefined, SharedItem | undefined>({
    source: () => this.items().find(({ sharedItemId }) => sharedItemId === this.chatOpen()),
    computation: (item, before) => item ?? before?.value,
  });

  constructor() {
    effect((onCleanup) => {
      const id = this.planId();
      this.data.set(undefined);
      if (this.userRoleId() < 0) return;
      const following = this.comments
        .getSharedComments(id)
        .subscribe((data) => this.data.set(data));
      onCleanup(() => following.unsubscribe());
    });
    effect((onCleanup) => {
      const id = this.planId();
      if (!this.isFollowed()) return;
      let last = Subscription.EMPTY;
      const look = () => {
        // A slow server would otherwise get more and more requests.
        if (!document.hidden && last.closed) last = this.comments.getCommentsGetFresh(id);
      };
      const delay = this.chatOpen() < 0 ? CLOSED_CHAT_INTERVAL_MS : OPEN_CHAT_INTERVAL_MS;
      const timer = setInterval(look, delay);
      onCleanup(() => clearInterval(timer));
    });
    // Without comments there are no regular requests, but a colleague may have written the first one.
    whenReturned(() => {
      if (this.planId() > 0 && this.data() && !this.items().length)
        this.comments.getCommentsGetFresh(this.planId());
    });
    effect(() => {
      const item = this.openItem();
      if (this.chatOpen() >= 0 && item?.unviewedCommentsCount) {
        this.comments.setViewed(this.planId(), item);
      }
    });
  }

  private colourOf({ sharedItemId }: SharedItem): number {
    const colour = this.colours.get(sharedItemId) ?? 1 + Math.floor(Math.random() * COLOURS);
    this.colours.set(sharedItemId, colour);
    return colour;
  }

  protected async openChat(item: SharedItem): Promise<void> {
    this.chatOpen.set(item.sharedItemId);
    const { SharedChatComponent } = await import('./threads/shared-chat.component');
    await this.overlays.open({
      component: SharedChatComponent,
      componentProps: {
        sharedChat: this.openItem,
        sessionEntityId: this.planId(),
        currentUser: this.user(),
        userRoleId: this.userRoleId(),
        rndInt: this.colourOf(item),
      },
      cssClass: 'shared-chat',
      htmlAttributes: { 'aria-label': 'Comments on this plan' },
    });
    this.chatOpen.set(-1);
  }

  protected names(people: readonly Person[]): string {
    return people.map(({ fullName }) => fullName).join(', ');
  }

  protected shareSession(): void {
    void this.sharing.mail(this.session());
  }
}
