/** Games whose events sell items, on a platform with a wallet. */
import { closeBrowser } from '@core/testing/openPage';
import { playProject } from '@core/testing/playProject';
import { action, always, awaited, condition, otherwise, when } from '@core/testing/writeEvents';
import { TestWallet } from '@editor/platform/testing/TestWallet';
import { afterAll, expect, onTestFinished, test } from 'vitest';
import { credit, getBalance } from '../../../services/platform/chain';
import { makeEconomy } from '../../../services/platform/economy';
import { startPlatform } from '../../../services/platform/startPlatform';
import { nativeCoin } from '../../../services/platform/transactions';
import { loadExtensions, plainImage, sprite } from '../../testing/playCases';
import * as extension from './JsExtension';

// The tests of this file share one browser, so it closes after the last.
afterAll(closeBrowser);
loadExtensions(extension);

const gameId = '0a000000-0000-4000-8000-00000000000a';
/**
 * The empty mint means the coin of the network, and "100" is the highest price, exactly what the
 * items cost. Being awaited, it holds back the events after it until the purchase has ended.
 */
const buy = (item: string) => awaited(action('Blockchain::BuyItem', `"${item}"`, '""', '"100"'));
/**
 * Asks by the name of the action, not by the item. With a sword and a shield under way at once,
 * each chain of events still has to see the result of its own purchase.
 */
const hasBought = condition('Blockchain::ActionSucceeded', '"Buy item"');
const add = (name: string) => action('SetNumberVariable', name, '+', '1');

// The sword is sold inside an asynchronous function of a behavior, the shield directly in the
// events of the scene, so that both ways of waiting run side by side.
test('events get what they have paid for once, also in functions and with other purchases at the same time', async () => {
  const platform = await startPlatform();
  onTestFinished(() => platform.close());
  const { state } = platform;
  const economy = makeEconomy();
  for (const item of ['sword', 'shield']) economy.items.set(item, new Map([[nativeCoin, 100n]]));
  const creator = new TestWallet().address;
  const network = 'solana-devnet';
  state.games.set(gameId, {
    id: gameId,
    name: 'Reef',
    creator,
    projectUuid: 'reef',
    network,
    mainnetWritesEnabled: false,
    token: null,
    economy,
  });

  const project = vn.ProjectHelper.createNewVNRTProject();
  project.load({
    properties: { extensionProperties: { Blockchain: { GameId: gameId, ApiUrl: platform.url } } },
    resources: { resources: [plainImage('white', '#fff')] },
    eventsFunctionsExtensions: [
      {
        name: 'Shop',
        eventsBasedBehaviors: [
          {
            name: 'Seller',
            eventsFunctions: [
              {
                name: 'Sell',
                functionType: 'Action',
                async: true,
                parameters: [
                  { name: 'Object', type: 'object' },
                  { name: 'Behavior', type: 'behavior', extraInfo: 'Shop::Seller' },
                ],
                events: [always(buy('sword'), action('BuiltinAsync::EndAsynchronousFunction'))],
              },
            ],
          },
        ],
      },
    ],
    layouts: [
      {
        name: 'Shop',
        variables: ['Clicks', 'Failures', 'Swords', 'Shields'].map((name) => ({
          name,
          type: 'number',
          value: 0,
        })),
        objects: [sprite('Merchant', 'white', { name: 'Seller', type: 'Shop::Seller' })],
        instances: [{ name: 'Merchant' }, { name: 'Merchant' }],
        events: [
          // Two clicks, for both merchants.
          when(
            [condition('NumberVariable', 'Clicks', '<', '2')],
            [add('Clicks'), action('Shop::Seller::Sell', 'Merchant', 'Seller', '')],
            when([condition('Blockchain::ActionFailed', '"Buy item"')], [add('Failures')]),
            otherwise([], [add('Swords')]),
          ),
          when([condition('DepartScene')], [buy('shield')], when([hasBought], [add('Shields')])),
        ],
      },
    ],
  });
  const game = await playProject(project);
  onTestFinished(game.close);
  const wallet = new TestWallet();
  const chain = state.chains[network];
  // Enough for ten items, so a second payment would go through and show in the balance, not fail
  // for lack of coins.
  credit(chain, wallet.address, 1000n);
  await wallet.addTo(game.page.context());
  // The page has to start again with the wallet in its context.
  await game.page.reload();
  // The reload starts the game anew, and the calls below need a current scene to pass on.
  await game.page.waitForFunction('window.gamePage?.game.getSceneStack().getCurrentScene()');
  // The wallet has to be connected before the player can sign in with it. No frames are run for
  // these tasks, so the loop updates them by hand and lets the page work in between.
  for (const name of ['connectWallet', 'signIn'])
    await game.page.evaluate(`(async () => {
      const task = vnrt.evtTools.blockchain.${name}(gamePage.game.getSceneStack().getCurrentScene(), '');
      while (!task.update(0)) await new Promise((resolve) => setTimeout(resolve));
    })()`);

  // Clicks rises by one per frame and stops at 2, so two frames hold both clicks.
  await game.run(2);
  // The purchases take real time, not frames. Once none runs, five more frames let the waiting
  // events go on and count.
  await game.page.waitForFunction('!vnrt.isAnyRunning("Buy item")');
  await game.run(5);
  // Two clicks on two merchants still give one sword and no failure.
  expect(await game.look(['Failures', 'Swords', 'Shields'])).toEqual({ Failures: 0, Swords: 1, Shields: 1 });
  // 1000 - 100 - 100 = 800. A sword paid twice would leave 700.
  expect(getBalance(chain, wallet.address)).toBe(800n);
});
