import type { Balance } from './network';

/** Compares with all digits. False for what wasn't read, and for a text that is no number. */
export function isAtLeast(balance: Balance | null | undefined, amount: string): boolean {
  const [, whole = '', fraction = ''] = /^(\d*)\.?(\d*)$/.exec(amount.trim()) ?? [];
  if (!balance || whole + fraction === '') return false;
  const { units, decimals } = balance;
  return units * 10n ** BigInt(fraction.length) >= BigInt(whole + fraction) * 10n ** BigInt(decimals);
}
