// @vitest-environment happy-dom
import { startTestServices } from '@editor/services/testing/startTestServices';
import { expect, it } from 'vitest';
import { people } from '../../../services/people';
import { Authentication } from '../Authentication';
import { SignedInUser } from './SignedInUser';

await startTestServices();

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
