import { reportError } from '../reportError';
import { makeStorage } from '../sandbox/makeStorage';

let substitute: Storage | null = null;

/** Browsers deny it to sandboxed frames and where site data is blocked: what is saved there lasts as long as the page. */
export function getLocalStorage(): Storage {
  try {
    return localStorage;
  } catch (error) {
    reportError('This page can store nothing: what the game saves is lost when it is closed.', error);
    substitute ??= makeStorage(new Map(), () => {});
    return substitute;
  }
}
