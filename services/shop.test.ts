/*
 * Checks over HTTP that credits can be bought more than once. Ben pays twice for himself and once
 * more as a gift under Ada's id, then signs in and claims that gift with its token.
 */
import { expect, it, onTestFinished } from 'vitest';
import { people } from './people';
import { startServices } from './startServices';
import { signIn } from './testing/signIn';

it('sells the same credits again, and gives them to somebody who has bought them', async () => {
  const services = await startServices();
  onTestFinished(() => services.close());
  const { ben } = people;
  const pay = async (isGift: boolean) => {
    const query = new URLSearchParams({
      productId: '500_credits',
      priceName: 'default',
      userId: isGift ? people.ada.id : ben.id,
      isGift: String(isGift),
    });
    const url = `${services.url}/shop/purchase/action/redirect-to-checkout?${query}`;
    const payment = /value="([^"]+)"/.exec(await (await fetch(url)).text())?.[1] ?? '';
    await fetch(url, { method: 'POST', body: new URLSearchParams({ payment }) });
  };
  // One after the other, with the gift at the end, because the next step takes the last purchase
  // for the gift.
  for (const isGift of [false, false, true]) await pay(isGift);

  const { id, claimableToken } = services.state.purchases.at(-1)!;
  const session = await signIn(services, ben);
  const claimed = await fetch(`${services.url}/shop/purchase/${id}/action/claim?userId=${ben.id}`, {
    method: 'POST',
    headers: { authorization: await session.getAuthorizationHeader(), 'content-type': 'application/json' },
    body: JSON.stringify({ claimableToken }),
  });
  // 1500 is 3 × 500: both of Ben's own purchases and the claimed gift count.
  expect([claimed.status, services.state.credits.get(ben.id)]).toEqual([200, 1500]);
});
