/** Stands for a network's own coin where tokens have their address. The program that moves it has the same. */
export const nativeCoinAddress = '1'.repeat(32);
