/** The wallet button in a corner of the game: it needs no other events. */
import { type RuntimeScene, registerExtensionCallbacks } from '@runtime/engine';
import { ignoreStrayClicks } from '@runtime/pages/strayClicks';
import { makeElement } from '../internal/overlays';
import { signedInPlayer, signInPlayer, takeDailyReward } from './blockchaineconomy';
import { openLeaderboard } from './blockchainplay';
import { getMarket } from './blockchainswap';
import { openSwapPanel } from './blockchainswappanel';
import {
  blockchain,
  blockchainGame,
  connectPlayerWallet,
  disconnectPlayerWallet,
  getGameNetwork,
  getShortBalance,
  getWallet,
  readChainSettings,
  refreshPlayerBalance,
  runBlockchainAction,
} from './blockchaintools';

const style = `
.vnrt-wallet { position: absolute; z-index: 9; display: flex; flex-direction: column; gap: 6px; margin: 12px;
  font: 14px/1.3 system-ui, sans-serif; }
.vnrt-wallet button { padding: 8px 14px; border: 0; border-radius: 18px; background: #1d1d26e6; color: #fff; font: inherit;
  cursor: pointer; }
.vnrt-wallet button.vnrt-main { background: #6d5cf5; }
.vnrt-wallet button:hover { filter: brightness(1.2); }
.vnrt-wallet button:disabled { opacity: 0.6; cursor: default; }
.vnrt-wallet :focus-visible { outline: 2px solid #fff; outline-offset: 2px; }
`;

interface Shown {
  element: HTMLElement;
  scene: RuntimeScene;
  isMenuOpen: boolean;
  /** What it shows: it is made again when that changes. */
  content: string;
}
/**
 * Null means no button is on the page. The click handlers, the frame callback and `show` all go
 * through this one variable, so there is at most one button.
 */
let shown: Shown | null = null;

function hide(): void {
  shown?.element.remove();
  shown = null;
}

/**
 * Does nothing without a wallet, in a game without values, or once a token is held, so both
 * `connect` and the menu can call it freely.
 */
async function signInForValues(): Promise<void> {
  if (getWallet() && blockchainGame.settings?.hasValues && !signedInPlayer.token)
    await runBlockchainAction('Sign in', signInPlayer, '');
}
async function connect(): Promise<void> {
  await connectPlayerWallet();
  // Without them, the wallet is connected all the same.
  await Promise.allSettled([readChainSettings(), refreshPlayerBalance()]);
  // Not awaited: connecting ends without waiting for the player's answer to the signature request.
  void signInForValues();
}

interface Choice {
  label: string;
  choose(): unknown;
  isMain?: boolean;
}

/**
 * The order of the checks matters: a running connection hides the connect button, so it cannot be
 * clicked twice while the wallet is asking.
 */
function listChoices({ isMenuOpen }: Shown): Choice[] {
  if (blockchain.isActionRunning('Connect wallet')) return [{ label: 'Look at your wallet...', choose() {} }];
  if (!getWallet())
    return [
      {
        label: 'Connect wallet',
        isMain: true,
        choose: () => runBlockchainAction('Connect wallet', connect, ''),
      },
    ];
  const { state } = signedInPlayer;
  const balance = getShortBalance();
  const account: Choice = {
    label: [
      balance && `${balance} ${getGameNetwork().nativeCurrency.symbol}`,
      blockchain.getShortWalletAddress(),
    ]
      .filter(Boolean)
      .join(' · '),
    choose() {
      // Reads the shared variable because the button may be gone by the time of the click. The
      // next `update` redraws the menu, as its labels differ.
      if (shown) shown.isMenuOpen = !shown.isMenuOpen;
    },
  };
  // Before sign-in there is no state, and these defaults leave out the reward, quests and
  // leaderboards.
  const { daily = null, leaderboards = [], quests = [] } = state ?? {};
  const dailyReward: Choice[] = daily?.isReady
    ? [
        {
          label: `Daily reward: ${daily.amount} ${daily.currency}`,
          isMain: true,
          choose: () => runBlockchainAction('Claim daily reward', takeDailyReward, ''),
        },
      ]
    : [];
  if (!isMenuOpen) return [account, ...dailyReward];
  return [
    account,
    ...dailyReward,
    ...(getMarket() ? [{ label: 'Swap', choose: openSwapPanel }] : []),
    ...(blockchainGame.settings?.hasValues && !state
      ? [{ label: 'Sign in', choose: () => signInForValues() }]
      : []),
    ...quests.map(({ title, count, target, isDone }) => ({
      label: `${title}: ${isDone ? 'done' : `${count} of ${target}`}`,
      choose() {},
    })),
    ...leaderboards.map(({ board, title }) => ({ label: title, choose: () => openLeaderboard(board) })),
    { label: 'Disconnect', choose: disconnectPlayerWallet },
  ];
}

function update(button: Shown): void {
  const choices = listChoices(button);
  const content = choices.map(({ label }) => label).join('\n');
  // This runs after every frame's events. Rebuilding each time would drop keyboard focus and break
  // a click between press and release. Only labels are compared, so a choice that changes must
  // change its label too.
  if (content === button.content) return;
  button.content = content;
  button.element.replaceChildren(
    ...choices.map(({ label, choose, isMain }) =>
      makeElement('button', {
        type: 'button',
        textContent: label,
        className: isMain ? 'vnrt-main' : '',
        onclick: () => void choose(),
      }),
    ),
  );
}

function show(scene: RuntimeScene, corner: string): void {
  const parent = blockchainGame.page?.element;
  if (!parent) return;
  if (!document.getElementById('vnrt-wallet-style'))
    document.head.append(makeElement('style', { id: 'vnrt-wallet-style', textContent: style }));
  const element = shown?.element ?? makeElement('div', { className: 'vnrt-wallet' });
  // The match is case-sensitive: "Bottom left" sets bottom and left to 0, while "Top right" fails
  // both tests and sets top and right.
  const isBottom = corner.startsWith('Bottom');
  const isLeft = corner.endsWith('left');
  // The empty strings clear the sides set by an earlier call, as the element is reused when the
  // corner changes.
  Object.assign(element.style, {
    top: isBottom ? '' : '0',
    bottom: isBottom ? '0' : '',
    left: isLeft ? '0' : '',
    right: isLeft ? '' : '0',
    alignItems: isLeft ? 'flex-start' : 'flex-end',
  });
  // Only a new element gets listeners and a parent; a second `show` would otherwise add the
  // listeners again.
  if (!shown) {
    ignoreStrayClicks(element);
    // The game must not take a click on it for its own.
    for (const type of ['mousedown', 'touchstart', 'keydown'])
      element.addEventListener(type, (event) => event.stopPropagation());
    parent.append(element);
  }
  // Spread order decides: the first two values are defaults, an existing button keeps its own menu
  // state and content, and the scene is replaced by the latest one.
  shown = { isMenuOpen: false, content: '', ...shown, element, scene };
  update(shown);
}

registerExtensionCallbacks('Blockchain wallet button', {
  onScenePostEvents() {
    if (shown) update(shown);
  },
  onSceneUnloading(scene) {
    // A scene that did not show the button last must not remove it when it unloads.
    if (shown?.scene === scene) hide();
  },
});

Object.assign(blockchain, {
  showWalletButton: show,
  hideWalletButton: hide,
  isWalletButtonShown: () => shown !== null,
});
