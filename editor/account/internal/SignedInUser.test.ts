// @vitest-environment happy-dom
import { startTestServices } from '@editor/services/testing/startTestServices';
import { expect, it } from 'vitest';
import { people } from '../../../services/people';
import { Authentication } from '../Authentication';
import { SignedInUser } from './SignedInUser';

const services = await startTestServices();

it('is busy until a saved profile has been loaded again, as its dialog closes then', async () => {
  const user = new SignedInUser(new Authentication(), async () => {});
  const stop = user.start();
  await user.onLogin(people.ada);
  const wasBusy: boolean[] = [];
  const unsubscribe = user.store.subscribe(() => {
    if (user.store.getState().profile?.description === 'New') wasBusy.push(user.screens.getState().isBusy);
  });
  await user.onEditProfile({ description: 'New' });
  expect(wasBusy[0]).toBe(true);
  expect(user.screens.getState().isBusy).toBe(false);
  unsubscribe();
  stop();
});

it('keeps an address that was changed on another computer', async () => {
  const user = new SignedInUser(new Authentication(), async () => {});
  const stop = user.start();
  await user.onLogin(people.cleo);
  const { identities, accounts } = services.state;
  const email = 'cleo@new.example.org';
  for (const records of [identities, accounts]) records.get(people.cleo.id)!.email = email;
  await user.onEditProfile({ description: 'Moved' });
  expect(accounts.get(people.cleo.id)!.email).toBe(email);
  expect(user.store.getState()).toMatchObject({
    session: { email },
    profile: { email, description: 'Moved' },
  });
  stop();
});
