/*
 * Opens two answer editors for the same question, and checks that a text written in one appears in
 * the other and that posting clears both. The services for posting, alerts and attachments are
 * faked, but TextDraftsService isn't, because it carries the text between the editors.
 */
import { TestBed } from '@angular/core/testing';
import { By } from '@angular/platform-browser';
import { BehaviorSubject, NEVER } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { UserAccountService } from '../../../account/user-account.service';
import { AlertService } from '../../../core/alert.service';
import { ArrivedFilesService } from '../../../sketches/arrived-files.service';
import { FabService } from '../../../ui/fab.service';
import { RichTextComponent } from '../../../ui/rich-text/rich-text.component';
import type { AnswerThread } from '../../answer-thread';
import { AttachmentMenuService } from '../attachment-menu.service';
import { ForumPostsService } from '../forum-posts.service';
import { PostedService } from '../posted.service';
import { PublicPageService } from '../public-page.service';
import { AddAnswerComponent } from './add-answer.component';

const thread: AnswerThread = { threadId: 7, title: 'How wide?', answersCount: 0 };
/**
 * Returns undefined, which the component awaits like a successful post.
 */
const answer = vi.fn();
// This fake never reports a size; it only lets code that observes elements run.
vi.stubGlobal(
  'ResizeObserver',
  class {
    observe = vi.fn();
    disconnect = vi.fn();
  },
);

beforeEach(() => {
  localStorage.clear();
  vi.resetAllMocks();
  // The user has no adminAccess, so the component applies the rules for ordinary users.
  const loggedInUser = new BehaviorSubject({ user: { userAccountId: 7 } });
  TestBed.configureTestingModule({
    providers: [
      {
        provide: UserAccountService,
        useValue: { loggedInUser, currentUser: () => loggedInUser.value },
      },
      { provide: AlertService, useValue: {} },
      { provide: ArrivedFilesService, useValue: { files: NEVER } },
      { provide: AttachmentMenuService, useValue: {} },
      { provide: FabService, useValue: { setVisilibility: vi.fn() } },
      { provide: ForumPostsService, useValue: { answer } },
      { provide: PostedService, useValue: { show: vi.fn() } },
      { provide: PublicPageService, useValue: { render: vi.fn() } },
    ],
  });
});

/**
 * Each call creates a separate component for the same thread, so two calls act like two open
 * pages.
 */
async function opened() {
  const fixture = TestBed.createComponent(AddAnswerComponent);
  fixture.componentRef.setInput('answer', thread);
  await fixture.whenStable();
  const editor = fixture.debugElement.query(By.directive(RichTextComponent));
  const send = fixture.nativeElement.querySelector('form') as HTMLFormElement;
  return {
    text: () => editor.nativeElement.querySelector('[role=textbox]').textContent,
    write: async (text: string) => {
      editor.nativeElement.querySelector('[role=textbox] p').textContent = text;
      // Gives the editor a turn to notice the changed DOM before the signals settle.
      await new Promise((done) => setTimeout(done));
      await fixture.whenStable();
    },
    post: () => send.dispatchEvent(new Event('submit')),
  };
}

it('shows and posts what was last written for the question, even on another page', async () => {
  const [first, second] = [await opened(), await opened()];
  await first.write('Let two press.');
  await expect.poll(second.text).toBe('Let two press.');
  // Writing in the second editor checks the opposite direction too.
  await second.write('Play [3v3], the others wait.');
  await expect.poll(first.text).toBe('Play [3v3], the others wait.');
  first.post();
  // The first editor posts what was typed in the second. The call happens during the submit event,
  // so no wait is needed. The last argument is undefined because nothing is attached.
  expect(answer).toHaveBeenCalledWith(thread, '<p>Play [3v3], the others wait.</p>', undefined);
  // Nothing is left to be posted a second time.
  await expect.poll(second.text).toBe('');
});
