import { type AiChatsState, useAiChatsState } from '../AiChats';
import { parseJsonObject } from '../model/aiRequest';
import type { FunctionCallItem } from './chatMessageItems';
import type { FunctionCallStatus } from './FunctionCallRowLayout';

/** What a call gave: the AI's copy of it, or what the editor has for the AI. */
export function readOutput({
  existingFunctionCallOutput: output,
  editorFunctionCallResult: result,
}: FunctionCallItem): Record<string, unknown> | null {
  if (output) return parseJsonObject(output.output) ?? null;
  return result?.status === 'finished' ? { success: result.success, ...result.output } : null;
}

export function getFunctionCallStatus(
  { existingFunctionCallOutput, editorFunctionCallResult: result }: FunctionCallItem,
  output: Record<string, unknown> | null,
  { isWaiting, isRequestStopped }: { isWaiting: boolean; isRequestStopped: boolean },
): FunctionCallStatus {
  const isAnswered = !!existingFunctionCallOutput || result?.status === 'finished';
  if (output?.['success'] === false) return 'errored';
  if (result?.status === 'aborted' || output?.['stopped'] === true || (isRequestStopped && !isAnswered))
    return 'aborted';
  if (isAnswered) return 'finished';
  return result?.status === 'working' && !isWaiting ? 'working' : 'pending';
}

/** Whether the user has to allow the call first. */
export const useIsWaitingForApproval = (callId: string): boolean =>
  useAiChatsState(({ pendingEditApproval }: AiChatsState) => !!pendingEditApproval?.callIds.includes(callId));
