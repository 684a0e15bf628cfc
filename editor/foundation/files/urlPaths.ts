/** What would change a path, or is not allowed in the name of a file. */
// biome-ignore lint/suspicious/noControlCharactersInRegex: they are what is looked for.
const unsafeInFileNames = /[/\\?#%*:"<>|\u0000-\u001f]/;
const leadsToAnotherFolder = /^\.{1,2}$/;

/** The decoded string if it is a valid file name, else the string unchanged. */
export function safeDecodeUriComponent(text: string): string {
  if (leadsToAnotherFolder.test(text)) return text.replaceAll('.', '%2E');
  try {
    const decoded = decodeURIComponent(text);
    return unsafeInFileNames.test(decoded) || leadsToAnotherFolder.test(decoded) ? text : decoded;
  } catch {
    return text; // A malformed "%".
  }
}

/** The last part of a URL's path, decoded if that is safe. */
export const getUrlFileName = (url: string): string =>
  safeDecodeUriComponent(
    url
      .replace(/[?#].*/s, '')
      .split('/')
      .at(-1)!,
  );

/** A file that is still to be downloaded. */
export interface UrlFile {
  url: string;
  /** Where it belongs. */
  filePath: string;
}
