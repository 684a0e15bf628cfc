import { type GamePage, getStorageKey } from '@runtime/engine';
import { askForPlayerName } from './playerauthenticationcomponents';

export interface Player {
  name: string;
  /** Proves who it is. Guests have none. */
  token?: string;
}

const storageKey = () => getStorageKey('player-name');
/** Some pages have no storage, such as many frames: their players are asked each time. */
function tryStorage<Result>(use: () => Result): Result | undefined {
  try {
    return use();
  } catch {
    return undefined;
  }
}

/** The player of this page: whom the editor signed in, or a guest, who is asked for a name once. */
export async function authenticatePlayer({ game, element }: GamePage): Promise<Player | null> {
  const { authenticatedPlayer } = game.options;
  if (authenticatedPlayer) return { name: authenticatedPlayer.username, token: authenticatedPlayer.token };
  const known = tryStorage(() => localStorage.getItem(storageKey()));
  if (known) return { name: known };
  const name = await askForPlayerName(element);
  if (name) tryStorage(() => localStorage.setItem(storageKey(), name));
  return name ? { name } : null;
}
