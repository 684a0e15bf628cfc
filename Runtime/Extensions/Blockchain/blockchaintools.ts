/** The player's wallet, what it holds, and how the game's actions ended. The other scripts add their functions. */
import { formatDecimal } from '@core/tables/decimals';
import {
  AsyncTask,
  addGameCompanion,
  evtTools,
  type GamePage,
  getOutcomes,
  type Outcomes,
  type RuntimeScene,
  registerExtensionCallbacks,
} from '@runtime/engine';
import { readShortAnswer } from '../../wallets/readShortAnswer';
import type { WalletConnection } from '../../wallets/wallets';
import { solana } from './A_solana.min';
import type { StatusName } from './editor/instructions';
import type { ChainSettings, GameAnswer, GameRequest, GameRoute, Network } from './editor/records';
import { isAtLeast } from './internal/isAtLeast';
import { type Balance, readBalance, readTokenBalance } from './internal/network';

interface BlockchainGame {
  page: GamePage | null;
  /** What the platform has told; null for a game that has none, or hasn't asked yet. */
  settings: ChainSettings | null;
  connection: WalletConnection | null;
}
export const blockchainGame: BlockchainGame = { page: null, settings: null, connection: null };

// --- Actions take time: events wait for a run, or ask how the last one ended

/** How a run ended. Plain data, because events that wait again are saved with it. */
interface Outcome {
  hasSucceeded: boolean;
  result?: unknown;
  error?: string;
  /** The player said no in the wallet. */
  isCancelled?: boolean;
  /** Events have learned that it succeeded. */
  isKnown?: boolean;
}

/** Games give something when these succeed: once for each run, however many events and scenes ask. */
const givingActions: readonly StatusName[] = [
  'Buy item',
  'Claim',
  'Claim daily reward',
  'Give reward',
  'Spend value',
  'Swap',
];

class Run extends AsyncTask {
  /** Null while it runs. */
  outcome: Outcome | null = null;
  private isTaken = false;

  constructor(
    readonly name: StatusName,
    readonly key: string | undefined,
    private readonly give: (result: unknown) => boolean,
  ) {
    super();
  }
  update(): boolean {
    return this.outcome !== null;
  }
  /**
   * Only the first events that have waited get what it gives. For the others it has neither succeeded nor failed, and some
   * "Else" would take it for one of them: they don't go on. All learn of a failure.
   */
  override take(): Outcomes | null {
    const { name, outcome } = this;
    lastError = outcome?.error ?? lastError;
    if (outcome?.hasSucceeded && givingActions.includes(name)) {
      const isGiven = !this.isTaken && this.give(outcome.result);
      this.isTaken = true;
      if (!isGiven) return null;
      outcome.isKnown = true;
    }
    return { [name]: outcome };
  }
}

const running = new Set<Run>();
const lastRuns = new Map<StatusName, Run>();
export const lastResults = new Map<StatusName, unknown>();
let lastError = '';

/**
 * Runs an action. Events can start it again in each frame: with a key, the one that runs already goes on in its place.
 *
 * @param give called when events learn that it has succeeded; false if others have already got what it gives
 */
export function runBlockchainAction<Result>(
  name: StatusName,
  work: () => Promise<Result>,
  key?: string,
  give: (result: Result) => boolean = () => true,
): AsyncTask {
  const same = key !== undefined && [...running].find((run) => run.name === name && run.key === key);
  if (same) {
    lastRuns.set(name, same);
    return same;
  }
  const run = new Run(name, key, give as (result: unknown) => boolean);
  const isRefused = name === 'Swap' && isAnyRunning(name);
  const end = (outcome: Outcome) => {
    run.outcome = outcome;
    running.delete(run);
  };
  (isRefused ? Promise.reject(new Error('Another swap is not finished yet.')) : work()).then(
    (result) => {
      lastResults.set(name, result);
      end({ hasSucceeded: true, result });
    },
    (error) => {
      lastError = solana.describeWalletError(error);
      // Not an error of the game: its events handle it.
      console.log(`Blockchain: "${name}" failed. ${lastError}`);
      end({ hasSucceeded: false, error: lastError, isCancelled: solana.isRejectedByUser(error) });
    },
  );
  // Events that don't wait go on to follow the swap that runs.
  if (isRefused) return run;
  running.add(run);
  lastRuns.set(name, run);
  return run;
}
export const isAnyRunning = (name: StatusName): boolean => [...running].some((run) => run.name === name);

/** The events of the scene have given it. For "Trigger once", it would be new in the next one. */
function forgetKnownSuccesses(): void {
  for (const name of givingActions) if (lastRuns.get(name)?.outcome?.isKnown) lastRuns.delete(name);
}
registerExtensionCallbacks('Blockchain outcomes', {
  onScenePaused: forgetKnownSuccesses,
  onSceneUnloading: forgetKnownSuccesses,
});

/** How the run ended that the events have waited for: others may have begun or ended since. */
const findOwnOutcome = (name: StatusName) => getOutcomes()[name] as Outcome | undefined;
/** For events that have waited for none, how the last run ended: null until it has. */
const findOutcome = (name: StatusName) => findOwnOutcome(name) ?? lastRuns.get(name)?.outcome;
export const wasCancelled = (name: StatusName): boolean => findOutcome(name)?.isCancelled ?? false;
/** What it gave; that of the run before it while it runs, or when it has failed. */
export const findResult = <Result>(name: StatusName): Result | undefined =>
  (findOwnOutcome(name)?.result ?? lastResults.get(name)) as Result | undefined;

// --- The game's own settings, and those of the platform

const getProperty = (name: string): string =>
  blockchainGame.page?.game.getExtensionProperty('Blockchain', name).trim() ?? '';

/** Everything else travels in the clear, and a game page can't reach it. */
const isSafeUrl = (url: string): boolean =>
  /^https:\/\/\S+$|^http:\/\/(127\.0\.0\.1|localhost)(:\d+)?(\/\S*)?$/.test(url);

const getPlatformUrl = (): string => {
  const url = getProperty('ApiUrl') || (blockchainGame.page?.game.options.platformUrl ?? '');
  return isSafeUrl(url) ? url.replace(/\/+$/, '') : '';
};
const isConnectedToPlatform = (): boolean => getProperty('GameId') !== '' && getPlatformUrl() !== '';

const knownNetworks: Record<string, Network> = {
  solana: {
    key: 'solana',
    name: 'Solana',
    chainId: 101,
    rpcUrl: 'https://api.mainnet-beta.solana.com',
    nativeCurrency: { symbol: 'SOL', decimals: 9 },
  },
  'solana-devnet': {
    key: 'solana-devnet',
    name: 'Solana Devnet',
    chainId: 103,
    rpcUrl: 'https://api.devnet.solana.com',
    nativeCurrency: { symbol: 'SOL', decimals: 9 },
  },
};
export const getGameNetwork = (): Network =>
  blockchainGame.settings?.network ??
  knownNetworks[getProperty('Network')] ??
  knownNetworks['solana-devnet']!;

export const getRpcUrls = (): string[] =>
  [getProperty('RpcUrl'), getGameNetwork().rpcUrl ?? ''].filter(isSafeUrl);

const mostTries = 3;
/** In milliseconds. */
const timeLimit = 20_000;

interface PlatformRequest<Route extends GameRoute> {
  path?: Record<string, string>;
  body?: GameRequest<Route>;
  token?: string | null;
}

/**
 * Asks the platform about this game. It is asked again when the answer is lost: requests that give something carry a key,
 * by which the platform knows them again.
 */
export async function askPlatform<Route extends GameRoute>(
  route: Route,
  { path, body, token }: PlatformRequest<Route> = {},
  tries = mostTries,
): Promise<GameAnswer<Route>> {
  if (!isConnectedToPlatform())
    throw new Error('This game is not on the games platform (Game properties > Blockchain).');
  const [method, pattern = ''] = route.split(' ');
  const place = pattern.replace(/:(\w+)/g, (_, name: string) => encodeURIComponent(path?.[name] ?? ''));
  const response = await fetch(
    `${getPlatformUrl()}/v1/games/${getProperty('GameId').toLowerCase()}${place}`,
    {
      method,
      headers: {
        ...(body && { 'content-type': 'application/json' }),
        ...(token && { authorization: `Bearer ${token}` }),
      },
      body: body && JSON.stringify(body),
      signal: AbortSignal.timeout(timeLimit),
    },
  ).catch(() => null);
  const answer = response && (await readShortAnswer(response).catch(() => null));
  if (response?.ok && answer) return answer;
  if ((!response || response.ok || response.status >= 500) && tries > 1)
    return askPlatform(route, { path, body, token }, tries - 1);
  throw Object.assign(new Error(answer?.error?.message ?? 'The games platform cannot be reached.'), {
    status: response?.status,
  });
}

export async function readChainSettings(): Promise<void> {
  blockchainGame.settings = await askPlatform('GET /chain-config');
}
addGameCompanion((page) => {
  blockchainGame.page = page;
  if (isConnectedToPlatform() && !page.game.options.isInGameEdition)
    runBlockchainAction('Load chain settings', readChainSettings, '');
});

function getBlockedReason(): string {
  const { settings } = blockchainGame;
  const isMainnet = getGameNetwork().chainId === 101;
  if (isMainnet && getProperty('MainnetWritesEnabled') !== 'true')
    return 'This game sends no transactions on the mainnet.';
  if (settings && !settings.writes.enabled) return 'The platform does not allow transactions now.';
  return isMainnet && !settings ? 'The platform has not allowed transactions yet.' : '';
}
/** The platform may have moved the game to another network since it was exported. */
export async function needTransactions(): Promise<void> {
  if (!blockchainGame.settings) await readChainSettings();
  const reason = getBlockedReason();
  if (reason) throw new Error(reason);
}

// --- The wallet

/** Null also while the wallet doesn't share this account, as when it is locked. */
export function getWallet(): WalletConnection | null {
  const { connection } = blockchainGame;
  return connection && solana.getWalletAccountAddress(connection) ? connection : null;
}
export function needWallet(): WalletConnection {
  const wallet = getWallet();
  if (!wallet) throw new Error('Connect a wallet first.');
  return wallet;
}
const getAddress = (): string => getWallet()?.account.address ?? '';

/** Wallets are told with each transaction which network it is for. All that can go wrong is that they don't know it. */
const isOnGameNetwork = (): boolean =>
  getWallet()?.account.chains.includes(solana.getChainName(getGameNetwork())) ?? false;
function needGameNetwork(): void {
  needWallet();
  if (!isOnGameNetwork())
    throw new Error(`The wallet is not on ${getGameNetwork().name}. Choose this network in its settings.`);
}

async function connect(wallet: WalletConnection['wallet']): Promise<void> {
  const connection = await solana.connectWallet(wallet);
  const before = blockchainGame.connection?.account.address;
  blockchainGame.connection = connection;
  if (getAddress() !== before) forgetPlayer();
  needGameNetwork();
}
export async function connectPlayerWallet(preferredName = ''): Promise<void> {
  const wallets = solana.listWallets('login');
  const isMeant = ({ name }: { name: string }) => name.toLowerCase() === preferredName.trim().toLowerCase();
  const wallet = wallets.find(isMeant) ?? wallets[0];
  if (!wallet)
    throw new Error(
      // A preview in the web editor has no origin of its own.
      self.origin === 'null'
        ? 'There are no wallets in previews of the web editor. Play the published game, or use the desktop application.'
        : 'There is no Solana wallet in this browser. Install one, such as Phantom.',
    );
  await connect(wallet);
}

/** Called when the player has another wallet, or none. */
const listeners: (() => void)[] = [];
export const onWalletChanged = (listener: () => void): void => void listeners.push(listener);
function forgetPlayer(): void {
  balance = null;
  tokenBalances.clear();
  for (const listener of listeners) listener();
}

export function disconnectPlayerWallet(): void {
  blockchainGame.connection = null;
  forgetPlayer();
}

/** Players who have chosen another account in the wallet are somebody else. One that is locked shares none. */
registerExtensionCallbacks('Blockchain wallet', {
  onScenePreEvents() {
    if (blockchainGame.connection?.wallet.accounts.length && !getWallet()) disconnectPlayerWallet();
  },
});

// --- Balances

let balance: Balance | null = null;
const tokenBalances = new Map<string, Balance>();

const format = (known: Balance | null | undefined, maxFractionDigits?: number): string =>
  known ? formatDecimal(String(known.units), known.decimals, maxFractionDigits) : '';
export const getShortBalance = (): string => format(balance, 4);

/** Reads one, unless the player has changed the wallet meanwhile. */
async function readFor(read: (address: string) => Promise<Balance>, keep: (found: Balance) => void) {
  const { address } = needWallet().account;
  const found = await read(address);
  if (getAddress() === address) keep(found);
}
export const refreshPlayerBalance = (): Promise<void> =>
  readFor(
    (address) => readBalance(getRpcUrls(), address, getGameNetwork().nativeCurrency.decimals),
    (found) => {
      balance = found;
    },
  );

/** The functions of instructions and expressions. */
export const blockchain = {
  connectWallet: (_scene: RuntimeScene, name: string) =>
    runBlockchainAction('Connect wallet', () => connectPlayerWallet(name), name),
  disconnectWallet: (_scene: RuntimeScene) => disconnectPlayerWallet(),
  switchToGameNetwork: (_scene: RuntimeScene) =>
    runBlockchainAction(
      'Switch network',
      async () => {
        const { wallet } = needWallet();
        if (!isOnGameNetwork()) await connect(wallet);
      },
      '',
    ),
  isWalletAvailable: () => solana.listWallets('login').length > 0,
  isWalletConnected: () => getWallet() !== null,
  isOnGameNetwork: (_scene: RuntimeScene) => isOnGameNetwork(),
  getWalletAddress: getAddress,
  getShortWalletAddress: () => getAddress().replace(/^(.{4}).*(.{4})$/, '$1…$2'),
  getWalletName: () => getWallet()?.wallet.name ?? '',
  getNetworkName: (_scene: RuntimeScene) => getGameNetwork().name,

  refreshBalance: (_scene: RuntimeScene) => runBlockchainAction('Read balance', refreshPlayerBalance, ''),
  refreshTokenBalance: (_scene: RuntimeScene, mint: string) =>
    runBlockchainAction(
      'Read token balance',
      () =>
        readFor(
          (address) => readTokenBalance(getRpcUrls(), address, mint),
          (found) => tokenBalances.set(mint, found),
        ),
      mint,
    ),
  isBalanceAtLeast: (_scene: RuntimeScene, amount: string) => isAtLeast(balance, amount),
  isTokenBalanceAtLeast: (mint: string, amount: string) => isAtLeast(tokenBalances.get(mint), amount),
  getBalance: () => format(balance),
  getTokenBalance: (mint: string) => format(tokenBalances.get(mint)),

  loadChainSettings: (_scene: RuntimeScene) =>
    runBlockchainAction('Load chain settings', readChainSettings, ''),
  isGameConnectedToPlatform: (_scene: RuntimeScene) => isConnectedToPlatform(),
  areChainSettingsLoaded: () => blockchainGame.settings !== null,
  areTransactionsAllowed: (_scene: RuntimeScene) => getBlockedReason() === '',
  getTransactionsBlockedReason: (_scene: RuntimeScene) => getBlockedReason(),

  hasActionSucceeded(name: StatusName): boolean {
    const outcome = findOutcome(name);
    if (!outcome?.hasSucceeded) return false;
    if (!outcome.isKnown && !findOwnOutcome(name)) {
      const last = lastRuns.get(name);
      // Events that don't wait get what it gives when they first ask. An item that others wait for is theirs, or that of
      // the next purchase if they are gone.
      if (last?.isAwaited ? name === 'Buy item' : !last?.take()) return false;
    }
    outcome.isKnown = true;
    return true;
  },
  hasActionFailed: (name: StatusName): boolean => findOutcome(name)?.hasSucceeded === false,
  isActionRunning: (name: StatusName): boolean => findOutcome(name) === null,
  getLastError: () => lastError,
};
evtTools['blockchain'] = blockchain;
