/**
 * What users search for matches literally, and in upper and lower case alike unless they want the case to match. Searches in
 * events, trees and lists use this pattern, and so does what highlights their matches.
 */
export const makeSearchPattern = (searched: string, matchCase = false): RegExp =>
  new RegExp(searched.replace(/[\\^$.*+?()[\]{}|/]/g, '\\$&'), matchCase ? 'gu' : 'giu');

/** Returns the function that tells whether a text contains what is searched for. Every text contains an empty one. */
export function makeTextFinder(searched: string, matchCase?: boolean): (text: string) => boolean {
  const pattern = makeSearchPattern(searched, matchCase);
  return (text) => text.search(pattern) >= 0;
}
