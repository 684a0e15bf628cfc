/*
 * Runs service clients against one set of local test services, and calls the answer checks
 * directly where no request is needed. Where a test needs a particular raw response, or the URL
 * that was asked for, it replaces the global `fetch` and restores it afterwards. The services,
 * their call log, the global `fetch` and the URL in `ProductConfig` are shared state: what a test
 * leaves changed there is still changed for the tests below it.
 */
import { once } from 'node:events';
import { startTestServices } from '@editor/services/testing/startTestServices';
import { ProductConfig } from '@foundation/ProductConfig';
import {
  extractWebApiError,
  getFailureText,
  getServiceErrorText,
  WebApiError,
} from '@foundation/services/WebApiError';
import { expect, expectTypeOf, it, vi } from 'vitest';
import { WebSocket } from 'ws';
import { Refusal } from '../../services/handlers';
import { people } from '../../services/people';
import { signIn } from '../../services/testing/signIn';
import { atMost, list, orEmpty, orNull, pages, record } from './answers';
import { makeServiceClient } from './makeServiceClient';
import { projectApi } from './project';
import { releaseApi } from './release';
import { usageApi } from './usage';
import { type UserAccount, userApi } from './user';

const services = await startTestServices();

it('calls an endpoint in the name of the user, and knows its answer', async () => {
  const session = await signIn(services, people.ada);
  const path = { id: people.ada.id };
  const account = await userApi('GET /user/:id', { path, session });
  expectTypeOf(account).toEqualTypeOf<UserAccount>();
  expect(account).toMatchObject({ username: 'Ada', email: 'ada@example.org' });
  // The second read shows that the change was stored, and also makes the GET the last entry of the
  // call log, which is checked next.
  await userApi('PATCH /user/:id', { path, session, body: { description: 'Makes games.' } });
  expect((await userApi('GET /user/:id', { path, session })).description).toBe('Makes games.');
  // The log holds the pattern of the endpoint with `:id`, not the id that was filled in. The user
  // is a field of its own.
  expect(services.calls.at(-1)).toEqual({ endpoint: 'user GET /user/:id', userId: people.ada.id });
});

it('says what a service refused, without ids or tokens', async () => {
  const session = await signIn(services, people.ada);
  // Turns a rejection into a value, so that several fields of one error can be compared. A call
  // that succeeds by mistake returns its answer, which then fails the comparisons.
  const call = (id: string, username: string) =>
    userApi('PATCH /user/:id', { path: { id }, session, body: { username } }).catch((error) => error);
  const taken = await call(people.ada.id, 'ben');
  expect(extractWebApiError(taken)).toMatchObject({ status: 409, code: 'auth/username-used', data: null });
  expect(taken.message).toBe('/user/{id} of User API answered with status 409 (auth/username-used).');
  expect(getServiceErrorText(taken, { 'auth/username-used': { id: 'Taken.' } })).toBe('Taken.');
  expect(await call(people.ben.id, 'x')).toMatchObject({ status: 403 });
  // The `message` of the service's answer becomes the `explanation` of the error, because the
  // error's own `message` is the line with endpoint and status.
  const refusal = Response.json({ code: 'too-vague', message: 'Name the object.' }, { status: 400 });
  const fetch = vi.spyOn(globalThis, 'fetch').mockResolvedValueOnce(refusal);
  expect(await call(people.ada.id, 'x')).toMatchObject({
    code: 'too-vague',
    explanation: 'Name the object.',
  });
  fetch.mockRestore();
  // Somebody else's name with one's own token.
  const other = { ...session, userId: people.ben.id };
  await expect(userApi('GET /user/:id', { path: { id: people.ben.id }, session: other })).rejects.toThrow(
    '403',
  );
});

// Slashes, question marks and spaces are escaped, so `../release` becomes the single segment
// `..%2Frelease`. Escaping leaves `..` as it is, and a URL parser would take it as a step up, so
// that id has to be refused.
it.each(['../release', '..', 'a/b?x=1#', 'é %2F'])('keeps the id %j within its place', async (id) => {
  // Makes a new response for each call, because the body of a response can be read only once.
  const fetch = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => Response.json({ id }));
  const session = { userId: 'me', getAuthorizationHeader: async () => '' };
  const answer = await userApi('GET /user/:id', { path: { id }, session }).catch((error) => error);
  // Parsing resolves dot segments as a real request would, so an id that left its place would show
  // in the path.
  const urls = fetch.mock.calls.map(([url]) => new URL(String(url)).pathname);
  fetch.mockRestore();
  // The empty list of URLs shows that the id is refused before anything is requested.
  if (id === '..') expect([answer.message, urls]).toEqual(['".." can\'t be an id.', []]);
  else expect(urls).toEqual([`/user/user/${encodeURIComponent(id)}`]);
});

it('gives lists in pages, and only asks the same service for the next one', async () => {
  // `releaseApi` gives this endpoint's answer as a plain list, so a client with `pages` is
  // declared here.
  const api = makeServiceClient('release', {
    'GET /release': {
      isPublic: true,
      query: {} as { last: number; perPage: number },
      answer: pages<{ name: string }>('name'),
    },
  });
  const first = await api('GET /release', { query: { last: 3, perPage: 2 } });
  expect(first.items).toHaveLength(2);
  // Differs from the first query on purpose: the link of the next page decides what is loaded. The
  // URL expected below has `after=5`, but neither `last` nor `perPage`.
  const query = { last: 0, perPage: 0 };
  const second = await api('GET /release', { query, nextPage: first.nextPage! });
  expect(second).toMatchObject({ items: [{ name: '5.5.1' }], nextPage: null });
  // The second link has the right host but the path of another service, so comparing hosts alone
  // wouldn't be enough.
  for (const nextPage of ['https://elsewhere.example/release', `${services.url}/user/user`])
    await expect(api('GET /release', { query, nextPage })).rejects.toThrow('from the same service');

  const fetch = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => Response.json([]));
  const session = { userId: 'me', getAuthorizationHeader: async () => '' };
  await api('GET /release', { query, session, nextPage: `${services.url}/release/release?after=5` });
  const [[url]] = fetch.mock.calls as [[string]];
  fetch.mockRestore();
  // The user's id is added to the link, after its existing query.
  expect(url).toBe(`${services.url}/release/release?after=5&userId=me`);
});

it('survives whatever a service answers', async () => {
  const call = () => releaseApi('GET /release', { query: { last: 4 } });
  // Each call below uses up one of these failures, in this order, and the fourth gets a real
  // answer. A call added in between would shift them.
  services.failNext('release GET /release', new Refusal(503), 'nonsense', 'no answer');
  await expect(call()).rejects.toThrow(WebApiError);
  const nonsense = await call().catch((error) => error);
  expect(nonsense.message).toBe(
    'Invalid response from endpoint /release of Release API, was expecting an array.',
  );
  expect(getServiceErrorText(nonsense)).toContain('has a problem');
  expect(getFailureText(nonsense)).toContain('has a problem');
  // Ends the call that gets no answer.
  const signal = AbortSignal.timeout(50);
  await expect(releaseApi('GET /release', { query: { last: 4 }, signal })).rejects.toThrow('timeout');
  expect(await call()).toHaveLength(4);

  // A list drops the items that don't fit instead of failing. Of the six below only `asset` stays,
  // with its undeclared `isNew`; `tags: [5]` fails because of what is in the array.
  const checkAssets = list<{ id: string; tags: string[] }>('id', 'tags[]');
  const asset = { id: 'a', tags: ['ship'], isNew: true };
  expect(checkAssets([asset, null, {}, 3, { id: 'b', tags: 'ship' }, { id: 'c', tags: [5] }], null)).toEqual([
    asset,
  ]);
  const checkNotices = list<{ data: object }>('data{}');
  // The two differ only in the length of a nested text, so size alone can make an item drop out.
  const [notice, endless] = [20, 300_000].map((length) => ({ data: { name: 'x'.repeat(length) } }));
  expect(checkNotices([endless, notice], null)).toEqual([notice]);
  // With `?`, a field of the wrong type is removed and its item stays.
  const checkTagged = list<{ id: string; tags?: string[] }>('id', '?tags[]');
  expect(checkTagged([{ id: 'a', tags: null }, asset], null)).toEqual([{ id: 'a' }, asset]);
  expect(() => atMost(1, checkAssets)([asset, asset], null)).toThrow('at most 1');
  expect(orNull(record<{ id: string }>('id'))(null, null)).toBeNull();
  expect(orEmpty(checkAssets)(null, null)).toEqual([]);
  // A record has nothing to drop, so it throws and names the field. `#` asks for a number: the
  // text `'1'` isn't converted.
  const checkTeam = record<{ id: string; seats: number }>('id', 'seats#');
  for (const id of [null, 7, 'x'.repeat(300_000)])
    expect(() => checkTeam({ id, seats: 1 }, null)).toThrow('an object with a id field');
  expect(() => checkTeam({ id: 'a', seats: '1' }, null)).toThrow('an object with a seats field');
  const account = { id: 'ada', username: 'Ada', email: 5, communityLinks: 'none' };
  // Taken from the client, so the check runs without a request. The unfit `email` and
  // `communityLinks` are left out, and the account remains usable.
  const { answer: checkAccount } = userApi.endpoints['GET /user/:id'];
  expect(checkAccount(account, null)).toEqual({ id: 'ada', username: 'Ada' });
  const releases = Array.from({ length: 20_000 }, (_, index) => ({ name: `Release ${index}` }));
  const fetch = vi.spyOn(globalThis, 'fetch').mockResolvedValueOnce(Response.json(releases));
  // A plain list is cut without an error, here from 20,000 to 5000, whereas `atMost` throws.
  expect(await call()).toHaveLength(5000);
  // Each file of a large project needs its own.
  const paths = Array.from({ length: 6000 }, (_, index) => `/file-${index}`);
  // More than the 5000 at which the list above was cut, so this endpoint must have a higher limit
  // of its own.
  fetch.mockResolvedValueOnce(Response.json(paths));
  const session = { userId: 'ada', getAuthorizationHeader: async () => 'Bearer ada' };
  const upload = { path: { id: 'a' }, session, body: { requestedResources: [] } };
  expect(await projectApi('POST /project/:id/action/create-presigned-urls', upload)).toEqual(paths);
  fetch.mockRestore();
});

it('has usual limits where a service names none, or others than numbers', () => {
  const { answer } = usageApi.endpoints['GET /limits'];
  // `'many'` becomes 0 and `ai: 5` an object with no presets, while the unknown `retention` is
  // kept. Only parts inside get such defaults: without `capabilities`, the check throws.
  const limits = answer({
    capabilities: {
      cloudProjects: { maximumCount: 'many', retention: 3 },
      multiplayer: { maxPlayersPerLobby: 8 },
      ai: 5,
    },
    credits: { userBalance: { amount: 20 } },
  });
  expect(limits).toMatchObject({
    capabilities: {
      cloudProjects: { maximumCount: 0, projectRestorationTimeWindowInSeconds: -1, retention: 3 },
      leaderboards: { maximumCountPerGame: 0 },
      multiplayer: { maxPlayersPerLobby: 8 },
      ai: { availablePresets: [] },
    },
    quotas: {},
    credits: { userBalance: { amount: 20 }, prices: {} },
  });
  expect(() => answer({ quotas: {} })).toThrow('capabilities');
});

it('asks nobody where the service is not there', async () => {
  ProductConfig.servicesUrl = '';
  await expect(releaseApi('GET /release', { query: { last: 4 } })).rejects.toThrow('There is no Release API');
  // The last test calls `releaseApi` again and needs the URL.
  ProductConfig.servicesUrl = services.url;
});

it('goes on when a connection sends no JSON, or no text', async () => {
  const broken = new WebSocket(`${services.url.replace('http', 'ws')}/authorization`);
  await once(broken, 'open');
  // The byte 0xff never occurs in UTF-8, yet is sent as a text frame, which ends this connection.
  // The second one shows that the service still runs.
  broken.send(Buffer.from([0xff]), { binary: false });
  await once(broken, 'close');

  const socket = new WebSocket(`${services.url.replace('http', 'ws')}/authorization`);
  // Listens before the connection opens, so that no message is missed. Only the first one counts:
  // an answer to `hello` or `null` would fail the test.
  const connected = new Promise<unknown>((resolve) => {
    socket.on('message', (data) => resolve(JSON.parse(String(data)).type));
  });
  await once(socket, 'open');
  for (const message of ['hello', 'null', '{"action":"getConnectionId"}']) socket.send(message);
  expect(await connected).toBe('connectionId');
  socket.close();
});

it.each(['application/json', 'application/pdf'])('gives up on %s that unpacks to too much', async (type) => {
  const chunk = new Uint8Array(1024 * 1024).fill(32);
  const cancel = vi.fn();
  // Gives another chunk whenever one is read and never closes, so the call can only end if the
  // client stops reading by itself.
  const endless = new ReadableStream({ pull: (controller) => controller.enqueue(chunk), cancel });
  const fetch = vi
    .spyOn(globalThis, 'fetch')
    .mockResolvedValueOnce(new Response(endless, { headers: { 'Content-Type': type } }));
  const error = await releaseApi('GET /release', { query: { last: 1 } }).catch((error) => error);
  fetch.mockRestore();
  expect(error.message).toBe('The response from endpoint /release of Release API is too large.');
  expect(getServiceErrorText(error)).toContain('The service has a problem');
  // Giving up must also cancel the stream, or its source would be left open.
  expect(cancel).toHaveBeenCalled();
});
