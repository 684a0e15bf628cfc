import type { Project } from '@core/library';
import { isExtensionNameTaken } from '@editor/project/extensions';
import { compileEventBatches } from '../events/compileEventBatches';
import type { EditorFunctionServices } from '../model/EditorFunctionServices';
import { refuse } from '../model/results';

export const needsOnlineServicesMessage = (feature: string): string =>
  `${feature} needs the Kelvaro online services, which this build doesn't have.`;

const noAssetStore = {
  status: 'error',
  message: `${needsOnlineServicesMessage('The asset store')} Create it from scratch instead, without \`search_terms\` or \`asset_id\`.`,
  assetShortHeader: null,
} as const;

export interface ServicesOptions {
  project: Project | null;
  /** Copies the files of new resources to where the project is stored. False if it isn't stored anywhere yet. */
  storeNewResources(): Promise<boolean>;
}

/** The services of a build without online services: all is answered in the page, without an account. */
export const makeEditorFunctionServices = ({
  project,
  storeNewResources,
}: ServicesOptions): EditorFunctionServices => ({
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
  searchAndInstallEffectAsset: async () => ({ ...noAssetStore, effect: null }),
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
  generateEvents: async (request) => ({
    generationCompleted: true,
    aiGeneratedEvent: compileEventBatches(project ?? refuse('No project is opened.'), request),
  }),
});
