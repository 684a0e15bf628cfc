import { normalizeForSearch } from '../text/normalizeForSearch';
import { sanitizeFileName } from './fileNames';

/** In letters: some systems count bytes, of which a letter takes up to three, and end at 255. */
const longestSlug = 80;

/** A short name for a file, that every system takes, and that doesn't depend on upper and lower case. */
export function slugify(text: string): string {
  const words = normalizeForSearch(text)
    .normalize('NFC')
    .replace(/[^\p{L}\p{M}\p{N}]+/gu, '-')
    .slice(0, longestSlug)
    .replace(/^-+|-+$/g, '');
  return sanitizeFileName(words || 'unnamed');
}
