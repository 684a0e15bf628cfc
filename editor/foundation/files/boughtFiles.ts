/**
 * The files of the assets that were installed since the start of the page, with the token that opens all that the user has
 * bought. Projects get the URLs without it: they are saved, shared and shown to models. The token isn't added to other
 * URLs of the same host, since whoever makes a project can name any.
 */
const openUrls = new Map<string, string>();

/** In place of the token that the URL may have already, which expires. */
export function addTokenToUrl(url: string, token: string): string {
  const result = new URL(url);
  result.searchParams.set('token', token);
  return result.href;
}

export const openBoughtFile = (url: string, token: string): void =>
  void openUrls.set(url, addTokenToUrl(url, token));
export const isBoughtFile = (url: string): boolean => openUrls.has(url);

/** The URL to load the file from. It may be kept nowhere. */
export const getOpenUrl = (url: string): string => openUrls.get(url) ?? url;

export const forgetBoughtFiles = (): void => openUrls.clear();

const storageKey = 'vn-bought-files';

/** The URLs of those that are on their way into a project's storage. An upload may fail, or end with the page. */
export function getWaitingBoughtFiles(): Set<string> {
  try {
    return new Set<string>(JSON.parse(localStorage.getItem(storageKey) ?? '[]'));
  } catch (error) {
    console.warn('The list of bought files can not be read:', error);
    return new Set();
  }
}

export function setWaitingBoughtFiles(urls: ReadonlySet<string>): void {
  try {
    localStorage.setItem(storageKey, JSON.stringify([...urls]));
  } catch (error) {
    console.warn('The list of bought files can not be stored:', error);
  }
}
