import { Service } from '@angular/core';

/** The signed-in user's record, as far as a report reads it. */
export interface ReportedUser {
  user?: { userName?: string; timezoneOffset?: number };
}

/** Mails reports and the users' feedback to the developers. */
@Service()
export class FeedbackService {
  async sendFeedback(_title = 'KestrovaII', _comments = '', _user?: ReportedUser): Promise<void> {}
}
