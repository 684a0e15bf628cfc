/** What the chat shows of a request, in order. */

import { findAnyTool } from '@editor/editor-functions/editorFunctions';
import type {
  AiAssistantMessage,
  AiFunctionCall,
  AiFunctionCallOutput,
  AiOrchestratorPlan,
  AiOutputItem,
  AiRequest,
  AiUserMessage,
} from '@editor/services/generation';
import {
  type EditorFunctionCallResult,
  getFunctionCalls,
  getFunctionCallToOutputMap,
  getPlan,
  isAssistantMessage,
  isFunctionCallOutput,
  isUserMessage,
} from '../model/aiRequest';

export interface FunctionCallItem {
  /** The row's identity: an expanded row stays so while the request is refreshed. */
  key: string;
  functionCall: AiFunctionCall;
  existingFunctionCallOutput: AiFunctionCallOutput | null;
  /** What the editor has done, as long as the AI has no output. */
  editorFunctionCallResult: EditorFunctionCallResult | null;
}

/** An item that the AI has written, with what belongs to all of them. */
type AnswerItem = AiAssistantMessage | AiFunctionCallOutput;

export type ChatMessageItem =
  | { kind: 'user_message'; messageIndex: number; message: AiUserMessage }
  | {
      kind: 'text';
      messageIndex: number;
      messageContentIndex: number;
      text: string;
      isReasoning: boolean;
      isLastMessage: boolean;
      functionCallItems: FunctionCallItem[];
    }
  | { kind: 'function_call_group'; items: FunctionCallItem[] }
  | { kind: 'save'; messageIndex: number; message: AnswerItem; isRestored: boolean; isSaving: boolean }
  | {
      kind: 'suggestions';
      messageIndex: number;
      message: AnswerItem;
      onlyShowExplanationMessage: boolean;
      functionCallItems: FunctionCallItem[];
    }
  | {
      kind: 'orchestrator_plan';
      messageIndex: number;
      messageId: string;
      plan: AiOrchestratorPlan;
      /** What the AI wrote right after it. */
      followingText: Extract<ChatMessageItem, { kind: 'text' }> | null;
    };

type ResultsByCallId = ReadonlyMap<string, EditorFunctionCallResult>;

const makeFunctionCallItem = (
  key: string,
  functionCall: AiFunctionCall,
  outputs: ReadonlyMap<AiFunctionCall, AiFunctionCallOutput | null>,
  results: ResultsByCallId,
): FunctionCallItem => {
  const existingFunctionCallOutput = outputs.get(functionCall) ?? null;
  return {
    key,
    functionCall,
    existingFunctionCallOutput,
    editorFunctionCallResult: existingFunctionCallOutput ? null : (results.get(functionCall.call_id) ?? null),
  };
};

/** Some tools are the service's own matter. Calls for a task of a plan are shown there. */
const isShownByItself = ({ name, taskId }: AiFunctionCall): boolean => {
  const tool = findAnyTool(name);
  return !taskId && !(tool && !tool.renderForEditor);
};

/** The calls that were made for the tasks of plans, by the task's id. */
export function getFunctionCallItemsByTaskId(
  { output }: AiRequest,
  results: readonly EditorFunctionCallResult[] = [],
): ReadonlyMap<string, FunctionCallItem[]> {
  const calls = output.filter(isAssistantMessage).flatMap(getFunctionCalls);
  const byTaskId = new Map<string, FunctionCallItem[]>();
  if (!calls.some(({ taskId }) => taskId)) return byTaskId;
  const outputs = getFunctionCallToOutputMap({ output });
  const resultsByCallId = new Map(results.map((result) => [result.call_id, result]));
  for (const call of calls) {
    if (!call.taskId) continue;
    const item = makeFunctionCallItem(`${call.taskId}:${call.call_id}`, call, outputs, resultsByCallId);
    byTaskId.set(call.taskId, [...(byTaskId.get(call.taskId) ?? []), item]);
  }
  return byTaskId;
}

export function buildChatMessageItems(
  { output, mode, forkedAfterNewMessageId }: AiRequest,
  results: readonly EditorFunctionCallResult[] = [],
  savingProjectForMessageId: string | null = null,
): ChatMessageItem[] {
  const outputs = getFunctionCallToOutputMap({ output });
  const resultsByCallId = new Map(results.map((result) => [result.call_id, result]));
  const items: ChatMessageItem[] = [];
  const shownVersions = new Set<string>();
  /** Calls of earlier messages, and of the present one, that have no place yet. */
  let carried: FunctionCallItem[] = [];
  let pending: FunctionCallItem[] = [];

  const addGroup = (group: FunctionCallItem[]): void => {
    if (group.length > 0) items.push({ kind: 'function_call_group', items: group });
  };
  const flush = (): void => {
    addGroup([...carried, ...pending]);
    carried = [];
    pending = [];
  };
  /** The calls that are shown together with what comes after them. */
  const gather = (): FunctionCallItem[] => {
    addGroup(carried);
    carried = [];
    const gathered = pending;
    pending = [];
    return gathered;
  };

  const addAssistantMessage = (message: AiAssistantMessage, messageIndex: number): void => {
    carried.push(...pending);
    pending = [];
    for (const [messageContentIndex, part] of message.content.entries()) {
      if (part.type === 'function_call') {
        if (isShownByItself(part))
          pending.push(
            makeFunctionCallItem(`${messageIndex}:${messageContentIndex}`, part, outputs, resultsByCallId),
          );
        continue;
      }
      items.push({
        kind: 'text',
        messageIndex,
        messageContentIndex,
        text: (part.type === 'reasoning' ? part.summary.text : part.text).trim(),
        isReasoning: part.type === 'reasoning',
        isLastMessage: messageIndex === output.length - 1,
        functionCallItems: gather(),
      });
    }
  };

  const addWhatComesWith = (message: AnswerItem, messageIndex: number): void => {
    const { messageId, projectVersionIdAfterMessage: version, suggestions } = message;
    const isSaving = !version && !!messageId && messageId === savingProjectForMessageId;
    if ((version && !shownVersions.has(version)) || isSaving) {
      if (version) shownVersions.add(version);
      flush();
      const isRestored = !!messageId && messageId === forkedAfterNewMessageId;
      items.push({ kind: 'save', messageIndex, message, isRestored, isSaving });
    }
    if (suggestions) {
      const functionCallItems = suggestions.explanationMessage && pending.length > 0 ? gather() : [];
      flush();
      const onlyShowExplanationMessage = messageIndex < output.length - 1;
      items.push({
        kind: 'suggestions',
        messageIndex,
        message,
        onlyShowExplanationMessage,
        functionCallItems,
      });
    }
  };

  for (const [messageIndex, message] of output.entries()) {
    if (isUserMessage(message)) {
      flush();
      items.push({ kind: 'user_message', messageIndex, message });
      continue;
    }
    if (isAssistantMessage(message)) addAssistantMessage(message, messageIndex);
    addWhatComesWith(message, messageIndex);
    const plan = mode === 'orchestrator' && isFunctionCallOutput(message) && getPlan(message);
    if (!plan) continue;
    flush();
    const { messageId = '' } = message;
    items.push({ kind: 'orchestrator_plan', messageIndex, messageId, plan, followingText: null });
  }
  flush();
  return joinPlans(items);
}

/** A plan takes the place of the one before, unless something was said between them, and takes in the text after it. */
function joinPlans(items: ChatMessageItem[]): ChatMessageItem[] {
  const joined: ChatMessageItem[] = [];
  for (const item of items) {
    const last = joined.at(-1);
    if (item.kind === 'text' && item.text && last?.kind === 'orchestrator_plan' && !last.followingText) {
      joined[joined.length - 1] = { ...last, followingText: item };
      continue;
    }
    if (item.kind === 'orchestrator_plan') {
      const saidAt = joined.findLastIndex(
        (each) =>
          each.kind === 'user_message' ||
          each.kind === 'text' ||
          (each.kind === 'orchestrator_plan' && !!each.followingText),
      );
      const formerAt = joined.findLastIndex((each) => each.kind === 'orchestrator_plan');
      if (formerAt > saidAt) joined.splice(formerAt, 1);
    }
    joined.push(item);
  }
  return joined;
}

/** The version of the project before a user's message, unless the item before it shows the same one. */
export function getVersionToRestore(output: readonly AiOutputItem[], messageIndex: number): string | null {
  const message = output[messageIndex];
  const version = message && isUserMessage(message) ? message.projectVersionIdBeforeMessage : null;
  const previous = output[messageIndex - 1];
  const previousVersion =
    previous &&
    (isUserMessage(previous)
      ? previous.projectVersionIdBeforeMessage
      : previous.projectVersionIdAfterMessage);
  return version && version !== previousVersion ? version : null;
}
