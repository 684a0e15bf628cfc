/*
 * Lists the networks a game can run on and puts together the chain settings of one game from that
 * list, the game's record and the platform's state. It reads these and changes none of them.
 */
import type { GameChainConfig, PlatformNetwork } from '@editor/platform/chainRecords';
import type { GameRecord, PlatformState } from './state';
import { nativeCoin } from './transactions';

export type NetworkKey = 'solana' | 'solana-devnet';

const nativeCurrency = { symbol: 'SOL', decimals: 9 };

export const listNetworks = (siteUrl: string): (PlatformNetwork & { key: NetworkKey })[] => [
  {
    key: 'solana',
    name: 'Solana',
    isTestnet: false,
    chainId: 101,
    rpcUrl: `${siteUrl}/rpc/solana`,
    nativeCurrency,
  },
  {
    key: 'solana-devnet',
    name: 'Solana Devnet',
    isTestnet: true,
    chainId: 103,
    rpcUrl: `${siteUrl}/rpc/solana-devnet`,
    nativeCurrency,
  },
];

/** The mainnet needs the creator's word, too. */
export const canSendTransactions = (game: GameRecord, state: PlatformState): boolean =>
  !state.areTransactionsPaused && (game.network !== 'solana' || game.mainnetWritesEnabled);

/**
 * Gives null when the game has no token or its network has no market for it. A paused market is
 * still returned, with isPaused set, so clients can tell the two cases apart.
 */
function getMarket({ network, token }: GameRecord, { chains }: PlatformState) {
  const market = token && chains[network].markets.get(token.address);
  return market ? { pair: { address: nativeCoin, ...nativeCurrency }, isPaused: market.isPaused } : null;
}

/**
 * The lookup of the network relies on NetworkKey and listNetworks having the same keys; a key
 * without an entry would leave network undefined.
 */
export const getChainConfig = (game: GameRecord, state: PlatformState, siteUrl: string): GameChainConfig => ({
  network: listNetworks(siteUrl).find(({ key }) => key === game.network)!,
  token: game.token,
  mainnetWritesEnabled: game.mainnetWritesEnabled,
  writes: { enabled: canSendTransactions(game, state) },
  hasValues: game.economy.values.length > 0,
  market: getMarket(game, state),
});
