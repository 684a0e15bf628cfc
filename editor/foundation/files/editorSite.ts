/** Projects can name any URL, also those of the site that the web variant is on. */

/** The files of all previews are served under this folder, beside the editor's page. */
export const previewsFolder = 'browser_sw_preview';

/** Where the service worker keeps files that don't come with the editor, for work without a network. */
export const offlineCaches = { resources: 'varnoth-resources-cache-v2', images: 'images-v2' };

const isInFolder = (url: string, folder: string): boolean =>
  // One that is half typed leads nowhere.
  URL.canParse(url, window.location.href) &&
  new URL(url, window.location.href).href.startsWith(new URL(`${folder}/`, window.location.href).href);

/** The code of all projects that are open in this browser. */
export const isFileOfPreview = (url: string): boolean => isInFolder(url, previewsFolder);

/**
 * Whether the editor itself puts the file into games. A site can have more than the editor, also below its folder: of its
 * files, only these are fetched with the user's cookies.
 */
export const isFileOfEditor = (url: string): boolean =>
  ['VNRT', 'templates'].some((folder) => isInFolder(url, folder));
