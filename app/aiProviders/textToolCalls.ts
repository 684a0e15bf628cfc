/** Lets models that only read and write text, as those behind the assistant tools, call the editor's tools. */
import type { ChatCompletionRequest, ChatMessage, ChatReply } from '../channels';
import { escapeLineBreaks, parseAnswer, withoutThoughts } from './parseAnswer';

const howToAnswer = `Answer with one JSON object and nothing else: {"text": "what the user reads, in Markdown", "calls": [{"name": "a tool", "arguments": {}}]}. Leave "calls" empty once you are done. You get the results of the calls before you go on.`;

function describe(message: ChatMessage): string {
  switch (message.role) {
    case 'system':
      return message.content;
    case 'tool':
      return `RESULT of ${message.tool_call_id}: ${message.content}`;
    case 'user': {
      const { content } = message;
      if (typeof content === 'string') return `USER: ${content}`;
      return `USER: ${content.map((part) => (part.type === 'text' ? part.text : '(a picture)')).join('\n')}`;
    }
    case 'assistant': {
      const calls = message.tool_calls?.map(
        ({ id, function: called }) => `CALL ${id}: ${called.name}(${called.arguments})`,
      );
      return ['YOU:', message.content ?? '', ...(calls ?? [])].join('\n');
    }
  }
}

export function toPrompt({ messages, tools }: ChatCompletionRequest): string {
  const [instructions = '', ...conversation] = messages.map(describe);
  if (tools.length === 0) return [instructions, ...conversation].join('\n\n');
  return [
    instructions,
    '# Tools',
    ...tools.map(({ function: definition }) => JSON.stringify(definition)),
    '# Conversation',
    ...conversation,
    '# Your answer',
    howToAnswer,
  ].join('\n\n');
}

/** Throws if the text has calls that can't be read. */
export function parseReply(answer: string): ChatReply {
  const text = withoutThoughts(answer);
  let reply: { text?: unknown; calls?: unknown } = {};
  try {
    reply = parseAnswer(text) as typeof reply;
  } catch {
    if (/"calls"\s*:\s*\[/.test(text)) throw new Error("The tool calls in the model's answer can't be read.");
  }
  // It has answered the user directly, maybe with an object as an example.
  if (typeof reply.text !== 'string' && !Array.isArray(reply.calls))
    return { role: 'assistant', content: text };
  const calls = (Array.isArray(reply.calls) ? reply.calls : []).filter(
    (call: { name?: unknown } | null) => typeof call?.name === 'string',
  );
  return {
    role: 'assistant',
    content: typeof reply.text === 'string' ? reply.text : null,
    tool_calls: calls.map(({ name, arguments: args }: { name: string; arguments?: unknown }) => ({
      id: '',
      type: 'function' as const,
      // Many models are used to writing the arguments as JSON text.
      function: {
        name,
        arguments: typeof args === 'string' ? escapeLineBreaks(args) : JSON.stringify(args ?? {}),
      },
    })),
  };
}
