/**
 * Sanitizes strings for use as file names on every platform: handles forbidden characters, characters with a meaning in
 * URLs, reserved device names and path traversal.
 */
// biome-ignore lint/suspicious/noControlCharactersInRegex: they are what is replaced.
const refusedCharacters = /[?<>\\:*|"&$+=@#^%\u0000-\u001f\u0080-\u009f]/g;
const deviceName = /^(con|prn|aux|nul|com\d|lpt\d)(\.[^/]*)?$/i;
const onlyFullStops = /^\.+$/;
const trailingStopsAndBlanks = /[. ]+$/;

/** Such a name can't be given to a file on every system, whatever its extension. */
export const isDeviceName = (text: string): boolean => deviceName.test(text);

const withoutSpecialNames = (text: string): string =>
  text.replace(onlyFullStops, '_').replace(deviceName, '_').replace(trailingStopsAndBlanks, '_');

export const sanitizeFileName = (text: string): string =>
  withoutSpecialNames(text.replace(refusedCharacters, '_').replaceAll('/', '_'));

/** A relative path, with "/" between its parts. It can't leave the folder that it is resolved in. */
export function sanitizeFilePath(text: string): string {
  const path = text.replaceAll('\\', '/').replace(refusedCharacters, '_').replace(/^\/+/, '');
  const inside = path
    .split('/')
    .map((part) => part.replace(onlyFullStops, '_'))
    .join('/');
  return withoutSpecialNames(inside);
}
