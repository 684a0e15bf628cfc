import { reportError } from '../reportError';

/** A library that starts asynchronously, such as a WebAssembly module. */
export interface Library<Api> {
  /** Set before any scene starts. It stays null if the library failed: the game then goes on without it. */
  readonly api: Api | null;
}

let hasFailed = false;
/** Whether the game goes on without one. */
export const isLibraryMissing = (): boolean => hasFailed;

const libraries = new Map<string, { library: Library<unknown>; loading: Promise<void> }>();

/**
 * Starts a library, and makes scenes wait for it. Call it at the top level of the script that bundles the library:
 * only games that include that script carry it. A script that is reloaded gets the running instance.
 */
export function loadLibrary<Api>(name: string, start: () => Promise<Api>): Library<Api> {
  const known = libraries.get(name);
  if (known) return known.library as Library<Api>;
  const library: { api: Api | null } = { api: null };
  const load = async () => {
    try {
      library.api = await start();
    } catch (error) {
      hasFailed = true;
      reportError(`The library ${name} can't be loaded.`, error);
    }
  };
  libraries.set(name, { library, loading: load() });
  return library;
}

export async function waitForLibraries(): Promise<void> {
  await Promise.all([...libraries.values()].map(({ loading }) => loading));
}
