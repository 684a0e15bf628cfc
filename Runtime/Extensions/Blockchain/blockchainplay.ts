/** Leaderboards: for the game's own objects, and in a window. */
import type { RuntimeScene } from '@runtime/engine';
import { makeElement, makeOverlay } from '../internal/overlays';
import { askAsPlayer, needSignIn, signedInPlayer } from './blockchaineconomy';
import { askPlatform, blockchain, blockchainGame, findResult, runBlockchainAction } from './blockchaintools';
import type { Leaderboard, Place } from './editor/records';
import { closeOnEscape } from './internal/closeOnEscape';

let closeWindow: (() => void) | null = null;

const load = (board: string): Promise<Leaderboard> =>
  askPlatform('GET /player/leaderboards/:board', { path: { board }, token: signedInPlayer.token });

function listPlaces(
  places: readonly Place[],
  { prizes, prizeCurrency }: Leaderboard,
  isOpen = false,
): HTMLElement {
  const list = makeElement('ul');
  const addRow = (place: number, player: string, score: string) => {
    const row = makeElement('li');
    const prize = prizeCurrency && prizes[place - 1];
    row.append(
      makeElement('span', { textContent: `${place}. ${player}` }),
      ...(prize ? [makeElement('small', { textContent: `${prize} ${prizeCurrency}` })] : []),
      makeElement('b', { textContent: score }),
    );
    list.append(row);
  };
  for (const { place, player, score } of places) addRow(place, player, score.toLocaleString());
  // What there is still to win.
  if (isOpen) for (let place = places.length + 1; place <= prizes.length; place++) addRow(place, '–', '');
  return list.children.length > 0 ? list : makeElement('p', { textContent: 'No scores yet.' });
}

export function openLeaderboard(board: string): void {
  const parent = blockchainGame.page?.element;
  if (!parent) return;
  closeWindow?.();
  const { element, content } = makeOverlay(parent, 'Leaderboard');
  const close = () => {
    element.remove();
    stopListening();
    closeWindow = null;
  };
  const stopListening = closeOnEscape(close);
  closeWindow = close;
  const cross = makeElement('button', { textContent: '✕', ariaLabel: 'Close', onclick: close });
  cross.style.cssText = 'float:right;padding:4px 12px';
  const body = makeElement('div', { textContent: 'Loading...' });
  content.prepend(cross);
  content.append(body);
  cross.focus();

  load(board).then(
    (places) => {
      content.querySelector('h1')!.textContent = places.title;
      const { own, top, previous } = places;
      body.replaceChildren(listPlaces(top, places, true));
      if (own)
        body.append(makeElement('p', { textContent: `Your place: ${own.place}. Score: ${own.score}` }));
      if (previous.length === 0) return;
      const before = makeElement('details');
      before.append(
        makeElement('summary', { textContent: 'The period before' }),
        listPlaces(previous, places),
      );
      body.append(before);
    },
    (error: Error) => {
      body.textContent = error.message;
    },
  );
}

const findLeaderboard = () => findResult<Leaderboard>('Load leaderboard');
const getPlace = (place: number): Place | undefined => findLeaderboard()?.top[Math.round(place) - 1];

Object.assign(blockchain, {
  submitScore: (_scene: RuntimeScene, board: string, score: number) =>
    runBlockchainAction(
      'Submit score',
      async () => {
        // JSON has no such number: the platform could take it for zero, which can be the best one.
        if (!Number.isFinite(score)) throw new Error('The score is not a number.');
        return (await askAsPlayer(needSignIn(), 'POST /player/scores', { board, score: Math.round(score) }))
          .isBest;
      },
      `${board} ${score}`,
    ),
  loadLeaderboard: (_scene: RuntimeScene, board: string) =>
    runBlockchainAction('Load leaderboard', () => load(board), board),
  wasLastScoreABest: () =>
    blockchain.hasActionSucceeded('Submit score') && findResult<boolean>('Submit score') === true,
  getLeaderboardPlayer: (place: number) => getPlace(place)?.player ?? '',
  getLeaderboardScore: (place: number) => getPlace(place)?.score ?? 0,
  getMyRank: () => findLeaderboard()?.own?.place ?? 0,

  openLeaderboardWindow: (_scene: RuntimeScene, board: string) => openLeaderboard(board),
  closeLeaderboardWindow: () => closeWindow?.(),
  isLeaderboardWindowOpen: () => closeWindow !== null,
});
