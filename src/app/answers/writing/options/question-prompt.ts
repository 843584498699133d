import type { AnswerThread } from '../../answer-thread';
import { questionText } from './thread-item';

const MARKUP = /<\/?[^>]+(?:>|$)/g;
const SIGNATURE = 'Asked using Kestrova Mobile App';
const INDENT = ' '.repeat(8);
/** Outside assistants know these sports by other names. */
const NAMES: Record<string, string> = { Hockey: 'Field Hockey', Football: 'soccer' };

/** Returns a question as a prompt for an outside assistant. */
export function questionPrompt(thread: AnswerThread, withInstructions: boolean): string {
  const { sportName = '', title, question } = thread;
  const sport = NAMES[sportName] ?? sportName;
  const prompt = withInstructions
    ? `You are an expert ${sport} coach please answer this question \n` +
      `${INDENT}"${questionText(thread)}".\n` +
      `${INDENT}Please keep the answer to 500 characters or less.`
    : `${question?.message && title ? `${title}? ${question.message}` : ''}\n${INDENT}`;
  return prompt.replace(MARKUP, '').replace(SIGNATURE, '');
}
