/*
 * Plays the server side of an AI assistant from memory: chats, generated events, store searches
 * and the files that users upload. No timer runs a chat. startTurn marks its request as working
 * and sets a number of polls; goOn, called when the editor asks for a chat, counts them down and
 * then appends the scripted answer. Calls in an answer stay open until add-message brings their
 * outputs or a sub-agent's chat finishes. Uploads are registered without content first, and
 * serveAiFiles fills them. The handlers change the maps of the shared State in place.
 */
import { randomUUID } from 'node:crypto';
import type { AssetShortHeader, StoreResource } from '@editor/services/asset';
import type { AiGeneratedEvent, GeneratedChange } from '@editor/services/generatedEvents';
import type {
  AiFunctionCall,
  AiOrchestratorPlan,
  AiProjectContent,
  AiRequest,
  AiRequestSummary,
  AiSettings,
  generationApi,
} from '@editor/services/generation';
import { type Handlers, refuse } from '../handlers';
import type { HostedRequest } from '../hosts/hosts';
import type { State } from '../state';
import { getTurn, getTurnLength, type Turn, toContent } from './scriptedAssistant';

/**
 * The editor gets only `request`. The other fields steer the script and stay on the server.
 */
interface Chat {
  request: AiRequest;
  /** The user's message that is being answered, and how far its answer is. */
  userMessage: string;
  turn: number;
  /** How often the editor still asks in vain. */
  pollsLeft: number;
  needsSuggestions: boolean;
}

interface UploadedContent {
  userId: string;
  name: string;
  mimeType: string;
  /**
   * Null from the moment the upload address is handed out until serveAiFiles has received the
   * body.
   */
  content: Buffer | null;
}

interface GeneratedEvents {
  userId: string;
  event: AiGeneratedEvent;
  /** As of a chat. */
  pollsLeft: number;
}

interface GenerationState {
  chats: Map<string, Chat>;
  /**
   * Project files are kept under `userId/name-hash.json`, attachments under their bare id, and
   * vision copies under that id with `-vision` added.
   */
  aiUserContents: Map<string, UploadedContent>;
  aiFeedback: { aiRequestId: string; feedback: string; reason?: string }[];
  generatedEvents: Map<string, GeneratedEvents>;
  /** For tests: what the model does, by the user's message. */
  aiScripts: Map<string, Turn[]>;
}

export const seedGeneration = (): GenerationState => ({
  chats: new Map(),
  aiUserContents: new Map(),
  aiFeedback: [],
  generatedEvents: new Map(),
  aiScripts: new Map(),
});

const now = (): string => new Date().toISOString();

/**
 * The routes that take a chat's id go through here: an unknown id gives 404, another user's chat
 * 403. refuse doesn't return, so it can stand where a Chat is expected.
 */
function findChat(state: State, id: string, userId: string): Chat {
  const chat = state.chats.get(id) ?? refuse(404, 'ai-request/not-found');
  if (chat.request.userId !== userId) refuse(403, 'ai-request/not-yours');
  return chat;
}

/** A key must be of something that this user has uploaded. */
function checkContent(state: State, userId: string, content: AiProjectContent): void {
  for (const key of [
    content.gameProjectJsonUserRelativeKey,
    content.projectSpecificExtensionsSummaryJsonUserRelativeKey,
  ]) {
    // An absent key is skipped. A key that is registered but has no content yet is refused like an
    // unknown one, so a client must finish the upload before it refers to it.
    const uploaded = key ? state.aiUserContents.get(key) : undefined;
    if (key && (uploaded?.userId !== userId || !uploaded.content)) refuse(400, 'ai-user-content/not-found');
  }
}

/**
 * Turns ids into what a message stores about its files. Ten ids pass, eleven are refused. The size
 * is that of the bytes received, not the one announced before the upload.
 */
function checkAttachments(state: State, userId: string, ids: string[] = []) {
  if (ids.length > 10) refuse(400, 'ai-request/too-many-attachments');
  return ids.map((attachmentId) => {
    const {
      userId: ownerId,
      name,
      mimeType,
      content,
    } = state.aiUserContents.get(attachmentId) ?? refuse(400, 'ai-attachment/not-found');
    if (ownerId !== userId || !content) refuse(400, 'ai-attachment/not-found');
    return { attachmentId, name, mimeType, size: content.length };
  });
}

/**
 * Compares ids over the whole conversation: with calls a and b and an output for a, only b is
 * returned. Openness isn't stored anywhere, so appending a function_call_output is all it takes to
 * close a call.
 */
const getOpenCalls = ({ output }: AiRequest): AiFunctionCall[] => {
  const answered = new Set(
    output.flatMap((item) => (item.type === 'function_call_output' ? item.call_id : [])),
  );
  return output
    .flatMap((item) => (item.type === 'message' && item.role === 'assistant' ? item.content : []))
    .filter((part) => part.type === 'function_call')
    .filter(({ call_id }) => !answered.has(call_id));
};

/**
 * Begins a new script: `turn` goes back to 0, and `text` becomes the key by which goOn looks up
 * the turns. Must run before startTurn, which takes the length of the turn from the same text.
 */
function addUserMessage(chat: Chat, text: string, attachments: ReturnType<typeof checkAttachments>): void {
  chat.request.output.push({
    type: 'message',
    role: 'user',
    messageId: randomUUID(),
    content: [{ type: 'user_request', text }],
    ...(attachments.length > 0 && { attachments }),
  });
  Object.assign(chat, { userMessage: text, turn: 0 });
}

/**
 * Leaves `turn` alone, so after function outputs the script goes on with its next turn, and after
 * an error it repeats the failed one.
 */
function startTurn(chat: Chat): void {
  chat.pollsLeft = getTurnLength(chat.userMessage);
  Object.assign(chat.request, { status: 'working', error: null, updatedAt: now() });
}

/** The editor has asked. Time passes only then, so that tests don't depend on it. */
function goOn(state: State, chat: Chat): void {
  const { request, userMessage } = chat;
  // A sub-agent's chat can answer the parent's call once it is ready, has no open calls of its own
  // and ends in an assistant message, whose content becomes the output. The sub-agent doesn't
  // advance here but when its own chat is polled. The list of open calls is complete before the
  // loop starts, so pushing to the output doesn't disturb it.
  for (const { subAgentAiRequestId, call_id } of getOpenCalls(request)) {
    const agent = state.chats.get(subAgentAiRequestId ?? '');
    if (agent?.request.status !== 'ready' || getOpenCalls(agent.request).length > 0) continue;
    const answer = agent.request.output.at(-1);
    if (answer?.type !== 'message' || answer.role !== 'assistant') continue;
    const output = JSON.stringify({ success: true, answer: answer.content });
    request.output.push({ type: 'function_call_output', call_id, output, messageId: randomUUID() });
    startTurn(chat);
  }
  // With `pollsLeft` at 2, two polls return here and the third goes on. The status is tested
  // first, so polls of a chat that is ready, failed or suspended don't use up the count.
  if (request.status !== 'working' || chat.pollsLeft-- > 0) return;

  // A script in the state wins, but only for the turns it has; past its end, getTurn supplies the
  // turn.
  const turn = state.aiScripts.get(userMessage)?.[chat.turn] ?? getTurn(userMessage, chat.turn);
  if (turn.error) {
    const error = { code: turn.error, message: 'The model has failed.' };
    // Nothing is appended and `turn` isn't advanced, so a retry plays the same turn again and
    // finds the output as long as before.
    return void Object.assign(request, { status: 'error', error, updatedAt: now() });
  }
  chat.turn++;
  const makeCall = (name: string, args: object): AiFunctionCall => ({
    type: 'function_call',
    call_id: `call-${randomUUID()}`,
    name,
    arguments: JSON.stringify(args),
  });
  const calls = (turn.calls ?? []).map((call) => makeCall(...call));
  // A sub-agent is a full chat with the task as its user message. The call carries the id of that
  // chat, by which later polls of the parent find it, and parentAiRequestId keeps it out of the
  // summary list.
  if (turn.agent) {
    const { name, short_title, request: task } = turn.agent;
    const agent = makeChat(request.userId, request.gameId, request.mode);
    agent.request.parentAiRequestId = request.id;
    addUserMessage(agent, task, []);
    startTurn(agent);
    state.chats.set(agent.request.id, agent);
    calls.push({ ...makeCall(name, { short_title, prompt: task }), subAgentAiRequestId: agent.request.id });
  }
  const planCall = turn.plan && makeCall('create_or_update_plan', {});
  if (planCall) calls.push(planCall);
  request.output.push({
    type: 'message',
    role: 'assistant',
    messageId: randomUUID(),
    content: toContent(turn, calls),
  });
  Object.assign(request, { status: 'ready', updatedAt: now() });
  // Only a plan leads on by itself. Its call gets an output at once, which must follow the message
  // that holds the call, and startTurn then turns `ready` back into `working`. A plan of two tasks
  // gets the ids task-0 and task-1.
  if (!planCall) return;
  const plan: AiOrchestratorPlan = {
    tasks: turn.plan!.map(([title, status], index) => ({ id: `task-${index}`, title, status })),
  };
  request.output.push({
    type: 'function_call_output',
    call_id: planCall.call_id,
    output: JSON.stringify({ success: true, plan }),
    messageId: randomUUID(),
  });
  startTurn(chat);
}

/**
 * The caller has to store the chat in state.chats. The status is `working` from the start, so the
 * chat needs a user message and startTurn, or, as in a fork, a copied output and the status
 * `ready`.
 */
const makeChat = (userId: string, gameId: string | null, mode: string): Chat => ({
  request: {
    id: randomUUID(),
    userId,
    gameId,
    title: null,
    archivedAt: null,
    createdAt: now(),
    updatedAt: now(),
    status: 'working',
    mode,
    error: null,
    output: [],
    toolOptions: { watchPollingIntervalInMs: 200 },
    toolsVersion: 'v23',
  },
  userMessage: '',
  turn: 0,
  pollsLeft: 0,
  needsSuggestions: false,
});

/**
 * parentAiRequestId can be null outright because the summary route has already dropped the
 * requests of sub-agents. An empty output gives null for both the first and the last message.
 */
function summarize(request: AiRequest): AiRequestSummary {
  const [first] = request.output;
  return {
    ...request,
    title: request.title ?? null,
    archivedAt: request.archivedAt ?? null,
    forkedFromAiRequestId: request.forkedFromAiRequestId ?? null,
    parentAiRequestId: null,
    totalPriceInCredits: null,
    lastUserMessagePriceInCredits: null,
    firstUserMessage: first?.type === 'message' && first.role === 'user' ? first : null,
    lastMessage: request.output.at(-1) ?? null,
    outputMessagesCount: request.output.length,
  };
}

/** Each use costs a credit of the quota. */
function pay(state: State, userId: string, payWithCredits: boolean): void {
  // The two ways to pay don't mix: paying with credits leaves the quota's counter alone. With a
  // quota of 3, the third use passes and the fourth is refused. Refusals come before the change,
  // so they cost nothing.
  const used = state.usedAiCredits.get(userId) ?? 0;
  const credits = state.credits.get(userId) ?? 0;
  if (!payWithCredits && used >= state.aiQuota) refuse(403, 'ai-request/quota-reached');
  if (payWithCredits && credits < state.aiPrice) refuse(403, 'ai-request/not-enough-credits');
  if (payWithCredits) state.credits.set(userId, credits - state.aiPrice);
  else state.usedAiCredits.set(userId, used + 1);
}

/** A comment, and the sounds that the description names: 'play "jump.ogg"'. */
const writeEvents = (description: string): GeneratedChange => ({
  operationName: 'insert_at_end',
  generatedEvents: JSON.stringify([{ type: 'BuiltinCommonInstructions::Comment', comment: description }]),
  missingResources: [...description.matchAll(/"([^"]+\.ogg)"/g)].map(([, name]) => ({
    resourceName: name!,
    resourceKind: 'audio',
  })),
});

/** Those whose names have the most of the words come first. */
function searchByName<Item extends { name: string }>(items: readonly Item[], text: string): Item[] {
  // Words are runs of at least two letters. `a red car 3` gives red and car: `Red Car` rates 2,
  // `Scar` rates 1 because a match may lie inside a word, and `Tree` drops out. Without words the
  // result is empty.
  const words = text.toLowerCase().match(/\p{L}{2,}/gu) ?? [];
  const rate = ({ name }: Item): number => words.filter((word) => name.toLowerCase().includes(word)).length;
  // The filter makes a new array, so the sort doesn't reorder the caller's list. Equal rates keep
  // their order.
  return items
    .filter((item) => rate(item) > 0)
    .sort((a, b) => rate(b) - rate(a))
    .slice(0, 10);
}

/** It takes a second to make. */
const loadLists = async () => (await import('../catalogue')).getCatalogue().lists;

async function searchAssets(text: string, objectType?: string): Promise<AssetShortHeader[]> {
  // The catalogue is imported when a search needs it, not along with this module, so the wait
  // falls on the search.
  const { assets, effects } = await loadLists();
  const all = [...assets, ...effects] as AssetShortHeader[];
  return searchByName(
    all.filter((asset) => !objectType || asset.objectType === objectType),
    text,
  );
}

async function searchResources(text: string, kind?: string): Promise<StoreResource[]> {
  const { resourcesV2 } = await loadLists();
  return searchByName(
    resourcesV2.filter(({ type }) => !kind || type === kind),
    text,
  );
}

export const generationHandlers: Handlers<typeof generationApi> = {
  'POST /ai-request'({ body, userId, state }) {
    // The checks come before pay, so a bad key or attachment isn't charged, and the chat is stored
    // only once it is complete.
    checkContent(state, userId, body);
    const attachments = checkAttachments(state, userId, body.attachmentIds);
    pay(state, userId, body.payWithCredits);
    const chat = makeChat(userId, body.gameId, body.mode);
    chat.request.aiConfiguration = body.aiConfiguration;
    addUserMessage(chat, body.userRequest, attachments);
    startTurn(chat);
    state.chats.set(chat.request.id, chat);
    return chat.request;
  },
  'GET /ai-request': ({ query, userId, state }) =>
    (query.ids ?? '').split(',').map((id) => {
      // One unknown or foreign id refuses the whole list, though the ids before it have already
      // used a poll.
      const chat = findChat(state, id, userId);
      goOn(state, chat);
      return { id, status: chat.request.status };
    }),
  'GET /ai-request/:id'({ path, query, userId, state }) {
    const chat = findChat(state, path.id, userId);
    goOn(state, chat);
    const { output } = chat.request;
    // The named message is included in the answer. An unknown id gives -1, which becomes 0 and so
    // the whole output. Without the first test, an item that has no id would match a query that
    // names none.
    const start = output.findIndex(({ messageId }) => messageId && messageId === query.outputFromMessageId);
    return { ...chat.request, output: output.slice(Math.max(0, start)) };
  },
  'PATCH /ai-request/:id'({ path, body, userId, state }) {
    const { request } = findChat(state, path.id, userId);
    // Undefined means that the field wasn't sent. updatedAt stays as it is, so renaming or
    // archiving doesn't move the chat in the summary list.
    if (body.title !== undefined) request.title = body.title;
    if (body.archived !== undefined) request.archivedAt = body.archived ? now() : null;
    return request;
  },
  'DELETE /ai-request/:id'({ path, userId, state }) {
    findChat(state, path.id, userId);
    state.chats.delete(path.id);
  },
  'GET /ai-request-summary': ({ query, userId, state }) =>
    [...state.chats.values()]
      .map(({ request }) => request)
      .filter((request) => request.userId === userId && !request.parentAiRequestId)
      .filter(({ archivedAt }) => query.archived === 'any' || !!archivedAt === (query.archived === 'true'))
      .filter(({ gameId }) => !query.gameId || gameId === query.gameId)
      .sort((a, b) => b.updatedAt.localeCompare(a.updatedAt))
      .map(summarize),
  'POST /ai-request/:id/action/add-message'({ path, body, userId, state }) {
    const chat = findChat(state, path.id, userId);
    const { request } = chat;
    if (request.status === 'working') refuse(400, 'ai-request/request-still-working');
    checkContent(state, userId, body);
    const attachments = checkAttachments(state, userId, body.attachmentIds);
    // Each open call needs exactly one output. With a and b open, the outputs a and b pass; a
    // twice fails at the second delete, and a alone leaves b in the set. This comes before pay and
    // push, so a refusal leaves the conversation unchanged.
    const open = new Set(getOpenCalls(request).map(({ call_id }) => call_id));
    for (const { call_id } of body.functionCallOutputs)
      if (!open.delete(call_id)) refuse(400, 'ai-request/no-such-call');
    // Models refuse a conversation in which a call has no output.
    if (open.size > 0) refuse(400, 'ai-request/missing-function-call-output');
    // Only a user's message or files cost something. Outputs alone continue the current answer,
    // and `turn` keeps its place in the script.
    const hasUserContent = !!body.userMessage || attachments.length > 0;
    if (hasUserContent) pay(state, userId, body.payWithCredits);
    // Outputs go in before the user's message, so that they follow the calls that they answer.
    request.output.push(
      ...body.functionCallOutputs.map((output) => ({ ...output, messageId: randomUUID() })),
    );
    if (hasUserContent) addUserMessage(chat, body.userMessage, attachments);
    request.gameId = body.gameId ?? request.gameId;
    startTurn(chat);
    return request;
  },
  'POST /ai-request/:id/action/retry'({ path, userId, state }) {
    const chat = findChat(state, path.id, userId);
    const { request } = chat;
    if (request.status !== 'error') refuse(400, 'ai-request/nothing-to-retry');
    // A failed turn appends nothing, so an equal length means that no progress was made since the
    // last retry. Failures at 5, 5 and then 6 messages give the counts 1, 2 and 1.
    const isInARow = request.retriedAfterMessagesCount === request.output.length;
    request.retriesInARowCount = isInARow ? (request.retriesInARowCount ?? 0) + 1 : 1;
    request.retriedAfterMessagesCount = request.output.length;
    startTurn(chat);
    return request;
  },
  'POST /ai-request/:id/action/suspend'({ path, userId, state }) {
    const { request } = findChat(state, path.id, userId);
    // The sub-agents that this chat waits for stop too, or polls of their chats would carry on the
    // work. Their calls stay open, so the next add-message has to bring outputs for them.
    for (const { subAgentAiRequestId } of getOpenCalls(request)) {
      const agent = subAgentAiRequestId && state.chats.get(subAgentAiRequestId);
      if (agent) agent.request.status = 'suspended';
    }
    return Object.assign(request, { status: 'suspended' as const, updatedAt: now() });
  },
  'POST /ai-request/:id/action/get-suggestions'({ path, body, userId, state }) {
    const { request } = findChat(state, path.id, userId);
    if (request.status === 'working') refuse(400, 'ai-request/request-still-working');
    checkContent(state, userId, body);
    const last = request.output.at(-1);
    // After a user's message there is no answer to attach suggestions to, so the request goes back
    // as it is. `in` binds more tightly than `===`: the test is that the last item isn't a
    // function output.
    if (last && 'call_id' in last === false && last.role === 'user') return request;
    // Suggestions need no polls. `with` builds a new array that ends in a copy of the last item,
    // and the request then holds that array.
    return Object.assign(request, {
      output: request.output.with(-1, {
        ...last!,
        suggestions: {
          ...(body.suggestionsType === 'list-with-explanations' && { explanationMessage: 'What now?' }),
          suggestions: [
            { title: 'Add a boss', suggestedMessage: 'Add a boss scene' },
            { title: 'Add a score', suggestedMessage: 'Count the score' },
          ],
        },
      } as AiRequest['output'][number]),
    });
  },
  'POST /ai-request/:id/action/fork'({ path, body, userId, state }) {
    const { request } = findChat(state, path.id, userId);
    const end = request.output.findIndex(({ messageId }) => messageId === body.upToMessageId);
    if (end < 0) refuse(404, 'ai-request/no-such-message');
    const fork = makeChat(userId, request.gameId, request.mode);
    // The deep copy keeps later edits of a message within one chat. Found at index 2, the named
    // message ends a fork of three items. They get new message ids but keep their call ids, so
    // getOpenCalls still matches outputs to calls.
    fork.request.output = structuredClone(request.output.slice(0, end + 1)).map((item) => ({
      ...item,
      messageId: randomUUID(),
    }));
    // Replaces the `working` of makeChat, as a fork waits for its next message. The last copied
    // item is named by its new id, not by the one in the body.
    Object.assign(fork.request, {
      status: 'ready',
      forkedFromAiRequestId: request.id,
      forkedAfterNewMessageId: fork.request.output.at(-1)!.messageId,
    });
    state.chats.set(fork.request.id, fork);
    return fork.request;
  },
  'POST /ai-request/:id/action/set-feedback'({ path, body, userId, state }) {
    // Called for its checks alone.
    findChat(state, path.id, userId);
    state.aiFeedback.push({ aiRequestId: path.id, feedback: body.feedback, reason: body.reason });
  },
  'PATCH /ai-request/:id/message/:messageId'({ path, body, userId, state }) {
    const { request } = findChat(state, path.id, userId);
    const message = request.output.find(({ messageId }) => messageId === path.messageId);
    Object.assign(message ?? refuse(404, 'ai-request/no-such-message'), body);
  },
  'POST /ai-generated-event'({ body, userId, state }) {
    checkContent(state, userId, body);
    // A single description counts as a batch of one. One batch without a description refuses them
    // all.
    const batches = body.eventBatches ?? [{ eventsDescription: body.eventsDescription ?? '' }];
    if (batches.some(({ eventsDescription }) => !eventsDescription))
      refuse(400, 'ai-generated-event/no-description');
    const event: AiGeneratedEvent = {
      id: randomUUID(),
      status: 'working',
      resultMessage: 'The events are written.',
      changes: batches.map(({ eventsDescription }) => writeEvents(eventsDescription)),
    };
    // The first description alone sets the wait. The changes are already complete; only the status
    // makes the client ask again.
    const pollsLeft = getTurnLength(batches[0]!.eventsDescription);
    state.generatedEvents.set(event.id, { userId, event, pollsLeft });
    return event;
  },
  'GET /ai-generated-event/:id'({ path, userId, state }) {
    const generated = state.generatedEvents.get(path.id);
    if (generated?.userId !== userId) refuse(404);
    // Counts down before it compares, unlike goOn: with `pollsLeft` at 2, the second poll already
    // gets `ready`.
    if (--generated.pollsLeft <= 0) generated.event.status = 'ready';
    return generated.event;
  },
  'POST /asset-search': async ({ body }) => ({
    results: (await searchAssets(`${body.searchTerms} ${body.description}`, body.objectType)).map(
      (asset) => ({
        asset,
      }),
    ),
  }),
  'POST /resource-search': async ({ body }) => ({
    results: (await searchResources(body.searchTerms, body.resourceKind)).map((resource) => ({ resource })),
  }),
  async 'POST /lookup-tool-call'({ body }) {
    // A lookup that can't be done is a normal response with `success: false`, not a refusal. The
    // terms are checked first, so an unknown tool without terms gets the message about the terms.
    const { search_terms, object_type, resource_kind } = body.arguments as Record<string, string | undefined>;
    if (!search_terms) return { output: { success: false, message: 'Missing `search_terms`.' } };
    if (body.name === 'search_object_asset_store') {
      const assets = await searchAssets(search_terms, object_type);
      const results = assets.map(({ id, name, objectType }) => ({ shortId: id, name, objectType }));
      return { output: { success: true, results } };
    }
    if (body.name !== 'search_resource_store')
      return { output: { success: false, message: `There is no tool "${body.name}".` } };
    const resources = await searchResources(search_terms, resource_kind);
    return { output: { success: true, results: resources.map(({ name, type }) => ({ name, type })) } };
  },
  'POST /ai-user-content/action/create-presigned-urls'({ body, userId, state, siteUrl }) {
    // For user u1, `eventsJson` with the hash abc is registered as `u1/eventsJson-abc.json` and
    // answered as `eventsJsonSignedUrl` and `eventsJsonUserRelativeKey`. A null hash adds no
    // fields.
    const put = (hash: string | null, name: string) => {
      if (!hash) return {};
      const key = `${userId}/${name}-${hash}.json`;
      state.aiUserContents.set(key, { userId, name, mimeType: 'application/json', content: null });
      return { [`${name}SignedUrl`]: getUploadUrl(siteUrl, key), [`${name}UserRelativeKey`]: key };
    };
    return {
      ...put(body.gameProjectJsonHash, 'gameProjectJson'),
      ...put(body.projectSpecificExtensionsSummaryJsonHash, 'projectSpecificExtensionsSummaryJson'),
      ...put(body.eventsJsonHash, 'eventsJson'),
    };
  },
  'POST /ai-user-content/action/create-attachment-uploads': ({ body, userId, state, siteUrl }) => ({
    attachmentUploads: body.files.map(({ name, mimeType, size, visionCopy }) => {
      // Judges the announced size; exactly 15,000,000 passes.
      if (size > 15_000_000) refuse(400, 'ai-attachment/too-large');
      const attachmentId = randomUUID();
      const put = (key: string, type: string): string => {
        state.aiUserContents.set(key, { userId, name, mimeType: type, content: null });
        return getUploadUrl(siteUrl, key);
      };
      return {
        attachmentId,
        uploadUrl: put(attachmentId, mimeType),
        visionCopyUploadUrl: visionCopy && put(`${attachmentId}-vision`, visionCopy.mimeType),
      };
    }),
  }),
  'POST /ai-user-content/action/create-attachment-downloads': ({ body, userId, state, siteUrl }) => ({
    attachmentDownloads: body.attachmentIds.map((attachmentId) => {
      const file = state.aiUserContents.get(attachmentId);
      // The error stays in the entry of its file, so the others still get their addresses.
      if (file?.userId !== userId || !file.content) return { attachmentId, error: 'not-found' };
      const url = getUploadUrl(siteUrl, attachmentId);
      return { attachmentId, url, previewUrl: url, name: file.name, mimeType: file.mimeType };
    }),
  }),
};

const uploads = '/files/ai/uploads/';
/**
 * Encoding turns the slash of a project file's key into `%2F`, so the key stays one segment of the
 * path. serveAiFiles cuts off the same prefix and decodes the rest. One address serves both PUT
 * and GET.
 */
const getUploadUrl = (siteUrl: string, key: string): string =>
  `${siteUrl}${uploads}${encodeURIComponent(key)}`;

const aiSettings: AiSettings = {
  aiRequest: {
    presets: [
      {
        id: 'default',
        mode: 'orchestrator',
        nameByLocale: { en: 'Balanced', fr: 'Équilibré' },
        reasoningLevel: 1,
        reasoningLevelByLocale: { en: 'Medium' },
        isDefault: true,
        disabled: false,
      },
      {
        id: 'thorough',
        mode: 'orchestrator',
        nameByLocale: { en: 'Thorough' },
        reasoningLevel: 3,
        reasoningLevelByLocale: { en: 'High' },
        isDefault: false,
        disabled: false,
      },
    ],
  },
};

/** The settings, and what users have uploaded. */
export async function serveAiFiles({
  request,
  response,
  url,
  state,
  sendJson,
  readBody,
}: HostedRequest): Promise<void> {
  if (url.pathname === '/files/ai/live/ai-settings-v2.json') return sendJson(200, aiSettings);
  const file = state.aiUserContents.get(decodeURIComponent(url.pathname.slice(uploads.length)));
  if (!file) return sendJson(404, {});
  if (request.method === 'PUT') {
    // The header must equal the announced type exactly, so even an added charset is refused.
    if (request.headers['content-type'] !== file.mimeType) return sendJson(403, { code: 'wrong-type' });
    file.content = await readBody();
    return sendJson(200, null);
  }
  if (!file.content) return sendJson(404, {});
  response.writeHead(200, { 'Content-Type': file.mimeType }).end(file.content);
}
