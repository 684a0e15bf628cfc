/** By which wallets put themselves into the page, where they don't register themselves. */
export const injectedNames = ['phantom', 'solana', 'solflare', 'backpack'] as const;
