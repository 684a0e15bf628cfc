import type { LocalizedText } from '@foundation/text/selectLocalizedText';
import { type Check, list, nothing, pages, record } from './answers';
import type { AssetShortHeader } from './asset';
import { shape } from './endpoints';
import type { AiGeneratedEvent, EventsGenerationBody } from './generatedEvents';
import { makeServiceClient } from './makeServiceClient';

/** A tool that the AI calls. */
export interface AiFunctionCall {
  type: 'function_call';
  call_id: string;
  /** The name of an editor function. */
  name: string;
  /** The JSON text of an object. */
  arguments: string;
  /** The call is done by another request: the service's own agents do it. */
  subAgentAiRequestId?: string | null;
  /** The task of the plan that the call belongs to. */
  taskId?: string | null;
}

export type AiAssistantContent =
  { type: 'output_text'; text: string } | { type: 'reasoning'; summary: { text: string } } | AiFunctionCall;

export interface AiMessageAttachment {
  attachmentId: string;
  name: string;
  /** In bytes. */
  size: number;
  mimeType: string;
}

export interface AiRequestSuggestions {
  /** In Markdown. */
  explanationMessage?: string;
  suggestions: {
    /** The label of a button. */
    title: string;
    /** What it sends. */
    suggestedMessage: string;
  }[];
}

export interface AiUserMessage {
  type: 'message';
  role: 'user';
  messageId: string;
  content: { type: 'user_request'; text: string }[];
  attachments?: AiMessageAttachment[];
  /** The version of the saved project before this message. */
  projectVersionIdBeforeMessage?: string | null;
}

export interface AiAssistantMessage {
  type: 'message';
  role: 'assistant';
  messageId: string;
  content: AiAssistantContent[];
  /** The version of the saved project after this message. */
  projectVersionIdAfterMessage?: string | null;
  suggestions?: AiRequestSuggestions | null;
}

/** The result of a call, as the AI reads it. */
export interface AiFunctionCallOutput {
  type: 'function_call_output';
  call_id: string;
  /** The JSON text of an object, which has `success`, or the `plan` of an orchestrator. */
  output: string;
  messageId?: string;
  projectVersionIdAfterMessage?: string | null;
  suggestions?: AiRequestSuggestions | null;
}

export type AiOutputItem = AiUserMessage | AiAssistantMessage | AiFunctionCallOutput;

export interface AiOrchestratorPlan {
  tasks: {
    id: string;
    title: string;
    description?: string;
    status: 'pending' | 'in_progress' | 'done' | 'voided';
  }[];
}

/** Any other code is a failure that may be gone at the next try. */
export interface AiRequestError {
  code:
    | 'context-too-large'
    | 'repeated-tool-call-loop'
    | 'provider-unavailable'
    | 'model-timeout'
    | 'completion-budget-exhausted'
    | (string & {});
  message: string;
}

/**
 * - working: the AI is answering
 * - ready: the editor's turn, which returns the results of calls, or the user's
 * - error: the last turn failed
 * - suspended: somebody stopped it
 */
export type AiRequestStatus = 'working' | 'ready' | 'error' | 'suspended';

/** A chat with the AI. Times are in the ISO format. */
export interface AiRequest {
  id: string;
  userId: string;
  /** The UUID of the project that it works on. */
  gameId: string | null;
  title?: string | null;
  archivedAt?: string | null;
  createdAt: string;
  updatedAt: string;
  status: AiRequestStatus;
  /** Screens treat all others than these two as plain chats. */
  mode: 'agent' | 'orchestrator' | (string & {});
  aiConfiguration?: { presetId: string | null } | null;
  error: AiRequestError | null;
  /** The conversation, oldest first. */
  output: AiOutputItem[];
  forkedFromAiRequestId?: string | null;
  /** In a fork: its last message that it has from the original. */
  forkedAfterNewMessageId?: string | null;
  /** Only of sub-agents: the request whose call they do. */
  parentAiRequestId?: string | null;
  totalPriceInCredits?: number | null;
  lastUserMessagePriceInCredits?: number | null;
  retriedAfterMessagesCount?: number;
  retriesInARowCount?: number;
  toolOptions?: { watchPollingIntervalInMs?: number; includeEventsJson?: boolean } | null;
  toolsVersion?: string | null;
  /** From 0 to 1. */
  contextStats?: { usedPercentage: number };
}

/** What lists of chats show. */
export interface AiRequestSummary {
  id: string;
  title: string | null;
  archivedAt: string | null;
  gameId: string | null;
  createdAt: string;
  updatedAt: string;
  userId: string;
  status: AiRequestStatus;
  mode: string;
  error: AiRequestError | null;
  forkedFromAiRequestId: string | null;
  parentAiRequestId: string | null;
  totalPriceInCredits: number | null;
  lastUserMessagePriceInCredits: number | null;
  firstUserMessage: AiUserMessage | null;
  lastMessage: AiOutputItem | null;
  outputMessagesCount: number;
}

/** How much the AI thinks, and what it costs. */
export interface AiConfigurationPreset {
  id: string;
  /** The mode of the requests that it is for. */
  mode: string;
  nameByLocale: LocalizedText;
  /** From 0 to 3. */
  reasoningLevel?: number;
  reasoningLevelByLocale?: LocalizedText;
  isDefault: boolean;
  disabled: boolean;
}

export interface AiSettings {
  aiRequest: { presets: AiConfigurationPreset[] };
}

/** Each text is sent as it is, or as the key of its upload. */
export interface AiProjectContent {
  gameProjectJson: string | null;
  gameProjectJsonUserRelativeKey: string | null;
  projectSpecificExtensionsSummaryJson: string | null;
  projectSpecificExtensionsSummaryJsonUserRelativeKey: string | null;
}

interface Payment {
  payWithCredits: boolean;
  /** The opposite. */
  payWithAiCredits: boolean;
}

interface Version {
  /** The editor's version. */
  varnothVersionWithHash: string;
}

export interface NewAiRequestBody extends AiProjectContent, Payment, Version {
  userRequest: string;
  attachmentIds?: string[];
  mode: string;
  aiConfiguration: { presetId: string | null };
  gameId: string | null;
  fileMetadata: object | null;
  storageProviderName: string | null;
  toolsVersion: string;
}

export interface AddedAiMessageBody extends AiProjectContent, Payment, Version {
  functionCallOutputs: AiFunctionCallOutput[];
  /** Empty when only the results of calls are returned. */
  userMessage: string;
  attachmentIds?: string[];
  gameId?: string;
  mode?: string;
  toolsVersion?: string;
}

export interface AiFeedback {
  /** The index of the message in the output. */
  messageIndex: number;
  feedback: 'like' | 'dislike';
  reason?: string;
  freeFormDetails?: string;
}

export type AiSuggestionsType = 'simple-list' | 'list-with-explanations';

/** Each pair is there for a content whose hash was sent. */
export interface AiUserContentUrls {
  gameProjectJsonSignedUrl?: string;
  gameProjectJsonUserRelativeKey?: string;
  projectSpecificExtensionsSummaryJsonSignedUrl?: string;
  projectSpecificExtensionsSummaryJsonUserRelativeKey?: string;
  eventsJsonSignedUrl?: string;
  eventsJsonUserRelativeKey?: string;
}

export interface AiAttachmentUpload {
  attachmentId: string;
  uploadUrl: string;
  /** For the smaller copy that the model sees. */
  visionCopyUploadUrl?: string | null;
}

export interface AiAttachmentDownload {
  attachmentId: string;
  url?: string;
  previewUrl?: string;
  name?: string;
  mimeType?: string;
  /** Set when the attachment isn't there any more. */
  error?: string | null;
}

/** What the service looks up for MCP clients. */
export interface AiLookupOutput {
  success: boolean;
  message?: string;
  [field: string]: unknown;
}

const hasText = (part: { text?: unknown } | null | undefined): boolean => typeof part?.text === 'string';

/** Later versions may have other parts, which can't be shown. */
function isKnownPart(part: AiAssistantContent | null): boolean {
  if (part?.type === 'reasoning') return hasText(part.summary);
  return part?.type === 'function_call'
    ? typeof part.call_id === 'string' && typeof part.name === 'string'
    : part?.type === 'output_text' && hasText(part);
}

/** All items keep their places, which feedback names, and outputs their calls, which would be done again. */
function readOutputItem(item: AiOutputItem): AiOutputItem {
  if (item.type === 'function_call_output')
    return typeof item.output === 'string' ? item : { ...item, output: JSON.stringify(item.output ?? null) };
  if (!Array.isArray(item.content)) return { ...item, content: [] };
  return item.role === 'user'
    ? { ...item, content: item.content.filter(hasText) }
    : { ...item, content: item.content.filter(isKnownPart) };
}

const output: Check<AiOutputItem[]> = (data) => list<AiOutputItem>('type')(data, null).map(readOutputItem);
const aiRequest = record<AiRequest>('id', 'userId', 'status', { output });
const action = { body: shape<object>(), answer: aiRequest };

export const generationApi = makeServiceClient('generation', {
  'POST /ai-request': { body: shape<NewAiRequestBody>(), answer: aiRequest },
  /** Only their status. */
  'GET /ai-request': {
    query: shape<{ ids: string; include: 'status' }>(),
    answer: list<Pick<AiRequest, 'id' | 'status'>>('id', 'status'),
  },
  /** The output begins at the message, if the service knows it. */
  'GET /ai-request/:id': { query: shape<{ outputFromMessageId?: string }>(), answer: aiRequest },
  'PATCH /ai-request/:id': {
    body: shape<{ title?: string | null; archived?: boolean }>(),
    answer: aiRequest,
  },
  'DELETE /ai-request/:id': { answer: nothing },
  /** Newest first. */
  'GET /ai-request-summary': {
    query: shape<{ perPage: number; archived: 'true' | 'false' | 'any'; gameId?: string }>(),
    answer: pages<AiRequestSummary>('id', 'userId', 'createdAt', 'updatedAt'),
  },
  'POST /ai-request/:id/action/add-message': { body: shape<AddedAiMessageBody>(), answer: aiRequest },
  'POST /ai-request/:id/action/retry': action,
  'POST /ai-request/:id/action/suspend': action,
  /** The suggestions are on the last item of the output, perhaps only later. */
  'POST /ai-request/:id/action/get-suggestions': {
    body: shape<AiProjectContent & Version & { suggestionsType: AiSuggestionsType }>(),
    answer: aiRequest,
  },
  /** Copies the chat up to a message. */
  'POST /ai-request/:id/action/fork': { body: shape<{ upToMessageId: string }>(), answer: aiRequest },
  'POST /ai-request/:id/action/set-feedback': { body: shape<AiFeedback & Version>(), answer: nothing },
  'PATCH /ai-request/:id/message/:messageId': {
    body: shape<{ projectVersionIdBeforeMessage?: string; projectVersionIdAfterMessage?: string }>(),
    answer: nothing,
  },
  /** Writes events from a description. The answer is there once its status isn't "working" any more. */
  'POST /ai-generated-event': {
    body: shape<
      AiProjectContent & Version & EventsGenerationBody & { existingEventsJsonUserRelativeKey: string | null }
    >(),
    answer: record<AiGeneratedEvent>('id', 'status'),
  },
  'GET /ai-generated-event/:id': { answer: record<AiGeneratedEvent>('id', 'status') },
  /** The best result comes first. */
  'POST /asset-search': {
    body: shape<
      Version & {
        searchTerms: string;
        description: string;
        /** Empty for any. */
        objectType: string;
        twoDimensionalViewKind: string;
        exactOrPartialAssetId: string | null;
        relatedAiRequestId: string | null;
        lastUserMessage: string | null;
        lastAssistantMessages: string[];
      }
    >(),
    answer: record<{ results: { asset: AssetShortHeader }[] }>('results{}[]'),
  },
  'POST /resource-search': {
    body: shape<Version & { searchTerms: string; resourceKind: string }>(),
    answer: record<{ results: { resource: { url: string } }[] }>('results{}[]'),
  },
  'POST /lookup-tool-call': {
    body: shape<Version & { name: string; arguments: object; toolsVersion: string }>(),
    answer: record<{ output: AiLookupOutput }>({ output: record<AiLookupOutput>('success?') }),
  },
  /** Where to put texts that are too long for a message. */
  'POST /ai-user-content/action/create-presigned-urls': {
    body: shape<
      Version & {
        gameProjectJsonHash: string | null;
        projectSpecificExtensionsSummaryJsonHash: string | null;
        eventsJsonHash: string | null;
      }
    >(),
    answer: record<AiUserContentUrls>(),
  },
  'POST /ai-user-content/action/create-attachment-uploads': {
    body: shape<{
      files: {
        name: string;
        mimeType: string;
        size: number;
        visionCopy: { mimeType: string; size: number } | null;
      }[];
    }>(),
    answer: record<{ attachmentUploads: AiAttachmentUpload[] }>('attachmentUploads{}[]'),
  },
  'POST /ai-user-content/action/create-attachment-downloads': {
    body: shape<{ attachmentIds: string[] }>(),
    answer: record<{ attachmentDownloads: AiAttachmentDownload[] }>('attachmentDownloads{}[]'),
  },
});

/** A file that anybody can read. */
export const aiPublicResources = makeServiceClient('aiPublicResources', {
  'GET /live/ai-settings-v2.json': {
    isPublic: true,
    answer: record<AiSettings>({
      aiRequest: record<AiSettings['aiRequest']>({ presets: list<AiConfigurationPreset>('id', 'mode') }),
    }),
  },
});
