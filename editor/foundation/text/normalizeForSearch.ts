/** Lower case without accents, for comparisons. */
export const normalizeForSearch = (text: string): string =>
  // Most names are plain ASCII, and searches go through thousands of them for each key.
  (/^[ -~]*$/.test(text) ? text : text.normalize('NFD').replace(/[\u0300-\u036f]/g, '')).toLowerCase();
