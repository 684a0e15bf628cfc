/** The Model Context Protocol: JSON-RPC 2.0, one message per line. */

import { isRecord } from '@core/tables/isRecord';
import { usageAnalytics } from '@foundation/services/usageAnalytics';
import { getAppVersion } from '@foundation/version';
import { getErrorMessage } from '../model/results';
import { getMcpServerInstructions, mcpResources } from './guides';
import type { McpServerHandlers, McpSession } from './McpServer';
import { callMcpTool, listMcpTools, toMcpToolResult } from './mcpTools';

/** The first is the default. */
const mcpSupportedProtocolVersions = ['2025-06-18', '2025-03-26', '2024-11-05'];

/** In milliseconds. */
const progressInterval = 5000;

type Params = Record<string, unknown>;
type Answer = { result: unknown } | { error: { code: number; message: string } };

/**
 * These two turn a missing or mistyped field into an empty value, so the code below can read what
 * a client sent without checking it first.
 */
const asText = (value: unknown): string => (typeof value === 'string' ? value : '');
const asRecord = (value: unknown): Params => (isRecord(value) ? value : {});
/**
 * A failure while handling a request becomes a tool result marked as an error, with its message
 * for the agent to read, rather than a JSON-RPC error.
 */
const toErrorResult = (error: unknown) => toMcpToolResult({ message: getErrorMessage(error) }, true);

export interface McpMessageHandler {
  /** Takes the lines of one client. They are handled one after another. */
  receive(line: string): void;
  /** The client is gone: whatever still runs or waits for it stops. */
  close(): void;
}

export function createMcpMessageHandler({
  handlers,
  send,
}: {
  handlers: McpServerHandlers;
  send(text: string): void;
}): McpMessageHandler {
  // Shared by all requests of one client: `initialize` fills in the name, and later calls report
  // it.
  const session: McpSession = { clientName: null, knownProject: null, knownHints: new Set() };
  const reply = (id: unknown, answer: Answer) => send(JSON.stringify({ jsonrpc: '2.0', id, ...answer }));

  async function handleMessage(message: Params | null, signal: AbortSignal): Promise<void> {
    if (!message) return reply(null, { error: { code: -32700, message: 'Parse error.' } });
    // A message without an id is a notification: it is neither run nor answered, and an id of null
    // is treated alike. The id 0 passes, as only null and undefined equal null here.
    if (message.id == null) return;
    const answer = await handleMcpRequest(
      asText(message.method),
      asRecord(message.params),
      handlers,
      session,
      signal,
    ).catch((error) => ({ result: toErrorResult(error) }));
    reply(message.id, answer);
  }

  let queue = Promise.resolve();
  /** By the id of the request. */
  const unanswered = new Map<unknown, AbortController>();
  function receive(line: string): void {
    const message = parseMessage(line);
    // Not after the ones before, which it may be about.
    if (message?.method === 'notifications/cancelled') {
      // Aborts the request whether it runs or still waits in the queue. It keeps its place there
      // and is still answered. An id that is unknown or already answered has no effect.
      unanswered.get(asRecord(message.params).requestId)?.abort();
      return;
    }
    const stop = new AbortController();
    unanswered.set(message?.id, stop);
    // From now on: a request that waits for the one before it would time out as well.
    const endProgress = sendProgress(message, send);
    // The catch keeps the chain resolved. Without it, one failure of `send` would leave the queue
    // rejected, and no later message would be handled.
    queue = queue
      .then(() => handleMessage(message, stop.signal))
      .catch((error) => console.error('[MCP] Unable to answer:', error))
      .finally(() => {
        // Runs after success and failure alike, or else the timer would go on sending progress for
        // a finished request.
        endProgress();
        unanswered.delete(message?.id);
      });
  }
  return {
    receive,
    close() {
      for (const request of unanswered.values()) request.abort();
    },
  };
}

function parseMessage(line: string): Params | null {
  try {
    // Only a syntax error gives null, and with it the answer "Parse error." Valid JSON that isn't
    // an object, such as `null`, becomes an empty record, which has no id and so gets no answer.
    return asRecord(JSON.parse(line));
  } catch {
    return null;
  }
}

/** Clients give up on a request that they hear nothing of. Returns a function that stops. */
function sendProgress(message: Params | null, send: (text: string) => void): () => void {
  const { progressToken } = asRecord(asRecord(message?.params)._meta);
  // A client that gives no token hasn't asked for progress, so no timer starts and there is
  // nothing to stop. The type is tested rather than the truthiness, since 0 is a token as well.
  if (typeof progressToken !== 'string' && typeof progressToken !== 'number') return () => {};
  let progress = 0;
  const timer = setInterval(() => {
    progress += progressInterval / 1000;
    const params = { progressToken, progress, message: `Running for ${progress} s` };
    send(JSON.stringify({ jsonrpc: '2.0', method: 'notifications/progress', params }));
  }, progressInterval);
  return () => clearInterval(timer);
}

async function handleMcpRequest(
  method: string,
  params: Params,
  handlers: McpServerHandlers,
  session: McpSession,
  signal: AbortSignal,
): Promise<Answer> {
  // A request that was cancelled while it waited ends here, before it has had any effect.
  signal.throwIfAborted();
  switch (method) {
    case 'initialize':
      return { result: initialize(params, handlers, session) };
    case 'ping':
      return { result: {} };
    case 'tools/list':
      return { result: { tools: listMcpTools(handlers) } };
    case 'tools/call': {
      const toolName = asText(params.name);
      const startTime = Date.now();
      // Caught here rather than by the caller, so that a failed call is reported too, with its
      // duration and `success: false`.
      const result = await callMcpTool(toolName, params.arguments ?? {}, handlers, session, signal).catch(
        toErrorResult,
      );
      usageAnalytics.reportUsage('mcp-tool-called', {
        toolName,
        clientName: session.clientName,
        success: !result.isError,
        durationMs: Date.now() - startTime,
        transport: handlers.transport,
      });
      return { result };
    }
    case 'resources/list':
      return { result: { resources: mcpResources.map(({ read: _, ...resource }) => resource) } };
    case 'resources/read': {
      const uri = asText(params.uri);
      const resource = mcpResources.find((each) => each.uri === uri);
      return resource
        ? { result: { contents: [{ uri, mimeType: resource.mimeType, text: resource.read() }] } }
        : { error: { code: -32002, message: `Resource not found: ${uri}` } };
    }
    default:
      return { error: { code: -32601, message: `Method not found: ${method}` } };
  }
}

function initialize(params: Params, handlers: McpServerHandlers, session: McpSession) {
  const { isReadOnly, transport } = handlers;
  const clientInfo = asRecord(params.clientInfo);
  // Undefined where the transport has no `getOpenedProject`, null where it has one but no project
  // is open. The instructions and the reported `hasOpenedProject` depend on that difference.
  const openedProject = handlers.getOpenedProject?.();
  session.clientName = asText(clientInfo.name) || null;
  session.knownProject = openedProject ?? session.knownProject;
  usageAnalytics.reportUsage('mcp-agent-connected', {
    clientName: session.clientName,
    clientVersion: asText(clientInfo.version) || null,
    isReadOnly,
    hasOpenedProject: openedProject === undefined ? null : !!openedProject,
    transport,
  });
  // A supported version is confirmed as requested. Any other, such as `1999`, gets the first of
  // the list, `2025-06-18`.
  return {
    protocolVersion:
      mcpSupportedProtocolVersions.find((version) => version === params.protocolVersion) ??
      mcpSupportedProtocolVersions[0],
    capabilities: { tools: {}, resources: {} },
    serverInfo: { name: 'varnoth', version: getAppVersion() },
    instructions: getMcpServerInstructions({ isReadOnly, openedProject }),
  };
}
