/** What tools need beyond the project: the stores, attached files, and the service that writes events. */
import type { Effect, EffectsContainer, ObjectsContainer, vnObject } from '@core/library';
import type { ObjectsPlace } from '@editor/project/objects/objectEdits';
import type {
  AiGeneratedEvent,
  EventsGenerationBody,
  MissingResource,
} from '@editor/services/generatedEvents';
import type { EditorFunctionScope } from './scopeArguments';

export const notLoggedInMessage =
  'Not logged in to Kelvaro: this uses the Kelvaro online services, ask the user to log in to their Kelvaro account in the editor.';

export interface StoreSearch {
  exactOrPartialAssetId: string | null;
  searchTerms?: string;
  description?: string;
  twoDimensionalViewKind?: string;
  relatedAiRequestId: string | null;
  lastUserMessage: string | null;
  lastAssistantMessages: string[];
}

interface AssetInstallResult {
  status: 'asset-installed' | 'nothing-found' | 'error';
  message: string;
  assetShortHeader: { id: string; name: string; objectType: string } | null;
}

export interface ResourceInstallResult extends MissingResource {
  status: 'resource-installed' | 'resource-already-exists' | 'nothing-found' | 'error';
  error?: string;
}

export interface EventsGenerationRequest extends EventsGenerationBody {
  scope: EditorFunctionScope;
}

export type EventsGenerationResult =
  | { generationCompleted: true; aiGeneratedEvent: AiGeneratedEvent }
  | { generationCompleted: false; errorMessage: string }
  | { generationAborted: true };

export interface EditorFunctionServices {
  /** Installs it from the registry unless it is loaded. Throws if that fails. */
  ensureExtensionInstalled(options: { extensionName: string }): Promise<void>;
  searchAndInstallAsset(
    request: StoreSearch & { objectsContainer: ObjectsContainer; objectName: string; objectType: string },
  ): Promise<AssetInstallResult & { createdObjects: vnObject[]; isTheFirstOfItsTypeInProject: boolean }>;
  /** Gives an object the look of an asset of its type. */
  searchAndSwapAsset(
    request: StoreSearch & { place: ObjectsPlace; object: vnObject },
  ): Promise<AssetInstallResult>;
  searchAndInstallEffectAsset(
    request: StoreSearch & {
      effectsContainer: EffectsContainer;
      effectTarget: 'layer' | 'object';
      /** Whether a dialog has the target open: it would overwrite the effect, or take it back. */
      isInDialog(): boolean;
      effectName: string;
      effectType: string | null;
    },
  ): Promise<AssetInstallResult & { effect: Effect | null }>;
  /** The kinds of resources that the free library has for this user. */
  libraryResourceKinds: ReadonlySet<string>;
  searchAndInstallResources(request: {
    resources: MissingResource[];
  }): Promise<{ results: ResourceInstallResult[] }>;
  attachmentsForResources: {
    /** By id. Those that can't be found are left out. */
    getFiles(attachmentIds: string[]): Promise<Map<string, File>>;
    storeResourceFiles(): Promise<'stored' | 'stored-when-project-is-saved'>;
  };
  getAssetStoreTagForNewObject(objectType: string): string | null;
  generateEvents(request: EventsGenerationRequest): Promise<EventsGenerationResult>;
}
