/** What the network's own servers tell: what wallets hold, and what became of transactions. */
import { askServer } from '../../../wallets/askServer';

export interface Balance {
  /** The smallest ones. */
  units: bigint;
  decimals: number;
}

/** Tries the servers in their order. */
async function askNetwork(urls: readonly string[], method: string, params: unknown[]): Promise<unknown> {
  for (const url of urls) {
    const result = (await askServer(url, method, params))?.result as { value: unknown } | null | undefined;
    if (result) return result.value;
  }
  throw new Error('The network cannot be reached. Try again later.');
}

export async function readBalance(
  urls: readonly string[],
  address: string,
  decimals: number,
): Promise<Balance> {
  return { units: BigInt((await askNetwork(urls, 'getBalance', [address])) as string), decimals };
}

interface TokenAccount {
  account: { data: { parsed: { info: { tokenAmount: { amount: string; decimals: number } } } } };
}
/** A wallet can hold a token in several accounts. */
export async function readTokenBalance(
  urls: readonly string[],
  address: string,
  mint: string,
): Promise<Balance> {
  const accounts = (await askNetwork(urls, 'getTokenAccountsByOwner', [
    address,
    { mint },
    { encoding: 'jsonParsed' },
  ])) as TokenAccount[];
  const amounts = accounts.map(({ account }) => account.data.parsed.info.tokenAmount);
  return {
    units: amounts.reduce((sum, { amount }) => sum + BigInt(amount), 0n),
    decimals: amounts[0]?.decimals ?? 0,
  };
}

/** Whether a transaction was done for good. Rejects when it has failed. */
export async function isFinalized(urls: readonly string[], signature: string): Promise<boolean> {
  const parameters = [[signature], { searchTransactionHistory: true }];
  const statuses = await askNetwork(urls, 'getSignatureStatuses', parameters).catch(() => null);
  const { err, confirmationStatus } =
    (statuses as ({ err?: unknown; confirmationStatus?: string } | null)[] | null)?.[0] ?? {};
  if (err) throw new Error(typeof err === 'string' ? err : 'The network has refused the transaction.');
  return confirmationStatus === 'finalized';
}
