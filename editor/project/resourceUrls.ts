/** Resources name their files by paths or by URLs. URLs are compared as they are written. */
const startsWithOneOf = (path: string, beginnings: string[]): boolean =>
  beginnings.some((beginning) => path.startsWith(beginning));

/** Whether other programs can fetch it, too. */
export const isFetchableUrl = (path: string): boolean =>
  startsWithOneOf(path, ['http://', 'https://', 'ftp://']);

/** A file that only this page has, until the page closes. */
export const isBlobURL = (path: string): boolean => path.startsWith('blob:');

export const isURL = (path: string): boolean =>
  isFetchableUrl(path) || isBlobURL(path) || path.startsWith('data:');
