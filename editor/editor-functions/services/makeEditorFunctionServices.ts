/*
 * Builds the object through which editor tools get extensions, assets, resources and generated
 * events. It starts from entries that need no online service: they refuse, return a fixed error,
 * or compile the events that the request itself carries. Two spreads at the end then replace
 * entries of the same name, each only if a project is open, store access was passed and its own
 * service is available. The two are decided apart, so one group can be online while the other
 * keeps its local answers.
 */
import type { Project } from '@core/library';
import { isExtensionNameTaken } from '@editor/project/extensions';
import { hasService } from '@foundation/services/serviceUrls';
import { compileEventBatches } from '../events/compileEventBatches';
import type { EditorFunctionServices } from '../model/EditorFunctionServices';
import { refuse } from '../model/results';
import { makeGenerationServices } from './generationServices';
import { makeStoreServices, type StoreAccess } from './storeServices';

export const needsOnlineServicesMessage = (feature: string): string =>
  `${feature} needs the Kelvaro online services, which this build doesn't have.`;

/**
 * Spread into several answers, each of which adds the fields its own tool expects beside these,
 * such as `effect: null`.
 */
const noAssetStore = {
  status: 'error',
  message: `${needsOnlineServicesMessage('The asset store')} Create it from scratch instead, without \`search_terms\` or \`asset_id\`.`,
  assetShortHeader: null,
} as const;

export interface ServicesOptions {
  project: Project | null;
  /** Copies the files of new resources to where the project is stored. False if it isn't stored anywhere yet. */
  storeNewResources(): Promise<boolean>;
  /** What installations from the store need. */
  storeAccess?: StoreAccess;
}

/** What isn't in a store is answered in the page, without an account. */
export const makeEditorFunctionServices = ({
  project,
  storeNewResources,
  storeAccess,
}: ServicesOptions): EditorFunctionServices => ({
  // Resolves without installing anything if the name is already taken; without a project there is
  // nothing to check, so it also resolves.
  async ensureExtensionInstalled({ extensionName }) {
    if (project && !isExtensionNameTaken(extensionName, project))
      refuse(
        `Extension "${extensionName}" does not exist in the extension registry. Use a different extension or behavior.`,
      );
  },
  searchAndInstallAsset: async () => ({
    ...noAssetStore,
    createdObjects: [],
    isTheFirstOfItsTypeInProject: false,
  }),
  searchAndSwapAsset: async () => noAssetStore,
  searchAndInstallEffectAsset: async () => ({ ...noAssetStore, effect: null }),
  libraryResourceKinds: new Set(),
  // Gives one result for each requested resource, in the order of the request. A name the project
  // already has counts as existing, and the others get the error.
  searchAndInstallResources: async ({ resources }) => ({
    results: resources.map((resource) =>
      project?.getResourcesManager().hasResource(resource.resourceName)
        ? { ...resource, status: 'resource-already-exists' }
        : { ...resource, status: 'error', error: needsOnlineServicesMessage('The resource store') },
    ),
  }),
  attachmentsForResources: {
    // Only requests in the chat have attachments.
    getFiles: async () => new Map(),
    storeResourceFiles: async () => ((await storeNewResources()) ? 'stored' : 'stored-when-project-is-saved'),
  },
  getAssetStoreTagForNewObject: () => null,
  // With no project, `refuse` ends the call before anything is compiled, so `compileEventBatches`
  // can rely on having one.
  generateEvents: async (request) => ({
    generationCompleted: true,
    aiGeneratedEvent: compileEventBatches(project ?? refuse('No project is opened.'), request),
  }),
  // The last ones count.
  ...(project &&
    storeAccess &&
    hasService('asset') &&
    makeStoreServices(project, storeAccess, storeNewResources)),
  ...(project &&
    storeAccess &&
    hasService('generation') &&
    makeGenerationServices(project, storeAccess, storeNewResources)),
});
