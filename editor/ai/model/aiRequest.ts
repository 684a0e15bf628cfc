/** What the editor reads out of a chat with the AI. These functions change nothing. */
import type { EditorFunctionCallResult as FinishedResult } from '@editor/editor-functions/dispatchEditorFunctionCalls';
import type {
  AiAssistantMessage,
  AiFunctionCall,
  AiFunctionCallOutput,
  AiOrchestratorPlan,
  AiOutputItem,
  AiRequest,
  AiRequestSummary,
  AiUserMessage,
} from '@editor/services/generation';

/** What became of a call in the editor, until the AI has its output. */
export type EditorFunctionCallResult = FinishedResult | { status: 'working'; call_id: string };
type Results = readonly EditorFunctionCallResult[];

export const isAssistantMessage = (item: AiOutputItem): item is AiAssistantMessage =>
  item.type === 'message' && item.role === 'assistant';
export const isUserMessage = (item: AiOutputItem): item is AiUserMessage =>
  item.type === 'message' && item.role === 'user';
export const isFunctionCallOutput = (item: AiOutputItem): item is AiFunctionCallOutput =>
  item.type === 'function_call_output';

export const getFunctionCalls = ({ content }: AiAssistantMessage): AiFunctionCall[] =>
  content.filter((part) => part.type === 'function_call');

/** Undefined when it isn't the JSON text of an object. */
export function parseJsonObject(json: string): Record<string, unknown> | undefined {
  try {
    const value: unknown = JSON.parse(json);
    return typeof value === 'object' && value !== null ? (value as Record<string, unknown>) : undefined;
  } catch {
    return undefined;
  }
}

export const getUserRequestText = ({ content }: AiUserMessage): string =>
  content.flatMap(({ type, text }) => (type === 'user_request' ? [text] : [])).join(' ');

export const getAiRequestTitle = ({ title, firstUserMessage }: AiRequestSummary): string =>
  title || (firstUserMessage ? getUserRequestText(firstUserMessage) : '');

export function getAiRequestSummary(request: AiRequest): AiRequestSummary {
  const { output } = request;
  const [first] = output;
  return {
    id: request.id,
    title: request.title ?? null,
    archivedAt: request.archivedAt ?? null,
    gameId: request.gameId ?? null,
    createdAt: request.createdAt,
    updatedAt: request.updatedAt,
    userId: request.userId,
    status: request.status,
    mode: request.mode,
    error: request.error,
    forkedFromAiRequestId: request.forkedFromAiRequestId ?? null,
    parentAiRequestId: request.parentAiRequestId ?? null,
    totalPriceInCredits: request.totalPriceInCredits ?? null,
    lastUserMessagePriceInCredits: request.lastUserMessagePriceInCredits ?? null,
    firstUserMessage: first && isUserMessage(first) ? first : null,
    lastMessage: output.at(-1) ?? null,
    outputMessagesCount: output.length,
  };
}

/** Three retries in a row without anything new are enough. */
export const canRetryAiRequest = (request: AiRequest): boolean =>
  request.status === 'error' &&
  !(request.retriedAfterMessagesCount === request.output.length && (request.retriesInARowCount ?? 0) >= 3);

/** Each call with its output, in the order of the conversation. Ids may repeat: an output answers the latest call. */
export function getFunctionCallToOutputMap({
  output,
}: Pick<AiRequest, 'output'>): Map<AiFunctionCall, AiFunctionCallOutput | null> {
  const outputs = new Map<AiFunctionCall, AiFunctionCallOutput | null>();
  const openCalls = new Map<string, AiFunctionCall>();
  for (const item of output) {
    if (isAssistantMessage(item))
      for (const call of getFunctionCalls(item)) {
        outputs.set(call, null);
        openCalls.set(call.call_id, call);
      }
    if (!isFunctionCallOutput(item)) continue;
    const call = openCalls.get(item.call_id);
    if (call) outputs.set(call, item);
    openCalls.delete(item.call_id);
  }
  return outputs;
}

/**
 * The calls that the editor still has to run: those without an output or a result, in the assistant's last messages with
 * calls. A message without any ends an earlier turn.
 */
export function getFunctionCallsToProcess(
  { output }: Pick<AiRequest, 'output'>,
  results: Results | null,
): AiFunctionCall[] {
  const done = new Set(results?.map(({ call_id }) => call_id));
  const calls: AiFunctionCall[] = [];
  let hasMetCalls = false;
  for (const item of output.toReversed()) {
    if (isFunctionCallOutput(item)) done.add(item.call_id);
    if (!isAssistantMessage(item)) continue;
    const ofMessage = getFunctionCalls(item);
    if (ofMessage.length === 0 && hasMetCalls) break;
    hasMetCalls ||= ofMessage.length > 0;
    calls.unshift(
      ...ofMessage.filter(({ call_id, subAgentAiRequestId }) => !subAgentAiRequestId && !done.has(call_id)),
    );
  }
  return calls;
}

const getSubAgentFunctionCalls = ({ output }: Pick<AiRequest, 'output'>): AiFunctionCall[] =>
  output
    .filter(isAssistantMessage)
    .flatMap(getFunctionCalls)
    .filter(({ subAgentAiRequestId }) => subAgentAiRequestId);

/** Those without a later output: ids may repeat. */
export function getPendingSubAgentFunctionCalls({ output }: Pick<AiRequest, 'output'>): AiFunctionCall[] {
  const answered = new Set<string>();
  const pending: AiFunctionCall[] = [];
  for (const item of output.toReversed()) {
    if (isFunctionCallOutput(item)) answered.add(item.call_id);
    if (isAssistantMessage(item))
      pending.unshift(
        ...getFunctionCalls(item).filter(
          ({ call_id, subAgentAiRequestId }) => subAgentAiRequestId && !answered.has(call_id),
        ),
      );
  }
  return pending;
}

const subAgentIds = new WeakMap<AiRequest, string[]>();

/** The requests of the sub-agents that are at work for a request. */
export function getActiveSubAgentIds(request: AiRequest): string[] {
  if (request.status === 'suspended') return [];
  // The store asks with each change.
  const ids =
    subAgentIds.get(request) ??
    getPendingSubAgentFunctionCalls(request).flatMap(({ subAgentAiRequestId: id }) => id ?? []);
  subAgentIds.set(request, ids);
  return ids;
}

/** The call of the parent that a sub-agent does. */
export const getLaunchingCall = (
  { id, parentAiRequestId }: AiRequest,
  aiRequests: ReadonlyMap<string, AiRequest>,
): AiFunctionCall | undefined => {
  const parent = parentAiRequestId && aiRequests.get(parentAiRequestId);
  return parent
    ? getSubAgentFunctionCalls(parent).find(({ subAgentAiRequestId }) => subAgentAiRequestId === id)
    : undefined;
};

/** An explorer only reads: its scripts run read-only. */
export function getSubAgentKind(
  request: AiRequest,
  aiRequests: ReadonlyMap<string, AiRequest>,
): 'explorer' | 'edit' | null {
  const name = getLaunchingCall(request, aiRequests)?.name;
  if (name === 'run_explorer_agent') return 'explorer';
  return name === 'run_edit_agent' ? 'edit' : null;
}

export const getFunctionCallName = ({ output }: Pick<AiRequest, 'output'>, callId: string): string | null =>
  output
    .filter(isAssistantMessage)
    .flatMap(getFunctionCalls)
    .findLast(({ call_id }) => call_id === callId)?.name ?? null;

type PlanTask = AiOrchestratorPlan['tasks'][number];
const taskStatuses: readonly unknown[] = [
  'pending',
  'in_progress',
  'done',
  'voided',
] satisfies PlanTask['status'][];

/** Models write plans as they like. */
function isPlanTask(task: unknown): task is PlanTask {
  const { id, title, description = '', status } = Object(task);
  return [id, title, description].every((text) => typeof text === 'string') && taskStatuses.includes(status);
}

/** The plan in the output of a call. */
export function getPlan({ output }: AiFunctionCallOutput): AiOrchestratorPlan | null {
  const plan = output.includes('"plan"') && parseJsonObject(output)?.['plan'];
  const { tasks } = Object(plan) as { tasks?: unknown };
  return Array.isArray(tasks) ? { tasks: tasks.filter(isPlanTask) } : null;
}

/** The latest plan, unless it is done. */
export function getActiveOrchestratorPlan({ output }: Pick<AiRequest, 'output'>): AiOrchestratorPlan | null {
  for (const item of output.toReversed()) {
    const plan = isFunctionCallOutput(item) && getPlan(item);
    if (plan) return plan.tasks.some(({ status }) => status !== 'done' && status !== 'voided') ? plan : null;
  }
  return null;
}

/** Whether the service or one of its agents is at work. */
export const isAiRequestWorking = (request: AiRequest): boolean =>
  request.status === 'working' || (request.status === 'ready' && getActiveSubAgentIds(request).length > 0);

/**
 * Whether anything is left to do, for the service or for the editor. Results that couldn't be returned go with the user's
 * next message.
 */
export const hasAiRequestPendingWork = (
  request: AiRequest,
  results: Results | null,
  hasSendingFailed = false,
): boolean =>
  request.status === 'working' ||
  !!results?.some(({ status }) => status === 'working' || (status === 'finished' && !hasSendingFailed)) ||
  (request.status === 'ready' &&
    (getActiveSubAgentIds(request).length > 0 || getFunctionCallsToProcess(request, results).length > 0));

/** The fetched request may begin at the last message that was known. */
export function hasAiRequestChanged(previous: AiRequest | null, { status, output }: AiRequest): boolean {
  const isLastRepeated = !!previous?.output.at(-1)?.messageId;
  return status !== previous?.status || output.length - (isLastRepeated ? 1 : 0) > 0;
}

/** Joins what is known of a request with what was fetched from its last known message on. */
export function mergeIncrementalAiRequestOutput(
  stored: AiRequest | undefined,
  fetched: AiRequest,
  fromMessageId: string | undefined,
): AiRequest {
  if (!stored || !fromMessageId || fetched.output[0]?.messageId !== fromMessageId) return fetched;
  const index = stored.output.findIndex(({ messageId }) => messageId === fromMessageId);
  return index < 0 ? fetched : { ...fetched, output: [...stored.output.slice(0, index), ...fetched.output] };
}

/** For the AI's searches in the stores. */
export function getLastUserAndAssistantMessages(output: readonly AiOutputItem[]): {
  lastUserMessage: string | null;
  lastAssistantMessages: string[];
} {
  const lastUserIndex = output.findLastIndex(isUserMessage);
  const lastUserMessage = output[lastUserIndex];
  return {
    lastUserMessage:
      (lastUserMessage && isUserMessage(lastUserMessage) && lastUserMessage.content[0]?.text) || null,
    lastAssistantMessages: output
      .slice(lastUserIndex + 1)
      .reverse()
      .filter(isAssistantMessage)
      .flatMap(({ content }) => content.flatMap((part) => (part.type === 'output_text' ? [part.text] : [])))
      .slice(0, 5),
  };
}
