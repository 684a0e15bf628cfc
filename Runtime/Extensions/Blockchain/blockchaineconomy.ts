/** What players earn, spend and withdraw. The platform decides how much: the game only says what happened. */
import { newUuid } from '@core/tables/uuid';
import { getStorageKey, type RuntimeScene, registerExtensionCallbacks } from '@runtime/engine';
import { nativeCoinAddress } from '../../wallets/nativeCoin';
import { tryStorage } from '../internal/tryStorage';
import { solana } from './A_solana.min';
import {
  askPlatform,
  blockchain,
  findResult,
  needTransactions,
  needWallet,
  onWalletChanged,
  runBlockchainAction,
  wasCancelled,
} from './blockchaintools';
import type { GameAnswer, GameRequest, GameRoute, GivenReward, PlayerState } from './editor/records';
import { sendPayment } from './internal/sendPayment';

export const signedInPlayer: { token: string | null; state: PlayerState | null } = {
  token: null,
  state: null,
};

function forgetSignIn(): void {
  Object.assign(signedInPlayer, { token: null, state: null });
}
onWalletChanged(forgetSignIn);

/**
 * Whoever acts for a player takes it once, before the first `await`. What one player has done is then neither given to the next
 * one, nor paid by them.
 */
export function needSignIn(): string {
  const { token } = signedInPlayer;
  if (!token) throw new Error('Sign in first.');
  return token;
}

/** Asks in the name of the player, whose state it keeps when that is in the answer. */
export async function askAsPlayer<Route extends GameRoute>(
  token: string,
  route: Route,
  body?: Omit<GameRequest<Route>, 'key'> & { key?: string },
  path?: Record<string, string>,
): Promise<GameAnswer<Route>> {
  if (signedInPlayer.token !== token) throw new Error('The player has signed out.');
  try {
    const answer = await askPlatform(route, {
      token,
      path,
      body: body && ({ key: newUuid(), ...body } as GameRequest<Route>),
    });
    const { player } = answer as { player?: PlayerState };
    if (player && signedInPlayer.token === token) signedInPlayer.state = player;
    return answer;
  } catch (error) {
    if ((error as { status?: number }).status === 401 && signedInPlayer.token === token) forgetSignIn();
    throw error;
  }
}

export async function signInPlayer(): Promise<void> {
  const connection = needWallet();
  const { address } = connection.account;
  const { message } = await askPlatform('POST /player/nonce', { body: { address } });
  // A signature for another page would let whoever asked for it sign in there.
  if (!message.startsWith(`${location.host} wants you to sign in to the game `))
    throw new Error('The platform asked for a signature that is not for this game.');
  const signature = await solana.signWalletMessage(connection, address, message);
  const { token, player } = await askPlatform('POST /player/verify', {
    body: { message, signature },
  });
  if (needWallet().account.address === address) Object.assign(signedInPlayer, { token, state: player });
}

// --- Rewards and quests

type CompletedQuest = GivenReward['completed'][number];
const completedQuests: CompletedQuest[] = [];
/** Only the events of one frame see it. */
let justCompleted: CompletedQuest | null = null;
let lastCompleted: CompletedQuest | null = null;
registerExtensionCallbacks('Blockchain', {
  onScenePreEvents() {
    justCompleted = completedQuests.shift() ?? null;
    lastCompleted = justCompleted ?? lastCompleted;
  },
});

let lastRequest: Promise<unknown> = Promise.resolve();
/** The answers have to come in their order: each says what the player has by then. */
async function inOrder<Answer>(work: (signIn: string) => Promise<Answer>): Promise<Answer> {
  const signIn = needSignIn();
  const request = lastRequest.then(() => work(signIn));
  lastRequest = request.catch(() => {});
  return request;
}

/** Events without "Trigger once" start an action in each frame. */
const mostWaiting = 50;
let waiting = 0;
/** For actions that count each time. The others wait at most once. */
async function eachInOrder<Answer>(work: (signIn: string) => Promise<Answer>): Promise<Answer> {
  if (waiting >= mostWaiting) throw new Error('The game asks for too much at once.');
  waiting++;
  return inOrder(work).finally(() => waiting--);
}

/** By their content, the keys of those that the platform may have done though the answer got lost: it does them once. */
const lostSpends = new Map<string, string>();
async function spend(signIn: string, currency: string, amount: string, reason: string): Promise<void> {
  const content = JSON.stringify([blockchain.getWalletAddress(), currency, amount, reason]);
  const lost = lostSpends.get(content);
  const key = lost ?? newUuid();
  lostSpends.delete(content);
  await askAsPlayer(signIn, 'POST /player/spend', { currency, amount, reason, key }).catch((error) => {
    // Without a valid login, it doesn't look at the key.
    const isRefused = error.status >= 400 && error.status < 500 && error.status !== 401;
    if (!isRefused) lostSpends.set(content, key);
    throw error;
  });
  // It may have answered with what the player had then.
  if (lost) readState().catch(() => {});
}

/** Returns how much it gave. */
export const takeDailyReward = async (): Promise<string> =>
  (await inOrder((signIn) => askAsPlayer(signIn, 'POST /player/daily', {}))).amount;
const findAmount = (name: 'Give reward' | 'Claim daily reward'): number =>
  blockchain.hasActionFailed(name) ? 0 : Number(findResult<string>(name) ?? 0);

// --- Payments

const followPayment = (signIn: string, id: string) => async () =>
  (await askAsPlayer(signIn, 'GET /player/payments/:payment', undefined, { payment: id })).status;

async function claim(currency: string, amount: string): Promise<void> {
  const [wallet, signIn] = [needWallet(), needSignIn()];
  await needTransactions();
  const { id, transaction } = await askAsPlayer(signIn, 'POST /player/claims', {
    currency,
    amount: amount.trim(),
  });
  try {
    await sendPayment(wallet, transaction, null, followPayment(signIn, id));
  } finally {
    // The points that are set aside are missing now, or paid.
    await readState().catch(() => {});
  }
}

/**
 * The latest one of each player for each item. The platform forgets a payment once the game has learnt of it, but the events
 * that give the item may be gone by then: the next ones that ask for it get it without paying again.
 */
interface Purchase {
  id: string;
  isGiven: boolean;
}
/** Pages without a storage remember them as long as they are open. */
const purchases = new Map<string, Purchase>();
function keepPurchase(key: string, purchase: Purchase): void {
  purchases.set(key, purchase);
  tryStorage(() => {
    // Without space for this one, the one before it must not stay.
    localStorage.removeItem(getStorageKey(key));
    localStorage.setItem(getStorageKey(key), JSON.stringify(purchase));
  });
}
/** Another tab may have changed it. */
const findPurchase = (key: string): Purchase | undefined =>
  tryStorage(() => JSON.parse(localStorage.getItem(getStorageKey(key))!)) ?? purchases.get(key);

/** By which key it is kept, its id, and the address of who has paid. */
type Bought = [key: string, id: string, buyer: string];
async function buy(item: string, mint: string, maxPrice: string): Promise<Bought> {
  const [wallet, signIn] = [needWallet(), needSignIn()];
  await needTransactions();
  const [token, most] = [mint.trim(), maxPrice.trim()];
  if (!/^\d+$/.test(most)) throw new Error('The maximum price must be a whole number of the smallest units.');
  const buyer = wallet.account.address;
  const key = `purchase ${JSON.stringify([buyer, item, token])}`;
  const latest = findPurchase(key);
  if (latest) {
    // The platform and the game must agree whether it is settled: an answer about it may have been lost.
    const status = await followPayment(signIn, latest.id)().catch((error) => {
      if (error.status !== 404) throw error;
    });
    if (status === 'done' && !latest.isGiven) return [key, latest.id, buyer];
  }
  const { id, transaction } = await askAsPlayer(signIn, 'POST /player/purchases', {
    item,
    mint: token,
    maxPrice: most,
  });
  // The platform answers with the same one until it knows that it was paid.
  if (findPurchase(key)?.id !== id) keepPurchase(key, { id, isGiven: false });
  const payment = { token: token || nativeCoinAddress, amount: BigInt(most) };
  await sendPayment(wallet, transaction, payment, followPayment(signIn, id));
  return [key, id, buyer];
}
/** Another scene or tab may have got it, and begun to pay for the next one. Who has left gets it when they are back. */
function giveItem([key, id, buyer]: Bought): boolean {
  if (blockchain.getWalletAddress() !== buyer) return false;
  const latest = findPurchase(key);
  if (latest?.id !== id || latest.isGiven) return false;
  keepPurchase(key, { id, isGiven: true });
  return true;
}

const readState = (): Promise<void> =>
  inOrder(async (signIn) => {
    const state = await askAsPlayer(signIn, 'GET /player/state');
    if (signedInPlayer.token === signIn) signedInPlayer.state = state;
  });

const findValue = (currency: string) =>
  signedInPlayer.state?.values.find((value) => value.currency === currency);
const getPoints = (currency: string): bigint => BigInt(findValue(currency)?.amount ?? 0);

Object.assign(blockchain, {
  signIn: (_scene: RuntimeScene) => runBlockchainAction('Sign in', signInPlayer, ''),
  signOut(_scene: RuntimeScene) {
    const { token } = signedInPlayer;
    forgetSignIn();
    // Whoever can't be told learns of it when the token expires.
    if (token) askPlatform('POST /player/logout', { token, body: {} }).catch(() => {});
  },
  isSignedIn: (_scene: RuntimeScene) => signedInPlayer.token !== null,

  giveReward: (_scene: RuntimeScene, event: string) =>
    runBlockchainAction('Give reward', () =>
      eachInOrder(async (signIn) => {
        const { amount, completed } = await askAsPlayer(signIn, 'POST /player/events', { event });
        completedQuests.push(...completed);
        return amount;
      }),
    ),
  spendValue: (_scene: RuntimeScene, currency: string, amount: string, reason: string) =>
    runBlockchainAction('Spend value', () =>
      eachInOrder((signIn) => spend(signIn, currency, amount.trim(), reason)),
    ),
  readValues: (_scene: RuntimeScene) => runBlockchainAction('Read values', readState, ''),
  buyItem(_scene: RuntimeScene, item: string, mint: string, maxPrice: string) {
    const key = `${blockchain.getWalletAddress()} ${item}`;
    return runBlockchainAction('Buy item', () => buy(item, mint, maxPrice), key, giveItem);
  },
  claimValue: (_scene: RuntimeScene, currency: string, amount: string) =>
    runBlockchainAction('Claim', () => claim(currency, amount), currency),
  claimDailyReward: (_scene: RuntimeScene) => runBlockchainAction('Claim daily reward', takeDailyReward, ''),
  readQuests: (_scene: RuntimeScene) => runBlockchainAction('Read quests', readState, ''),

  isDailyRewardReady: (_scene: RuntimeScene) => signedInPlayer.state?.daily?.isReady ?? false,
  isQuestDone: (_scene: RuntimeScene, name: string) =>
    signedInPlayer.state?.quests.some(({ quest, isDone }) => quest === name && isDone) ?? false,
  wasQuestCompleted: (_scene: RuntimeScene) => justCompleted !== null,
  getLastCompletedQuest: () => lastCompleted?.quest ?? '',
  getLastCompletedQuestTitle: () => lastCompleted?.title ?? '',
  getLastRewardAmount: () => findAmount('Give reward'),
  getLastDailyReward: () => findAmount('Claim daily reward'),

  getValue: (currency: string) => Number(getPoints(currency)),
  getValueText: (currency: string) => String(getPoints(currency)),
  // Values are whole, so only the next whole number is enough for one with a fraction.
  isValueAtLeast: (currency: string, amount: number) =>
    Number.isFinite(amount) && getPoints(currency) >= BigInt(Math.ceil(amount)),
  isValueClaimable: (currency: string) => findValue(currency)?.claimable ?? false,
  wasClaimCancelled: () => wasCancelled('Claim'),
});
