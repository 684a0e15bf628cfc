/** One line each for what a game's economy holds. */
import type { GameChainConfig } from '@editor/platform/chainRecords';
import type {
  AirdropRecord,
  EconomyDailyReward,
  EconomyLeaderboard,
  EconomyQuest,
  EconomyReward,
  EconomyValue,
  LeaderboardPeriod,
} from '@editor/platform/economyRecords';
import { t } from '@foundation/i18n';
import { nativeCoinAddress } from '@runtime/wallets/nativeCoin';
import { formatTokenUnits, formatWholeNumber, multiplyWholeNumbers, sumWholeNumbers } from './amounts';
import { valueNameInText } from './nameKeys';

/** What a value can be paid in. */
export interface EconomyAsset {
  /**
   * Compared as an exact string with a value's token, so both must be written the same way.
   */
  address: string;
  symbol: string;
  /**
   * How many digits of a unit amount stand after the point: with 9, "500000000" units are 0.5.
   */
  decimals: number;
  what: 'coin' | 'game-token';
}

/**
 * The network's own coin comes first, followed by the game's token when its symbol and decimals
 * are known. Without a config the list is empty, so no value finds its asset.
 */
export function getEconomyAssets(config: GameChainConfig | null): EconomyAsset[] {
  if (!config) return [];
  const { symbol, decimals } = config.network.nativeCurrency;
  const coin: EconomyAsset = { address: nativeCoinAddress, symbol, decimals, what: 'coin' };
  const { token } = config;
  // The type is checked rather than the truth of the number, because a token with 0 decimals is
  // valid.
  return token?.symbol && typeof token.decimals === 'number'
    ? [coin, { address: token.address, symbol: token.symbol, decimals: token.decimals, what: 'game-token' }]
    : [coin];
}

/**
 * An undefined address matches nothing, so a value without a token gets undefined, which callers
 * must handle.
 */
export const findAsset = (
  assets: readonly EconomyAsset[],
  address: string | undefined,
): EconomyAsset | undefined => assets.find((asset) => asset.address === address);

/**
 * Keeps amounts short in running text. Pass the token's own decimals where each digit counts,
 * since further digits are cut: 1999999999 units at 9 decimals read 1.99999999.
 */
const shownFractionDigits = 8;
export const formatAssetUnits = (
  units: string,
  { decimals, symbol }: Pick<EconomyAsset, 'decimals' | 'symbol'>,
  maxFractionDigits = shownFractionDigits,
): string => `${formatTokenUnits(units, decimals, maxFractionDigits)} ${symbol}`;

/**
 * Tells apart three states: kept in the game, withdrawable but without a usable asset or rate, and
 * withdrawable at a known rate.
 */
export function describeValueWithdrawal(value: EconomyValue, asset: EconomyAsset | undefined): string {
  if (!value.claimable) return t('Stays in the game: players cannot withdraw it.');
  if (!asset || !value.unitsPerPoint)
    return t('Players can withdraw it, in a token that this game no longer has. Choose another one.');
  const rate = formatAssetUnits(value.unitsPerPoint, asset);
  // This limit counts points, not token units, so it is formatted as a whole number without
  // decimals.
  return value.maxPointsPerVoucher
    ? t('Players can withdraw it: each one pays {rate}, at most {limit} in one withdrawal.', {
        rate,
        limit: formatWholeNumber(value.maxPointsPerVoucher),
      })
    : t('Players can withdraw it: each one pays {rate}.', { rate });
}

/** What so many points are worth; empty when they can't be withdrawn. */
export function describeWorth(points: string, value: EconomyValue, assets: readonly EconomyAsset[]): string {
  const asset = findAsset(assets, value.token);
  // 120 points at 1000000 units each make 120000000 units, which is 0.12 for an asset with 9
  // decimals. The product is made from strings to stay exact.
  return value.claimable && asset && value.unitsPerPoint
    ? t('worth {amount}', {
        amount: formatAssetUnits(multiplyWholeNumbers(points, value.unitsPerPoint), asset),
      })
    : '';
}

/**
 * Picks the largest unit that divides the time without a remainder, so nothing is rounded: 7200
 * becomes 2 hours, but 90 stays 90 seconds.
 */
function describeDuration(seconds: number): string {
  // The first condition keeps 0 out, since 0 has no remainder with any unit and would otherwise
  // read as 0 days.
  const isWhole = (unit: number) => seconds >= unit && seconds % unit === 0;
  // Must be tried before hours: 86400 is also 24 whole hours.
  if (isWhole(86_400)) return t('{count, plural, one {# day} other {# days}}', { count: seconds / 86_400 });
  if (isWhole(3600)) return t('{count, plural, one {# hour} other {# hours}}', { count: seconds / 3600 });
  if (isWhole(60)) return t('{count, plural, one {# minute} other {# minutes}}', { count: seconds / 60 });
  return t('{count, plural, one {# second} other {# seconds}}', { count: seconds });
}

/**
 * Drops false, null and empty strings, so callers can write a condition in place of a part without
 * leaving a stray separator.
 */
const joinParts = (parts: readonly (string | false | null)[]): string => parts.filter(Boolean).join(' · ');
const formatPoints = (amount: string, currency: string): string =>
  `${formatWholeNumber(amount)} ${valueNameInText(currency)}`;

/**
 * "No limit" appears only when the other three conditions are all absent. The cap is compared with
 * null, so a cap of "0" would still be told.
 */
export const describeReward = (reward: EconomyReward): string =>
  joinParts([
    formatPoints(reward.amount, reward.currency),
    reward.once && t('once per player'),
    reward.dailyCap !== null && t('up to {cap} a day', { cap: formatWholeNumber(reward.dailyCap) }),
    reward.cooldownSeconds > 0 &&
      t('{duration} between two', { duration: describeDuration(reward.cooldownSeconds) }),
    !reward.once && reward.dailyCap === null && reward.cooldownSeconds === 0 && t('no limit'),
  ]);

export function describeDailyReward({ currency, amounts, afterLast }: EconomyDailyReward): string {
  const name = valueNameInText(currency);
  // The default covers an empty list, which then reads as 0 every day instead of failing.
  const [first = '0', ...others] = amounts.map(formatWholeNumber);
  if (others.length === 0) return t('{amount} {name} every day', { amount: first, name });
  const values = { amounts: [first, ...others].join(', '), name, last: others.at(-1) };
  // For 10, 50, 20 the first text begins again with 10 after the third day; the second goes on
  // with 20, the last amount.
  return afterLast === 'restart'
    ? t('{amounts} {name} on days in a row, then again from day 1', values)
    : t('{amounts} {name} on days in a row, then {last} every day', values);
}

/**
 * A target of 3 with 7 gold coins a day reads: 3 × "done" · gives 7 gold coins · again every day.
 */
export const describeQuest = ({ event, target, currency, amount, repeat }: EconomyQuest): string =>
  joinParts([
    t('{target} × "{event}"', { target: formatWholeNumber(target), event }),
    t('gives {points}', { points: formatPoints(amount, currency) }),
    repeat === 'daily' ? t('again every day') : t('once per player'),
  ]);

function formatPlace(place: number): string {
  // Looks at the last two digits, so 111, 112 and 113 take "th" as well, while 121 becomes 121st.
  const isTeen = place % 100 >= 11 && place % 100 <= 13;
  // An ending of 0 finds the empty string and 4 to 9 find undefined; both are falsy and fall
  // through to "th".
  return `${place}${(!isTeen && ['', 'st', 'nd', 'rd'][place % 10]) || 'th'}`;
}

/**
 * The first text opens the line, the second follows the prize total. Any period other than weekly
 * and all_time is told as daily.
 */
function getPeriodPhrases(period: LeaderboardPeriod): [start: string, perPeriod: string] {
  if (period === 'weekly') return [t('Starts again every week'), t('a week')];
  if (period === 'all_time') return [t('Never starts again'), t('for all time')];
  return [t('Starts again every day'), t('a day')];
}

/**
 * Leaves out the board's key because no text uses it. Prizes are told only when there is both a
 * prize and a currency to pay it in.
 */
export function describeLeaderboard(board: Omit<EconomyLeaderboard, 'board'>): string {
  const { period, prizes, prizeCurrency } = board;
  const [start, perPeriod] = getPeriodPhrases(period);
  // Places come from the order of the array: index 0 is first place.
  const prizeList = prizes
    .map((prize, index) => `${formatPlace(index + 1)} ${formatWholeNumber(prize)}`)
    .join(' · ');
  return joinParts([
    start,
    board.higherIsBetter ? t('the highest score wins') : t('the lowest score wins'),
    prizes.length > 0 && prizeCurrency
      ? t('prizes: {prizeList} {name} ({total} {perPeriod} in all)', {
          prizeList,
          name: valueNameInText(prizeCurrency),
          total: formatWholeNumber(sumWholeNumbers(prizes)),
          perPeriod,
        })
      : t('no prizes'),
  ]);
}

/**
 * The empty fallbacks only fill the placeholders of the leaderboard text. A kind that matches none
 * of the three checks is called a list.
 */
function describeRecipients({ kind, board = '', top }: AirdropRecord['target']): string {
  if (kind === 'leaderboard') return t('the top {top} of "{board}"', { top: top ?? '', board });
  if (kind === 'players') return t('everyone who played');
  return kind === 'holders' ? t('players holding the token') : t('a list');
}

export function describeAirdrop(airdrop: AirdropRecord): string {
  // Renamed to count because the text below uses "recipients" for who they are, not how many.
  const { createdAt, currency, amount, recipients: count, target, note } = airdrop;
  const given = t('{points} to {count, plural, one {# player} other {# players}} ({recipients})', {
    points: formatPoints(amount, currency),
    count,
    recipients: describeRecipients(target),
  });
  // The first ten characters are the day of an ISO timestamp. A missing note becomes null, since
  // joinParts accepts null but not undefined.
  return joinParts([createdAt.slice(0, 10), given, note ?? null]);
}
