/** The wallets of the page. In a script of its own, since the other ones share it. */
export * as solana from '../../wallets/wallets';
