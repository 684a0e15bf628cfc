/*
 * Sums up in one text how much of a value the creator gives away. Rewards, the daily reward and
 * quests are added up to the most that one player can get, per day and once; leaderboard prizes
 * are listed apart, as they are a total for all winners. Amounts stay whole-number strings
 * throughout and are compared and added with the helpers from amounts. A single reward without a
 * limit replaces the whole summary.
 */
import type { EconomyValue, GameEconomy } from '@editor/platform/economyRecords';
import { t } from '@foundation/i18n';
import { compareWholeNumbers, formatWholeNumber, multiplyWholeNumbers, sumWholeNumbers } from './amounts';
import { describeWorth, type EconomyAsset } from './economyTexts';
import { valueNameInText } from './nameKeys';

const secondsPerDay = 86_400;

/** What one player can get of a value, at most. Null means that there is no limit. */
function getPlayerLimits(
  currency: string,
  { rewards, daily, quests = [] }: GameEconomy,
): { perDay: string; once: string } | null {
  // Amounts that can come back every day are collected here; those given a single time go into the
  // other list. The daily reward counts with its largest amount, so a row of 10, 50, 20 adds 50.
  const perDay: string[] = [];
  const once: string[] = [];
  // The first matching limit decides: once, then the daily cap, then the cooldown. An amount of 5
  // with a cooldown of 3600 seconds fits 86400 / 3600 = 24 times into a day and adds 120. The
  // division rounds up: 50000 seconds gives 1.728, counted as 2. An active reward with none of the
  // three ends the function with null.
  for (const reward of rewards) {
    if (!reward.active || reward.currency !== currency) continue;
    if (reward.once) once.push(reward.amount);
    else if (reward.dailyCap !== null) perDay.push(reward.dailyCap);
    else if (reward.cooldownSeconds > 0)
      perDay.push(
        multiplyWholeNumbers(reward.amount, String(Math.ceil(secondsPerDay / reward.cooldownSeconds))),
      );
    else return null;
  }
  // The best day of the row.
  if (daily?.active && daily.currency === currency)
    perDay.push([...daily.amounts].sort(compareWholeNumbers).at(-1) ?? '0');
  // A daily quest counts toward each day; any other repeat counts as given once.
  for (const quest of quests)
    if (quest.active && quest.currency === currency)
      (quest.repeat === 'daily' ? perDay : once).push(quest.amount);
  return { perDay: sumWholeNumbers(perDay), once: sumWholeNumbers(once) };
}

function describePrizes(currency: string, { leaderboards = [] }: GameEconomy): string {
  // Adds all prizes of the active boards with this period and currency. Boards that are neither
  // daily nor weekly don't enter the text.
  const sumOf = (period: string) =>
    sumWholeNumbers(
      leaderboards
        .filter((board) => board.active && board.period === period && board.prizeCurrency === currency)
        .flatMap(({ prizes }) => prizes),
    );
  const [daily, weekly] = [sumOf('daily'), sumOf('weekly')];
  // A sum of "0" becomes false and is filtered out, so a period without prizes isn't mentioned.
  const parts = [
    daily !== '0' && t('{amount} a day', { amount: formatWholeNumber(daily) }),
    weekly !== '0' && t('{amount} a week', { amount: formatWholeNumber(weekly) }),
  ].filter(Boolean);
  return parts.length > 0 ? t('Leaderboard prizes: {prizes} in all.', { prizes: parts.join(', ') }) : '';
}

/** The summary of a value: what the creator gives away by it. */
export function describeValueLimits(
  value: EconomyValue,
  economy: GameEconomy,
  assets: readonly EconomyAsset[],
): string {
  const name = valueNameInText(value.currency);
  const limits = getPlayerLimits(value.currency, economy);
  if (!limits) return t('No limit: a reward that gives {name} has no daily limit.', { name });
  const prizes = describePrizes(value.currency, economy);
  // The worth is added in brackets only when describeWorth returns a text for these points.
  const withWorth = (text: string, points: string) => {
    const worth = describeWorth(points, value, assets);
    return worth ? `${text} (${worth})` : text;
  };
  const { perDay, once } = limits;
  const parts = [
    perDay !== '0' &&
      withWorth(t('{amount} {name} a day', { amount: formatWholeNumber(perDay), name }), perDay),
    once !== '0' && withWorth(t('{amount} once', { amount: formatWholeNumber(once) }), once),
  ].filter(Boolean);
  // With nothing for a single player, the prizes alone make the summary, if there are any.
  if (parts.length === 0) return prizes || t('Nothing gives {name} yet.', { name });
  const most = t('One player can get at most {parts}.', { parts: parts.join(t(', plus ')) });
  return prizes ? `${most} ${prizes}` : most;
}
