import { Component, computed, inject, input, output } from '@angular/core';
import type { BotToolRequest } from '../bot-message';
import { BotSearchComponent } from './bot-search.component';
import { BotToolsService } from './bot-tools.service';

/** What the assistant wants done before it can answer. The app knows how to search, and nothing else. */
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
  /** Every call has its results, which stand in the request. */
  readonly toolCompleted = output<true>();

  private readonly tools = inject(BotToolsService);
  private readonly entries = computed(() => this.tools.getTools(this.tool()));
  protected readonly actions = computed(() =>
    [...this.entries().values()].sort((one, other) => (one.id < other.id ? -1 : 1)),
  );

  protected toolComplete(): void {
    const entries = this.entries();
    if ([...entries.values()].some(({ completed }) => !completed)) return;
    for (const call of this.tool().submit_tool_outputs.tool_calls) {
      call.results = entries.get(call.id)?.data.value.results;
    }
    this.toolCompleted.emit(true);
  }
}
