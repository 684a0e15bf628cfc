/*
 * Implements the chat service over HTTP for one session. Methods that describe the project first
 * upload a simplified copy of it and a summary of its extensions, then spread what the upload
 * returns into the body of the actual request. No state is kept between calls except the session,
 * and failures reject to the caller, which decides whether to retry or to revert.
 */
import type { Project } from '@core/library';
import { getProjectSpecificExtensionsSummary } from '@editor/editor-functions/projectSummary/projectExtensionsSummary';
import { getSimplifiedProject } from '@editor/editor-functions/projectSummary/simplifiedProject';
import { uploadAiAttachment } from '@editor/generation-api/attachments';
import { uploadAiUserContent } from '@editor/generation-api/uploadAiUserContent';
import { type AiProjectContent, aiPublicResources, generationApi } from '@editor/services/generation';
import type { Session } from '@editor/services/makeServiceClient';
import { getAppVersionWithHash } from '@foundation/version';
import type { ChatService } from '../ChatService';

/** The tools that the editor has, as the service knows them. */
const toolsVersion = 'v23';
/**
 * From the filter in the store to the text that the archived query takes.
 */
const archivedValues = { active: 'false', archived: 'true', all: 'any' } as const;

/**
 * Without a project both texts are null, but the upload is called all the same.
 */
async function describeProject(session: Session, project: Project | null): Promise<AiProjectContent> {
  // The two fields about events are split off here because callers spread the whole result into
  // their bodies.
  const {
    eventsJson: _,
    eventsJsonUserRelativeKey: __,
    ...content
  } = await uploadAiUserContent(session, {
    simplifiedProjectJson: project && JSON.stringify(getSimplifiedProject(project)),
    projectSpecificExtensionsSummaryJson:
      project && JSON.stringify(getProjectSpecificExtensionsSummary(project)),
  });
  return content;
}

/**
 * Exactly one flag is true: false gives payWithCredits false and payWithAiCredits true.
 */
const describePayment = (payWithCredits: boolean) => ({ payWithCredits, payWithAiCredits: !payWithCredits });
const getVersion = () => ({ varnothVersionWithHash: getAppVersionWithHash() });

/** The online service, in the name of a user. */
export const makeOnlineService = (session: Session): ChatService => ({
  userId: session.userId,
  // Given a message id, the answer may begin at that message; mergeIncrementalAiRequestOutput then
  // joins it to what is stored.
  getAiRequest: (id, outputFromMessageId) =>
    generationApi('GET /ai-request/:id', { path: { id }, query: { outputFromMessageId }, session }),
  // No ids means no request at all. Otherwise they travel as one text: a and b become "a,b".
  getAiRequestStatuses: async (ids) =>
    ids.length > 0
      ? generationApi('GET /ai-request', { query: { ids: ids.join(','), include: 'status' }, session })
      : [],
  // The chats use null for "no game" and "no next page", where this call takes undefined.
  getAiRequestSummaries: ({ filter, gameId, nextPage }) =>
    generationApi('GET /ai-request-summary', {
      query: { perPage: 10, archived: archivedValues[filter], gameId: gameId ?? undefined },
      nextPage: nextPage ?? undefined,
      session,
    }),
  // The project, the preset and the way to pay are taken out because the body holds them in
  // another form. The upload is awaited while the body is built, so if it rejects, nothing is
  // posted.
  createAiRequest: async ({ project, presetId, payWithCredits, ...request }) =>
    generationApi('POST /ai-request', {
      session,
      body: {
        ...request,
        ...getVersion(),
        ...(await describeProject(session, project)),
        ...describePayment(payWithCredits),
        gameId: project?.getProjectUuid() ?? null,
        aiConfiguration: { presetId },
        toolsVersion,
      },
    }),
  addMessageToAiRequest: async (id, { project, payWithCredits, ...message }) => {
    // A message that merely returns the outputs of calls has neither text nor attachments. Its
    // body then goes without mode and toolsVersion.
    const hasUserContent = !!message.userMessage || message.attachmentIds.length > 0;
    return generationApi('POST /ai-request/:id/action/add-message', {
      path: { id },
      session,
      body: {
        ...message,
        ...getVersion(),
        ...(await describeProject(session, project)),
        ...describePayment(payWithCredits),
        ...(project && { gameId: project.getProjectUuid() }),
        ...(hasUserContent && { mode: 'orchestrator', toolsVersion }),
      },
    });
  },
  retryAiRequest: (id) =>
    generationApi('POST /ai-request/:id/action/retry', { path: { id }, body: {}, session }),
  suspendAiRequestOnServer: (id) =>
    generationApi('POST /ai-request/:id/action/suspend', { path: { id }, body: {}, session }),
  updateAiRequestOnServer: (id, body) =>
    generationApi('PATCH /ai-request/:id', { path: { id }, body, session }),
  deleteAiRequestOnServer: (id) => generationApi('DELETE /ai-request/:id', { path: { id }, session }),
  // The project is uploaded anew here, so suggestions rest on its present state.
  getAiRequestSuggestions: async (id, suggestionsType, project) =>
    generationApi('POST /ai-request/:id/action/get-suggestions', {
      path: { id },
      session,
      body: { suggestionsType, ...getVersion(), ...(await describeProject(session, project)) },
    }),
  updateAiRequestMessage: (id, messageId, body) =>
    generationApi('PATCH /ai-request/:id/message/:messageId', { path: { id, messageId }, body, session }),
  forkAiRequest: (id, upToMessageId) =>
    generationApi('POST /ai-request/:id/action/fork', { path: { id }, body: { upToMessageId }, session }),
  sendAiRequestFeedback: (id, feedback) =>
    generationApi('POST /ai-request/:id/action/set-feedback', {
      path: { id },
      body: { ...feedback, ...getVersion() },
      session,
    }),
  uploadAiAttachment: (file) => uploadAiAttachment(session, file),
  // Unwraps the answer: callers get the downloads themselves.
  createAiAttachmentDownloads: async (attachmentIds) => {
    const { attachmentDownloads } = await generationApi(
      'POST /ai-user-content/action/create-attachment-downloads',
      { session, body: { attachmentIds } },
    );
    return attachmentDownloads;
  },
  // Goes without the session, unlike the other calls here.
  fetchAiSettings: () => aiPublicResources('GET /live/ai-settings-v2.json'),
});
