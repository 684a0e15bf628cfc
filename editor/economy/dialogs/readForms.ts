/**
 * What is in the fields of the economy's dialogs: what is wrong with it, in the user's words, and what would be saved. A
 * field without a problem has `false`, and the body is null while something is missing or wrong.
 */
import type {
  EconomyLeaderboard,
  EconomyQuest,
  EconomyReward,
  EconomyValue,
  LeaderboardBody,
  QuestBody,
  RewardBody,
  ValueBody,
} from '@editor/platform/economyRecords';
import { isNameKey } from '@editor/platform/platformNames';
import { t } from '@foundation/i18n';
import { compareWholeNumbers, parseTokenAmount, parseWholeNumber, parseWholeNumberList } from '../amounts';
import { type EconomyAsset, findAsset } from '../economyTexts';
import { getNameRule, toNameKey } from '../nameKeys';

/** In characters: what players read of quests and leaderboards. */
export const longestTitle = 60;

const isEmpty = (text: string) => text.trim() === '';
/**
 * An empty required field shows no problem, so a fresh form is not full of errors. The missing
 * number still keeps the body null.
 */
const getNumberProblem = (text: string): string | false =>
  !isEmpty(text) && !parseWholeNumber(text) && t('Write a whole number above zero.');
const getOptionalNumberProblem = (text: string): string | false =>
  !isEmpty(text) && !parseWholeNumber(text) && t('Write a whole number above zero, or leave it empty.');

export interface ValueForm {
  claimable: boolean;
  token: string;
  rate: string;
  limit: string;
}
/**
 * Leaves the problems and the body separate: an empty rate has no problem to show, yet gives no
 * body for a claimable value.
 */
export function readValueForm(form: ValueForm, assets: readonly EconomyAsset[]) {
  const asset = findAsset(assets, form.token);
  // The decimals come from the chosen asset, so the same text gives other units for another token.
  // With two decimals 0.05 is 5 units and 0.005 is refused.
  const unitsPerPoint = asset ? parseTokenAmount(form.rate, asset.decimals) : null;
  const rateProblem =
    !isEmpty(form.rate) &&
    !unitsPerPoint &&
    (asset
      ? t('Write a number above zero with at most {decimals} decimals.', { decimals: asset.decimals })
      : t('Choose what it is paid in.'));
  const limitProblem = getOptionalNumberProblem(form.limit);
  const getBody = (): ValueBody | null => {
    // Comes first so that text left in the hidden rate and limit fields cannot block saving or end
    // up in the body.
    if (!form.claimable) return { claimable: false };
    if (!asset || !unitsPerPoint || limitProblem) return null;
    // Null here can only mean an empty field, because a wrong limit has already returned above.
    const maxPointsPerVoucher = parseWholeNumber(form.limit);
    return { claimable: true, token: asset.address, unitsPerPoint, maxPointsPerVoucher };
  };
  return { asset, rateProblem, limitProblem, body: getBody() };
}

export interface RewardForm extends Pick<EconomyReward, 'currency' | 'once' | 'active'> {
  amount: string;
  cap: string;
  cooldown: string;
}

/** 30 days. */
const longestCooldown = 2_592_000;

/** In seconds; null when the text is none. */
function parseCooldown(text: string): number | null {
  if (isEmpty(text)) return 0;
  // Anything but one to seven digits becomes NaN, and NaN fails the comparison below, so the
  // result is null rather than a wrong number.
  const seconds = /^\d{1,7}$/.test(text.trim()) ? Number(text) : Number.NaN;
  return seconds <= longestCooldown ? seconds : null;
}

export function readRewardForm(form: RewardForm, values: readonly EconomyValue[]) {
  const { currency, once, active } = form;
  const amount = parseWholeNumber(form.amount);
  const dailyCap = parseWholeNumber(form.cap);
  const cooldownSeconds = parseCooldown(form.cooldown);
  // Both numbers stay text, because they may exceed what a Number holds exactly. A cap of 4 with
  // an amount of 5 is refused, since not even one reward would fit; equal numbers pass.
  const isSmallerThanOne = dailyCap && amount && compareWholeNumbers(dailyCap, amount) < 0;
  const capProblem = isSmallerThanOne
    ? t('The daily limit is smaller than one reward.')
    : getOptionalNumberProblem(form.cap);

  // A currency missing from the values counts as not withdrawable.
  const isWithdrawable = values.some((value) => value.currency === currency && value.claimable);
  // Who waits long enough gets everything, so a cooldown is no limit.
  const needsLimit = isWithdrawable && active && !once && (!dailyCap || capProblem !== false);
  // The currency is an empty string while there is no value to choose, which also prevents saving.
  const isValid = currency && !capProblem && !needsLimit;
  // The cooldown is compared with null because 0 is valid and means no waiting; a plain truth test
  // would refuse it.
  const body: RewardBody | null =
    isValid && amount && cooldownSeconds !== null
      ? { currency, amount, dailyCap, cooldownSeconds, once, active }
      : null;
  return {
    amountProblem: getNumberProblem(form.amount),
    capProblem,
    cooldownProblem:
      cooldownSeconds === null && t('Write a whole number of seconds, at most 30 days (2592000).'),
    isWithdrawable,
    needsLimit,
    body,
  };
}

export interface QuestForm extends Pick<EconomyQuest, 'title' | 'event' | 'currency' | 'repeat' | 'active'> {
  target: string;
  amount: string;
}

const highestTarget = 1_000_000_000;

export function readQuestForm(form: QuestForm) {
  // The event is saved as its key, so Lap done is stored as lap_done. It is returned as well, even
  // when the body is null.
  const event = toNameKey(form.event);
  const title = form.title.trim().slice(0, longestTitle);
  // Text that is no whole number becomes 0, which fails the check below. Converting to Number is
  // exact up to the highest target of one billion.
  const target = Number(parseWholeNumber(form.target) ?? 0);
  const isTargetValid = target > 0 && target <= highestTarget;
  const amount = parseWholeNumber(form.amount);
  // The spread comes first so that the cleaned title, event, target and amount replace the raw
  // texts of the form.
  const body: QuestBody | null =
    title && isNameKey(event) && isTargetValid && amount && form.currency
      ? { ...form, title, event, target, amount }
      : null;
  return {
    event,
    eventProblem: !isEmpty(form.event) && !isNameKey(event) && getNameRule(),
    targetProblem: !isEmpty(form.target) && !isTargetValid && t('Write a whole number above zero.'),
    amountProblem: getNumberProblem(form.amount),
    body,
  };
}

export interface LeaderboardForm extends Pick<EconomyLeaderboard, 'title' | 'period' | 'active'> {
  order: 'higher' | 'lower';
  maxScore: string;
  prizes: string;
  currency: string;
}

/**
 * The message in getPrizesProblem repeats this number as text, so change both together.
 */
const mostPlaces = 20;

export function readLeaderboardForm(form: LeaderboardForm) {
  const { period, currency, active } = form;
  const title = form.title.trim().slice(0, longestTitle);
  // Null means no highest score, while NaN marks unreadable text. NaN fails the comparison below,
  // as does 9007199254740992, which is one above the largest safe integer.
  const maxScore = isEmpty(form.maxScore) ? null : Number(parseWholeNumber(form.maxScore) ?? Number.NaN);
  const isScoreValid = maxScore === null || maxScore <= Number.MAX_SAFE_INTEGER;

  const hasPrizes = !isEmpty(form.prizes);
  // An empty field gives an empty list, but a malformed one such as "5," gives null. The two must
  // stay apart: the first can be saved, the second cannot.
  const prizes = hasPrizes ? parseWholeNumberList(form.prizes, mostPlaces) : [];
  // The order decides which message is shown when several apply: unreadable numbers first, then
  // the endless period, then the missing currency.
  const getPrizesProblem = () => {
    if (!hasPrizes) return false;
    if (!prizes) return t('Write whole numbers above zero, separated by commas (at most 20 places).');
    if (period === 'all_time')
      return t('A leaderboard that never ends cannot give prizes. Make it daily or weekly.');
    return !currency && t('Add a value first: prizes are given in a value.');
  };
  const prizesProblem = getPrizesProblem();
  /** The line about the board is already shown while its title is missing. */
  const board: LeaderboardBody | null =
    prizes && !prizesProblem
      ? {
          title,
          period,
          higherIsBetter: form.order !== 'lower',
          maxScore: isScoreValid ? maxScore : null,
          prizeCurrency: hasPrizes ? currency : null,
          prizes,
          active,
        }
      : null;
  // A wrong score becomes null in the board, so the board remains available while the score is
  // corrected. The body is stricter and also requires a title and a valid score.
  return {
    hasPrizes,
    scoreProblem: !isScoreValid && t('Write a whole number above zero, or leave it empty.'),
    prizesProblem,
    board,
    body: title && isScoreValid ? board : null,
  };
}
