import { inject, Service } from '@angular/core';
import { Router } from '@angular/router';
import { ApiService } from '../api.service';
import { withoutSecrets } from '../http/addresses';
import { HttpFiltersService } from '../http/http-filters.service';
import { mayHaveGone, sendAndConfirm } from '../http/send-and-confirm';
import { SETTINGS } from '../settings';
import { DevelopmentService } from './development.service';

/** The parts of the signed-in user's record that a report needs. */
export interface ReportedUser {
  user?: { userName?: string; timezoneOffset?: number };
}

/** The developers' test account and mailbox; it also gets reports from development pages. */
const TESTER = 'testme';

/** The user's sign-in data and folder on the server, which must not be mailed. */
const WITHHELD = ['usersDirectory', 'password', 'uniqueIdentifier', 'kvJSession'];

/** Mails reports and the users' feedback to the developers. */
@Service()
export class FeedbackService {
  private readonly api = inject(ApiService);
  private readonly router = inject(Router);
  private readonly settings = inject(SETTINGS);
  private readonly development = inject(DevelopmentService);

  constructor() {
    inject(HttpFiltersService)
      .getFiredFeedback()
      .subscribe(({ title, message }) => {
        if (title || message) void this.sendFeedback(title, message);
      });
  }

  /**
   * Resolves to whether the feedback arrived; undefined if that is unknown. Feedback from
   * development pages is not sent and counts as arrived.
   */
  async sendFeedback(
    title = 'KestrovaII',
    comments = '',
    record?: ReportedUser,
  ): Promise<boolean | undefined> {
    const isTester = record?.user?.userName === TESTER;
    if (!isTester && (await this.development.isDevelopment())) return true;
    const { feedbackRecipient, feedbackSender } = this.settings;
    const details = record
      ? JSON.stringify(record, (name, value) => (WITHHELD.includes(name) ? undefined : value))
      : 'null';
    const body = {
      recipient: isTester ? TESTER : feedbackRecipient,
      d: 'mob',
      subject: `Kestrova MkII:Feedback - ${title}`,
      order: 'Kestrova username,Name,email,Comments',
      email: feedbackSender,
      'user-agent': navigator.userAgent,
      Comments: comments,
      getCurrentRoute: withoutSecrets(this.router.url),
      timezone: record?.user?.timezoneOffset ?? '',
      userDetails: details,
      dateTime: Date.now(),
    };
    const options = { ttl: 0, page: true };
    const request = this.api.formPost('servlet/EmailForm', body, options);
    return sendAndConfirm(request).catch((error) => (mayHaveGone(error) ? undefined : false));
  }
}

/** Messages to users whose feedback did not arrive, or may not have arrived. */
export const NOT_SENT = 'Your feedback was not sent. Your text is still here: please try again.';
export const MAY_HAVE_ARRIVED =
  'The server did not answer, so we may have your feedback already. Your text is still here in case you need to send it again.';
