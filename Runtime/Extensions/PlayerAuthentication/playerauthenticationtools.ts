import { type GamePage, getStorageKey } from '@runtime/engine';
import { tryStorage } from '../internal/tryStorage';
import { askForPlayerName } from './playerauthenticationcomponents';

export interface Player {
  name: string;
  /** Proves who it is. Guests have none. */
  token?: string;
}

const storageKey = () => getStorageKey('player-name');

/**
 * The player of this page: whom the editor signed in, or a guest. Guests are asked for a name once, or each time where
 * nothing can be stored.
 */
export async function authenticatePlayer({ game, element }: GamePage): Promise<Player | null> {
  const { authenticatedPlayer } = game.options;
  if (authenticatedPlayer) return { name: authenticatedPlayer.username, token: authenticatedPlayer.token };
  const known = tryStorage(() => localStorage.getItem(storageKey()));
  if (known) return { name: known };
  const name = await askForPlayerName(element);
  if (name) tryStorage(() => localStorage.setItem(storageKey(), name));
  return name ? { name } : null;
}
