/** The window in which players buy and sell the game's token. */
import type { RuntimeScene } from '@runtime/engine';
import { makeElement, makeOverlay } from '../internal/overlays';
import { getMarket, quoteForPlayer, type ShownQuote, swapForPlayer } from './blockchainswap';
import {
  blockchain,
  blockchainGame,
  connectPlayerWallet,
  getWallet,
  isAnyRunning,
  runBlockchainAction,
} from './blockchaintools';
import type { Side } from './editor/records';
import { closeOnEscape } from './internal/closeOnEscape';

/** In milliseconds, after the last key. */
const quoteDelay = 300;
const slippage = 1;

let closePanel: (() => void) | null = null;

export function openSwapPanel(): void {
  const parent = blockchainGame.page?.element;
  const market = getMarket();
  if (!parent || closePanel) return;
  const { element, content } = makeOverlay(parent, market ? `Swap ${market.token.symbol}` : 'Swap');
  const close = () => {
    element.remove();
    stopListening();
    closePanel = null;
  };
  const stopListening = closeOnEscape(close);
  closePanel = close;

  const side = makeElement('select', { ariaLabel: 'Buy or sell' });
  for (const name of ['Buy', 'Sell']) side.append(makeElement('option', { textContent: name }));
  const amount = makeElement('input', { placeholder: 'Amount to pay', inputMode: 'decimal' });
  const info = makeElement('p', { textContent: market ? '' : 'The token of this game is not traded now.' });
  info.setAttribute('role', 'status');
  const button = makeElement('button', { textContent: 'Swap', disabled: true });
  const getSide = () => side.value as Side;

  let latest = 0;
  let seen: ShownQuote | undefined;
  const showQuote = async (problem = '') => {
    const own = ++latest;
    button.disabled = true;
    info.textContent = problem;
    await new Promise((resolve) => setTimeout(resolve, quoteDelay));
    if (own !== latest || !market || !amount.value.trim()) return;
    try {
      const quote = await quoteForPlayer(getSide(), amount.value);
      if (own !== latest) return;
      const symbol = getSide() === 'Buy' ? market.token.symbol : market.pair.symbol;
      const each = `1 ${market.token.symbol} = ${quote.price} ${market.pair.symbol}`;
      info.textContent =
        `${problem} You get about ${quote.get} ${symbol}. ${each}. Fee: ${quote.fee}.`.trim();
      seen = quote;
      button.disabled = false;
    } catch (error) {
      if (own === latest) info.textContent = problem || (error as Error).message;
    }
  };
  amount.addEventListener('input', () => void showQuote());
  side.addEventListener('change', () => void showQuote());

  const swap = async () => {
    for (const field of [side, amount, button]) field.disabled = true;
    info.textContent = 'Confirm it in your wallet.';
    try {
      if (!getWallet()) await connectPlayerWallet();
      await swapForPlayer(getSide(), amount.value, slippage, {
        seen,
        onLate() {
          info.textContent = 'Still going on: the network takes long. You can close this window.';
        },
      });
      info.textContent = 'Done.';
      amount.value = '';
    } catch (error) {
      // The price may have moved meanwhile.
      void showQuote((error as Error).message);
      throw error;
    } finally {
      side.disabled = false;
      amount.disabled = false;
    }
  };
  const form = makeElement('form', {
    onsubmit(event: Event) {
      event.preventDefault();
      if (button.disabled) return;
      if (isAnyRunning('Swap')) info.textContent = 'Another swap is not finished yet.';
      else runBlockchainAction('Swap', swap, '');
    },
  });
  form.append(
    side,
    amount,
    info,
    button,
    makeElement('button', { type: 'button', textContent: 'Close', onclick: close }),
  );
  content.append(form);
  amount.focus();
}

Object.assign(blockchain, {
  openSwapPanel: (_scene: RuntimeScene) => openSwapPanel(),
  closeSwapPanel: () => closePanel?.(),
  isSwapPanelOpen: () => closePanel !== null,
});
