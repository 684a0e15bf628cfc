/** Answers the chats in the page, with the user's own AI provider. */
import type { Project } from '@core/library';
import { newUuid } from '@core/tables/uuid';
import { toolsVersion } from '@editor/editor-functions/model/toolNames';
import { keepAiAttachmentFile } from '@editor/generation-api/attachments';
import type { AiRequest, AiRequestSuggestions } from '@editor/services/generation';
import type { DesktopModules } from '@foundation/desktopBridge';
import { desktopModules } from '@foundation/desktopBridge';
import type { Preferences } from '@foundation/preferences/PreferencesStore';
import { Signal } from '@foundation/Signal';
import { localUserId } from '../access';
import { ChatInUse, type ChatService } from '../ChatService';
import { isSameGame } from '../gameVersions';
import {
  getAiRequestSummary,
  getLastUserAndAssistantMessages,
  getUserRequestText,
  isUserMessage,
  parseJsonObject,
} from '../model/aiRequest';
import { readAttachments } from './attachments';
import { type ChatFiles, openChatFiles } from './chatFiles';
import { describeTools, getChatTools } from './chatTools';
import { describeProject } from './describeProject';
import { getInstructions } from './instructions';
import { ProviderChat, type ProviderChatServices, type StoredChat } from './ProviderChat';

/**
 * The `nextPage` of a list is the position of its first summary, written as text.
 */
const summariesPerPage = 10;

const describe = (project: Project | null) =>
  project && { gameId: project.getProjectUuid(), description: describeProject(project) };

/** A chat that was used in this window. */
interface OpenedChat {
  /**
   * Holds the chat itself, which can be ahead of its file while a save runs.
   */
  chat: ProviderChat;
  /** The version of its file. */
  version: number;
  /**
   * A number and not a flag, as a chat may change again before its last save has ended.
   */
  runningSaves: number;
}

/**
 * Keeps the chats of this window in memory and shares their files with other windows. A change
 * claims the file, finds the newest state, and works on the `ProviderChat`. That one reports back
 * through `onChanged`, which saves and tells the subscribers. The claim outlives the call for as
 * long as the model, the editor or a save is busy with the chat.
 */
export class OwnProviderService implements ChatService {
  readonly userId = localUserId;
  /**
   * Carries the id of a chat that has changed. Listeners fetch the chat themselves.
   */
  private readonly changes = new Signal<string>();
  private readonly chats = new Map<string, OpenedChat>();
  /** How many changes of a chat are about to be made here. */
  private readonly claims = new Map<string, number>();

  constructor(
    private readonly files: ChatFiles,
    private readonly complete: ProviderChatServices['complete'],
    private readonly isSameGame: (gameId: string, otherId: string) => boolean,
  ) {}

  /**
   * Its presence alone makes the watch listen instead of poll. It has to stand below `changes`,
   * since fields are set in their order.
   */
  subscribe = this.changes.subscribe;

  private open(stored: StoredChat, version: number): ProviderChat {
    const chat = new ProviderChat(stored, {
      complete: this.complete,
      getInstructions,
      getTools: getChatTools,
      describeTools,
      makeId: newUuid,
      onChanged: ({ request }) => {
        // The save counts as running before the signal goes out, so listeners that ask for the
        // chat get it from memory, not from a file that is still being written. Errors end here
        // because `ProviderChat` relies on a promise that never rejects.
        const saved = this.save(chat).catch((error) => console.error('Unable to store the chat:', error));
        this.changes.emit(request.id);
        return saved;
      },
    });
    // Replaces an older copy of the same chat. From here on, `find` and `save` use this one.
    this.chats.set(stored.request.id, { chat, version, runningSaves: 0 });
    return chat;
  }

  /** Keeps other windows from changing a chat until the work has ended, and the model and the editor with it. */
  private async claim<Result>(id: string, work: () => Promise<Result>): Promise<Result> {
    // Counted before the first wait. Otherwise a save or another change that ends meanwhile could
    // release the file under this one.
    this.claims.set(id, (this.claims.get(id) ?? 0) + 1);
    try {
      if (!(await this.files.claim(id))) throw new ChatInUse('Another window is at work in this chat.');
      // The `await` matters: without it, the claim would be given back while the work still runs.
      return await work();
    } finally {
      this.claims.set(id, this.claims.get(id)! - 1);
      this.releaseIfIdle(id);
    }
  }

  private releaseIfIdle(id: string): void {
    const opened = this.chats.get(id);
    // After a message, `change` ends long before the model does. The chat is busy then, so the
    // file stays claimed, and the last save calls this again once the answer is stored.
    const isBusy = !!opened && (opened.chat.isBusy || opened.runningSaves > 0);
    if (!isBusy && !this.claims.get(id)) this.files.release(id);
  }

  private change<Result>(
    id: string,
    work: (chat: ProviderChat) => Result | Promise<Result>,
  ): Promise<Result> {
    // Looks for the chat only when the claim is held, so that no other window can change it
    // between reading and working.
    return this.claim(id, async () => work(await this.find(id)));
  }

  private async save({ stored }: ProviderChat): Promise<void> {
    const { id } = stored.request;
    const opened = this.chats.get(id);
    // A chat that was deleted here is not written again, even if it still reports a change.
    if (!opened) return;
    opened.runningSaves++;
    try {
      await this.files.write(stored);
      // Takes over the version that this write has made. With the old one, `find` would take our
      // own save for the work of another window and read the file again.
      opened.version = await this.files.getVersion(id);
    } finally {
      opened.runningSaves--;
      this.releaseIfIdle(id);
    }
  }

  private async find(id: string): Promise<ProviderChat> {
    const opened = this.chats.get(id);
    // A function, because it is asked again after the wait below, when a run or a save may have
    // begun. While either lasts, the chat in memory is the newest.
    const isOwn = () => !!opened && (opened.chat.isRunning || opened.runningSaves > 0);
    if (opened && isOwn()) return opened.chat;
    const version = await this.files.getVersion(id);
    // Another window may have gone on with it.
    if (opened && (isOwn() || opened.version >= version)) return opened.chat;
    const stored = await this.files.read(id);
    if (!stored) throw new Error('There is no such chat.');
    // Another window is at work, or the program has ended in the middle of it. Calls must not run here, too.
    const { request, openCalls } = stored;
    // The status changes only in memory; reading alone writes no file. The open calls stay listed,
    // and the next user message answers them as not run, because providers want an output for
    // each.
    if (request.status === 'working' || (request.status === 'ready' && Object.keys(openCalls).length > 0))
      request.status = 'suspended';
    return this.open(stored, version);
  }

  createAiRequest: ChatService['createAiRequest'] = async ({ userRequest, attachmentIds, project, mode }) => {
    // Comes before the chat exists, so attachments that can't be read leave no empty chat behind.
    const attached = await readAttachments(attachmentIds);
    const now = new Date().toISOString();
    const request: AiRequest = {
      id: newUuid(),
      userId: localUserId,
      gameId: null,
      title: null,
      archivedAt: null,
      createdAt: now,
      updatedAt: now,
      status: 'ready',
      mode,
      error: null,
      output: [],
      toolsVersion,
    };
    // Version 0, as there is no file yet. The first save, which the message below sets off, puts
    // the real version in its place.
    this.open({ request, messages: [], openCalls: {}, projectDescription: '', hasProject: false }, 0);
    return this.change(request.id, (chat) => {
      chat.add({
        userMessage: userRequest,
        ...attached,
        functionCallOutputs: [],
        project: describe(project),
      });
      // Read after `add`, which replaces the request object. The status is `working` by now,
      // although the model has only been asked: callers don't wait for its answer.
      return chat.stored.request;
    });
  };

  addMessageToAiRequest: ChatService['addMessageToAiRequest'] = async (
    id,
    { userMessage, attachmentIds, functionCallOutputs, project },
  ) => {
    const attached = await readAttachments(attachmentIds);
    // With tool results only, the model goes on once no call is open. A user message also closes
    // the calls that got no result.
    return this.change(id, (chat) => {
      chat.add({ userMessage, ...attached, functionCallOutputs, project: describe(project) });
      return chat.stored.request;
    });
  };

  /**
   * Gives the whole request, also to callers that name the last message they have. It needs no
   * claim, so a chat can be read while another window works in it.
   */
  getAiRequest = async (id: string): Promise<AiRequest> => (await this.find(id)).stored.request;

  getAiRequestStatuses: ChatService['getAiRequestStatuses'] = (ids) =>
    Promise.all(ids.map((id) => this.getAiRequest(id)));

  getAiRequestSummaries: ChatService['getAiRequestSummaries'] = async ({ filter, gameId, nextPage }) => {
    // With 23 chats found, the pages begin at 0, "10" and "20". The last has three, and its
    // `nextPage` is null.
    const start = Number(nextPage ?? 0);
    const end = start + summariesPerPage;
    const summaries = new Map((await this.files.readSummaries()).map((summary) => [summary.id, summary]));
    for (const { chat } of this.chats.values()) {
      const { request } = chat.stored;
      // Another window may have gone on with it since.
      const stored = summaries.get(request.id);
      // Times in ISO format sort as text. A chat without a stored summary is not added, so one
      // whose file is gone doesn't come back from memory.
      if (stored && stored.updatedAt <= request.updatedAt)
        summaries.set(request.id, getAiRequestSummary(request));
    }
    // The filter `all` lets everything through, `archived` only chats with a date, and other
    // values only those without. Chats that belong to no game appear only when no game is asked
    // for.
    const found = [...summaries.values()]
      .filter(({ archivedAt }) => filter === 'all' || !!archivedAt === (filter === 'archived'))
      .filter((summary) => gameId === null || (!!summary.gameId && this.isSameGame(summary.gameId, gameId)))
      .sort((a, b) => b.updatedAt.localeCompare(a.updatedAt));
    return { items: found.slice(start, end), nextPage: end < found.length ? String(end) : null };
  };

  retryAiRequest: ChatService['retryAiRequest'] = (id) =>
    this.change(id, (chat) => {
      const { retriedAfterMessagesCount, retriesInARowCount = 0, output } = chat.stored.request;
      // Counts retries that brought nothing new. If the output has five items at the first retry
      // and still five at the second, the count goes from 1 to 2. Once it has grown, the count
      // begins at 1 again.
      const isInARow = retriedAfterMessagesCount === output.length;
      void chat.update({
        retriedAfterMessagesCount: output.length,
        retriesInARowCount: isInARow ? retriesInARowCount + 1 : 1,
      });
      chat.retry();
      return chat.stored.request;
    });

  suspendAiRequestOnServer: ChatService['suspendAiRequestOnServer'] = (id) =>
    this.change(id, (chat) => {
      // Aborts the question to the provider, and the status is `suspended` before this returns. An
      // answer that still arrives is dropped by the chat.
      chat.suspend();
      return chat.stored.request;
    });

  updateAiRequestOnServer: ChatService['updateAiRequestOnServer'] = (id, { title, archived }) =>
    this.change(id, async (chat) => {
      // Fields that are not given stay as they are, while `archived: false` clears the date. This
      // waits for the save, unlike the changes that let the model go on.
      await chat.update({
        ...(title !== undefined && { title }),
        ...(archived !== undefined && { archivedAt: archived ? new Date().toISOString() : null }),
      });
      return chat.stored.request;
    });

  deleteAiRequestOnServer: ChatService['deleteAiRequestOnServer'] = (id) =>
    this.claim(id, async () => {
      this.chats.get(id)?.chat.suspend();
      this.chats.delete(id);
      await this.files.remove(id);
    });

  /** One small request, which doesn't repeat the chat. */
  getAiRequestSuggestions: ChatService['getAiRequestSuggestions'] = async (id) => {
    // Reads without a claim, so the chat isn't blocked while the provider thinks. Only storing the
    // suggestions needs one.
    const { request } = (await this.find(id)).stored;
    const { lastUserMessage, lastAssistantMessages } = getLastUserAndAssistantMessages(request.output);
    // Up to five wishes before the latest, which has its own line below. Of eight user messages
    // these are the third to the seventh; with a single one, the list is empty.
    const earlier = request.output
      .filter(isUserMessage)
      .slice(-6, -1)
      .map((message) => getUserRequestText(message).slice(0, 300));
    const content = [
      ...(earlier.length > 0 ? [`Earlier wishes of the user, which are done: ${earlier.join(' / ')}`] : []),
      `The user of a game editor asked its assistant: ${lastUserMessage?.slice(0, 1000)}`,
      `The assistant answered: ${lastAssistantMessages[0]?.slice(0, 2000)}`,
      'Suggest two or three next steps, in the language of the user. Answer with JSON and nothing else: {"suggestions": [{"title": "at most five words", "suggestedMessage": "what the user would write"}]}',
    ].join('\n\n');
    // Bypasses the `ProviderChat`: neither question nor answer joins its messages, so the
    // beginning that providers cache stays the same. After a minute, the signal cancels it.
    const answer = await this.complete(
      { messages: [{ role: 'user', content }], tools: [] },
      AbortSignal.timeout(60_000),
    );
    if ('error' in answer) throw new Error(answer.error.message);
    const suggestions = readSuggestions(answer.reply.content ?? '');
    return this.change(id, (chat) => {
      const { output } = chat.stored.request;
      const last = output.at(-1);
      // The chat may have gone on.
      if (suggestions && last && !isUserMessage(last) && output.length === request.output.length)
        void chat.update({ output: output.with(-1, { ...last, suggestions }) });
      return chat.stored.request;
    });
  };

  uploadAiAttachment: ChatService['uploadAiAttachment'] = async (file) => {
    const id = newUuid();
    keepAiAttachmentFile(id, file);
    return id;
  };

  // They are kept for as long as the page lives. The model remembers the pictures.
  createAiAttachmentDownloads: ChatService['createAiAttachmentDownloads'] = async (ids) =>
    ids.map((attachmentId) => ({ attachmentId, error: 'not-found' }));

  fetchAiSettings = async () => null;

  // Only cloud projects have versions to go back to, and nobody receives feedback.
  updateAiRequestMessage = async () => {};
  sendAiRequestFeedback = async () => {};
  forkAiRequest: ChatService['forkAiRequest'] = async () => {
    // Since the method is async, callers get a rejected promise, not an exception at the call.
    throw new Error('A chat with your own AI provider has no copies.');
  };
}

function readSuggestions(answer: string): AiRequestSuggestions | null {
  // Some models think aloud first.
  const text = answer.replace(/^.*<\/think>/s, '');
  // Cuts from the first to the last brace, which drops code fences and words around the JSON.
  // Without braces, the cut is empty.
  const json = parseJsonObject(text.slice(text.indexOf('{'), text.lastIndexOf('}') + 1));
  // Accepts a list as well as a single suggestion. `Object` turns null and undefined into an empty
  // object, so broken entries are left out instead of throwing.
  const suggestions = [json?.['suggestions']].flat().flatMap((each) => {
    const { title, suggestedMessage } = Object(each) as Record<string, unknown>;
    return typeof title === 'string' && typeof suggestedMessage === 'string'
      ? { title, suggestedMessage }
      : [];
  });
  // Null, not an empty list, tells the caller that there is nothing to store.
  return suggestions.length > 0 ? { suggestions: suggestions.slice(0, 3) } : null;
}

/** Asks the main process, which has the key. */
const askProvider =
  ({ channels }: DesktopModules): ProviderChatServices['complete'] =>
  async (request, signal) => {
    // Ties a cancellation to its question, as several may be open at once.
    const id = newUuid();
    const cancel = (): void => channels.send('ai-provider-cancel', id);
    signal.addEventListener('abort', cancel, { once: true });
    try {
      // Awaited here, so that the listener stays until the answer has come.
      return await channels.invoke('ai-provider-complete', id, request);
    } finally {
      // One signal serves all steps of a run. Without this, stopping a later step would also send
      // cancellations for those that have long ended.
      signal.removeEventListener('abort', cancel);
    }
  };

/**
 * Throws at once outside the desktop application, where the bridge to the main process doesn't
 * exist.
 */
export function openOwnProviderService(preferences: Preferences): OwnProviderService {
  if (!desktopModules) throw new Error('Only the desktop application connects to AI providers.');
  return new OwnProviderService(
    openChatFiles(desktopModules),
    askProvider(desktopModules),
    (gameId, otherId) => isSameGame(preferences, gameId, otherId),
  );
}
