/*
 * Builds the chats on the user's own provider with everything around them replaced by something in
 * memory. A request goes from the chats through OwnProviderService to the given model function,
 * and what the service stores ends up in a map that a test can inspect. The host answers its
 * dialogs by itself, so nothing waits for a person.
 */
import type { ChatCompletion, ChatCompletionRequest } from '@app/channels';
import { signedOutUser } from '@editor/account/AuthenticatedUserContext';
import { makeTestHost } from '@editor/editor-functions/testing/makeTestHost';
import type { InGameEditorExtensionError } from '@editor/preview/extensionErrors';
import { PreferencesStore } from '@foundation/preferences/PreferencesStore';
import { vi } from 'vitest';
import { makeAiChats, setAccess } from '../AiChats';
import { localUserId } from '../access';
import { followChats } from '../followChats';
import { isSameGame } from '../gameVersions';
import type { ChatFiles } from '../ownProvider/chatFiles';
import { OwnProviderService } from '../ownProvider/OwnProviderService';
import type { StoredChat } from '../ownProvider/ProviderChat';

/**
 * Keeps chats as JSON text, as a file would. Reading gives a fresh object, so a later change to a
 * chat isn't stored until it is written again.
 */
const makeChatFiles = (): ChatFiles & { stored: Map<string, string> } => {
  const stored = new Map<string, string>();
  return {
    stored,
    read: async (id) => (stored.has(id) ? JSON.parse(stored.get(id)!) : undefined),
    getVersion: async () => 0,
    readSummaries: async () => [],
    write: async (chat: StoredChat) => void stored.set(chat.request.id, JSON.stringify(chat)),
    remove: async (id) => void stored.delete(id),
    // Each claim succeeds, so two services that share these files don't shut each other out.
    claim: async () => true,
    release() {},
  };
};

/**
 * May answer at once or with a promise; the async wrapper below makes both a promise, and turns a
 * thrown error into a rejection.
 */
type Model = (request: ChatCompletionRequest) => ChatCompletion | Promise<ChatCompletion>;

/** What a model writes. */
export const reply = (content: string | null, ...calls: [name: string, args: object][]): ChatCompletion => ({
  reply: {
    role: 'assistant',
    content,
    ...(calls.length > 0 && {
      tool_calls: calls.map(([name, args], index) => ({
        id: `call_${index}`,
        type: 'function',
        function: { name, arguments: JSON.stringify(args) },
      })),
    }),
  },
});

/** The chats of a window without a screen, on a project with the scene "Level". `model` is the user's own provider. */
export function makeTestChats(model: Model, files = makeChatFiles()) {
  // What follows the spread replaces fields of the same name from makeTestHost.
  const host = {
    ...makeTestHost(),
    editorCallbacks: {
      onOpenLayout: vi.fn(),
      onOpenExternalLayout: vi.fn(),
      onOpenEventsFunctionsExtension: vi.fn(),
      onOpenCustomObjectEditor: vi.fn(),
      onCreateProject: vi.fn(),
    },
    getProjectFile: () => ({ fileMetadata: null, storageProviderName: null }),
    hasUnsavedChanges: () => false,
    autoSaveProject: vi.fn(async () => {}),
    dialogs: {
      showAlert: async () => {},
      // Agrees to each confirmation, so code that asks first goes on.
      showConfirmation: async () => true,
      showYesNoCancel: async () => 0 as const,
    },
    restoreVersion: async () => false,
    getExtensionErrors: (): readonly InGameEditorExtensionError[] => [],
  };
  const preferences = new PreferencesStore();
  // Whether two ids mean the same game is looked up in the same preferences that the chats use, so
  // a link between games stored there counts for both.
  const service = new OwnProviderService(
    files,
    async (request) => model(request),
    (gameId, otherId) => isSameGame(preferences, gameId, otherId),
  );
  const chats = makeAiChats(
    { authenticatedUser: signedOutUser, preferences, loadHost: async () => host },
    async () => service,
  );
  // The user is signed out, so access to the own provider is set by hand under the local user's
  // id.
  setAccess(chats, 'own provider', localUserId);
  const stop = followChats(chats);
  const project = host.project!;
  // Pass the returned files to another call to start new chats on what these have stored. Call
  // stop when done, as it ends what followChats has begun.
  return { chats, host, project, preferences, files, stop };
}
