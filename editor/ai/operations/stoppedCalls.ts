import type { AiRequest } from '@editor/services/generation';
import {
  type EditorFunctionCallResult,
  getFunctionCallsToProcess,
  getPendingSubAgentFunctionCalls,
  isFunctionCallOutput,
} from '../model/aiRequest';

const startedCalls = new Set<string>();

/** A call may have the id of one that has its output: the number of these outputs tells them apart. */
const getKey = ({ id, output }: AiRequest, callId: string): string =>
  `${id}:${callId}:${output.filter((item) => isFunctionCallOutput(item) && item.call_id === callId).length}`;

/** Returns those of the calls that were never started in this window: no call may run twice. */
export const startCalls = <Call extends { call_id: string }>(
  request: AiRequest,
  calls: readonly Call[],
): Call[] =>
  calls.filter(({ call_id }) => {
    const key = getKey(request, call_id);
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
          subAgentAiRequestId || startedCalls.has(getKey(request, call_id))
            ? 'The user stopped this call or did not allow it. Read the project before you rely on what it did.'
            : 'Not run: the user stopped it.',
      },
    }),
  );
