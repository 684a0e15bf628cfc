/*
 * Puts the state of a pool's token into words: one sentence about its balance, limit and pace, and
 * a list of warnings for players' withdrawals. Amounts are strings of whole units and are
 * calculated without floating point, so large ones keep all their digits. Tokens have to pass
 * isReadable first, because the texts need a symbol and decimals. An amount of null was not read,
 * which is kept apart from zero.
 */
import type { EconomyValue, RewardPoolToken } from '@editor/platform/economyRecords';
import { t } from '@foundation/i18n';
import { compareWholeNumbers, formatWholeNumber, multiplyWholeNumbers } from '../amounts';
import { formatAssetUnits } from '../economyTexts';
import { valueDisplayName } from '../nameKeys';

export type ReadablePoolToken = RewardPoolToken & { symbol: string; decimals: number };
/**
 * Checks the type of the decimals and not their truth, since a token with 0 decimals is readable.
 */
export const isReadable = (token: RewardPoolToken): token is ReadablePoolToken =>
  !!token.symbol && typeof token.decimals === 'number';

export const formatPoolAmount = (units: string | null, token: ReadablePoolToken): string =>
  units === null ? t('not read') : formatAssetUnits(units, token);

/** How many days the balance lasts, at the pace of the last seven. Null when nobody can tell. */
function estimatePoolDays(balance: string | null, paidLast7Days: string | null): number | null {
  // A zero must not get through: dividing a BigInt by zero throws.
  if (balance === null || paidLast7Days === null || paidLast7Days === '0') return null;
  // Multiplies first to lose less to rounding down: 1000 units at 300 a week give 7000 / 300 = 23
  // days, while dividing first would give 3 * 7 = 21.
  return Number((BigInt(balance) * 7n) / BigInt(paidLast7Days));
}

export function describePoolToken(token: ReadablePoolToken): string {
  const text = t('Holds {balance}; pays at most {limit} in one withdrawal; paid {paid} in the last 7 days', {
    balance: formatPoolAmount(token.balance, token),
    limit: formatPoolAmount(token.maxPerVoucher, token),
    paid: formatPoolAmount(token.paidLast7Days, token),
  });
  const count = estimatePoolDays(token.balance, token.paidLast7Days);
  // Compared with null so that an estimate of 0 days is still told.
  const pace =
    count !== null &&
    t('(at that pace it lasts about {count, plural, one {# day} other {# days}})', { count });
  return `${pace ? `${text} ${pace}` : text}.`;
}

/** Why players would get less than they expect. */
export function listPoolWarnings(token: ReadablePoolToken, withdrawable: readonly EconomyValue[]): string[] {
  const { symbol, balance, maxPerVoucher: limit } = token;
  const warnings: string[] = [];
  if (balance === '0')
    warnings.push(t('The pool holds no {symbol}: players cannot withdraw until it is filled.', { symbol }));
  if (limit === '0')
    warnings.push(t('The pool pays no {symbol} yet: its limit for one withdrawal is not set.', { symbol }));
  // Without a limit there is nothing to compare, and a limit of zero already has its warning
  // above.
  if (limit === null || limit === '0') return warnings;
  for (const { currency, token: paidIn, unitsPerPoint, maxPointsPerVoucher } of withdrawable) {
    if (paidIn !== token.token || !unitsPerPoint || !maxPointsPerVoucher) continue;
    // The most that one withdrawal can ask for. 500 points at 2000 units each make 1000000 units:
    // a limit of 900000 gives a warning, a limit of exactly 1000000 does not.
    const largest = multiplyWholeNumbers(maxPointsPerVoucher, unitsPerPoint);
    if (compareWholeNumbers(largest, limit) <= 0) continue;
    warnings.push(
      t(
        '{name}: one withdrawal may hold {points} ({largest}), but the pool pays at most {limit} at once. Larger withdrawals will be refused.',
        {
          name: valueDisplayName(currency),
          points: formatWholeNumber(maxPointsPerVoucher),
          // With all digits, or both could look the same.
          largest: formatAssetUnits(largest, token, token.decimals),
          limit: formatAssetUnits(limit, token, token.decimals),
        },
      ),
    );
  }
  return warnings;
}
