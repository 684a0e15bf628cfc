import { normalizeForSearch } from '@core/tables/textSearch';
import { sanitizeFileName } from './fileNames';

/** In characters: some file systems limit names to 255 bytes, and a character takes up to three. */
const longestSlug = 80;

/** A short, case-insensitive file name that is valid on every platform. */
export function slugify(text: string): string {
  const words = normalizeForSearch(text)
    .normalize('NFC')
    .replace(/[^\p{L}\p{M}\p{N}]+/gu, '-')
    .slice(0, longestSlug)
    .replace(/^-+|-+$/g, '');
  return sanitizeFileName(words || 'unnamed');
}
