/** What the network's own servers tell: what wallets hold, and what became of transactions. */

export interface Balance {
  /** The smallest ones. */
  units: bigint;
  decimals: number;
}

/** In milliseconds. */
const timeLimit = 10_000;

/** Tries the servers in their order. */
async function askNetwork(urls: readonly string[], method: string, params: unknown[]): Promise<unknown> {
  for (const url of urls)
    try {
      const response = await fetch(url, {
        method: 'POST',
        headers: { 'content-type': 'application/json' },
        body: JSON.stringify({ jsonrpc: '2.0', id: 1, method, params }),
        signal: AbortSignal.timeout(timeLimit),
      });
      // Numbers of more than 15 digits would lose some.
      const answer = JSON.parse(
        (await response.text()).replace(/([:[,]\s*)(\d{16,})(?=\s*[,}\]])/g, '$1"$2"'),
      );
      if (answer.result !== undefined) return answer.result.value;
    } catch {
      // The next one may work.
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

/** Returns why a transaction has failed. Empty when it hasn't, or nobody knows. */
export async function readFailure(urls: readonly string[], signature: string): Promise<string> {
  const statuses = await askNetwork(urls, 'getSignatureStatuses', [[signature]]).catch(() => []);
  const error = (statuses as ({ err?: unknown } | null)[])[0]?.err;
  if (!error) return '';
  return typeof error === 'string' ? error : 'The network has refused the transaction.';
}
