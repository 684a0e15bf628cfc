// @vitest-environment happy-dom
import { startTestServices } from '@editor/services/testing/startTestServices';
import { expect, it, onTestFinished } from 'vitest';
import { Refusal } from '../../../services/handlers';
import { people } from '../../../services/people';
import { signIn } from '../../../services/testing/signIn';
import { getSelectedAiRequest, setAccess } from '../AiChats';
import { followChats } from '../followChats';
import { canRetryAiRequest } from '../model/aiRequest';
import { getSendingState, rereadAiRequest, selectAiRequest } from '../operations/aiRequestStorage';
import { resolveEditApproval } from '../operations/editApprovals';
import { retryChatRequest } from '../operations/retryChatRequest';
import { sendChatMessage } from '../operations/sendChatMessage';
import { startChatRequest } from '../operations/startChatRequest';
import { stopChatRequest } from '../operations/suspendAiRequest';
import { aiPreferences } from '../preferences';
import { makeTestChats, reply } from '../testing/makeTestChats';
import { makeOnlineService } from './makeOnlineService';

/**
 * Shared by the tests below, so each test makes its own chats and signs in anew.
 */
const services = await startTestServices();

/**
 * For polling: shorter than the 60 seconds that each test may take, so a missing change fails at
 * its own expectation.
 */
const wait = { timeout: 20_000 };

/** The chats of a window whose user is logged in. */
async function makeOnlineChats() {
  // Stopped before the service is replaced, so that following starts afresh below with the online
  // one. The reply would show up in a failing test if this model were asked after all.
  const { stop, ...opened } = makeTestChats(() => reply('Nobody asks this model.'));
  stop();
  const { chats } = opened;
  const session = await signIn(services, people.ada);
  const service = makeOnlineService(session);
  chats.getService = async () => service;
  // The store needs the id of this very user: updateAiRequest drops requests that belong to
  // somebody else.
  setAccess(chats, 'online service', session.userId);
  // followChats returns the function that ends it, which runs after the test even if that fails.
  onTestFinished(followChats(chats));
  return { ...opened, getRequest: () => getSelectedAiRequest(chats.store.getState()) };
}

it('asks once for all that a sub-agent does, and goes on after a refusal', async () => {
  const { chats, project, preferences, getRequest } = await makeOnlineChats();
  const projectId = project.getProjectUuid();
  // With automatic edits off, the sub-agent's edit waits in pendingEditApproval until
  // resolveEditApproval answers it.
  preferences.setEntry(aiPreferences.automaticallyApplyAiRequestEditsByProjectId, projectId, false);

  const getApproval = () => chats.store.getState().pendingEditApproval;
  const waitForText = (text: string) =>
    expect.poll(() => JSON.stringify(getRequest()?.output), wait).toContain(text);

  const aiRequestId = (await startChatRequest(chats, { userRequest: 'Please delegate this' }))!;
  await expect.poll(getApproval, wait).toMatchObject({ label: expect.stringContaining('boss') });
  // The refusal suspends the chat. The next message must still be answered, and the refused scene
  // must not appear.
  resolveEditApproval(chats, false);
  await expect.poll(() => getRequest()?.status, wait).toBe('suspended');
  await sendChatMessage(chats, { aiRequestId, userMessage: 'Hello again' });
  await waitForText('You said: Hello again');
  expect(project.hasLayoutNamed('Boss')).toBe(false);

  await sendChatMessage(chats, { aiRequestId, userMessage: 'Now delegate it' });
  await expect.poll(getApproval, wait).not.toBeNull();
  // A single approval has to cover everything the sub-agent does: a second question would stay
  // unanswered, and the wait for the text below would time out.
  resolveEditApproval(chats, true);
  await waitForText('The boss is there.');
  expect(project.hasLayoutNamed('Boss')).toBe(true);
  expect(getApproval()).toBeNull();
}, 60_000);

it('pauses when the service refuses what a sub-agent has done, and can go on', async () => {
  const { chats, getRequest } = await makeOnlineChats();
  const refusal = new Refusal(403);
  // Queued before the chat starts, because the editor returns the outputs of calls by itself, with
  // no step of the test in between. Starting a chat uses another endpoint and so doesn't use up a
  // refusal.
  services.failNext('generation POST /ai-request/:id/action/add-message', refusal, refusal);
  const aiRequestId = (await startChatRequest(chats, { userRequest: 'Explore it' }))!;
  await expect.poll(() => getRequest()?.status, wait).toBe('suspended');
  // A user's stop suspends a chat too; the kept error shows that sending failed.
  expect(getSendingState(chats.store.getState(), aiRequestId).lastSendError).toBeTruthy();
  await sendChatMessage(chats, { aiRequestId, userMessage: 'Hello again' });
  await expect.poll(() => JSON.stringify(getRequest()?.output), wait).toContain('You said: Hello again');
}, 60_000);

it('shows what was added to a chat on another computer, but leaves it alone while that is at work', async () => {
  // Two windows of the same user, each with its own store; they meet only through the service.
  const [here, there] = [await makeOnlineChats(), await makeOnlineChats()];
  const getText = ({ getRequest }: typeof here) => JSON.stringify(getRequest()?.output);
  const aiRequestId = (await startChatRequest(here.chats, { userRequest: 'Hello' }))!;
  await expect.poll(() => here.getRequest()?.status, wait).toBe('ready');
  selectAiRequest(there.chats, aiRequestId);
  await expect.poll(() => there.getRequest()?.status, wait).toBe('ready');
  await sendChatMessage(there.chats, { aiRequestId, userMessage: 'Hello from there' });
  // Needs no polling: the request is marked as working by the time sendChatMessage resolves.
  expect(there.getRequest()?.status).toBe('working');
  const before = here.getRequest();
  await rereadAiRequest(here.chats, aiRequestId);
  // Compares identity: while the other window's answer is under way, not even an equal copy may be
  // stored here.
  expect(here.getRequest()).toBe(before);
  await expect.poll(() => getText(there), wait).toContain('You said: Hello from there');
  // The answer is complete now, so the same call takes over the longer output.
  await rereadAiRequest(here.chats, aiRequestId);
  expect(getText(here)).toContain('You said: Hello from there');
}, 60_000);

it('offers to try a failed answer again, until three tries in a row have failed', async () => {
  const { chats, getRequest } = await makeOnlineChats();
  const aiRequestId = (await startChatRequest(chats, { userRequest: 'fail model-timeout' }))!;
  // Round 0 looks at the first failure without retrying. Rounds 0 to 2 still offer a retry; after
  // the third, canRetryAiRequest says no.
  for (const retries of [0, 1, 2, 3]) {
    if (retries > 0) await retryChatRequest(chats, aiRequestId);
    // A retry sets the status to working before it resolves, so this waits for the new failure and
    // doesn't meet the old one.
    await expect.poll(() => getRequest()?.status, wait).toBe('error');
    expect([retries, canRetryAiRequest(getRequest()!)]).toEqual([retries, retries < 3]);
  }
}, 60_000);

it('sends a message although a stop, or the answer to the message before, was lost', async () => {
  const { chats, project, getRequest } = await makeOnlineChats();
  // Reads aiRequestId when called, which must be after the declaration below.
  const getError = () => getSendingState(chats.store.getState(), aiRequestId).lastSendError;
  const aiRequestId = (await startChatRequest(chats, { userRequest: 'Add a boss' }))!;
  // The stop doesn't get through, so the service may still be at work when the next message is
  // sent.
  services.failNext('generation POST /ai-request/:id/action/suspend', 'connection ends');
  await stopChatRequest(chats);
  await sendChatMessage(chats, { aiRequestId, userMessage: 'Hello again' });
  expect(getError()).toBeNull();
  await expect.poll(() => JSON.stringify(getRequest()?.output), wait).toContain('You said: Hello again');

  services.failNext('generation POST /ai-request/:id/action/add-message', 'answer is lost');
  // Reading the request fails as well, so the window can't find out that the message arrived and
  // has to keep an error.
  services.failNext('generation GET /ai-request/:id', 'connection ends');
  await sendChatMessage(chats, { aiRequestId, userMessage: 'Add a boss' });
  expect(getError()).not.toBeNull();
  await sendChatMessage(chats, { aiRequestId, userMessage: 'No, tell me a joke' });
  expect(getError()).toBeNull();
  await expect.poll(() => JSON.stringify(getRequest()?.output), wait).toContain('You said: No, tell');
  // The user has said no since, so the call that the lost message asked for must not have run.
  expect(project.hasLayoutNamed('Boss')).toBe(false);
}, 60_000);

it('goes on when the answer to a retry was lost', async () => {
  const { chats, getRequest } = await makeOnlineChats();
  const getError = () => getSendingState(chats.store.getState(), aiRequestId).lastSendError;
  const aiRequestId = (await startChatRequest(chats, { userRequest: 'fail model-timeout' }))!;
  await expect.poll(() => getRequest()?.status, wait).toBe('error');
  services.failNext('generation POST /ai-request/:id/action/retry', 'answer is lost');
  // As above, the read that could show the retry's success fails too.
  services.failNext('generation GET /ai-request/:id', 'connection ends');
  await retryChatRequest(chats, aiRequestId);
  expect(getError()).not.toBeNull();
  await retryChatRequest(chats, aiRequestId);
  // The second try ends in the working state, with the error cleared.
  expect([getRequest()?.status, getError()]).toEqual(['working', null]);
}, 60_000);
