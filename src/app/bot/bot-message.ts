/** A message of an assistant's conversation, as its server sends it. */
export interface BotMessage {
  id: string;
  object?: string;
  /** Seconds since the epoch; the app's own messages count in ms. */
  created_at: number | string;
  assistant_id?: string;
  thread_id?: string;
  run_id?: string;
  role: 'user' | 'assistant';
  content: BotContent[];
  file_ids?: unknown[];
  metadata?: object;
}

/** Text is Markdown; other kinds are shown as they are. */
export type BotContent = BotTextContent | { type: string; text?: undefined };

export interface BotTextContent {
  type: 'text';
  text: { value: string; annotations: unknown[] };
}

/** Something that the app is to do before the assistant can answer. */
export interface BotToolCall {
  id: string;
  function: {
    name: string;
    /** JSON text. */
    arguments?: string;
  };
  /** What the app has found for it. */
  results?: object;
}

export interface BotToolRequest {
  type: 'submit_tool_outputs';
  runId: string;
  threadId?: string;
  submit_tool_outputs: { tool_calls: BotToolCall[] };
  /** Given by the app, which tells requests apart by it. */
  tool_id?: string;
  run_id?: string;
}

export type BotToolOutput = { tool_call_id: string; output: string } | { cancel: true };

export type BotReply = BotMessage[] | BotToolRequest | { message?: string };

export const isToolRequest = (reply: BotReply): reply is BotToolRequest =>
  'type' in reply && reply.type === 'submit_tool_outputs';

export const textPart = (value: string): BotTextContent => ({
  type: 'text',
  text: { value, annotations: [] },
});

/** The text of a message with nothing but text. */
export const textOf = ({ content }: BotMessage): string =>
  content.map(({ text }) => text?.value ?? '').join('\n\n');
