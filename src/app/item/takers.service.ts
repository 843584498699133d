import { inject, Injector, Service, type Signal, signal } from '@angular/core';
import { nextTry } from '../core/late-part';
import { type HandedItem, ITEM_SECTIONS, type ItemTaker, type TakerName } from './sections';

/**
 * Knows whether a question, answer or plan is open to which an item can be added, and adds items
 * there or to the clipboard.
 */
@Service()
export class TakersService {
  private readonly takers = inject(ITEM_SECTIONS).takers;
  private readonly injector = inject(Injector);
  private readonly loaded = new Map<TakerName, Promise<ItemTaker | undefined>>();

  readonly question = this.isWaiting('question');
  readonly answer = this.isWaiting('answer');
  readonly plan = this.isWaiting('plan');

  constructor() {
    // Preload the clipboard, so that it also works offline.
    this.taker('clipboard').catch(() => undefined);
  }

  async give(name: TakerName, item: HandedItem): Promise<void> {
    await (await this.taker(name))?.take(item);
  }

  private isWaiting(name: TakerName): Signal<boolean> {
    const isOpen = signal(false);
    void this.follow(name, (waits) => isOpen.set(waits));
    return isOpen.asReadonly();
  }

  /** Repeats the request after a failure, so that the entry for adding items can still appear. */
  private async follow(name: TakerName, take: (waits: boolean) => void): Promise<void> {
    try {
      (await this.taker(name))?.isWaiting?.subscribe(take);
    } catch {
      await nextTry();
      await this.follow(name, take);
    }
  }

  /** Loads each taker only once. After a failure, the next call tries again. */
  private taker(name: TakerName): Promise<ItemTaker | undefined> {
    const known = this.loaded.get(name);
    if (known) return known;
    const loading = this.load(name);
    this.loaded.set(name, loading);
    loading.catch(() => this.loaded.delete(name));
    return loading;
  }

  private async load(name: TakerName): Promise<ItemTaker | undefined> {
    const type = await this.takers[name]?.();
    return type && this.injector.get(type);
  }
}
