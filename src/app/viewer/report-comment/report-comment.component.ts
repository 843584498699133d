import { Component, input } from '@angular/core';

/** Reports a sketch, comment, question or answer to the staff, with reasons. */
@Component({ selector: 'app-report-comment', template: '' })
export class ReportCommentComponent {
  readonly type = input.required<'Sketch' | 'Comment' | 'Question' | 'Answer'>();
  /** The reported record; for a question its whole thread. */
  readonly data = input.required<object>();
  readonly showDuplicate = input(true);
}
