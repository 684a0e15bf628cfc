/** Runs the tools that the AI calls, on the open project. */

import type { Project } from '@core/library';
import { dispatchEditorFunctionCalls } from '@editor/editor-functions/dispatchEditorFunctionCalls';
import { getErrorMessage } from '@editor/editor-functions/model/results';
import { runBatch } from '@editor/editor-functions/runEditorFunctionCalls';
import type { AiFunctionCall, AiRequest } from '@editor/services/generation';
import { type AiChats, getSelectedAiRequest } from '../AiChats';
import type { AiHost } from '../AiHost';
import { getFirstVersion, isOfAnotherProject } from '../gameVersions';
import {
  type EditorFunctionCallResult,
  getActiveSubAgentIds,
  getFunctionCallsToProcess,
  getLastUserAndAssistantMessages,
  getLaunchingCall,
  getSubAgentKind,
} from '../model/aiRequest';
import { doesFunctionCallNeedApproval, getFunctionCallLabel } from '../model/getFunctionCallLabel';
import { aiPreferences } from '../preferences';
import { getSendingState, setSendingState, withEntry } from './aiRequestStorage';
import { requestEditApproval } from './editApprovals';
import { getAttachedFiles } from './getAttachedFiles';
import { isMakingProject, isOpenedMeanwhile, makeOwnProject } from './leaveProject';
import { sendChatMessage } from './sendChatMessage';
import { startCalls } from './stoppedCalls';
import { suspendAiRequest } from './suspendAiRequest';

/** The sub-agents that the user has allowed to edit. Any other call is asked about: its id may be that of an earlier one. */
const approvedSubAgents = new WeakMap<AiChats, Set<string>>();

/** Whether edits run without asking. They do unless the user has turned that off for the game. */
export const isAutoEditEnabled = ({ preferences }: AiChats, project: Project | null): boolean => {
  const choices = preferences.get(aiPreferences.automaticallyApplyAiRequestEditsByProjectId);
  return !project || choices[getFirstVersion(preferences, project.getProjectUuid())] !== false;
};

export function setAutoEditEnabled(chats: AiChats, project: Project, isEnabled: boolean): void {
  // What was allowed before is asked about again.
  approvedSubAgents.delete(chats);
  const { preferences } = chats;
  const gameId = getFirstVersion(preferences, project.getProjectUuid());
  preferences.setEntry(aiPreferences.automaticallyApplyAiRequestEditsByProjectId, gameId, isEnabled);
}

function addResults({ store }: AiChats, aiRequestId: string, added: EditorFunctionCallResult[]): void {
  const callIds = new Set(added.map(({ call_id }) => call_id));
  store.update(({ editorFunctionCallResults }) => {
    const kept = (editorFunctionCallResults.get(aiRequestId) ?? []).filter(
      ({ call_id }) => !callIds.has(call_id),
    );
    return {
      editorFunctionCallResults: withEntry(editorFunctionCallResults, aiRequestId, [...kept, ...added]),
    };
  });
}

/** The requests whose calls the editor runs: the one that is selected, and its sub-agents. */
function getAiRequestsToProcess({ store }: AiChats): AiRequest[] {
  const state = store.getState();
  const selected = getSelectedAiRequest(state);
  if (!selected) return [];
  return [selected, ...getActiveSubAgentIds(selected).flatMap((id) => state.aiRequests.get(id) ?? [])];
}

/** Whether a request has been stopped, or isn't the user's any more. */
const isStopped = ({ store }: AiChats, { id, parentAiRequestId }: AiRequest): boolean => {
  const { aiRequests } = store.getState();
  const parent = parentAiRequestId && aiRequests.get(parentAiRequestId);
  return (
    (aiRequests.get(id)?.status ?? 'suspended') === 'suspended' || (!!parent && parent.status === 'suspended')
  );
};

async function stopRequest(
  chats: AiChats,
  request: AiRequest,
  reason:
    | 'after a refused edit'
    | 'for another project'
    | 'without tools'
    | 'after an aborted call'
    | 'after lost results',
): Promise<void> {
  if (isStopped(chats, request)) return;
  await suspendAiRequest(chats, request.parentAiRequestId ?? request.id).catch((error) =>
    console.error(`Error while suspending AI request ${reason}:`, error),
  );
}

/** Asks for the calls that need it. Returns whether the batch may run. */
async function askForApproval(
  chats: AiChats,
  host: AiHost,
  request: AiRequest,
  calls: readonly AiFunctionCall[],
): Promise<boolean> {
  const { id, parentAiRequestId } = request;
  const project = host.getProject();
  if (isAutoEditEnabled(chats, project)) return true;
  const { aiRequests } = chats.store.getState();
  const isExplorer = getSubAgentKind(request, aiRequests) === 'explorer';
  if (approvedSubAgents.get(chats)?.has(id)) return true;
  const edits = calls.filter(
    (call) => doesFunctionCallNeedApproval(call) && !(isExplorer && call.name === 'run_script'),
  );
  if (edits.length === 0) return true;

  const launchingCall = getLaunchingCall(request, aiRequests);
  const label = (launchingCall ? [launchingCall] : edits)
    .map((call) => getFunctionCallLabel(call, project))
    .join(', ');
  const callIds = edits.map(({ call_id }) => call_id);
  const isApproved = await requestEditApproval(chats, { aiRequestId: id, callIds, label });
  if (!isApproved) {
    await stopRequest(chats, request, 'after a refused edit');
    return false;
  }
  if (parentAiRequestId) approvedSubAgents.set(chats, new Set(approvedSubAgents.get(chats)).add(id));
  return true;
}

/** Runs one batch of calls, and returns their results to the AI. Never rejects: calls that fail have failed results. */
async function processFunctionCalls(
  chats: AiChats,
  request: AiRequest,
  offered: readonly AiFunctionCall[],
): Promise<void> {
  const { store, loadHost } = chats;
  if (offered.length === 0) return;
  const host = await loadHost().catch((error) =>
    console.error('Unable to load the tools that the AI calls:', error),
  );
  if (!host) return stopRequest(chats, request, 'without tools');
  // The result of that call leads here again.
  if (isMakingProject(chats, request)) return;
  const project = host.getProject();
  if (isOfAnotherProject(chats, request, project) || isOpenedMeanwhile(chats, request, project))
    return stopRequest(chats, request, 'for another project');
  const calls = startCalls(request, offered);
  if (calls.length === 0) return;
  if (!(await askForApproval(chats, host, request, calls)) || isStopped(chats, request)) return;

  addResults(
    chats,
    request.id,
    calls.map(({ call_id }) => ({ status: 'working', call_id })),
  );
  const stop = new AbortController();
  let isStoppedByService = false as boolean;
  const unsubscribe = store.subscribe(() => {
    if (isStopped(chats, request)) stop.abort();
  });
  const created = { sceneNames: new Set<string>(), externalLayoutNames: new Set<string>() };
  const runScriptReadOnly = getSubAgentKind(request, store.getState().aiRequests) === 'explorer';
  const waiting = [...calls];
  try {
    // A call that creates a project ends the batch: the next ones work on that project.
    while (waiting.length > 0 && !stop.signal.aborted)
      await runBatch(host, { runScriptReadOnly, signal: stop.signal }, async (environment) => {
        for (let call = waiting.shift(); call && !stop.signal.aborted; call = waiting.shift()) {
          const { results, createdSceneNames, createdExternalLayoutNames, createdProject } =
            await dispatchEditorFunctionCalls({
              ...environment,
              attachmentsForResources: {
                ...environment.attachmentsForResources,
                getFiles: (attachmentIds) => getAttachedFiles(chats, attachmentIds),
              },
              editorCallbacks: {
                ...host.editorCallbacks,
                onCreateProject: (options) =>
                  makeOwnProject(chats, request, () => host.editorCallbacks.onCreateProject(options)),
              },
              toolOptions: request.toolOptions ?? null,
              toolsVersion: request.toolsVersion ?? null,
              relatedAiRequestId: request.id,
              getRelatedAiRequestLastMessages: () => getLastUserAndAssistantMessages(request.output),
              functionCalls: [call],
            });
          // The service has stopped it, perhaps from another computer.
          isStoppedByService = !stop.signal.aborted && results.some(({ status }) => status === 'aborted');
          if (isStoppedByService) stop.abort();
          if (stop.signal.aborted) return;
          addResults(chats, request.id, results);
          for (const name of createdSceneNames) created.sceneNames.add(name);
          for (const name of createdExternalLayoutNames) created.externalLayoutNames.add(name);
          if (createdProject) return;
        }
      });
  } catch (error) {
    // Without a result, the AI would wait forever.
    console.error('Error while running the calls of the AI:', error);
    const working = new Set(
      store
        .getState()
        .editorFunctionCallResults.get(request.id)
        ?.flatMap(({ status, call_id }) => (status === 'working' ? [call_id] : [])),
    );
    addResults(
      chats,
      request.id,
      calls
        .filter(({ call_id }) => working.has(call_id))
        .map(({ call_id }) => ({
          status: 'finished',
          call_id,
          success: false,
          output: { message: getErrorMessage(error) },
        })),
    );
  } finally {
    unsubscribe();
  }
  if (isStoppedByService) return stopRequest(chats, request, 'after an aborted call');
  // The user has stopped it, and may have sent another message since.
  if (stop.signal.aborted) return;
  // The service may have gone on to these calls before its answer to earlier results arrives.
  await store.waitFor((state) => isStopped(chats, request) || !getSendingState(state, request.id).isSending);
  if (isStopped(chats, request)) return;
  await sendChatMessage(chats, { aiRequestId: request.id, userMessage: '' });
  const { lastSendError } = getSendingState(store.getState(), request.id);
  if (lastSendError && request.parentAiRequestId) {
    // The chat would wait for its sub-agent forever. Only its own errors are shown.
    setSendingState(chats, request.parentAiRequestId, { lastSendError });
    return stopRequest(chats, request, 'after lost results');
  }
  for (const name of created.sceneNames)
    host.editorCallbacks.onOpenLayout(name, {
      openEventsEditor: true,
      openSceneEditor: true,
      focusWhenOpened: 'scene',
    });
  for (const name of created.externalLayoutNames) host.editorCallbacks.onOpenExternalLayout(name);
}

/** Runs all calls that wait for it, one request after the other. */
export async function processWaitingFunctionCalls(chats: AiChats): Promise<void> {
  for (const { id } of getAiRequestsToProcess(chats)) {
    // The one before may have taken a while.
    const { aiRequests, editorFunctionCallResults } = chats.store.getState();
    const request = aiRequests.get(id);
    if (request && !isStopped(chats, request))
      await processFunctionCalls(
        chats,
        request,
        getFunctionCallsToProcess(request, editorFunctionCallResults.get(id) ?? null),
      );
  }
}
