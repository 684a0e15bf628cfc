/** The forms of the dialogs that edit a leaderboard's settings: numbers are kept as they are typed. */
import type {
  Leaderboard,
  LeaderboardChanges,
  LeaderboardCustomizationSettings,
  LeaderboardTheme,
} from '@editor/services/play';
import { colorStringToRgbString, rgbStringToHexString } from '@foundation/colors';
import { t } from '@foundation/i18n';
import { getTimeFormatLabel, leaderboardTimeFormats } from './scores';

export const displayedEntries = { min: 1, max: 50 };
/**
 * The same range to which formatScore clamps; change both together.
 */
export const precisions = { min: -3, max: 3 };
export const customCssMaxLength = 20_000;

const defaultTheme: LeaderboardTheme = {
  backgroundColor: '#d0d1ff',
  textColor: '#000000',
  highlightBackgroundColor: '#5763dd',
  highlightTextColor: '#ffffff',
};

/**
 * Serves both directions: colours become "R;G;B" when a form is made, and hexadecimal again when
 * it is read.
 */
const mapTheme = (theme: LeaderboardTheme, change: (color: string) => string): LeaderboardTheme => ({
  backgroundColor: change(theme.backgroundColor),
  textColor: change(theme.textColor),
  highlightBackgroundColor: change(theme.highlightBackgroundColor),
  highlightTextColor: change(theme.highlightTextColor),
});

/** Written "R;G;B", as colour fields have them. */
const getLeaderboardThemeColors = (
  settings: LeaderboardCustomizationSettings | null | undefined,
): LeaderboardTheme => mapTheme({ ...defaultTheme, ...settings?.theme }, colorStringToRgbString);

/** Undefined for what isn't a number, as nothing. */
export function readNumber(text: string): number | undefined {
  // Number turns blank text into 0, which is why blank text is tested apart. "Infinity" gets
  // through as a number, so callers have to refuse it by a check of their own.
  const number = Number(text);
  return text.trim() === '' || Number.isNaN(number) ? undefined : number;
}

/** A form that can't be saved yet says which field is wrong. */
export type ReadForm<Form, Result> = { result: Result } | { field: keyof Form; errorText: string };

/**
 * Holds the fields of both displays at once, so that switching between custom and time loses
 * nothing that was typed. Only those of the chosen display reach the saved formatting.
 */
export interface AppearanceForm {
  displayedEntriesNumber: string;
  scoreTitle: string;
  display: 'custom' | 'time';
  prefix: string;
  suffix: string;
  precision: string;
  timeFormat: string;
  theme: LeaderboardTheme;
  useCustomCss: boolean;
  customCss: string;
}

/**
 * Makes a complete form even from no settings at all. Each field that the settings can't fill gets
 * a default, so the dialog doesn't have to deal with missing values.
 */
export function makeAppearanceForm(
  settings: LeaderboardCustomizationSettings | null | undefined,
): AppearanceForm {
  const formatting = settings?.scoreFormatting;
  // A time format has no prefix, suffix or precision: the custom fields then start out empty and
  // with 0 decimals.
  const custom = formatting?.type === 'custom' ? formatting : { prefix: '', suffix: '', precision: 0 };
  // A stored number of 0 entries also becomes 20. The default title stands in only when there are
  // no settings; an empty stored title stays empty, and readAppearanceForm refuses it until one is
  // typed.
  return {
    displayedEntriesNumber: String(settings?.defaultDisplayedEntriesNumber || 20),
    scoreTitle: settings ? settings.scoreTitle : t('Score'),
    display: formatting?.type ?? 'custom',
    prefix: custom.prefix,
    suffix: custom.suffix,
    precision: String(custom.precision),
    timeFormat: formatting?.type === 'time' ? getTimeFormatLabel(formatting) : 'SS.ms',
    theme: getLeaderboardThemeColors(settings),
    useCustomCss: settings?.useCustomCss ?? false,
    customCss: settings?.customCss ?? '',
  };
}

/**
 * Also works on a form that hasn't been checked: a precision that can't be read, such as "-",
 * counts as 0. The time format must be a label in leaderboardTimeFormats, as there is no fallback
 * for another one.
 */
export const getScoreFormatting = (
  form: Pick<AppearanceForm, 'display' | 'prefix' | 'suffix' | 'precision' | 'timeFormat'>,
): LeaderboardCustomizationSettings['scoreFormatting'] =>
  form.display === 'time'
    ? { type: 'time', ...leaderboardTimeFormats[form.timeFormat]! }
    : {
        type: 'custom',
        prefix: form.prefix,
        suffix: form.suffix,
        precision: readNumber(form.precision) ?? 0,
      };

/**
 * Stops at the first wrong field, so the user is told of one error at a time.
 */
export function readAppearanceForm(
  form: AppearanceForm,
): ReadForm<AppearanceForm, LeaderboardCustomizationSettings> {
  if (!form.scoreTitle) return { field: 'scoreTitle', errorText: t('Title cannot be empty.') };
  const defaultDisplayedEntriesNumber = readNumber(form.displayedEntriesNumber);
  if (!Number.isInteger(defaultDisplayedEntriesNumber))
    return {
      field: 'displayedEntriesNumber',
      errorText: t(
        'The number of displayed entries must be a whole value between {displayedEntriesMinNumber} and {displayedEntriesMaxNumber}',
        {
          displayedEntriesMinNumber: displayedEntries.min,
          displayedEntriesMaxNumber: displayedEntries.max,
        },
      ),
    };
  // Checked for the custom display only: with a time format the precision isn't saved, and an
  // error in it would block the form for nothing.
  if (form.display === 'custom' && !Number.isInteger(readNumber(form.precision)))
    return {
      field: 'precision',
      errorText: t(
        'The number of decimal places must be a whole value between {precisionMinValue} and {precisionMaxValue}',
        { precisionMinValue: precisions.min, precisionMaxValue: precisions.max },
      ),
    };
  return {
    result: {
      defaultDisplayedEntriesNumber,
      scoreTitle: form.scoreTitle,
      scoreFormatting: getScoreFormatting(form),
      theme: mapTheme(form.theme, rgbStringToHexString),
      useCustomCss: form.useCustomCss,
      customCss: form.customCss,
    },
  };
}

/**
 * The checkbox is kept apart from the limit's text, so that unchecking it doesn't erase what was
 * typed.
 */
export interface OptionsForm {
  sort: Leaderboard['sort'];
  isLimited: boolean;
  limit: string;
  autoPlayerNamePrefix: string;
  ignoreCustomPlayerNames: boolean;
  disableLoginInLeaderboard: boolean;
}

/**
 * Tests the type rather than the truth of the limit, since a limit of 0 counts as one. Without a
 * limit, the field offers "0" once the box is checked.
 */
export const makeOptionsForm = (leaderboard: Leaderboard): OptionsForm => ({
  sort: leaderboard.sort || 'ASC',
  isLimited: typeof leaderboard.extremeAllowedScore === 'number',
  limit: String(leaderboard.extremeAllowedScore ?? 0),
  autoPlayerNamePrefix: leaderboard.autoPlayerNamePrefix ?? '',
  ignoreCustomPlayerNames: leaderboard.ignoreCustomPlayerNames ?? false,
  disableLoginInLeaderboard: leaderboard.disableLoginInLeaderboard ?? false,
});

/**
 * Beyond these bounds, neighbouring whole numbers can no longer be told apart.
 */
const extremeAllowedScoreMax = Number.MAX_SAFE_INTEGER;
const extremeAllowedScoreMin = Number.MIN_SAFE_INTEGER;

/**
 * Returns null for a limit that can be saved. Fractions such as 1.5 pass, and the two infinities
 * fail the comparisons with the bounds.
 */
function getLimitError(limit: number | undefined): string | null {
  if (limit === undefined)
    return t(
      'Limit cannot be empty, uncheck or fill a value between {extremeAllowedScoreMin} and {extremeAllowedScoreMax}.',
      {
        extremeAllowedScoreMin: String(extremeAllowedScoreMin),
        extremeAllowedScoreMax: String(extremeAllowedScoreMax),
      },
    );
  if (limit > extremeAllowedScoreMax)
    return t('Extreme score must be lower than {extremeAllowedScoreMax}.', {
      extremeAllowedScoreMax: String(extremeAllowedScoreMax),
    });
  if (limit < extremeAllowedScoreMin)
    return t('Extreme score must be equal or higher than {extremeAllowedScoreMin}.', {
      extremeAllowedScoreMin: String(extremeAllowedScoreMin),
    });
  return null;
}

/**
 * The rest pattern keeps isLimited and limit out of the changes; the other fields go to the
 * service under the names that they have in the form.
 */
export function readOptionsForm({
  isLimited,
  limit,
  ...form
}: OptionsForm): ReadForm<OptionsForm, LeaderboardChanges> {
  // Null and undefined differ here: null means no limit and is sent as such, while undefined is a
  // text that can't be read and leads to an error. With the box unchecked, even "abc" gives null,
  // because the text isn't read.
  const extremeAllowedScore = isLimited ? readNumber(limit) : null;
  const errorText = extremeAllowedScore === null ? null : getLimitError(extremeAllowedScore);
  return errorText ? { field: 'limit', errorText } : { result: { ...form, extremeAllowedScore } };
}
