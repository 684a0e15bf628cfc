/** The names by which a game's events know its values, rewards, quests and leaderboards. */

import { normalizeForSearch } from '@core/tables/textSearch';
import { isNameKey } from '@editor/platform/platformNames';
import { t } from '@foundation/i18n';

const maxLength = 32;

/** "Level done" becomes "level_done". Every letter leaves something, or titles in other scripts would have no name. */
export const toNameKey = (name: string): string =>
  normalizeForSearch(name.trim())
    .replace(/[\s_]+/g, '_')
    .replace(/[^a-z0-9_]/gu, (character) =>
      /[\p{L}\p{N}]/u.test(character) ? `u${character.codePointAt(0)!.toString(16)}` : '',
    )
    .slice(0, maxLength)
    .replace(/_+$/, '');

export const getNameRule = (): string =>
  t(
    'A name starts with a letter from A to Z, and has only letters, digits and "_": at most {maxLength} characters.',
    { maxLength },
  );

/** What is wrong with the name of something new, in the words of the form. */
export const getNameProblem = (
  name: string,
  takenKeys: readonly string[],
  takenMessage: string,
): string | undefined => {
  if (!name.trim()) return undefined;
  const key = toNameKey(name);
  if (!isNameKey(key)) return getNameRule();
  return takenKeys.includes(key) ? takenMessage : undefined;
};

/** "gold_coins" is shown as "Gold coins". */
export function valueDisplayName(key: string): string {
  const words = key.replace(/_+/g, ' ').trim();
  return words.charAt(0).toUpperCase() + words.slice(1);
}
/** In the middle of a sentence. */
export const valueNameInText = (key: string): string => valueDisplayName(key).toLowerCase();
