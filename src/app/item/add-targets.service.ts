import { inject, Injector, Service, type Signal, signal } from '@angular/core';
import { waitForRetry } from '../core/load-when-wanted';
import { type HandedItem, ITEM_SECTIONS, type AddTarget, type AddTargetName } from './sections';

/**
 * Knows whether a question, answer or plan is open to which an item can be added, and adds items
 * there or to the clipboard.
 */
@Service()
export class AddTargetsService {
  private readonly addTargets = inject(ITEM_SECTIONS).addTargets;
  private readonly injector = inject(Injector);
  private readonly loaded = new Map<AddTargetName, Promise<AddTarget | undefined>>();

  readonly question = this.isWaiting('question');
  readonly answer = this.isWaiting('answer');
  readonly plan = this.isWaiting('plan');

  constructor() {
    // Preload the clipboard, so that it also works offline.
    this.addTarget('clipboard').catch(() => undefined);
  }

  async give(name: AddTargetName, item: HandedItem): Promise<void> {
    await (await this.addTarget(name))?.take(item);
  }

  private isWaiting(name: AddTargetName): Signal<boolean> {
    const isOpen = signal(false);
    void this.follow(name, (isWaiting) => isOpen.set(isWaiting));
    return isOpen.asReadonly();
  }

  /** Repeats the request after a failure, so that the entry for adding items can still appear. */
  private async follow(name: AddTargetName, notify: (isWaiting: boolean) => void): Promise<void> {
    try {
      (await this.addTarget(name))?.isWaiting?.subscribe(notify);
    } catch {
      await waitForRetry();
      await this.follow(name, notify);
    }
  }

  /** Loads each target only once. After a failure, the next call tries again. */
  private addTarget(name: AddTargetName): Promise<AddTarget | undefined> {
    const known = this.loaded.get(name);
    if (known) return known;
    const loading = this.load(name);
    this.loaded.set(name, loading);
    loading.catch(() => this.loaded.delete(name));
    return loading;
  }

  private async load(name: AddTargetName): Promise<AddTarget | undefined> {
    const type = await this.addTargets[name]?.();
    return type && this.injector.get(type);
  }
}
