/**
 * Whether the editor itself puts the file into games. Projects can name any URL, and a site can have more than the editor,
 * also below its folder: of its files, only these are fetched with the user's cookies.
 */
export const isFileOfEditor = (url: string): boolean =>
  ['VNRT/', 'templates/'].some((folder) =>
    new URL(url, window.location.href).href.startsWith(new URL(folder, window.location.href).href),
  );
