import { Service } from '@angular/core';
import { BehaviorSubject } from 'rxjs';
import type { BotSearchAction } from '../../search/search-results';
import type { BotToolCall, BotToolRequest } from '../bot-message';
import type { BotSearch } from './bot-search.service';

/** The assistant's call of a tool, and its progress. */
export interface BotToolAction {
  id: string;
  name: string;
  /** JSON text from the assistant. */
  arguments: string;
  parentToolId: string | undefined;
  data: BotSearch;
  completed: boolean;
}

/** Remembers all calls, so that they continue when they are shown again. */
@Service()
export class BotToolsService {
  private readonly actions = new Map<string, BotToolAction>();

  /** Returns the calls of a request by their ids. */
  getTools(request: BotToolRequest): Map<string, BotToolAction> {
    const calls = request.submit_tool_outputs.tool_calls;
    return new Map(
      calls.map((call) => {
        const known = this.actions.get(call.id);
        const action = known ?? newAction(call, request.tool_id);
        this.actions.set(call.id, action);
        return [call.id, action];
      }),
    );
  }
}

function newAction(
  { function: { arguments: text = '', name }, id }: BotToolCall,
  parentToolId: string | undefined,
): BotToolAction {
  const data: BotSearch = new BehaviorSubject<BotSearchAction>({
    status: 'pending',
    action: 'pending',
    results: [],
    arguments: { query: '', sportName: '', sportCodeId: -1 },
  });
  return { id, name, arguments: text, parentToolId, data, completed: false };
}
