import { inject, Injectable, signal } from '@angular/core';
import type { FabricObject } from 'fabric/es';
import { isCropArea } from '../board/areas';
import type { ChalkCanvas } from '../board/chalk-canvas';
import { LinePath, type LineSettings } from '../board/line-path';
import type { PathCommand } from '../board/points';
import { ChalkCanvasService } from './chalk-canvas.service';

/** What changes on an object while it is drawn and edited. */
const KEPT = [
  'left',
  'top',
  'angle',
  'scaleX',
  'scaleY',
  'width',
  'height',
  'rx',
  'ry',
  'text',
  'fontSize',
  'fill',
  'stroke',
  'strokeWidth',
  'opacity',
  'path',
  'pathOffset',
  'strokeType',
  'endCap',
  'controlPoints',
] as const;

type Look = Partial<Record<(typeof KEPT)[number], unknown>>;

/** The whole sheet at one moment, back first; objects that did not change share their looks. */
type Moment = ReadonlyMap<FabricObject, Look>;

const MOST_STEPS = 100;

/**
 * The way back through what was done on the sheet. Nobody reports a step: whatever looks different
 * when the pointer has let go is one.
 */
@Injectable()
export class HistoryService {
  private readonly controller = inject(ChalkCanvasService);
  private canvas: ChalkCanvas | undefined;
  private moments: Moment[] = [];
  private readonly at = signal(0);
  private readonly length = signal(0);
  private isPressed = false;
  private readonly listeners = new AbortController();

  canUndo = () => this.at() > 0;
  canRedo = () => this.at() < this.length() - 1;

  follow(canvas: ChalkCanvas): void {
    this.canvas = canvas;
    this.moments = [this.look(canvas)];
    this.length.set(1);
    canvas.on('after:render', () => !this.isPressed && this.note());
    const options = { signal: this.listeners.signal, capture: true };
    const press = () => {
      this.note();
      this.isPressed = true;
    };
    const release = () => {
      this.isPressed = false;
      // What the release itself does comes first.
      setTimeout(() => !this.isPressed && this.note());
    };
    addEventListener('pointerdown', press, options);
    addEventListener('pointerup', release, options);
    addEventListener('pointercancel', release, options);
  }

  stop(): void {
    this.listeners.abort();
    this.canvas = undefined;
  }

  undo(): void {
    this.note();
    this.go(-1);
  }

  redo(): void {
    this.note();
    this.go(1);
  }

  private go(by: 1 | -1): void {
    const moment = this.moments[this.at() + by];
    if (!moment || !this.canvas) return;
    this.at.update((at) => at + by);
    this.show(this.canvas, moment);
  }

  private note(): void {
    const { canvas } = this;
    if (!canvas || canvas.isBusy || canvas.isMasked) return;
    const last = this.moments[this.at()];
    const now = this.look(canvas, last);
    const [before, after] = [[...last], [...now]];
    const isSame =
      before.length === after.length &&
      after.every(([object, look], place) => {
        const [other, otherLook] = before[place];
        return object === other && look === otherLook;
      });
    if (isSame) return;
    this.moments = [...this.moments.slice(0, this.at() + 1), now].slice(-MOST_STEPS);
    this.length.set(this.moments.length);
    this.at.set(this.moments.length - 1);
  }

  private look(canvas: ChalkCanvas, last?: Moment): Moment {
    const objects = canvas.getObjects().filter((object) => !isCropArea(object));
    return new Map(
      objects.map((object) => {
        const look = canvas.onSheet(object, () => lookOf(object));
        const before = last?.get(object);
        return [object, before && isSameLook(before, look) ? before : look];
      }),
    );
  }

  private show(canvas: ChalkCanvas, moment: Moment): void {
    canvas.discardActiveObject();
    const shown = canvas.getObjects();
    canvas.remove(...shown.filter((object) => !moment.has(object) && !isCropArea(object)));
    [...moment].forEach(([object, look], place) => {
      if (!shown.includes(object)) {
        canvas.insertAt(place, object);
        this.controller.holdObject(object);
      } else if (canvas.item(place) !== object) {
        canvas.moveObjectTo(object, place);
      }
      if (!isSameLook(lookOf(object), look)) wear(object, look);
    });
    canvas.redraw();
  }
}

function lookOf(object: FabricObject): Look {
  const properties = object as unknown as Look;
  return Object.fromEntries(KEPT.map((name) => [name, properties[name]]));
}

function isSameLook(a: Look, b: Look): boolean {
  return KEPT.every((name) => {
    const [one, other] = [a[name], b[name]];
    if (one === other) return true;
    return !!one && typeof one === 'object' && JSON.stringify(one) === JSON.stringify(other);
  });
}

function wear(object: FabricObject, { path, controlPoints, ...look }: Look): void {
  object.set(look);
  if (object instanceof LinePath) {
    object.reshape(path as PathCommand[], look as unknown as LineSettings);
    object.controlPoints = controlPoints as LinePath['controlPoints'];
  }
  object.setCoords();
}
