// @vitest-environment happy-dom
import type { ChatCompletionRequest } from '@app/channels';
import type { Project } from '@core/library';
import { makeToolProject } from '@editor/editor-functions/testing/callTool';
import { deleteUnusedProject, whileUsingProject } from '@editor/project/projectUses';
import type { AiFunctionCall, AiRequest, AiRequestSummary } from '@editor/services/generation';
import { cloudStorageProviderName } from '@editor/storage/storageProviderNames';
import { delay } from '@foundation/async/delay';
import { WebApiError } from '@foundation/services/WebApiError';
import { expect, it, vi } from 'vitest';
import { type AiChats, getSelectedAiRequest, getWorkingAiRequest, newChatKey, setAccess } from './AiChats';
import { localUserId } from './access';
import type { ChatService } from './ChatService';
import { rememberGameVersion } from './gameVersions';
import { getAiRequestSummary } from './model/aiRequest';
import { doesFunctionCallNeedApproval } from './model/getFunctionCallLabel';
import {
  addToDraft,
  fetchAiRequestSummaries,
  getSendingState,
  selectAiRequest,
  setAiRequestSummariesGameId,
  setDraft,
  storeAiRequest,
} from './operations/aiRequestStorage';
import { askForSuggestions } from './operations/askForSuggestions';
import { resolveEditApproval } from './operations/editApprovals';
import { leaveProject, noteOpenProject, returnToChat } from './operations/leaveProject';
import { isAutoEditEnabled, setAutoEditEnabled } from './operations/processFunctionCalls';
import { recordProjectVersion } from './operations/recordProjectVersion';
import { sendChatMessage } from './operations/sendChatMessage';
import { startChatRequest } from './operations/startChatRequest';
import { getResultsOfStoppedCalls } from './operations/stoppedCalls';
import { stopChatRequest } from './operations/suspendAiRequest';
import { refreshAiRequest } from './operations/watchAiRequests';
import { aiPreferences } from './preferences';
import { makeTestChats, reply } from './testing/makeTestChats';

const createScene = (scene_name: string): [string, object] => ['create_scene', { scene_name }];
const isAboutSuggestions = ({ tools }: ChatCompletionRequest) => tools.length === 0;
const isOfUser = ({ messages }: ChatCompletionRequest) => messages.at(-1)?.role === 'user';

const getTexts = (chats: AiChats): string[] =>
  (getSelectedAiRequest(chats.store.getState())?.output ?? []).flatMap((item) =>
    item.type === 'message'
      ? item.content.flatMap((part) =>
          'text' in part ? [part.text] : part.type === 'reasoning' ? [] : [part.name],
        )
      : [JSON.parse(item.output).success],
  );
const waitForText = (chats: AiChats, text: string) =>
  expect.poll(() => getTexts(chats), { timeout: 5000 }).toContain(text);

it('runs each call once, returns the results, and asks for suggestions once', async () => {
  const requests: ChatCompletionRequest[] = [];
  const { chats, project, host, stop } = makeTestChats((request) => {
    requests.push(request);
    if (isAboutSuggestions(request))
      return reply('{"suggestions": [{"title": "More", "suggestedMessage": "Add more"}]}');
    return isOfUser(request) ? reply('On it.', createScene('A'), ['no_such_tool', {}]) : reply('Done.');
  });
  await startChatRequest(chats, { userRequest: 'Add a scene' });
  await waitForText(chats, 'Done.');
  expect(getTexts(chats)).toEqual([
    'Add a scene',
    'On it.',
    'create_scene',
    'no_such_tool',
    true,
    false,
    'Done.',
  ]);
  expect(project.hasLayoutNamed('A')).toBe(true);
  expect(host.editorCallbacks.onOpenLayout).toHaveBeenCalledTimes(1);
  await expect.poll(() => host.autoSaveProject).toHaveBeenCalled();
  const getSuggestions = () => getSelectedAiRequest(chats.store.getState())!.output.at(-1);
  await expect
    .poll(getSuggestions)
    .toMatchObject({ suggestions: { suggestions: [{ title: 'More', suggestedMessage: 'Add more' }] } });
  expect(requests).toHaveLength(3);
  // What a provider has seen stays as it was: it is cached then.
  const [first, second] = requests.map(({ messages }) => messages);
  expect(second!.slice(0, first!.length)).toEqual(first);
  stop();
});

it('gives a model the same hint only once', async () => {
  const makeText = (object_name: string): [string, object] => [
    'create_or_replace_object',
    { scope: { type: 'scene', scene_name: 'Level' }, object_name, object_type: 'TextObject::Text' },
  ];
  let messages = '';
  const { chats, stop } = makeTestChats((request) => {
    if (!isAboutSuggestions(request)) messages = JSON.stringify(request.messages);
    return isOfUser(request) ? reply(null, makeText('Title'), makeText('Score')) : reply('Done.');
  });
  await startChatRequest(chats, { userRequest: 'Add two texts' });
  await waitForText(chats, 'Done.');
  expect(messages.match(/objectSizeInfo\\":{/g)).toHaveLength(2);
  expect(messages.match(/no-intrinsic-size/g)).toHaveLength(1);
  stop();
});

it.each([
  ['code that is saved', { source: 'fetch("/")' }, true],
  ['code that runs once', { source: 'fetch("/")', persist: false }, true],
  ['a stored test', {}, false],
])('asks before a gameplay test runs code of the AI: %s', (_, args, isAsked) => {
  const call = {
    name: 'run_gameplay_test',
    arguments: JSON.stringify({ ...args, test_name: 'Wins', scope: { type: 'project' } }),
  };
  expect(doesFunctionCallNeedApproval(call as AiFunctionCall)).toBe(isAsked);
});

it('changes nothing when the user refuses, and goes on with the next message', async () => {
  const { chats, project, preferences, stop } = makeTestChats((request) => {
    if (isAboutSuggestions(request)) return reply('none');
    const text = JSON.stringify(request.messages.at(-1));
    return text.includes('boss')
      ? reply('On it.', createScene('Boss'), ['inspect_variables', {}])
      : reply('Fine.');
  });
  preferences.setEntry(
    aiPreferences.automaticallyApplyAiRequestEditsByProjectId,
    project.getProjectUuid(),
    false,
  );
  const before = JSON.stringify(project.save());
  const aiRequestId = (await startChatRequest(chats, { userRequest: 'Add a boss' }))!;
  const getApproval = () => chats.store.getState().pendingEditApproval;
  await expect.poll(getApproval).toMatchObject({ aiRequestId, label: expect.stringContaining('Boss') });
  resolveEditApproval(chats, false);
  const getStatus = () => getSelectedAiRequest(chats.store.getState())?.status;
  await expect.poll(getStatus).toBe('suspended');
  await sendChatMessage(chats, { aiRequestId, userMessage: 'Then tell me a joke' });
  await waitForText(chats, 'Fine.');
  expect(JSON.stringify(project.save())).toBe(before);

  await sendChatMessage(chats, { aiRequestId, userMessage: 'Add the boss after all' });
  await expect.poll(getApproval).not.toBeNull();
  resolveEditApproval(chats, true);
  await waitForText(chats, 'Fine.');
  await expect.poll(() => project.hasLayoutNamed('Boss')).toBe(true);
  stop();
});

it('keeps asking before edits in every version that the creator panel makes of a game', () => {
  const { chats, project, preferences, stop } = makeTestChats(() => reply('Fine.'));
  const isEnabledIn = (id: string): boolean => {
    project.setProjectUuid(id);
    return isAutoEditEnabled(chats, project);
  };
  const versions = ['first', 'second', 'third'];
  project.setProjectUuid('first');
  setAutoEditEnabled(chats, project, false);
  rememberGameVersion(preferences, 'first', 'second');
  rememberGameVersion(preferences, 'second', 'third');
  expect(versions.filter(isEnabledIn)).toEqual([]);
  expect(isEnabledIn('another game')).toBe(true);
  project.setProjectUuid('third');
  setAutoEditEnabled(chats, project, true);
  expect(versions.filter(isEnabledIn)).toEqual(versions);
  stop();
});

it('drops an answer that arrives after a stop, and sends no call without an output', async () => {
  let answer = (): void => {};
  const { chats, project, stop } = makeTestChats((request) =>
    JSON.stringify(request.messages.at(-1)).includes('slow')
      ? new Promise((resolve) => {
          answer = () => resolve(reply('Late.', createScene('Late')));
        })
      : reply('Fine.'),
  );
  const service = await chats.getService();
  const suspend = service.suspendAiRequestOnServer;
  let confirmStop: (() => void) | undefined;
  service.suspendAiRequestOnServer = async (id) => {
    const stopped = await suspend(id);
    await new Promise<void>((resolve) => {
      confirmStop = resolve;
    });
    return stopped;
  };
  const aiRequestId = (await startChatRequest(chats, { userRequest: 'A slow one' }))!;
  const stopping = stopChatRequest(chats);
  await expect.poll(() => confirmStop).toBeDefined();
  answer();
  await sendChatMessage(chats, { aiRequestId, userMessage: 'Another one' });
  await waitForText(chats, 'Fine.');
  confirmStop!();
  await stopping;
  expect(getTexts(chats)).toEqual(['A slow one', 'Another one', 'Fine.']);
  expect(project.hasLayoutNamed('Late')).toBe(false);
  stop();
});

it('stays stopped when the service tells of earlier work before it confirms the stop', async () => {
  const { chats, stop } = makeTestChats(() => new Promise(() => {}));
  // Nothing tells this window of the stop afterwards.
  stop();
  await startChatRequest(chats, { userRequest: 'A slow one' });
  const service = await chats.getService();
  const suspend = service.suspendAiRequestOnServer;
  service.suspendAiRequestOnServer = async (id) => {
    await refreshAiRequest(chats, service, id);
    return suspend(id);
  };
  await stopChatRequest(chats);
  expect(getSelectedAiRequest(chats.store.getState())?.status).toBe('suspended');
});

it('answers a message after a stop, although a tool ends only then', async () => {
  let endTool: (() => void) | undefined;
  const { chats, host, stop } = makeTestChats(async (request) => {
    if (!JSON.stringify(request.messages.at(-1)).includes('Another')) {
      vi.spyOn(host, 'whileUsingProject').mockImplementationOnce(async (_project, work) => {
        await new Promise<void>((resolve) => {
          endTool = resolve;
        });
        return work;
      });
      return reply(null, createScene('A'));
    }
    endTool?.();
    await delay(100);
    return reply('Fine.');
  });
  const aiRequestId = (await startChatRequest(chats, { userRequest: 'A slow one' }))!;
  await expect.poll(() => endTool).toBeDefined();
  await stopChatRequest(chats);
  await sendChatMessage(chats, { aiRequestId, userMessage: 'Another one' });
  await waitForText(chats, 'Fine.');
  stop();
});

it('stays stopped when results were on their way, and loses no message after that', async () => {
  const { chats, stop } = makeTestChats(async (request) => {
    if (isOfUser(request)) return reply('On it.', createScene('A'));
    await delay(100);
    return reply('Went on.');
  });
  const service = await chats.getService();
  const add = service.addMessageToAiRequest;
  const addOnce = (change: typeof add): void => {
    service.addMessageToAiRequest = (id, message) => {
      service.addMessageToAiRequest = add;
      return change(id, message);
    };
  };
  addOnce(async (id, message) => {
    await stopChatRequest(chats);
    return add(id, message);
  });
  const aiRequestId = (await startChatRequest(chats, { userRequest: 'Add a scene' }))!;
  const getRequest = () => getSelectedAiRequest(chats.store.getState())!;
  await expect.poll(() => getRequest().output.at(-1)?.type).toBe('function_call_output');
  await delay(200);
  expect(getRequest().status).toBe('suspended');
  expect(getTexts(chats)).not.toContain('Went on.');

  // Only the outputs arrive.
  addOnce(async (id, message) => {
    await add(id, { ...message, userMessage: '' });
    throw new Error('refused');
  });
  await sendChatMessage(chats, { aiRequestId, userMessage: 'Go on' });
  await waitForText(chats, 'Go on');
  stop();
});

it('goes on after a lost connection', async () => {
  const { chats, stop } = makeTestChats((request) =>
    isOfUser(request) ? reply('On it.', createScene('A')) : reply('Done.'),
  );
  const service = await chats.getService();
  const add = service.addMessageToAiRequest;
  let tries = 0;
  service.addMessageToAiRequest = async (id, message) => {
    if (++tries < 3) throw new TypeError('Failed to fetch');
    return add(id, message);
  };
  await startChatRequest(chats, { userRequest: 'Add a scene' });
  await waitForText(chats, 'Done.');
  stop();
});

it('sends nothing twice when the connection was lost after it had arrived', async () => {
  const { chats, stop } = makeTestChats((request) =>
    isOfUser(request) ? reply('On it.', createScene('A')) : reply('Done.'),
  );
  const service = await chats.getService();
  const { addMessageToAiRequest: add, getAiRequest: get } = service;
  let isOffline = false;
  // Those who follow the chat name a message.
  service.getAiRequest = async (id, fromMessageId) => {
    if (fromMessageId || !isOffline) return get(id, fromMessageId);
    isOffline = false;
    throw new TypeError('Failed to fetch');
  };
  const adding = vi.spyOn(service, 'addMessageToAiRequest');
  const loseNextAnswer = () =>
    adding.mockImplementationOnce(async (id, message) => {
      await add(id, message);
      isOffline = true;
      throw new TypeError('Failed to fetch');
    });
  loseNextAnswer();
  const aiRequestId = (await startChatRequest(chats, { userRequest: 'Add a scene' }))!;
  const getSending = () => getSendingState(chats.store.getState(), aiRequestId);
  await expect.poll(() => adding.mock.calls.length).toBe(1);
  await expect.poll(() => getSending().isSending, { timeout: 5000 }).toBe(false);
  expect(adding).toHaveBeenCalledTimes(1);
  stop();

  const upload = (name: string) => service.uploadAiAttachment(new File([name], name));
  const message = { aiRequestId, userMessage: 'Like this' };
  const other = { ...message, attachmentIds: [await upload('other.txt')] };
  for (const lost of [{ ...message, attachmentIds: [await upload('first.txt')] }, other]) {
    loseNextAnswer();
    await sendChatMessage(chats, lost);
    expect(getSending().lastSendError).not.toBeNull();
  }
  await sendChatMessage(chats, other);
  expect([getSending().lastSendError, adding.mock.calls.length]).toEqual([null, 3]);
});

it('has an output for the calls of stopped sub-agents', () => {
  const call = { type: 'function_call', call_id: 'call', name: 'run_edit_agent', arguments: '{}' } as const;
  const content = [{ ...call, subAgentAiRequestId: 'agent' }];
  const request = {
    id: 'id',
    output: [{ type: 'message', role: 'assistant', content }],
  } as unknown as AiRequest;
  expect(getResultsOfStoppedCalls(request)).toMatchObject([{ call_id: 'call', success: false }]);
});

it('sends nothing of a project to chats about another one', async () => {
  const first = makeTestChats(() => reply('Fine.'));
  first.project.resetProjectUuid();
  const aiRequestId = (await startChatRequest(first.chats, { userRequest: 'Go' }))!;
  await waitForText(first.chats, 'Fine.');
  first.stop();

  const model = vi.fn(() => reply('Fine.'));
  const { chats, stop } = makeTestChats(model, first.files);
  selectAiRequest(chats, aiRequestId);
  await waitForText(chats, 'Fine.');
  await askForSuggestions(chats);
  expect(model).not.toHaveBeenCalled();
  stop();
});

it('asks once for each message to save the project, whatever the answer', async () => {
  const { chats, host, stop } = makeTestChats(() => reply('Fine.'));
  const saveProject = vi.fn(async () => 'The user refused.');
  const fileMetadata = { fileIdentifier: 'project', version: 'version' };
  Object.assign(host, {
    saveProject,
    hasUnsavedChanges: () => true,
    getProjectFile: () => ({ fileMetadata, storageProviderName: cloudStorageProviderName }),
  });
  await startChatRequest(chats, { userRequest: 'Go' });
  await waitForText(chats, 'Fine.');
  setAccess(chats, 'online service', localUserId);
  await recordProjectVersion(chats);
  await recordProjectVersion(chats);
  expect(saveProject).toHaveBeenCalledTimes(1);
  stop();
});

it.each([400, 404, 413])('goes on without pictures when the model refuses them with %i', async (status) => {
  const first = makeTestChats(() => reply('Fine.'));
  const aiRequestId = (await startChatRequest(first.chats, { userRequest: 'Look' }))!;
  await waitForText(first.chats, 'Fine.');
  first.stop();
  const { stored } = first.files;
  const conversation = JSON.parse(stored.get(aiRequestId)!);
  const picture = { type: 'image_url', image_url: { url: 'data:' } };
  conversation.messages[0].content = [{ type: 'text', text: 'Look' }, picture];
  stored.set(aiRequestId, JSON.stringify(conversation));

  let refused = 0;
  let isOverloaded = true;
  const { chats, stop } = makeTestChats(({ messages }) => {
    if (JSON.stringify(messages).includes('image_url')) {
      refused++;
      return { error: { code: `api-error-${status}`, message: 'No pictures.' } };
    }
    if (!isOverloaded) return reply('I see nothing.');
    isOverloaded = false;
    return { error: { code: 'api-error-402', message: 'No credits.' } };
  }, first.files);
  selectAiRequest(chats, aiRequestId);
  await waitForText(chats, 'Fine.');
  await sendChatMessage(chats, { aiRequestId, userMessage: 'And now?' });
  await expect.poll(() => getSelectedAiRequest(chats.store.getState())?.status).toBe('error');
  await sendChatMessage(chats, { aiRequestId, userMessage: 'And now?' });
  await waitForText(chats, 'I see nothing.');
  expect(refused).toBe(1);
  stop();
});

it('returns the fields of a provider, but not to one that refuses them', async () => {
  const seen: boolean[] = [];
  let wantsFields = false;
  const { chats, stop } = makeTestChats((request) => {
    if (isAboutSuggestions(request)) return reply('none');
    const hasFields = JSON.stringify(request.messages).includes('"reasoning":');
    seen.push(hasFields);
    const hasOldReplies = request.messages.some(({ role }) => role === 'assistant');
    if (hasOldReplies && hasFields !== wantsFields)
      return { error: { code: 'api-error-400', message: 'Invalid message.' } };
    const answer = isOfUser(request) ? reply(null, createScene('A')) : reply(`Done ${seen.length}.`);
    return 'reply' in answer ? { reply: { ...answer.reply, reasoning: 'Let me think.' } } : answer;
  });
  const aiRequestId = (await startChatRequest(chats, { userRequest: 'Add a scene' }))!;
  await waitForText(chats, 'Done 3.');
  await sendChatMessage(chats, { aiRequestId, userMessage: 'Again' });
  await waitForText(chats, 'Done 5.');
  expect(seen).toEqual([false, true, false, false, false]);
  // The user has connected another provider.
  wantsFields = true;
  await sendChatMessage(chats, { aiRequestId, userMessage: 'Again' });
  await waitForText(chats, 'Done 8.');
  expect(seen.slice(5)).toEqual([false, true, true]);
  stop();
});

it('tells the model when the work of its tools is gone', async () => {
  let sent = '';
  const { chats, project, stop } = makeTestChats((request) => {
    if (isAboutSuggestions(request)) return reply('none');
    sent = JSON.stringify(request.messages.at(-1));
    if (sent.includes('Add')) return reply(null, createScene('Maze'));
    return reply(isOfUser(request) ? 'I see.' : 'Done.');
  });
  const aiRequestId = (await startChatRequest(chats, { userRequest: 'Add a maze' }))!;
  await waitForText(chats, 'Done.');
  project.removeLayout('Maze');
  await sendChatMessage(chats, { aiRequestId, userMessage: 'Go on' });
  await waitForText(chats, 'I see.');
  expect(sent).toContain('<project>');
  expect(sent).not.toContain('Maze');
  stop();
});

it('gives a model that takes little text what fits', async () => {
  const sizes: number[] = [];
  const { chats, project, stop } = makeTestChats((request) => {
    if (isAboutSuggestions(request)) return reply('none');
    const size = JSON.stringify(request).length;
    sizes.push(size);
    if (size > 20_000) return { error: { code: 'context-too-large', message: 'Too long.' } };
    const results = request.messages.filter(({ role }) => role === 'tool').length;
    if (results === 0) return reply(null, ['describe_tools', { names: ['create_scene'] }]);
    const call = { name: 'create_scene', arguments_json: `{"scene_name": "Room ${results}"}` };
    return results < 3 ? reply(null, ['call_tool', call]) : reply('Done.');
  });
  await startChatRequest(chats, { userRequest: 'Add two rooms' });
  await waitForText(chats, 'Done.');
  expect(project.hasLayoutNamed('Room 2')).toBe(true);
  expect(sizes.filter((size) => size > 20_000)).toHaveLength(1);
  // Others get more, but pay for it with each request.
  expect(Math.max(...sizes)).toBeLessThan(26_000);
  stop();
});

it('lets the user go on when the results of tools could not be returned', async () => {
  const { chats, stop } = makeTestChats((request) =>
    isOfUser(request) ? reply('On it.', createScene('A')) : reply('Done.'),
  );
  const service = await chats.getService();
  const refusal = new WebApiError('/add-message', 403, null, null);
  const adding = vi.spyOn(service, 'addMessageToAiRequest').mockRejectedValue(refusal);
  const aiRequestId = (await startChatRequest(chats, { userRequest: 'Add a scene' }))!;
  const getError = () => getSendingState(chats.store.getState(), aiRequestId).lastSendError;
  await expect.poll(getError, { timeout: 5000 }).toBe(refusal);
  expect(getWorkingAiRequest(chats.store.getState())).toBeNull();
  adding.mockRestore();
  await sendChatMessage(chats, { aiRequestId, userMessage: 'Go on' });
  await expect.poll(() => getTexts(chats)).toContain(true);
  stop();
});

it('describes the project to the model that has just made it', async () => {
  let sent = '';
  const { chats, host, project, stop } = makeTestChats((request) => {
    if (isAboutSuggestions(request)) return reply('none');
    sent = JSON.stringify(request.messages.at(-1));
    const args = { project_name: 'Maze', template_slug: 'empty' };
    return isOfUser(request) ? reply(null, ['initialize_project', args]) : reply('Done.');
  });
  const { getProject } = host;
  host.getProject = () => null;
  host.editorCallbacks.onCreateProject.mockImplementation(async () => {
    host.getProject = getProject;
    return { exampleSlug: null, createdProject: project };
  });
  await startChatRequest(chats, { userRequest: 'Make a maze' });
  await waitForText(chats, 'Done.');
  expect(sent).toMatch(/<project>.*Level/);
  stop();
});

it('does not go on with another project', async () => {
  const { chats, host, project, stop } = makeTestChats(async () => {
    await delay(100);
    return reply('On it.', createScene('Late'));
  });
  const start = () => startChatRequest(chats, { userRequest: 'Add a scene' });
  const getStatus = () => getSelectedAiRequest(chats.store.getState())?.status;
  const other = makeToolProject();
  for (const each of [project, other]) each.resetProjectUuid();
  const left = await start();
  host.getProject = () => other;
  leaveProject(chats);
  selectAiRequest(chats, left);
  expect(getStatus()).toBe('suspended');

  // A project may be left while a chat starts, before there is anything to stop.
  host.getProject = () => project;
  selectAiRequest(chats, null);
  await start();
  host.getProject = () => other;
  await expect.poll(getStatus, { timeout: 5000 }).toBe('suspended');
  expect(other.hasLayoutNamed('Late')).toBe(false);

  // It was going to make a new game when the user opened one.
  host.getProject = () => null;
  selectAiRequest(chats, null);
  await start();
  host.getProject = () => other;
  await expect.poll(getStatus, { timeout: 5000 }).toBe('suspended');
  expect(other.hasLayoutNamed('Late')).toBe(false);
  stop();
});

it('leaves a project alone that opens while the AI makes a game of its own', async () => {
  const { chats, host, project, stop } = makeTestChats((request) =>
    isOfUser(request)
      ? reply(null, ['initialize_project', { project_name: 'Maze', template_slug: 'empty' }])
      : reply(null, createScene('Late')),
  );
  host.getProject = () => null;
  host.editorCallbacks.onCreateProject.mockImplementation(async () => {
    host.getProject = () => project;
    return { exampleSlug: null, createdProject: null };
  });
  await startChatRequest(chats, { userRequest: 'Make a maze' });
  const getStatus = () => getSelectedAiRequest(chats.store.getState())?.status;
  await expect.poll(getStatus, { timeout: 10_000 }).toBe('suspended');
  expect(project.hasLayoutNamed('Late')).toBe(false);
  stop();
});

it('stays with its game when the creator panel opens another version of that', async () => {
  const { chats, project, preferences, files, stop } = makeTestChats(() => reply('Fine.'));
  const [version, other] = [makeToolProject(), makeToolProject()];
  for (const each of [project, version, other]) each.resetProjectUuid();
  rememberGameVersion(preferences, project.getProjectUuid(), version.getProjectUuid());
  const id = (await startChatRequest(chats, { userRequest: 'Hello' }))!;
  await waitForText(chats, 'Fine.');
  leaveProject(chats);
  const getSelected = (opened: Project) => {
    returnToChat(chats, id, opened);
    return chats.store.getState().selectedAiRequestId;
  };
  expect([other, version].map(getSelected)).toEqual([null, id]);

  const summary = getAiRequestSummary(chats.store.getState().aiRequests.get(id)!);
  files.readSummaries = async () => [summary];
  const service = await chats.getService();
  const countChats = async (opened: Project) => {
    const gameId = opened.getProjectUuid();
    return (await service.getAiRequestSummaries({ filter: 'active', gameId, nextPage: null })).items.length;
  };
  expect(await Promise.all([other, version].map(countChats))).toEqual([0, 1]);
  stop();
});

it('does not go on with what an earlier run of the editor had begun', async () => {
  const first = makeTestChats(() => new Promise(() => {}));
  const aiRequestId = (await startChatRequest(first.chats, { userRequest: 'Go' }))!;
  await expect.poll(() => first.files.stored.size).toBe(1);
  first.stop();

  const model = vi.fn(() => reply('Fine.'));
  const { chats, stop } = makeTestChats(model, first.files);
  selectAiRequest(chats, aiRequestId);
  await expect.poll(() => getSelectedAiRequest(chats.store.getState())?.status).toBe('suspended');
  expect(model).not.toHaveBeenCalled();
  await sendChatMessage(chats, { aiRequestId, userMessage: 'Now' });
  await waitForText(chats, 'Fine.');
  stop();
});

it('drops an answer of the service that was asked for before the last change', async () => {
  let goOn = (): void => {};
  const { chats, stop } = makeTestChats((request) =>
    isOfUser(request)
      ? reply('On it.', createScene('A'))
      : new Promise((resolve) => {
          goOn = () => resolve(reply('Done.'));
        }),
  );
  const id = (await startChatRequest(chats, { userRequest: 'Add a scene' }))!;
  await waitForText(chats, 'create_scene');
  const { output, ...old } = getSelectedAiRequest(chats.store.getState())!;
  const getAiRequest = async () => {
    goOn();
    await waitForText(chats, 'Done.');
    // The call has no output yet: it would run again.
    return { ...old, output: output.slice(0, 2) };
  };
  expect(await refreshAiRequest(chats, { getAiRequest } as unknown as ChatService, id)).toBe('outdated');
  expect(getTexts(chats).at(-1)).toBe('Done.');
  stop();
});

it('finds a chat whose first answer was lost, in place of starting it again', async () => {
  const { chats, stop } = makeTestChats(() => reply('Done.'));
  const service = await chats.getService();
  const create = service.createAiRequest.bind(service);
  const items: AiRequestSummary[] = [];
  vi.spyOn(service, 'getAiRequestSummaries').mockImplementation(async () => ({
    items: [...items],
    nextPage: null,
  }));
  const creating = vi.spyOn(service, 'createAiRequest').mockImplementation(async (request) => {
    // The clock of this computer may be an hour ahead.
    const createdAt = new Date(Date.now() - 3_600_000).toISOString();
    items.push({ ...getAiRequestSummary(await create(request)), createdAt });
    throw new TypeError('Failed to fetch');
  });
  const id = await startChatRequest(chats, { userRequest: 'Make a maze' });
  expect(id).not.toBeNull();
  expect(creating).toHaveBeenCalledTimes(1);
  await waitForText(chats, 'Make a maze');
  // The one that is known already isn't taken for the next.
  creating.mockRejectedValueOnce(new TypeError('Failed to fetch'));
  expect(await startChatRequest(chats, { userRequest: 'Make a maze' })).toBeNull();
  stop();
});

it('shows the next user nothing of a chat that the former one was starting', async () => {
  const { chats, stop } = makeTestChats(() => reply('Done.'));
  const service = await chats.getService();
  const create = service.createAiRequest.bind(service);
  const failure = new TypeError('Failed to fetch');
  for (const answer of [create, () => Promise.reject(failure)]) {
    setAccess(chats, 'own provider', localUserId);
    vi.spyOn(service, 'createAiRequest').mockImplementationOnce(async (request) => {
      setAccess(chats, 'own provider', 'next user');
      return answer(request);
    });
    expect(await startChatRequest(chats, { userRequest: 'Make a maze' })).toBeNull();
    const state = chats.store.getState();
    expect(state.selectedAiRequestId).toBeNull();
    expect(getSendingState(state, newChatKey).lastSendError).toBeNull();
  }
  stop();
});

it('tells a new chat about the project also when that is closed right after', async () => {
  const { chats, host, project, stop } = makeTestChats(() => reply('Done.'));
  host.whileUsingProject = whileUsingProject;
  const service = await chats.getService();
  vi.spyOn(service, 'getAiRequestSummaries').mockImplementation(async () => {
    await new Promise((resolve) => setTimeout(resolve));
    host.project = null;
    void deleteUnusedProject(project);
    await new Promise((resolve) => setTimeout(resolve));
    return { items: [], nextPage: null };
  });
  expect(await startChatRequest(chats, { userRequest: 'Add a boss' })).not.toBeNull();
  await waitForText(chats, 'Done.');
  stop();
});

it('puts what it proposes below what the user has typed', () => {
  const { chats, stop } = makeTestChats(() => reply('Done.'));
  addToDraft(chats, 'chat', 'Add a boss');
  expect(chats.store.getState().drafts.get('chat')).toBe('Add a boss');
  setDraft(chats, 'chat', 'My own idea ');
  addToDraft(chats, 'chat', 'Add a boss');
  addToDraft(chats, 'chat', 'Add a boss');
  expect(chats.store.getState().drafts.get('chat')).toBe('My own idea\nAdd a boss');
  stop();
});

it('lists the recent chats also when a project is opened or closed while they load', async () => {
  const { chats, stop } = makeTestChats(() => reply('Done.'));
  const service = await chats.getService();
  const id = (await startChatRequest(chats, { userRequest: 'Make a maze' }))!;
  const items = [getAiRequestSummary(chats.store.getState().aiRequests.get(id)!)];
  vi.spyOn(service, 'getAiRequestSummaries').mockImplementation(async ({ gameId }) => ({
    items: gameId ? [] : items,
    nextPage: null,
  }));
  for (const gameId of ['game', null]) {
    await Promise.all([fetchAiRequestSummaries(chats), setAiRequestSummariesGameId(chats, gameId)]);
    const { aiRequestSummaries, isLoadingSummaries } = chats.store.getState();
    expect([...aiRequestSummaries.keys()]).toEqual([id]);
    expect(isLoadingSummaries).toBe(false);
  }
  stop();
});

it('lets a sub-agent go on in the project that another one of its chat is making', async () => {
  const { chats, host, project, stop } = makeTestChats(() => reply('Fine.'));
  const makeCall = (name: string, args: object, subAgentAiRequestId?: string) => ({
    ...{ type: 'function_call', call_id: `${name}-${subAgentAiRequestId}`, name },
    ...{ arguments: JSON.stringify(args), subAgentAiRequestId },
  });
  const store = (id: string, content: object[]) => {
    const output = [{ type: 'message', role: 'assistant', messageId: `${id} 1`, content }];
    const parentAiRequestId = id === 'chat' ? undefined : 'chat';
    storeAiRequest(chats, {
      id,
      userId: localUserId,
      status: 'ready',
      output,
      parentAiRequestId,
    } as unknown as AiRequest);
  };
  const service = await chats.getService();
  vi.spyOn(service, 'addMessageToAiRequest').mockImplementation(async (id) => ({
    ...chats.store.getState().aiRequests.get(id)!,
    output: [],
  }));
  host.getProject = () => null;
  host.editorCallbacks.onCreateProject.mockImplementation(async () => {
    host.getProject = () => project;
    store('second', [makeCall('create_scene', { scene_name: 'Boss' })]);
    await delay(50);
    return { exampleSlug: null, createdProject: project };
  });
  store('first', [makeCall('initialize_project', { project_name: 'Maze', template_slug: 'empty' })]);
  store(
    'chat',
    ['first', 'second'].map((id) => makeCall('run_edit_agent', {}, id)),
  );
  noteOpenProject(chats, chats.store.getState().aiRequests.get('chat')!, null);
  selectAiRequest(chats, 'chat');
  await expect.poll(() => project.hasLayoutNamed('Boss'), { timeout: 5000 }).toBe(true);
  expect(chats.store.getState().aiRequests.get('chat')!.status).toBe('ready');
  stop();
});

/** A chat with a service that names its calls as it likes. It answers results with the next of `turns`, then with a text. */
async function openServiceChat(chats: AiChats, turns: object[][]) {
  const toMessage = (content: object[]) => ({ type: 'message', role: 'assistant', content });
  let request = {
    ...{ id: crypto.randomUUID(), userId: localUserId, status: 'ready' },
    output: [toMessage(turns.shift()!)],
  } as unknown as AiRequest;
  const service = await chats.getService();
  const adding = vi
    .spyOn(service, 'addMessageToAiRequest')
    .mockImplementation(async (_id, { functionCallOutputs }) => {
      const next = toMessage(turns.shift() ?? [{ type: 'output_text', text: 'Done.' }]);
      request = { ...request, output: [...request.output, ...functionCallOutputs, next] } as AiRequest;
      return request;
    });
  vi.spyOn(service, 'getAiRequest').mockImplementation(async () => request);
  storeAiRequest(chats, request);
  selectAiRequest(chats, request.id);
  return { adding };
}

const callScene = (call_id: string, scene_name: string) => ({
  ...{ type: 'function_call', call_id, name: 'create_scene' },
  arguments: JSON.stringify({ scene_name }),
});

it('asks about, runs and answers a call that has the id of an earlier one', async () => {
  const { chats, project, stop } = makeTestChats(() => reply('Fine.'));
  setAutoEditEnabled(chats, project, false);
  const { adding } = await openServiceChat(chats, [[callScene('call', 'A')], [callScene('call', 'B')]]);
  for (const name of ['A', 'B']) {
    const getApproval = () => chats.store.getState().pendingEditApproval;
    await expect.poll(getApproval).toMatchObject({ label: expect.stringContaining(name) });
    // The output of the first call isn't that of the second.
    if (name === 'B') adding.mockRejectedValueOnce(new TypeError('Failed to fetch'));
    resolveEditApproval(chats, true);
  }
  await waitForText(chats, 'Done.');
  expect(['A', 'B'].map((name) => project.hasLayoutNamed(name))).toEqual([true, true]);
  stop();
});

it('returns the results of calls that arrive while the answer to earlier results is on its way', async () => {
  const { chats, project, stop } = makeTestChats(() => reply('Fine.'));
  const { adding } = await openServiceChat(chats, [[callScene('1', 'A')], [callScene('2', 'B')]]);
  const add = adding.getMockImplementation()!;
  adding.mockImplementationOnce(async (...args) => {
    const answer = await add(...args);
    storeAiRequest(chats, answer);
    await expect.poll(() => project.hasLayoutNamed('B')).toBe(true);
    await delay(50);
    return answer;
  });
  await waitForText(chats, 'Done.');
  stop();
});
