/** Lower case without accents, as searches compare texts. */
export const normalizeForSearch = (text: string): string =>
  // Most names are plain ASCII, and searches go through thousands of them for each key.
  (/^[ -~]*$/.test(text) ? text : text.normalize('NFD').replace(/[\u0300-\u036f]/g, '')).toLowerCase();

/** Latin, Greek and Cyrillic letters. */
const lettersWithAccents = [
  [0xc0, 0x24f],
  [0x370, 0x45f],
  [0x1e00, 0x1fff],
] as const;
let variantsByLetter: Map<string, string> | undefined;

/** By each letter without an accent: that, and those that have one. */
function getVariants(): Map<string, string> {
  if (variantsByLetter) return variantsByLetter;
  variantsByLetter = new Map();
  for (const [first, last] of lettersWithAccents)
    for (let code = first; code <= last; code++) {
      const letter = String.fromCharCode(code);
      const plain = normalizeForSearch(letter);
      if (plain.length === 1 && plain !== letter.toLowerCase())
        variantsByLetter.set(plain, (variantsByLetter.get(plain) ?? plain) + letter);
    }
  return variantsByLetter;
}

const escape = (text: string): string => text.replace(/[\\^$.*+?()[\]{}|/]/g, '\\$&');

const matchAnyAccent = (text: string): string =>
  Array.from(normalizeForSearch(text).normalize('NFC'), (letter) => {
    const variants = getVariants().get(letter);
    return variants ? `[${variants}][\\u0300-\\u036f]*` : escape(letter);
  }).join('');

/**
 * What users search for matches literally, but whatever its case and its accents, unless they want the case to match.
 * Searches in events, trees and lists use this pattern, and so does what highlights their matches. Replacing goes by the
 * accents, too: with others, it is often another word.
 */
export const makeSearchPattern = (searched: string, matchCase = false, matchAccents = matchCase): RegExp =>
  new RegExp(matchAccents ? escape(searched) : matchAnyAccent(searched), matchCase ? 'gu' : 'giu');

/** Returns the function that tells whether a text contains what is searched for. Every text contains an empty one. */
export function makeTextFinder(searched: string, matchCase?: boolean): (text: string) => boolean {
  const pattern = makeSearchPattern(searched, matchCase);
  return (text) => text.search(pattern) >= 0;
}
