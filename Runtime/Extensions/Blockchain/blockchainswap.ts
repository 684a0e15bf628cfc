/** Buying and selling the game's token. */
import { formatDecimal, parseDecimal } from '@core/tables/decimals';
import type { RuntimeScene } from '@runtime/engine';
import {
  askPlatform,
  blockchain,
  blockchainGame,
  findResult,
  lastResults,
  needTransactions,
  needWallet,
  runBlockchainAction,
  wasCancelled,
} from './blockchaintools';
import type { Side } from './editor/records';
import { sendPayment } from './internal/sendPayment';

/** What a swap gives, as texts for the player. */
export interface ShownQuote {
  get: string;
  /** `get` in the smallest units of its token. */
  units: bigint;
  /** What one token costs, in the pair coin. */
  price: string;
  fee: string;
}

/** The most by which a price may move, in percent. */
const mostSlippage = 5;
const priceDecimals = 12;

export function getMarket() {
  const { market, token } = blockchainGame.settings ?? {};
  if (!market || !token || market.isPaused) return null;
  // Many tokens have none.
  return { ...market, token: { ...token, symbol: token.symbol || 'token' } };
}
function toSide(text: string): Side {
  if (text === 'Buy' || text === 'Sell') return text;
  throw new Error('The side of a swap must be "Buy" or "Sell".');
}

async function askForQuote(side: Side, text: string) {
  const market = getMarket();
  if (!market) throw new Error('The token of this game is not traded now.');
  const { pair, token } = market;
  const [paid, got] = side === 'Buy' ? [pair, token] : [token, pair];
  const amount = parseDecimal(text, paid.decimals);
  if (!amount || amount === '0')
    throw new Error(`The amount must be a number above zero, with at most ${paid.decimals} decimals.`);
  const answer = await askPlatform('POST /swap/quote', { body: { side, amount } });
  const get = formatDecimal(answer.get, got.decimals);
  const [coins, tokens] = side === 'Buy' ? [amount, answer.get] : [answer.get, amount];
  const scale = 10n ** BigInt(priceDecimals + token.decimals);
  const price =
    tokens === '0' ? 0n : (BigInt(coins) * scale) / (BigInt(tokens) * 10n ** BigInt(pair.decimals));
  const shown: ShownQuote = {
    get,
    units: BigInt(answer.get),
    price: formatDecimal(String(price), priceDecimals, 9),
    fee: `${formatDecimal(answer.fee, paid.decimals)} ${paid.symbol}`,
  };
  const { address, decimals, symbol } = paid;
  return { payment: { token: address, amount: BigInt(amount), decimals, symbol }, shown };
}
/** What events can read. */
const toResult = ({ get, price }: ShownQuote) => ({ get, price });
export const quoteForPlayer = async (side: Side, amount: string): Promise<ShownQuote> =>
  (await askForQuote(side, amount)).shown;

interface SwapOptions {
  /** What the player has seen: the swap gives that much, but for the slippage, or doesn't happen. */
  seen?: ShownQuote;
  /** The network takes long. */
  onLate?(): void;
}
export async function swapForPlayer(
  side: Side,
  text: string,
  slippage: number,
  { seen, onLate }: SwapOptions = {},
): Promise<void> {
  const wallet = needWallet();
  await needTransactions();
  const { payment, shown } = await askForQuote(side, text);
  lastResults.set('Get swap quote', toResult(shown));
  const lost = BigInt(Math.round(Math.min(Math.max(slippage || 0, 0), mostSlippage) * 100));
  // Rounded up: one less than the only one would be nothing.
  const minimum = ((seen ?? shown).units * (10_000n - lost) + 9999n) / 10_000n;
  if (minimum === 0n) throw new Error('This amount is too small to get anything for it.');
  if (shown.units < minimum) throw new Error('The price has changed.');
  const { id, transaction } = await askPlatform('POST /swap/prepare', {
    body: { side, amount: String(payment.amount), minimum: String(minimum), address: wallet.account.address },
  });
  const getStatus = async () => (await askPlatform('GET /swap/:payment', { path: { payment: id } })).status;
  await sendPayment(wallet, transaction, payment, getStatus, onLate);
}

const findQuote = () => findResult<ReturnType<typeof toResult>>('Get swap quote');

Object.assign(blockchain, {
  getSwapQuote: (_scene: RuntimeScene, side: string, amount: string) =>
    runBlockchainAction(
      'Get swap quote',
      async () => toResult(await quoteForPlayer(toSide(side), amount)),
      `${side} ${amount}`,
    ),
  swapTokens: (_scene: RuntimeScene, side: string, amount: string, slippage: number) =>
    runBlockchainAction(
      'Swap',
      async () => swapForPlayer(toSide(side), amount, slippage),
      `${side} ${amount}`,
    ),
  isSwapAvailable: () => getMarket() !== null,
  wasSwapCancelled: () => wasCancelled('Swap'),
  getQuotedAmount: () => findQuote()?.get ?? '',
  getTokenPrice: () => findQuote()?.price ?? '',
});
