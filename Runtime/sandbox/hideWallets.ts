/**
 * The page has the address of the editor, so a wallet would take what a game asks it to sign for the editor's own: the game
 * could sign in as the user. Wallets answer to these events, and some put objects into the page.
 */
const events = ['wallet-standard:app-ready', 'wallet-standard:register-wallet'];
const injectedNames = ['phantom', 'solana', 'solflare', 'backpack'];

/** Events can have methods of their own by these names, and games could replace those of the page. */
const { apply } = Reflect;
const { stopImmediatePropagation } = Event.prototype;

/** Call it before the game's own code runs. */
export function hideWallets(): void {
  // The first listener that captures comes before all others, and before those that don't.
  for (const name of events)
    addEventListener(name, (event) => apply(stopImmediatePropagation, event, []), true);
  // False for one that its extension has locked.
  for (const name of injectedNames)
    if (!Reflect.defineProperty(window, name, { value: undefined, configurable: false, writable: false }))
      console.warn(`The wallet "${name}" can't be hidden from this game: sign nothing while it runs.`);
}
