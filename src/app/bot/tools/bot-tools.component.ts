/*
 * Turns a request of the assistant into one entry per call, and shows a search component or plain
 * text for each. The entries come from a shared service that keeps them by id, so their progress
 * outlives this component. When a search reports completion and no entry is still open, the
 * results are written into the request itself, and then the parent is told.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import type { BotToolRequest } from '../bot-message';
import { BotSearchComponent } from './bot-search.component';
import { BotToolsService } from './bot-tools.service';

/**
 * Shows and runs the tools that the assistant needs for its answer. The app supports only searches.
 */
@Component({
  selector: 'app-bot-tools',
  imports: [BotSearchComponent],
  template: `
    @for (action of actions(); track action.id) {
      @if (action.name === 'search_kestrova') {
        <app-bot-search
          [tool]="action"
          [sportName]="sportName()"
          [messageTime]="messageTime()"
          (complete)="toolComplete()"
        />
      } @else {
        <p>{{ action.name }}:{{ action.arguments }}</p>
      }
    }
  `,
  styles: `
    p {
      color: var(--ink-quiet);
      font-size: var(--text-s);
      overflow-wrap: anywhere;
    }
  `,
})
export class BotToolsComponent {
  readonly tool = input.required<BotToolRequest>();
  readonly sportName = input('');
  /** Epoch ms. */
  readonly messageTime = input(0);
  /** Emits when the request has the results of all its calls. */
  readonly toolCompleted = output<true>();

  private readonly tools = inject(BotToolsService);
  private readonly entries = computed(() => this.tools.getTools(this.tool()));
  /**
   * Ids are compared as text, so "b10" comes before "b9".
   */
  protected readonly actions = computed(() =>
    [...this.entries().values()].sort((one, other) => (one.id < other.id ? -1 : 1)),
  );

  protected toolComplete(): void {
    const entries = this.entries();
    if ([...entries.values()].some(({ completed }) => !completed)) return;
    // The results must be in the request before the event below, because the event carries only
    // `true`.
    for (const call of this.tool().submit_tool_outputs.tool_calls) {
      call.results = entries.get(call.id)?.data.value.results;
    }
    this.toolCompleted.emit(true);
  }
}
