import { randomUUID } from 'node:crypto';
import { collection } from '../store.ts';

/** A message as the assistant's server sends it. */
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

/** Something that the app is to do before the assistant can answer. */
export interface ToolCall {
  id: string;
  type: 'function';
  function: { name: string; arguments: string };
}

/** The assistant at work on a question; it waits for the results of its tools. */
interface Run {
  id: string;
  calls: ToolCall[];
}

/** One conversation with a sport's assistant. */
export interface Thread {
  id: string;
  /** The sport's name in lower case. */
  sport: string;
  /** The earliest first. */
  messages: Message[];
  run?: Run;
  /** What was last searched for, or offered. */
  topic?: string;
  /** There is more about it than it has named. */
  hasMore?: boolean;
  /** Whom the coach has spoken of: "14 girls". */
  players?: string;
  /** The addresses of what it has named. */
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
