import { injectedNames } from '../wallets/injectedNames';

/** By which pages and wallets find each other. */
const events = ['wallet-standard:app-ready', 'wallet-standard:register-wallet'];

/**
 * The page has the address of the editor, so a wallet would take what a game asks it to sign for the editor's own. Games that
 * look for a wallet find none. Call it before their own code runs.
 *
 * The scripts of extensions run earlier, so a game that is made for it can reach them all the same: where there is a wallet,
 * the editor asks before it runs a project from elsewhere (`isProjectTrusted`).
 */
export function hideWallets(): void {
  const { dispatchEvent } = EventTarget.prototype;
  EventTarget.prototype.dispatchEvent = function (event) {
    return events.includes(event.type) || dispatchEvent.call(this, event);
  };
  for (const name of injectedNames)
    Reflect.defineProperty(window, name, { value: undefined, configurable: false, writable: false });
}
