/** What the AI generation service does for tools, in the name of the user. */
import type { Project } from '@core/library';
import { uploadAiUserContent } from '@editor/generation-api/uploadAiUserContent';
import { addResourcesToProject } from '@editor/resources/resourceEdits';
import { createNewResource } from '@editor/resources/resourceKinds';
import { type AiGeneratedEvent, isWritten, type MissingResource } from '@editor/services/generatedEvents';
import { generationApi } from '@editor/services/generation';
import type { Session } from '@editor/services/makeServiceClient';
import { setStoreOrigin } from '@editor/stores/install/addAssetToProject';
import { delay } from '@foundation/async/delay';
import { retryIfFailed } from '@foundation/async/retryIfFailed';
import { runInPool } from '@foundation/async/runInPool';
import { extractWebApiError } from '@foundation/services/WebApiError';
import { getAppVersionWithHash } from '@foundation/version';
import { compileEventBatches } from '../events/compileEventBatches';
import {
  type EditorFunctionServices,
  type EventsGenerationRequest,
  type EventsGenerationResult,
  notLoggedInMessage,
  type ResourceInstallResult,
} from '../model/EditorFunctionServices';
import { asTool } from '../model/editorChanges';
import { getErrorMessage, refuse } from '../model/results';
import { getProjectSpecificExtensionsSummary } from '../projectSummary/projectExtensionsSummary';
import { getSimplifiedProject } from '../projectSummary/simplifiedProject';
import type { StoreAccess } from './storeServices';

/**
 * Used for creating an event and for searching the library. Status checks have no need of it, as
 * their loop asks again anyway.
 */
export const generationRetries = { times: 3, backoff: { initialDelay: 300 } };

// All in milliseconds.
const firstInterval = 1000;
/**
 * The waits grow by half each time: 1000, 1500, 2250, 3375, then 5000 instead of 5062.5.
 */
const longestInterval = 5000;
/**
 * Counted from the answer to the creation and tested before each wait, so the real end can come
 * one wait and one request later.
 */
const longestGeneration = 180_000;

/**
 * Null unless the request names a function and its scope belongs to an extension. A key that the
 * scope doesn't have becomes null.
 */
const getAuthoringScope = ({ scope, functionName }: EventsGenerationRequest) =>
  functionName && 'extension_name' in scope
    ? {
        extensionName: scope.extension_name,
        customBehaviorName: 'custom_behavior_name' in scope ? scope.custom_behavior_name : null,
        customObjectName: 'custom_object_name' in scope ? scope.custom_object_name : null,
      }
    : null;

/** Has events written from a description. */
async function askForEvents(
  project: Project,
  session: Session,
  request: EventsGenerationRequest,
  signal?: AbortSignal,
): Promise<EventsGenerationResult> {
  const authoringScope = getAuthoringScope(request);
  // The long texts are uploaded before the request. The events come back under names that the
  // request doesn't use, so they are taken out here and renamed in `body`.
  const { eventsJson, eventsJsonUserRelativeKey, ...content } = await uploadAiUserContent(session, {
    simplifiedProjectJson: JSON.stringify(getSimplifiedProject(project)),
    projectSpecificExtensionsSummaryJson: JSON.stringify(
      getProjectSpecificExtensionsSummary(project, { authoringScope }),
    ),
    eventsJson: request.existingEventsJson,
  });
  // The order matters: the uploaded `existingEventsJson` must come after `...request` to replace
  // the one that the request holds.
  const body = {
    ...request,
    ...content,
    existingEventsJson: eventsJson,
    existingEventsJsonUserRelativeKey: eventsJsonUserRelativeKey,
    varnothVersionWithHash: getAppVersionWithHash(),
  };
  // A refusal with status 400 is returned as a string, because asking again wouldn't change it.
  // Other errors are thrown, which is what makes `retryIfFailed` try again.
  const create = async (): Promise<AiGeneratedEvent | string> => {
    try {
      return await generationApi('POST /ai-generated-event', { session, body });
    } catch (error) {
      const refusal = extractWebApiError(error);
      if (refusal?.status !== 400) throw error;
      const { code, explanation, data } = refusal;
      return JSON.stringify({ code, message: explanation, data });
    }
  };
  const created = await retryIfFailed(generationRetries, create);
  if (typeof created === 'string') return { generationCompleted: false, errorMessage: created };
  let event = created;
  const start = Date.now();
  for (let wait = firstInterval; event.status === 'working'; wait = Math.min(wait * 1.5, longestInterval)) {
    if (Date.now() - start > longestGeneration)
      return {
        generationCompleted: false,
        errorMessage: 'Event generation started but failed to complete in time.',
      };
    await delay(wait);
    // The signal is looked at only after a wait, so a stop can take up to 5 seconds to be noticed.
    if (signal?.aborted) return { generationAborted: true };
    const path = { id: event.id };
    // A failed check keeps the last known event, which is still `working`, so the loop goes on
    // until the time limit.
    event = await generationApi('GET /ai-generated-event/:id', { path, session }).catch((error) => {
      console.warn('Error while checking status of AI generated event - continuing...', error);
      return event;
    });
  }
  // A suspended generation is reported like one that the user stopped. Any other status that ends
  // the loop counts as completed, with missing changes replaced by an empty list.
  if (event.status === 'suspended') return { generationAborted: true };
  return { generationCompleted: true, aiGeneratedEvent: { ...event, changes: event.changes ?? [] } };
}

/**
 * Without a session the set is empty, as the library can't be asked for anything.
 */
const getLibraryResourceKinds = (session: Session | null) => new Set(session ? ['audio', 'font'] : []);

export const makeGenerationServices = (
  project: Project,
  { session, signal }: Pick<StoreAccess, 'session' | 'signal'>,
  storeNewResources: () => Promise<unknown>,
): Pick<EditorFunctionServices, 'generateEvents' | 'libraryResourceKinds' | 'searchAndInstallResources'> => ({
  libraryResourceKinds: getLibraryResourceKinds(session),

  async generateEvents(request) {
    // One batch that isn't written yet sends the whole request to the service. An empty list
    // passes `every` and is compiled locally, while a missing one goes on to the service.
    if (request.eventBatches?.every(isWritten))
      return {
        generationCompleted: true,
        aiGeneratedEvent: compileEventBatches(project, request, getLibraryResourceKinds(session)),
      };
    // Outside the `try`, so that this refusal reaches the tool as an exception and not as a failed
    // generation.
    if (!session) refuse(notLoggedInMessage);
    try {
      // The `await` is needed for the `catch` below to see a rejection.
      return await askForEvents(project, session, request, signal);
    } catch (error) {
      console.error('Error while launching events generation:', error);
      return { generationCompleted: false, errorMessage: getErrorMessage(error) };
    }
  },

  async searchAndInstallResources({ resources }) {
    const results: ResourceInstallResult[] = [];
    // Comes before the session check, so having nothing to install isn't refused to a signed-out
    // user.
    if (resources.length === 0) return { results };
    if (!session) refuse(notLoggedInMessage);
    const manager = project.getResourcesManager();

    async function install({ resourceName, resourceKind }: MissingResource) {
      if (manager.hasResource(resourceName)) return 'resource-already-exists';
      const body = {
        searchTerms: resourceName,
        resourceKind,
        varnothVersionWithHash: getAppVersionWithHash(),
      };
      const found = await retryIfFailed(generationRetries, () =>
        generationApi('POST /resource-search', { session: session!, body }),
      );
      // Only the first result is considered.
      const url = found.results[0]?.resource.url;
      // Exports would publish whatever file of this computer an answer names.
      if (!url || !/^https?:/i.test(url) || !URL.canParse(url)) return 'nothing-found';
      // Tested once the answer is there, so that a stop during the search leaves the project as it
      // was.
      if (signal?.aborted) refuse('The user stopped the AI.');
      // Another one of this call may have brought it.
      if (manager.hasResource(resourceName)) return 'resource-already-exists';
      // Nothing is awaited from the second check to the adding, so two installs of the same name
      // can't both add it.
      const resource = createNewResource(resourceKind) ?? refuse('Failed to create new resource');
      resource.setName(resourceName);
      resource.setFile(url);
      setStoreOrigin(resource, url);
      addResourcesToProject(project, [resource], asTool);
      return 'resource-installed';
    }

    // At most five run at once. Results are in the order of completion, not of the request, so
    // match them by `resourceName`.
    await runInPool(resources, 5, async (resource) => {
      try {
        results.push({ ...resource, status: await install(resource) });
      } catch (error) {
        // A failure is recorded for its own resource only, and the others go on.
        results.push({ ...resource, status: 'error', error: getErrorMessage(error) });
      }
    });
    // Stored once for the whole call, and not at all if nothing was added.
    if (results.some(({ status }) => status === 'resource-installed')) await storeNewResources();
    return { results };
  },
});
