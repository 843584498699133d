import { inject, Injectable, signal } from '@angular/core';
import type { MovedKind, ReorderRecord } from '../../../plan/layout/moves';
import { INDEX_FIELDS } from '../../../plan/layout/neighbours';
import { ownIndex, type PlanPosition } from '../../../plan/layout/positions';
import { PlannerEditingService } from '../editing/planner-editing.service';
import {
  type Box,
  type DropList,
  type DropZone,
  dropZones,
  zonesToShow,
  zoneUnder,
} from './drop-zones';
import { followPointer, type Step } from './follow-pointer';

/** The parts of `DropListDirective` that the service uses. */
interface ListOnPage {
  plannerDropList(): MovedKind;
  plannerDropFirst(): PlanPosition;
  element: HTMLElement;
}

/** Drags sections, rows, blocks and diagrams by their handles. */
@Injectable()
export class PlannerDragDropService {
  private readonly editing = inject(PlannerEditingService);
  readonly lists = new Set<ListOnPage>();
  /** Whether an item is being dragged. Videos and animations show a still picture meanwhile. */
  readonly dragging = signal(false);
  /** The drop zones near the pointer. `hovered` is the one that a drop would use. */
  readonly shown = signal<DropZone[]>([], { equal: hasSameZones });
  readonly hovered = signal<DropZone | undefined>(undefined);

  /**
   * Drags an item from the first press. Resolves to the move if it was dropped at another position.
   */
  async drag(
    press: PointerEvent,
    type: MovedKind,
    position: PlanPosition,
  ): Promise<ReorderRecord | undefined> {
    const handle = press.currentTarget as HTMLElement;
    const item = handle.closest<HTMLElement>(`[data-item="${type}"]`);
    const page = handle.closest<HTMLElement>('.page');
    if (!item || !page) return undefined;
    this.editing.updateEditing();
    const scale = this.editing.zoom();
    const boxOf = boxesIn(page, scale);
    // Measuring once is enough, because nothing else on the page moves while an item is dragged.
    const lists = this.measure(type, boxOf);
    const list = lists.find(({ element }) => element.contains(item));
    if (!list) return undefined;
    const start = { list, index: ownIndex(position), box: boxOf(item), handle: boxOf(handle) };
    const zones = dropZones(lists);
    const follow = ({ x, y, pointerY }: Step) => {
      const dragged = { ...start, box: moved(start.box, x, y), handle: moved(start.handle, x, y) };
      this.shown.set(zonesToShow(zones, dragged, start.handle.top + y + pointerY));
      this.hovered.set(zoneUnder(this.shown(), dragged, this.hovered()));
    };
    this.dragging.set(true);
    const isDropped = await followPointer(press, item, scale, type !== 'practiceRow', follow);
    const zone = isDropped ? this.hovered() : undefined;
    this.dragging.set(false);
    this.shown.set([]);
    this.hovered.set(undefined);
    settle(item, !!zone);
    return zone && moveTo(zone, type, position);
  }

  private measure(type: MovedKind, boxOf: (element: HTMLElement) => Box) {
    return [...this.lists]
      .filter((list) => list.plannerDropList() === type)
      .map(({ element, plannerDropFirst: first }) => {
        const items = [...element.querySelectorAll<HTMLElement>(`[data-item="${type}"]`)];
        return { element, type, first: first(), box: boxOf(element), items: items.map(boxOf) };
      });
  }
}

function hasSameZones(one: DropZone[], other: DropZone[]): boolean {
  return one.length === other.length && one.every((zone, index) => zone === other[index]);
}

/** Returns a function that measures elements in px on the unscaled page. */
function boxesIn(page: HTMLElement, scale: number): (element: HTMLElement) => Box {
  const origin = page.getBoundingClientRect();
  return (element) => {
    const { left, top, right, bottom } = element.getBoundingClientRect();
    return {
      left: (left - origin.left) / scale,
      right: (right - origin.left) / scale,
      top: (top - origin.top) / scale,
      bottom: (bottom - origin.top) / scale,
    };
  };
}

function moved({ left, top, right, bottom }: Box, x: number, y: number): Box {
  return { left: left + x, right: right + x, top: top + y, bottom: bottom + y };
}

/** Ends the drag. An item that was not moved slides back to where it was. */
function settle(item: HTMLElement, hasMoved: boolean): void {
  item.classList.remove('theDragged');
  item.style.transition = hasMoved ? '' : 'transform 0.2s ease-out';
  item.style.transform = '';
}

function moveTo(zone: DropZone, type: MovedKind, position: PlanPosition): ReorderRecord {
  const list: DropList = zone.list;
  const target = { ...list.first, [INDEX_FIELDS[type]]: zone.index, type };
  return { reorder: true, dropZoneId: zone.id, target, original: { ...position, type } };
}
