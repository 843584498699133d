/** A message in a conversation with the assistant, as the server sends it. */
export interface BotMessage {
  id: string;
  object?: string;
  /** Epoch seconds; the app's own messages may have epoch ms or an ISO date. */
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

/** Something that the app must do before the assistant can answer. */
export interface BotToolCall {
  id: string;
  function: {
    name: string;
    /** JSON text. */
    arguments?: string;
  };
  /** What the app has found for this call. */
  results?: object;
}

export interface BotToolRequest {
  type: 'submit_tool_outputs';
  runId: string;
  threadId?: string;
  submit_tool_outputs: { tool_calls: BotToolCall[] };
  /** Id that the app sets to tell requests apart. */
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

/** Returns all text of a message. */
export const textOf = ({ content }: BotMessage): string =>
  content.map(({ text }) => text?.value ?? '').join('\n\n');
