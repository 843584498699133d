import { inject, Service } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { first, firstValueFrom, retry } from 'rxjs';
import { UserActionService } from '../../account/user-action.service';
import type { UserDetails } from '../../account/user-details';
import { AlertService } from '../../core/alert.service';
import { AnalyticsService } from '../../core/analytics.service';
import { ApiService } from '../../core/api.service';
import { FeedbackService } from '../../core/diagnostics/feedback.service';
import { LoadingOverlayService } from '../../core/loading-overlay.service';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import { SETTINGS } from '../../core/settings';
import type { Sport } from '../../core/sports/sport-definition';
import { ToastService } from '../../core/toast.service';
import { accessIn, mayAdd } from '../../folders/folder-rights';
import { FoldersService } from '../../folders/folders.service';
import { BackNavigationService } from '../../ui/back-navigation.service';
import { AnimationVersionsService } from './animation-versions.service';
import {
  type AnimatorMessage,
  isStoredAnimation,
  readMessage,
  saveForms,
} from './animator-message';

/** The animation to edit, as the editor's address names it. */
interface Animation {
  animatorId: number;
  sportName: string;
  sportId: number;
  folderId: number | undefined;
}

/** An open editor. */
interface OpenEditor {
  /** Id of the animation that it was opened with; -1 for a new one. */
  animatorId: number;
  origin: string;
  modal: HTMLIonModalElement;
  user: UserDetails;
  /** The item that was created for a new animation. */
  made?: AnimatorMessage;
  /** Id of the animation that the server has saved last from this editor. */
  savedId?: number;
  /** The running save. Resolves to the animation's id, or to nothing if it was not saved. */
  saving?: Promise<number | undefined>;
}

/** Texts in the messages of a chat widget, which may run in the same window. */
const OTHER_WIDGETS = /FLUSHDONE|olark/;
const SAVE = '/drills/Animator/Save.do';
/** Drawings with more characters than this are probably too large for the server. */
const LARGE = 1_000_000;

/**
 * Opens the external animation editor in a frame. The editor sends window messages to load an
 * animation, save it or show it in its folder, and the app does this in the user's name.
 */
@Service()
export class AnimatorService {
  private readonly api = inject(ApiService);
  private readonly folders = inject(FoldersService);
  private readonly settings = inject(SETTINGS);
  private readonly alerts = inject(AlertService);
  private readonly loading = inject(LoadingOverlayService);
  private readonly modals = inject(ModalController);
  private readonly backNavigation = inject(BackNavigationService);
  private readonly toasts = inject(ToastService);
  private readonly userActions = inject(UserActionService);
  private readonly analytics = inject(AnalyticsService);
  private readonly feedback = inject(FeedbackService);
  private readonly versions = inject(AnimationVersionsService);
  /** The latest editor, until it is closed. */
  private editor: OpenEditor | undefined;

  /** Begins an animation in the folder that was opened last, or in the user's own. */
  async newAnimator({ sportName = '', sportCodeId = -1 }: Sport, user: UserDetails): Promise<void> {
    const last = this.folders.getFolder;
    const isOpenToUser = last && mayAdd(accessIn(last, user.user?.userAccountId));
    const folderId = isOpenToUser ? last.sessionFolderId : user.user?.psfId;
    const animation = { animatorId: -1, sportName, sportId: sportCodeId, folderId };
    await this.openAnimatorFrame(animation, user);
  }

  /** Resolves when the editor is closed and its last save has ended, with whether anything was saved. */
  async editAnimator(
    cpId: number,
    sportName: string,
    sportCodeId: number,
    user: UserDetails,
    folderId: number,
  ): Promise<boolean> {
    const animation = { animatorId: cpId, sportName, sportId: sportCodeId, folderId };
    const editor = await this.openAnimatorFrame(animation, user);
    await editor?.modal.onDidDismiss();
    await editor?.saving;
    return !!editor?.savedId;
  }

  private async openAnimatorFrame(
    animation: Animation,
    user: UserDetails,
  ): Promise<OpenEditor | undefined> {
    const { animatorSports, animatorDevelopers } = this.settings;
    const isDeveloper = animatorDevelopers.includes(user.user?.userName ?? '');
    if (!animatorSports.includes(animation.sportId) && !user.user?.adminAccess && !isDeveloper) {
      await this.alerts.say(
        'Very sorry to tease you, we are working hard to have it ready for all sports ASAP',
        `Sorry our animator is not quite ready for ${animation.sportName}`,
        'Ok',
      );
      return undefined;
    }
    const mayChoose = user.user?.superAdmin || isDeveloper || location.href.includes('localhost');
    const base = mayChoose ? await this.chooseEditor() : this.settings.animatorAddress;
    return base ? this.showFrame(base, animation, user) : undefined;
  }

  /** Resolves to nothing if the user cancels. */
  private async chooseEditor(): Promise<string | undefined> {
    const { animatorAddress, animatorTestAddress } = this.settings;
    return this.alerts.choose('Which animator do you want to use?', [
      ['Live', animatorAddress],
      ['UAT', animatorTestAddress],
    ]);
  }

  private queryFor({ animatorId, sportName, sportId, folderId }: Animation, user: UserDetails) {
    const { userAccountId, userName = '' } = user.user ?? {};
    const isAdmin = this.settings.animatorAdministrators.includes(userName);
    return (
      `sport=${sportName}&sportId=${sportId}&uaId=${userAccountId}&animatorId=${animatorId}` +
      `&folderId=${folderId}&privateContent=true` +
      `&jsessionid=${encodeURIComponent(user.kvJSession ?? '')}${isAdmin ? '&admin=true' : ''}` +
      `&dt=id${Date.now()}`
    );
  }

  private async showFrame(
    base: string,
    animation: Animation,
    user: UserDetails,
  ): Promise<OpenEditor> {
    const { AnimatorIframeComponent } = await import('./animator-iframe.component');
    await this.editor?.modal.dismiss();
    const modal = await this.modals.create({
      component: AnimatorIframeComponent,
      componentProps: { src: `${base}?${this.queryFor(animation, user)}` },
      cssClass: 'animator',
      backdropDismiss: false,
    });
    const { animatorId } = animation;
    const { origin } = new URL(base);
    const editor = { animatorId, origin, modal, user };
    const listen = (event: MessageEvent) => void this.handleAnimatorMessage(event, editor);
    this.editor = editor;
    addEventListener('message', listen);
    // This runs however the window is closed.
    void modal.onDidDismiss().then(() => {
      removeEventListener('message', listen);
      if (this.editor === editor) this.editor = undefined;
    });
    await modal.present();
    void this.userActions.recordOnce('hasUsedAnimator');
    return editor;
  }

  // --- Messages from the editor -------------------------------------------------------------

  private async handleAnimatorMessage(
    { origin, data }: MessageEvent,
    editor: OpenEditor,
  ): Promise<void> {
    if (origin !== editor.origin || !data) return;
    const message = readMessage(data);
    switch (message?.action) {
      case 'open':
        return this.openAnimator(message, editor);
      case 'save':
        return this.enqueueSave(message, editor);
      case 'closeAndUpdate':
        return this.closeAndUpdateAnim(message, editor);
      case 'close':
        if (editor.saving && !(await this.waitForSave(editor.saving))) return;
        if (isCopySaved(editor))
          return this.closeAndUpdateAnim({ animatorId: editor.savedId }, editor);
        await editor.modal.dismiss();
        return;
    }
    const isChat = typeof data === 'string' && data.includes('chat') && !OTHER_WIDGETS.test(data);
    if (isChat) this.echo(data, editor);
  }

  /** Answers the editor's test messages. */
  private echo(text: string, editor: OpenEditor): void {
    const chat = text.includes('chat:') ? text.slice(text.indexOf('chat:') + 5) : text.slice(4);
    const answer = `received this chat: ${chat} waited 5 seconds and then sent it back `;
    setTimeout(() => this.postMessage(answer, editor), 5000);
  }

  private postMessage(message: AnimatorMessage | string, { modal, origin }: OpenEditor): void {
    const text = typeof message === 'string' ? message : JSON.stringify(message);
    modal.querySelector('iframe')?.contentWindow?.postMessage(text, origin);
  }

  private async openAnimator(message: AnimatorMessage, editor: OpenEditor): Promise<void> {
    const reply = await this.versions.fetch(message, message.animatorId);
    if (!reply) {
      if (!isStoredAnimation(message)) return;
      this.versions.missed(message);
      await this.alerts.say(
        'This animation did not load. Please close the editor and open it again.',
      );
      return;
    }
    this.versions.confirm(reply);
    this.postMessage({ ...reply, action: 'open-complete' }, editor);
  }

  /** Waits for a save, because a closed editor would lose the drawing if the save fails. */
  private waitForSave(saving: Promise<number | undefined>): Promise<number | undefined> {
    void this.toasts.presentToast('Your animation is still being saved…');
    return saving;
  }

  /** Saves one version after the other, so that an older one never replaces a newer one. */
  private async enqueueSave(message: AnimatorMessage, editor: OpenEditor): Promise<void> {
    const save = async (before: Promise<number | undefined> | undefined) => {
      const id = await before;
      // The editor didn't know the new animation's id yet.
      const isSame = id && !isStoredAnimation(message);
      return this.saveAnimator(isSame ? { ...message, animatorId: id } : message, editor);
    };
    const saving = save(editor.saving);
    editor.saving = saving;
    await saving;
    if (editor.saving === saving) editor.saving = undefined;
  }

  /** Resolves to the animation's id if it was saved. */
  private async saveAnimator(
    message: AnimatorMessage,
    editor: OpenEditor,
  ): Promise<number | undefined> {
    if (isStoredAnimation(message)) return this.saveStored(message, editor);
    // Reuse the item that a failed save has created.
    const made = editor.made ?? (await this.versions.fetch(message, -1));
    if (!made) return this.reportFailure();
    if (made.errorCode || !isStoredAnimation(made)) {
      const errorCode = made.errorCode ?? 'noAnimation';
      this.postMessage({ ...made, errorCode, action: 'save-complete' }, editor);
      return undefined;
    }
    editor.made = made;
    const { title = '', data = '', imageData = '', svgData = '', width, height } = message;
    return this.saveStored({ ...made, title, data, imageData, svgData, width, height }, editor);
  }

  private async saveAsNew(
    message: AnimatorMessage,
    editor: OpenEditor,
  ): Promise<number | undefined> {
    if (editor.made?.animatorId === message.animatorId) editor.made = undefined;
    return this.saveAnimator({ ...message, animatorId: -1 }, editor);
  }

  /** Sends three forms one after the other: the document, the picture and the drawing. */
  private async saveStored(
    message: AnimatorMessage,
    editor: OpenEditor,
  ): Promise<number | undefined> {
    const sent = await this.versions.prepare(message);
    if (sent === 'unread') return this.reportFailure();
    if (sent === 'copy') return this.saveAsNew(message, editor);
    if (!sent) return undefined;
    const [document, picture, drawing] = saveForms(sent);
    this.versions.willSend(message);
    const first = await this.post(document);
    if (first === undefined) return this.reportFailure();
    if (first.includes('errorCode')) {
      const { errorCode, errorMessage = '' } = readMessage(first) ?? {};
      await this.alerts.say(`${errorCode}\n\n${errorMessage}`, 'Error ', 'Ok');
      return undefined;
    }
    this.versions.confirm(message);
    editor.savedId = message.animatorId;
    if ((await this.post(picture)) === undefined) return this.reportFailure();
    const last = await this.post(drawing);
    const reply = last === undefined ? undefined : readMessage(last);
    if (!reply) return this.reportFailure();
    if (reply.errorCode === undefined) {
      this.analytics.logEvent('created_animation');
      // The next new animation needs an item of its own.
      if (editor.made?.animatorId === message.animatorId) editor.made = undefined;
      this.postMessage({ ...reply, action: 'save-complete' }, editor);
      return message.animatorId;
    }
    await this.reportRefusedDrawing(reply, String(drawing.get('svgData')).length, message, editor);
    return undefined;
  }

  /** Repeats a form without a reply once, because it only replaces its own data. */
  private post(form: FormData): Promise<string | undefined> {
    const request = this.api.postKvText(SAVE, {}, { body: form });
    return firstValueFrom(request.pipe(first(Boolean), retry(1))).catch(() => undefined);
  }

  private async reportFailure(): Promise<undefined> {
    const message = 'We could not confirm that your animation was saved. Please try again.';
    await this.alerts.say(message, 'Error ', 'Ok');
  }

  private async reportRefusedDrawing(
    reply: AnimatorMessage,
    length: number,
    message: AnimatorMessage,
    editor: OpenEditor,
  ): Promise<void> {
    void this.feedback.sendFeedback(`SVG sending error ${length}`, '', editor.user);
    if (length > LARGE) {
      reply.errorMessage = `${reply.errorMessage ?? ''} probable cause SVG data too large actual size ${length}`;
    }
    this.postMessage(reply, editor);
    const question =
      'ERROR saving animation - we have\nsaved your work just not the output Kestrova\n' +
      'have been told about the error - close animator?';
    if (await this.alerts.confirm(question, '', 'Yes', 'No'))
      await this.closeAndUpdateAnim(message, editor);
  }

  /** Closes the editor, and shows the saved animation in its folder. */
  private async closeAndUpdateAnim(
    { animatorId }: AnimatorMessage,
    editor: OpenEditor,
  ): Promise<void> {
    await editor.modal.dismiss();
    const query = { cpId: animatorId };
    const request = this.api.getKv<CustomPracticeBean>('drills/JSON/CustomPractice.do', query);
    const sketch = await this.loading.duringUnlessLeft(async () => {
      const saved = await firstValueFrom(request).catch(() => undefined);
      if (saved?.customPracticeId) this.folders.updateMedia(saved);
      return saved;
    });
    if (sketch === 'left' || !sketch?.customPracticeId) return;
    const address = `/app/folders/${sketch.sessionFolderId}/${sketch.customPracticeId}`;
    void this.backNavigation.leaveFor(address, 'forward');
  }
}

/** Whether the user has saved the animation as a new one, because another device had changed it. */
const isCopySaved = ({ animatorId, savedId }: OpenEditor): boolean =>
  animatorId > 0 && !!savedId && savedId !== animatorId;
