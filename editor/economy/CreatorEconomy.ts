import type { GameChainConfig } from '@editor/platform/chainRecords';
import type { EconomyValue, GameEconomy, RewardPool } from '@editor/platform/economyRecords';
import type { PlatformApiClient } from '@editor/platform/PlatformApiClient';
import type { PlatformSession } from '@editor/platform/platformSession';
import type { EconomyAsset } from './economyTexts';

/** What the panel hands to its blocks: the economy, and how its creator changes it. */
export interface CreatorEconomy {
  api: PlatformApiClient;
  gameId: string;
  session: PlatformSession;
  config: GameChainConfig;
  economy: Required<GameEconomy>;
  /** The values that players can withdraw. */
  withdrawable: EconomyValue[];
  assets: EconomyAsset[];
  pool: RewardPool | null;
  isBusy: boolean;
  /** Reads the economy again. Resolves to the pool, or to null when something could not be read. */
  reload(): Promise<RewardPool | null>;
  /** Calls the platform with the creator's token. */
  call<Answer>(request: (token: string) => Promise<Answer>): Promise<Answer>;
  /** The same, and reads the economy again. */
  save(request: (token: string) => Promise<unknown>): Promise<void>;
}
