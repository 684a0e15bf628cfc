import { normalizeForSearch } from '../text/normalizeForSearch';
import { sanitizeFileName } from './fileNames';

/** A short name for a file, that every system takes, and that doesn't depend on upper and lower case. */
export function slugify(text: string): string {
  const words = normalizeForSearch(text)
    .normalize('NFC')
    .replace(/[^\p{L}\p{M}\p{N}]+/gu, '-')
    .slice(0, 100)
    .replace(/^-+|-+$/g, '');
  return sanitizeFileName(words || 'unnamed');
}
