/* Valid identifiers for events, expressions and files: letters, digits and underscores. */

export const isNameSafe = (name: string): boolean => /^[\p{L}_][\p{L}\p{M}\d_]*$/u.test(name);

/** The closest valid identifier to any string. */
export function getSafeName(name: string): string {
  const safe = name.replace(/[^\p{L}\p{M}\d_]/gu, '_');
  if (safe === '') return 'Unnamed';
  return isNameSafe(safe) ? safe : `_${safe}`;
}
