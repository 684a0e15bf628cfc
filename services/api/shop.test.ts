/*
 * Runs one story through the shop over HTTP: Ben pays for credits twice, Ada pays for the same
 * credits as a gift, Ben claims the gift and then spends credits on a pack. The steps depend on
 * their order, because the latest purchase is looked up at the end of the shared list.
 */
import { expect, it, onTestFinished } from 'vitest';
import { people } from '../people';
import { startServices } from '../startServices';
import { signIn } from '../testing/signIn';

it('sells the same credits again, gives them to somebody who has bought them, and takes them for packs', async () => {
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
    // The page has to be loaded before paying: its button carries the payment id that the POST
    // sends back.
    const payment = /value="([^"]+)"/.exec(await (await fetch(url)).text())?.[1] ?? '';
    await fetch(url, { method: 'POST', body: new URLSearchParams({ payment }) });
  };
  // Ben gets 500 credits from each of the first two; the gift adds its 500 only once claimed,
  // hence 1500 below.
  for (const isGift of [false, false, true]) await pay(isGift);

  const { id, claimableToken } = services.state.purchases.at(-1)!;
  const session = await signIn(services, ben);
  const authorization = await session.getAuthorizationHeader();
  const post = (path: string, body: object) =>
    fetch(`${services.url}/shop/${path}?userId=${ben.id}`, {
      method: 'POST',
      headers: { authorization, 'content-type': 'application/json' },
      body: JSON.stringify(body),
    });
  const claimed = await post(`purchase/${id}/action/claim`, { claimableToken });
  expect([claimed.status, services.state.credits.get(ben.id)]).toEqual([200, 1500]);

  // Sets the balance directly, so that it covers the pack's price whatever came before.
  services.state.credits.set(ben.id, 4000);
  await post('product/sea-pack/action/buy-with-credits', { priceUsageType: 'default' });
  const bought = services.state.purchases.at(-1)!;
  // There is no invoice for credits.
  expect([bought.productId, bought.paymentDetails]).toEqual(['sea-pack', undefined]);
});
