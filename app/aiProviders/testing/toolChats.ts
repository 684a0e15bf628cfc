/** Chats with tools, as services of the Chat Completions protocol take them. They refuse what any of the real ones refuses. */
import type { ServerResponse } from 'node:http';
import type { ChatMessage, ChatTool } from '../../channels';

export interface ToolChat {
  messages: ChatMessage[];
  tools: ChatTool[];
}

export type ToolChatReply =
  /** Only a stream can break off. */
  | { content?: string; calls?: [name: string, args: object][]; breaksOff?: true }
  /** A refusal. Some services never end it. */
  | { status: number; message: string; isEndless?: boolean }
  | 'no answer';

const knownKeywords = new Set(['type', 'description', 'enum', 'required', 'properties', 'items', 'anyOf']);

/**
 * Returns the first problem in the schema or, by recursion, in its parts; undefined if there is
 * none.
 */
function findSchemaProblem(schema: Record<string, unknown>): string | undefined {
  const unknown = Object.keys(schema).find((keyword) => !knownKeywords.has(keyword));
  if (unknown) return `Unknown name "${unknown}" in a schema.`;
  if (Array.isArray(schema['type'])) return 'A type must be one string.';
  // Only the values of `properties` are taken, so a property may have any name. `items` and
  // `anyOf` may hold one schema or a list, which `flat` makes alike.
  const parts = [
    ...Object.values(Object(schema['properties'])),
    ...[schema['items'] ?? []].flat(),
    ...[schema['anyOf'] ?? []].flat(),
  ] as Record<string, unknown>[];
  for (const part of parts) {
    const problem = findSchemaProblem(part);
    if (problem) return problem;
  }
  return undefined;
}

function findToolProblem({ function: { name, description, parameters } }: ChatTool): string | undefined {
  if (!/^[\w-]{1,64}$/.test(name)) return `Invalid name of a tool: ${name}.`;
  if (description.length > 1024) return `The description of ${name} is too long.`;
  const schema = parameters as Record<string, unknown>;
  return schema['type'] === 'object' ? findSchemaProblem(schema) : `${name} must take an object.`;
}

/**
 * Follows the messages in order with a set of open calls: an assistant's message opens ids, and a
 * tool's message closes one. If `call_0` and `call_1` are open and only `call_0` has its result, a
 * user's message is refused.
 */
export function findToolChatProblem({ messages, tools }: ToolChat): string | undefined {
  if (tools.length === 0 || tools.length > 128) return 'Invalid number of tools.';
  for (const tool of tools) {
    const problem = findToolProblem(tool);
    if (problem) return problem;
  }
  const open = new Set<string>();
  for (const [index, message] of messages.entries()) {
    const place = `messages[${index}]`;
    if (message.role === 'tool') {
      if (typeof message.content !== 'string') return `${place}: the result of a tool must be a text.`;
      // `delete` checks and closes in one step, so a second result for the same call is refused.
      if (!open.delete(message.tool_call_id)) return `${place}: no call has this id.`;
      continue;
    }
    if (open.size > 0) return `${place}: each call must be followed by its result.`;
    if (message.role !== 'assistant') {
      if (message.content.length === 0) return `${place} is empty.`;
      continue;
    }
    const calls = message.tool_calls ?? [];
    if (message.tool_calls?.length === 0) return `${place}: a list of calls can't be empty.`;
    if (!message.content && calls.length === 0) return `${place} is empty.`;
    for (const { id, function: called } of calls) {
      // Ids must differ only among open calls. `call_0` may come back in a later message, once its
      // result was given.
      if (!id || open.has(id)) return `${place}: calls need ids of their own.`;
      // Called only to throw when the arguments aren't JSON. The test server answers that with a
      // 500.
      JSON.parse(called.arguments);
      open.add(id);
    }
  }
  return open.size > 0 ? 'A call has no result.' : undefined;
}

export async function sendToolChatReply(
  response: ServerResponse,
  reply: ToolChatReply,
  isStreamed: boolean,
): Promise<void> {
  // The response stays open until the client leaves or the server stops.
  if (reply === 'no answer') return;
  if ('status' in reply) {
    const { status, message, isEndless } = reply;
    // Sends the status at once, so the client gets it even if no body follows and the response
    // never ends.
    response.writeHead(status).flushHeaders();
    if (message) response.write(JSON.stringify({ error: { message } }));
    return void (isEndless || response.end());
  }
  // As with some real services, the ids repeat in each answer.
  const calls = reply.calls?.map(([name, args], index) => ({
    id: `call_${index}`,
    type: 'function',
    function: { name, arguments: JSON.stringify(args) },
  }));
  const content = reply.content ?? null;
  if (!isStreamed) {
    const message = { role: 'assistant', content, ...(calls && { tool_calls: calls }) };
    const choices = [{ index: 0, message, finish_reason: calls ? 'tool_calls' : 'stop' }];
    return void response.end(JSON.stringify({ object: 'chat.completion', choices }));
  }
  response.writeHead(200, { 'content-type': 'text/event-stream' });
  const send = (delta: object): unknown =>
    response.write(`data: ${JSON.stringify({ choices: [{ index: 0, delta }] })}\n\n`);
  // The first delta names the role; the later ones add only content or calls.
  send({ role: 'assistant', content: '' });
  for (const piece of content?.match(/.{1,7}/gsu) ?? []) send({ content: piece });
  for (const [index, call] of calls?.entries() ?? []) {
    // The id and the name come once, with empty arguments. The pieces after it bear only the
    // index, by which the client must join them: `{"name":"frog"}` arrives as `{"name":"` and
    // `frog"}`.
    send({ tool_calls: [{ index, ...call, function: { ...call.function, arguments: '' } }] });
    for (const piece of call.function.arguments.match(/.{1,9}/gsu) ?? [])
      send({ tool_calls: [{ index, function: { arguments: piece } }] });
  }
  // A stream that breaks off ends without `[DONE]`, the one sign that it is incomplete.
  response.end(reply.breaksOff ? undefined : 'data: [DONE]\n\n');
}
