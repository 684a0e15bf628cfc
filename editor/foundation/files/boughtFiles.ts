/**
 * The files of the assets that were installed since the start of the page, with the token that opens all that the user has
 * bought. Projects get the URLs without it: they are saved, shared and shown to models. The token isn't added to other
 * URLs of the same host, since whoever makes a project can name any.
 */
const openUrls = new Map<string, string>();

export const setBoughtFileUrl = (url: string, openUrl: string): void => void openUrls.set(url, openUrl);
export const isBoughtFile = (url: string): boolean => openUrls.has(url);

/** The URL to load the file from. It may be kept nowhere. */
export const getOpenUrl = (url: string): string => openUrls.get(url) ?? url;

export const forgetBoughtFiles = (): void => openUrls.clear();
