// @vitest-environment happy-dom
import { ProductConfig } from '@foundation/ProductConfig';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { Refusal } from '../../../services/handlers';
import { people } from '../../../services/people';
import { type LocalServices, startServices } from '../../../services/startServices';
import { signIn } from '../../../services/testing/signIn';
import { signedOutState } from '../AuthenticatedUserContext';
import type { SignedInIdentity } from '../Authentication';
import { UserRecord } from './UserRecord';

let services: LocalServices;
beforeAll(async () => {
  services = await startServices();
  ProductConfig.servicesUrl = services.url;
  vi.spyOn(console, 'error').mockReturnValue();
});
afterAll(() => services.close());

/** Some fifteen requests follow each sign-in, and other tests run at the same time. */
const waitFor = (check: () => void, timeout = 10_000) => vi.waitFor(check, { timeout });

function startRecord() {
  let change: (identity: SignedInIdentity | null) => void = () => {};
  const followUser = (listener: typeof change) => {
    change = listener;
    return () => {};
  };
  const cleanUp = vi.fn(async () => {});
  const record = new UserRecord({ followUser, reloadUser: async () => {} }, true, cleanUp);
  const stop = record.start();
  return { record, cleanUp, stop, change: (identity: SignedInIdentity | null) => change(identity) };
}

it('loads everything about the user, and leaves nothing of one to the next', async () => {
  const { record, cleanUp, change, stop } = startRecord();
  const { store } = record;
  expect(store.getState()).toMatchObject({ loginState: null, cloudProjects: null });
  change(await signIn(services, people.ada));
  expect(store.getState()).toMatchObject({ loginState: 'loggingIn', cloudProjects: null });
  await waitFor(() => expect(store.getState().loginState).toBe('done'));
  await waitFor(() => expect(store.getState().limits?.credits.userBalance.amount).toBe(2500));
  await waitFor(() =>
    expect(Object.entries(store.getState()).filter(([, value]) => value === null)).toEqual([
      ['claimedProductOptions', null],
    ]),
  );
  expect(store.getState().loadErrors).toEqual({});

  // An answer for Ada that arrives late.
  const late = record.refresh('limits', 'badges');
  change(await signIn(services, people.ben));
  await late;
  await waitFor(() => expect(store.getState().limits?.credits.userBalance.amount).toBe(0));
  await waitFor(() => expect(store.getState().profile?.username).toBe('Ben'));
  expect(cleanUp).toHaveBeenCalledExactlyOnceWith(people.ada.id, false);
  expect(JSON.stringify(store.getState())).not.toMatch(/ada/i);

  change(null);
  expect(store.getState()).toEqual(signedOutState);
  stop();
});

it('keeps what it has while a service is down, and tries again', async () => {
  const { record, change, stop } = startRecord();
  services.failNext('user GET /user/:id', new Refusal(503), 'nonsense');
  services.failNext('usage GET /limits', 'nonsense');
  change(await signIn(services, people.ada));
  const { store } = record;
  await waitFor(() => expect(Object.keys(store.getState().loadErrors).sort()).toEqual(['limits', 'profile']));
  expect(store.getState()).toMatchObject({ loginState: 'loggingIn', limits: null });
  for (let attempt = 1; attempt <= 2; attempt++) {
    dispatchEvent(new Event('online'));
    await waitFor(() => expect(store.getState().limits).not.toBeNull());
  }
  await waitFor(() => expect(store.getState()).toMatchObject({ loginState: 'done', loadErrors: {} }));
  stop();
});

it('asks again for what failed, but not for what was refused', async () => {
  const { record, change, stop } = startRecord();
  services.failNext('usage GET /limits', new Refusal(403));
  services.failNext('usage GET /usage', new Refusal(429));
  change(await signIn(services, people.ada));
  const { store } = record;
  await waitFor(() => expect(Object.keys(store.getState().loadErrors)).toHaveLength(2));
  dispatchEvent(new Event('online'));
  await waitFor(() => expect(Object.keys(store.getState().loadErrors)).toEqual(['limits']));
  expect(store.getState()).toMatchObject({ limits: null, usages: expect.anything() });
  stop();
});

it('finds services that were down within seconds, though everything has failed', async () => {
  const { record, change, stop } = startRecord();
  const ada = await signIn(services, people.ada);
  const { url, state } = services;
  await services.close();
  change(ada);
  await waitFor(() => expect(Object.keys(record.store.getState().loadErrors).length).toBeGreaterThan(15));
  services = await startServices({ port: Number(new URL(url).port), state });
  await waitFor(() => expect(record.store.getState().loginState).toBe('done'), 20_000);
  stop();
});

it('makes the record of an account whose creation was interrupted, then loads the rest', async () => {
  const { record, change, stop } = startRecord();
  services.state.accounts.delete(people.ben.id);
  change(await signIn(services, people.ben));
  const { store } = record;
  await waitFor(() =>
    expect(store.getState().profile).toMatchObject({ email: people.ben.email, username: null }),
  );
  await waitFor(() => expect(store.getState()).toMatchObject({ loadErrors: {}, limits: expect.anything() }));
  stop();
});

it('loads what was refused before there was a record, also when nobody heard that it was made', async () => {
  const { record, change, stop } = startRecord();
  services.state.accounts.delete(people.ben.id);
  services.failNext('user POST /user', 'answer is lost');
  change(await signIn(services, people.ben));
  const { store } = record;
  await waitFor(() => expect(store.getState().loadErrors).toMatchObject({ profile: {}, limits: {} }));
  dispatchEvent(new Event('online'));
  await waitFor(() => expect(store.getState()).toMatchObject({ loadErrors: {}, limits: expect.anything() }));
  stop();
});

it.each([
  { refusal: new Refusal(503), username: 'Benno' },
  { refusal: new Refusal(409, 'auth/username-used'), username: null },
])('makes the record of a new account with what the user chose: $username', async ({ refusal, username }) => {
  const { record, change, stop } = startRecord();
  const ben = await signIn(services, people.ben);
  services.state.accounts.delete(people.ben.id);
  services.failNext('user POST /user', refusal);
  services.calls.length = 0;
  await record.signIn(async () => {
    change(ben);
    await record.createAccountRecord(ben, { username: 'Benno', getNewsletterEmail: true }).catch(() => {});
  });
  const { store } = record;
  expect(store.getState().profile).toMatchObject({ username, getNewsletterEmail: true });
  await waitFor(() => expect(store.getState().limits).not.toBeNull());
  // Nothing else was asked for before there was a record.
  const endpoints = services.calls.map(({ endpoint }) => endpoint);
  const others = endpoints.slice(0, endpoints.indexOf('user POST /user'));
  expect(others.filter((endpoint) => endpoint !== 'user GET /user/:id')).toEqual([]);
  expect(store.getState().loadErrors).toEqual({});
  stop();
});

it('leaves the record of a new account to the window where the user signs up', async () => {
  const [first, second] = [startRecord(), startRecord()];
  const ben = await signIn(services, people.ben);
  services.state.accounts.delete(ben.userId);
  services.calls.length = 0;
  const countCalls = (name: string) => services.calls.filter(({ endpoint }) => endpoint === name).length;
  second.change(ben);
  await waitFor(() => expect(countCalls('user GET /user/:id')).toBe(1));
  await first.record.signIn(async () => {
    first.change(ben);
    await first.record.createAccountRecord(ben, { username: 'Benno', getNewsletterEmail: true });
  });
  for (const { record, stop } of [first, second]) {
    await waitFor(() => expect(record.store.getState().profile).toMatchObject({ username: 'Benno' }));
    stop();
  }
  expect(countCalls('user POST /user')).toBe(1);
});

it.each([
  { choices: null, username: 'Ben' },
  { choices: { username: 'Benno', getNewsletterEmail: true }, username: 'Benno' },
])('takes the record that another window made meanwhile: $username', async ({ choices, username }) => {
  const { record, change, stop } = startRecord();
  const ben = await signIn(services, people.ben);
  const { accounts } = services.state;
  const made = { ...accounts.get(ben.userId)!, username: 'Ben' };
  accounts.delete(ben.userId);
  services.disturb(async (path) => {
    if (path.endsWith('/user')) accounts.set(ben.userId, made);
    return undefined;
  });
  await record.signIn(async () => {
    change(ben);
    if (choices) await record.createAccountRecord(ben, choices);
  });
  services.workAgain();
  expect(record.store.getState().profile).toMatchObject({ username, ...choices });
  stop();
});
