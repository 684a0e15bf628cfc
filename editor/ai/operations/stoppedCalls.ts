import type { AiRequest } from '@editor/services/generation';
import {
  type EditorFunctionCallResult,
  getFunctionCallsToProcess,
  getPendingSubAgentFunctionCalls,
} from '../model/aiRequest';

const startedCalls = new Set<string>();
const getKey = (aiRequestId: string, callId: string): string => `${aiRequestId}:${callId}`;

/** Returns those of the calls that were never started in this window: no call may run twice. */
export const startCalls = <Call extends { call_id: string }>(
  aiRequestId: string,
  calls: readonly Call[],
): Call[] =>
  calls.filter(({ call_id }) => {
    const key = getKey(aiRequestId, call_id);
    if (startedCalls.has(key)) return false;
    startedCalls.add(key);
    return true;
  });

/** Models want an output for each call, before they read anything else. These are for calls that a stop has left. */
export const getResultsOfStoppedCalls = (request: AiRequest): EditorFunctionCallResult[] =>
  [...getFunctionCallsToProcess(request, null), ...getPendingSubAgentFunctionCalls(request)].map(
    ({ call_id, subAgentAiRequestId }) => ({
      status: 'finished',
      call_id,
      success: false,
      output: {
        message:
          subAgentAiRequestId || startedCalls.has(getKey(request.id, call_id))
            ? 'The user stopped this call or did not allow it. Read the project before you rely on what it did.'
            : 'Not run: the user stopped it.',
      },
    }),
  );
