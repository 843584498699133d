import { randomUUID } from 'node:crypto';
import { collection } from '../store.ts';

/** A message in the form that the assistant's server sends. */
export interface Message {
  id: string;
  object: 'thread.message';
  /** Seconds since the epoch. */
  created_at: number;
  assistant_id: string;
  thread_id: string;
  run_id: string;
  role: 'user' | 'assistant';
  content: { type: 'text'; text: { value: string; annotations: [] } }[];
  file_ids: [];
  metadata: object;
}

/** A tool that the app has to run before the assistant can answer. */
export interface ToolCall {
  id: string;
  type: 'function';
  function: { name: string; arguments: string };
}

/** A question that the assistant is working on. It waits for the results of its tools. */
interface Run {
  id: string;
  calls: ToolCall[];
}

/** One conversation with the assistant of a sport. */
export interface Thread {
  id: string;
  /** The sport's name in lower case. */
  sport: string;
  /** Oldest first. */
  messages: Message[];
  run?: Run;
  /** What was last searched for or suggested. */
  topic?: string;
  /** Whether there are more results for the topic than it has listed. */
  hasMore?: boolean;
  /** The group that the coach mentioned, such as "14 girls". */
  players?: string;
  /** Addresses that it has already listed. */
  shown?: string[];
}

export const assistantThreads = collection<Thread>('assistantThreads', () => []);

export const newName = (kind: string): string => `${kind}_${randomUUID().replaceAll('-', '')}`;

export function addMessage(
  thread: Thread,
  role: Message['role'],
  value: string,
  run_id = '',
): void {
  thread.messages.push({
    id: newName('msg'),
    object: 'thread.message',
    created_at: Math.floor(Date.now() / 1000),
    assistant_id: role === 'assistant' ? `assistant_${thread.sport.replaceAll(' ', '_')}` : '',
    thread_id: thread.id,
    run_id,
    role,
    content: [{ type: 'text', text: { value, annotations: [] } }],
    file_ids: [],
    metadata: {},
  });
}
