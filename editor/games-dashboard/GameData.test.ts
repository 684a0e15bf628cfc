/*
 * Checks that a boost bought between a request for the featurings and its answer still ends up in
 * the store, because a second load is asked for while the first is under way.
 */
import { makeUser } from '@editor/account/testing/makeUser';
import { gameApi } from '@editor/services/game';
import { beforeNextAnswer } from '@editor/services/testing/beforeNextAnswer';
import { startTestServices } from '@editor/services/testing/startTestServices';
import { expect, it } from 'vitest';
import { people } from '../../services/people';
import { signIn } from '../../services/testing/signIn';
import { GameData } from './GameData';
import { makePlanPurchase } from './marketing/marketingPlans';

const services = await startTestServices();

it('shows a boost that was bought while an older answer was on its way', async () => {
  const session = await signIn(services, people.ada);
  const data = new GameData(makeUser({ session }), 'ada-game-1');
  const [plan] = await gameApi('GET /marketing-plan');
  let reloading = Promise.resolve();
  // Registered before the first load, so that the purchase happens after that request. The promise
  // of the second load is kept and awaited at the end.
  beforeNextAnswer('/game-featuring', async () => {
    await makePlanPurchase('ada-game-1', plan!, session)();
    reloading = data.load('gameFeaturings');
  });
  await data.load('gameFeaturings');
  await reloading;
  expect(data.store.getState().gameFeaturings).toHaveLength(1);
});
