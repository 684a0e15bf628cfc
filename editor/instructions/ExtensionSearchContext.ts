import { createContext } from 'react';

/** Opens the extension store on a search. Resolves when it closes, after what was installed has been loaded. */
export type SearchExtensions = (searchText: string) => Promise<void>;

/** Provided by the app root when there is a store. Without it, the instruction editor doesn't offer the search. */
export const ExtensionSearchContext = createContext<SearchExtensions | null>(null);
