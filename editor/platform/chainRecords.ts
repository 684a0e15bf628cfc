/** What the games platform tells about the networks of games, and their tokens. */

export interface PlatformNetwork {
  /** "solana" is its mainnet. */
  key: string;
  name: string;
  isTestnet: boolean;
  /** 101 for the mainnet, 103 for the devnet. */
  chainId: number;
  explorerUrl?: string;
  /** Answers JSON-RPC: for wallets that only sign, and for games. */
  rpcUrl?: string;
  nativeCurrency: { symbol: string; decimals: number };
}

export interface PlatformToken {
  /** Where its mint is. */
  address: string;
  /** Many tokens have neither a name nor a symbol. */
  name?: string | null;
  symbol?: string | null;
  decimals: number;
  /** "kova" for a coin of the outside launchpad. */
  source: string;
}

export interface GameChainConfig {
  network: PlatformNetwork;
  token: PlatformToken | null;
  /** The creator allows transactions on the mainnet. */
  mainnetWritesEnabled: boolean;
  /** Whether the game may send transactions now. */
  writes: { enabled: boolean };
  /** Players can earn something in this game. */
  hasValues?: boolean;
  /** Where players can buy and sell the token, and for what. */
  market?: { pair: { address: string; symbol: string; decimals: number }; isPaused: boolean } | null;
}

/** Signed by whoever controls a token, to link it to a game. */
export interface TokenLinkProof {
  signer: string;
  signerIsYou: boolean;
  nonce: string;
  message: string;
}

export interface TokenCheckResult {
  token: Omit<PlatformToken, 'source'>;
  source: string;
  /** Why this token can't be linked. */
  problem?: { message: string } | null;
  proof?: TokenLinkProof | null;
  /** The role of the signer. */
  launcherKind?: string | null;
}

/** Whether a coin can be made on the outside launchpad now. */
export interface LaunchOptions {
  available: boolean;
  reason?: string | null;
}

export interface CoinForm {
  name: string;
  symbol: string;
  description: string;
  /** A data URL. */
  image: string;
  pair: 'SOL' | 'USDC';
  /** Holders get the rewards, in place of the creator. */
  holderReward: boolean;
  mayhemMode: boolean;
}

export interface PreparedLaunch {
  /** The page of the game, which the coin names as its own. */
  website: string;
  /** The launchpad's page, when no form was sent. */
  url?: string;
  transaction?: string;
  mint?: string;
  metadata?: { website?: string };
}

/** A transaction that a wallet signs and sends as it is, in base64. */
export interface PreparedWalletTransaction {
  network: PlatformNetwork;
  transaction?: string;
}
