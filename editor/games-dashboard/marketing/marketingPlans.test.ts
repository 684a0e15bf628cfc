/*
 * Checks that a purchase can be tried again after its answer was lost without paying twice, while
 * a newly made purchase does pay again. It reads the credits from the state of the test services,
 * and changes that state between the calls.
 */
import { gameApi } from '@editor/services/game';
import { startTestServices } from '@editor/services/testing/startTestServices';
import { expect, it } from 'vitest';
import { people } from '../../../services/people';
import { signIn } from '../../../services/testing/signIn';
import { makePlanPurchase } from './marketingPlans';

const services = await startTestServices();

it('takes the credits once when the answer was lost, and again for another purchase', async () => {
  const session = await signIn(services, people.ada);
  const [plan] = await gameApi('GET /marketing-plan');
  const getCredits = () => services.state.credits.get(people.ada.id)!;
  const before = getCredits();

  const buy = makePlanPurchase('ada-game-1', plan!, session);
  // The service carries the purchase out although the call rejects, as the lower credits below
  // show.
  services.failNext('game POST /game/action/buy-with-credits', 'answer is lost');
  await expect(buy()).rejects.toThrow();
  const after = getCredits();
  expect(after).toBeLessThan(before);
  // For a computer whose clock is days ahead, it has ended already.
  const [featuring] = services.state.gameFeaturings.get('ada-game-1')!;
  // The end is in seconds, so this moves it back by 691,200, which is eight days. The second call
  // must still recognise the featuring as new.
  featuring!.expiresAt -= 8 * 86_400;
  await buy();
  expect(getCredits()).toBe(after);

  // From the same credits as at the start, a second payment must lead to the same rest.
  services.state.credits.set(people.ada.id, before);
  await makePlanPurchase('ada-game-1', plan!, session)();
  expect(getCredits()).toBe(after);
});
