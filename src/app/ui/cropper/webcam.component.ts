/*
 * Asks for the camera once the view is drawn, shows its stream in the video element, and on a
 * press copies the current frame to a canvas and closes with the address of the resulting JPEG.
 * The shutter is enabled only after the video has data. If starting fails, a message takes the
 * place of the video. The stream is kept so that its tracks can be stopped when the component
 * goes.
 */
import {
  afterNextRender,
  Component,
  type ElementRef,
  type OnDestroy,
  signal,
  viewChild,
  ViewEncapsulation,
} from '@angular/core';
import { IconComponent } from '../icon/icon.component';
import { injectClose } from '../modal/own-overlay';

/** Takes a photo with the browser's camera; closes with the photo's address. */
@Component({
  selector: 'app-webcam',
  imports: [IconComponent],
  template: `
    <header>
      <h2>Take Photo</h2>
      <button type="button" class="bare-button" aria-label="Close" (click)="close()">
        <app-icon name="far-times" />
      </button>
    </header>
    @if (failed()) {
      <p role="alert">
        The camera can’t be used. Allow it in the browser’s settings, or choose a picture from a
        folder.
      </p>
    } @else {
      <video #video autoplay playsinline muted (loadeddata)="ready.set(true)"></video>
      <footer>
        <button
          type="button"
          class="shutter"
          aria-label="Take the photo"
          [disabled]="!ready()"
          (click)="take()"
        ></button>
      </footer>
    }
  `,
  styleUrls: ['./cropper-modal.scss', './webcam.component.scss'],
  encapsulation: ViewEncapsulation.None, // also styles the modal around it
})
export class WebcamComponent implements OnDestroy {
  protected readonly close = injectClose<string>();
  private readonly video = viewChild<ElementRef<HTMLVideoElement>>('video');
  protected readonly ready = signal(false);
  protected readonly failed = signal(false);
  private stream: MediaStream | undefined;
  /**
   * Tells a start that is still waiting for permission that the component was destroyed meanwhile.
   */
  private gone = false;

  constructor() {
    // The video element can be queried only after rendering. As start is async, a missing camera
    // interface also ends up in this catch, like a refusal.
    afterNextRender(() => this.start().catch(() => this.failed.set(true)));
  }

  private async start(): Promise<void> {
    const stream = await navigator.mediaDevices.getUserMedia({ video: { width: { ideal: 1000 } } });
    const video = this.video()?.nativeElement;
    // Stored before the check, since stop works on this field. If the dialog was closed first,
    // ngOnDestroy found no stream to stop, so it is stopped here.
    this.stream = stream;
    if (this.gone || !video) this.stop();
    else video.srcObject = stream;
  }

  protected take(): void {
    const video = this.video()?.nativeElement;
    if (!video) return;
    const surface = document.createElement('canvas');
    // Uses the stream's own pixel size, not the size at which the video is shown.
    Object.assign(surface, { width: video.videoWidth, height: video.videoHeight });
    surface.getContext('2d')?.drawImage(video, 0, 0);
    // The blob is null if no image could be made, for example at zero size; the dialog then closes
    // without a photo.
    const finish = (photo: Blob | null) =>
      void this.close(photo ? URL.createObjectURL(photo) : undefined);
    surface.toBlob(finish, 'image/jpeg', 0.9);
  }

  private stop(): void {
    this.stream?.getTracks().forEach((track) => track.stop());
  }

  ngOnDestroy(): void {
    this.gone = true;
    this.stop();
  }
}
