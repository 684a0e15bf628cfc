import { toResultJson } from '@editor/editor-functions/model/toResultJson';
import type { AiFunctionCallOutput, AiRequest } from '@editor/services/generation';
import { delay } from '@foundation/async/delay';
import { isRefused } from '@foundation/services/WebApiError';
import type { AiChats, AiChatsState } from '../AiChats';
import { type AddedAiMessage, ChatInUse, type ChatService } from '../ChatService';
import {
  type EditorFunctionCallResult,
  getFunctionCallsToProcess,
  getUserRequestText,
  isAiRequestWorking,
  isFunctionCallOutput,
  isUserMessage,
} from '../model/aiRequest';
import { getSendingState, setDraft, setSendingState, storeAiRequest, withEntry } from './aiRequestStorage';
import { addInGameEditorErrors } from './inGameEditorErrors';
import { isOpenedMeanwhile, noteOpenProject } from './leaveProject';
import { getPayment, refreshLimitsSoon } from './payment';
import { getResultsOfStoppedCalls } from './stoppedCalls';

/** What the AI gets of the results. The URLs of local files never leave the page: they hold a secret. */
function getFunctionCallOutputsFromResults(results: readonly EditorFunctionCallResult[]): {
  functionCallOutputs: AiFunctionCallOutput[];
  hasUnfinishedResult: boolean;
} {
  const functionCallOutputs = results.flatMap((result): AiFunctionCallOutput[] =>
    result.status === 'finished'
      ? [
          {
            type: 'function_call_output',
            call_id: result.call_id,
            output: toResultJson({ success: result.success, ...result.output }),
          },
        ]
      : [],
  );
  return { functionCallOutputs, hasUnfinishedResult: functionCallOutputs.length < results.length };
}

const isOfUser = ({ userMessage, attachmentIds }: AddedAiMessage): boolean =>
  !!userMessage || attachmentIds.length > 0;

/** Whether the service has the message already: what was sent before may have arrived, and only the answer was lost. */
function hasArrived(present: AiRequest, known: AiRequest, message: AddedAiMessage): boolean {
  const { userMessage, attachmentIds, functionCallOutputs } = message;
  const added = present.output.slice(known.output.length);
  // The outputs may have arrived earlier, without what the user has written since.
  return isOfUser(message)
    ? added
        .filter(isUserMessage)
        .some(
          (item) =>
            getUserRequestText(item) === userMessage &&
            attachmentIds.every((id) => item.attachments?.some(({ attachmentId }) => attachmentId === id)),
        )
    : added.some((item) => isFunctionCallOutput(item) && item.call_id === functionCallOutputs[0]!.call_id);
}

/**
 * Returns a message of the user with the outputs that the service wants. After a lost connection, the AI may have gone on
 * without this window: a stop has not arrived, or only the answer to something else was lost.
 */
async function adaptToPresent(
  service: ChatService,
  present: AiRequest,
  message: AddedAiMessage,
): Promise<AddedAiMessage> {
  const idle = isAiRequestWorking(present) ? await service.suspendAiRequestOnServer(present.id) : present;
  const known = new Map(message.functionCallOutputs.map((output) => [output.call_id, output]));
  const { functionCallOutputs } = getFunctionCallOutputsFromResults(getResultsOfStoppedCalls(idle));
  return {
    ...message,
    functionCallOutputs: functionCallOutputs.map((output) => known.get(output.call_id) ?? output),
  };
}

/** Sending a message again that has arrived would do, and bill, its work twice. `lastError` is that of the try before. */
async function addMessageOnce(
  service: ChatService,
  request: AiRequest,
  message: AddedAiMessage,
  lastError: unknown,
): Promise<AiRequest> {
  if (lastError) {
    const present = await service.getAiRequest(request.id);
    if (hasArrived(present, request, message)) return present;
  }
  try {
    return await service.addMessageToAiRequest(request.id, message);
  } catch (error) {
    if (error instanceof ChatInUse) throw error;
    const present = await service.getAiRequest(request.id).catch(() => {
      throw error;
    });
    if (hasArrived(present, request, message)) return present;
    // A chat that is only idle here may be at work for another window.
    const isStopped =
      request.status === 'suspended' && !present.output.slice(request.output.length).some(isUserMessage);
    const isOwnTurn = isStopped || (!!lastError && !isRefused(lastError));
    return service.addMessageToAiRequest(
      request.id,
      isOfUser(message) && isOwnTurn ? await adaptToPresent(service, present, message) : message,
    );
  }
}

/** In milliseconds. Each wait is twice as long as the one before, so results are tried again for a minute. */
const [shortestWait, longestWait] = [1000, 32_000];

/** Nobody else has the results of calls, so a lost connection must not end the work. What the user typed stays typed. */
async function returnResults(
  { store }: AiChats,
  service: ChatService,
  request: AiRequest,
  message: AddedAiMessage,
): Promise<AiRequest> {
  const isWanted = (state: AiChatsState): boolean => {
    const { isSending, isStopped } = getSendingState(state, request.id);
    return isSending && !isStopped;
  };
  let lastError: unknown = null;
  for (let wait = shortestWait; ; wait *= 2)
    try {
      return await addMessageOnce(service, request, message, lastError);
    } catch (error) {
      lastError = error;
      if (isRefused(error) || wait > longestWait) throw error;
      await Promise.race([delay(wait), store.waitFor((state) => !isWanted(state))]);
      if (!isWanted(store.getState())) throw error;
    }
}

/** A message that was on its way when the user stopped the request has let the service go on. */
const stopAgain = (service: ChatService, answer: AiRequest): Promise<AiRequest> =>
  service.suspendAiRequestOnServer(answer.id).catch((error) => {
    console.error('The AI request was only stopped in this window:', error);
    return { ...answer, status: 'suspended' };
  });

export interface SentChatMessage {
  aiRequestId: string;
  /** Empty to return only the results of calls. */
  userMessage: string;
  attachmentIds?: string[];
}

/**
 * Sends what the user has written, and the results of calls, once all of them are there. Never rejects: the sending state
 * of the request has the error, and what the user has typed stays.
 */
export async function sendChatMessage(
  chats: AiChats,
  { aiRequestId, userMessage, attachmentIds = [] }: SentChatMessage,
): Promise<void> {
  const { store, attachments, getService, loadHost } = chats;
  const state = store.getState();
  const request = state.aiRequests.get(aiRequestId);
  if (!request || state.userId === null) return;
  const { isSending, lastSendError } = getSendingState(state, aiRequestId);
  if (isSending) return console.info('Skipping send for AI request: another send is already in progress.');

  const hasUserContent = !!userMessage || attachmentIds.length > 0;
  const results =
    request.status === 'suspended'
      ? getResultsOfStoppedCalls(request)
      : (state.editorFunctionCallResults.get(aiRequestId) ?? []);
  const { functionCallOutputs, hasUnfinishedResult } = getFunctionCallOutputsFromResults(results);
  if (hasUnfinishedResult)
    return console.info('Skipping send for AI request: some function call results are not finished yet.');
  if (getFunctionCallsToProcess(request, results).length > 0)
    return console.info('Skipping send for AI request: there are still function calls to process.');
  if (functionCallOutputs.length === 0 && !hasUserContent) return;
  const { canSend, payWithCredits } = getPayment(chats);
  const isPaid = hasUserContent && payWithCredits;
  if (isPaid && !canSend) return;

  setSendingState(chats, aiRequestId, { isSending: true, isUserMessage: hasUserContent });
  store.update({ isFetchingSuggestions: false });
  try {
    const [service, host] = await Promise.all([getService(), loadHost()]);
    const openProject = host.getProject();
    if (hasUserContent) noteOpenProject(chats, request, openProject);
    const project = isOpenedMeanwhile(chats, request, openProject) ? null : openProject;
    const errors = request.mode === 'orchestrator' ? host.getExtensionErrors() : [];
    const { outputs, markAsGiven } = addInGameEditorErrors(functionCallOutputs, project, errors);
    const message = {
      userMessage,
      attachmentIds,
      functionCallOutputs: outputs,
      project,
      payWithCredits: isPaid,
    };
    const sending = hasUserContent
      ? addMessageOnce(service, request, message, lastSendError)
      : returnResults(chats, service, request, message);
    const answer = await (project ? host.whileUsingProject(project, sending) : sending);
    markAsGiven();
    const present = store.getState();
    const parent = request.parentAiRequestId && present.aiRequests.get(request.parentAiRequestId);
    const wasStopped =
      getSendingState(present, aiRequestId).isStopped || (!!parent && parent.status === 'suspended');
    const stored = wasStopped ? await stopAgain(service, answer) : answer;
    const sent = new Set(functionCallOutputs.map(({ call_id }) => call_id));
    store.update(({ editorFunctionCallResults }) => ({
      editorFunctionCallResults: withEntry(
        editorFunctionCallResults,
        aiRequestId,
        (editorFunctionCallResults.get(aiRequestId) ?? []).filter(({ call_id }) => !sent.has(call_id)),
      ),
    }));
    // Only now: the results would pass for those of new calls with the same ids.
    storeAiRequest(chats, stored);
    setSendingState(chats, aiRequestId);
    if (hasUserContent) {
      if (store.getState().drafts.get(aiRequestId)?.trim() === userMessage) setDraft(chats, aiRequestId, '');
      attachments.clearSentDrafts(aiRequestId, attachmentIds);
    }
  } catch (error) {
    console.error('Error while sending AI request message:', error);
    const isForgotten = !hasUserContent && getSendingState(store.getState(), aiRequestId).isStopped;
    setSendingState(chats, aiRequestId, { lastSendError: isForgotten ? null : error });
  }
  void refreshLimitsSoon(chats);
}
