// @vitest-environment happy-dom
import { startTestServices } from '@editor/services/testing/startTestServices';
import { userApi } from '@editor/services/user';
import { Store } from '@foundation/Store';
import { expect, it, vi } from 'vitest';
import { Refusal } from '../../services/handlers';
import { people } from '../../services/people';
import { signIn } from '../../services/testing/signIn';
import { signedOutState } from './AuthenticatedUserContext';
import {
  compareAchievementsByUnlockDate,
  createBadgeIfNotOwned,
  firstEffectAchievementId,
  markBadgesAsSeen,
} from './badges';

const services = await startTestServices();

it('gives a badge once, also when two windows do, and marks it as seen', async () => {
  const session = await signIn(services, people.ben);
  const { userId: id } = session;
  const store = new Store({ ...signedOutState });
  const load = async () => store.update({ badges: await userApi('GET /user/:id/badge', { path: { id } }) });
  const refresh = vi.fn(load);
  const user = { store, refresh };
  const warn = vi.spyOn(console, 'warn').mockReturnValue();

  expect(await createBadgeIfNotOwned(user, firstEffectAchievementId)).toBeNull();
  expect(services.calls).toEqual([]);
  store.update({ session, badges: [] });
  const give = () => createBadgeIfNotOwned(user, firstEffectAchievementId);
  services.failNext('user POST /user/:id/badge', new Refusal(503));
  await expect(give()).rejects.toThrow('503');
  // Nothing has changed, and each event that the user adds asks for the badge again.
  expect(refresh).not.toHaveBeenCalled();
  const badges = await Promise.all([give(), give()]);
  expect(badges.filter(Boolean)).toMatchObject([{ achievementId: firstEffectAchievementId, seen: false }]);
  expect(warn).toHaveBeenCalledWith('Badge already exists');

  await vi.waitFor(() => expect(store.getState().badges).toHaveLength(1));
  await markBadgesAsSeen(user);
  expect(services.state.badges.get(id)).toMatchObject([{ seen: true }]);
  await Promise.all(refresh.mock.results.map(({ value }) => value));
});

it('lists the latest achievements first, then the locked ones', () => {
  const entries = [null, new Date(1), null, new Date(2)].map((unlockedAt, index) => ({ unlockedAt, index }));
  expect(entries.sort(compareAchievementsByUnlockDate).map(({ index }) => index)).toEqual([3, 1, 0, 2]);
});
