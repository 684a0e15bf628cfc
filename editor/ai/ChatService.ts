import type { Project } from '@core/library';
import type { Page } from '@editor/services/answers';
import type {
  AiAttachmentDownload,
  AiFeedback,
  AiFunctionCallOutput,
  AiRequest,
  AiRequestSummary,
  AiSettings,
  AiSuggestionsType,
} from '@editor/services/generation';
import type { FileMetadata } from '@editor/storage/StorageProvider';

export type AiRequestFilter = 'active' | 'archived' | 'all';

export interface NewAiRequest {
  userRequest: string;
  attachmentIds: string[];
  /** Null while none is open. The AI gets a description of it. */
  project: Project | null;
  fileMetadata: FileMetadata | null;
  storageProviderName: string | null;
  mode: 'agent' | 'orchestrator';
  presetId: string | null;
  payWithCredits: boolean;
}

export interface AddedAiMessage {
  /** Empty when only the results of calls are returned. */
  userMessage: string;
  attachmentIds: string[];
  functionCallOutputs: AiFunctionCallOutput[];
  project: Project | null;
  payWithCredits: boolean;
}

/** Another window is at work in the chat, and this one can't add to it. */
export class ChatInUse extends Error {}

/**
 * What answers the chats: the online service, or in a build without one the user's own AI provider. Calls reject when
 * they fail, and none is tried again by itself.
 */
export interface ChatService {
  /** The user whose requests it returns. */
  readonly userId: string;
  /**
   * Tells when a request has changed, so that nobody needs to poll. Absent where the service can't tell. Returns an
   * unsubscribe function.
   */
  subscribe?(onChanged: (aiRequestId: string) => void): () => void;
  /** The output may begin at the given message. */
  getAiRequest(aiRequestId: string, outputFromMessageId?: string): Promise<AiRequest>;
  getAiRequestStatuses(aiRequestIds: string[]): Promise<Pick<AiRequest, 'id' | 'status'>[]>;
  getAiRequestSummaries(options: {
    filter: AiRequestFilter;
    gameId: string | null;
    nextPage: string | null;
  }): Promise<Page<AiRequestSummary>>;
  createAiRequest(request: NewAiRequest): Promise<AiRequest>;
  addMessageToAiRequest(aiRequestId: string, message: AddedAiMessage): Promise<AiRequest>;
  retryAiRequest(aiRequestId: string): Promise<AiRequest>;
  suspendAiRequestOnServer(aiRequestId: string): Promise<AiRequest>;
  updateAiRequestOnServer(
    aiRequestId: string,
    changes: { title?: string | null; archived?: boolean },
  ): Promise<AiRequest>;
  deleteAiRequestOnServer(aiRequestId: string): Promise<void>;
  /** They are on the last item of the output, perhaps only later. */
  getAiRequestSuggestions(aiRequestId: string, type: AiSuggestionsType, project: Project): Promise<AiRequest>;
  updateAiRequestMessage(
    aiRequestId: string,
    messageId: string,
    versions: { projectVersionIdBeforeMessage?: string; projectVersionIdAfterMessage?: string },
  ): Promise<void>;
  forkAiRequest(aiRequestId: string, upToMessageId: string): Promise<AiRequest>;
  sendAiRequestFeedback(aiRequestId: string, feedback: AiFeedback): Promise<void>;
  /** Returns the attachment's id. */
  uploadAiAttachment(file: File): Promise<string>;
  /** Where attached files are that this window doesn't have (`getAiAttachmentFile`). At most 10 at a time. */
  createAiAttachmentDownloads(attachmentIds: string[]): Promise<AiAttachmentDownload[]>;
  /** Null where there are none to choose from. */
  fetchAiSettings(): Promise<AiSettings | null>;
}
