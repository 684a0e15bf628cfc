/** Returns a URL that the page can fetch, or null if the file is missing. */
export type FileProvider = (path: string) => Promise<string | null>;

let provider: FileProvider | null = null;
const provided = new Map<string, string>();

/** For pages that can't fetch the game's files by their paths. */
export function setFileProvider(newProvider: FileProvider): void {
  provider = newProvider;
}

export async function findFileUrl(path: string): Promise<string> {
  if (!provider) return path;
  const url = await provider(path);
  if (url === null) throw new Error('the file is missing');
  const older = provided.get(path);
  if (older && older !== url) URL.revokeObjectURL(older);
  provided.set(path, url);
  return url;
}

/** The URL of a file that was loaded before, else its path. */
export const getKnownFileUrl = (path: string): string => provided.get(path) ?? path;
