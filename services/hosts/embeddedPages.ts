/** The pages of the games website that the editor embeds. They have a button for each thing that they can ask for. */

import type { State } from '../state';
import type { HostedRequest } from './hosts';
import { escapeHtml, renderPublicGames } from './website';

interface EmbeddedPagesState {
  /** The user's id, by the token with which a page signs in. */
  websiteTokens: Map<string, string>;
}

/**
 * Each state gets a map of its own, so tokens of one are unknown to another.
 */
export const seedEmbeddedPages = (): EmbeddedPagesState => ({ websiteTokens: new Map() });

/**
 * Cut off by its length when a page is shown, and put before the links and the sign-in call of the
 * script, so all of these change together.
 */
const pagesPath = '/website/app-embedded/v1/';

/**
 * The text of each button, and the message that a click on it posts to the editor.
 */
const buttonsOfPlay: Record<string, object> = {
  'Make a game like this': { id: 'openExample', exampleSlug: 'rooftop-robots' },
  'Who made this?': { id: 'openUserProfile', userId: 'ben-0000000000000000000002' },
  'Log in': { id: 'openLoginDialog' },
  'Sign up': { id: 'openRegisterDialog' },
  'Read more': { id: 'openExternalUrl', url: '{server}/website/games/' },
};
const buttonsOfProfile: Record<string, object> = {
  'Play the game': { id: 'openGame', gameId: 'ada-game-1' },
  'Make a game like this': { id: 'openExample', exampleShortHeader: { slug: 'rooftop-robots' } },
};

/** It listens before it says that it is there: the editor answers at once. */
const getScript = (buttons: Record<string, object>, gameId: string | null): string => `
  const say = (message) => parent.postMessage(message, '*');
  const show = (id, text) => { document.getElementById(id).textContent = text; };
  addEventListener('message', async ({ source, data }) => {
    if (source !== parent) return;
    if (data.id === 'disconnectUser') show('user', 'Nobody is logged in.');
    if (data.id === 'connectUserWithCustomToken')
      show('user', await (await fetch('${pagesPath}sign-in?token=' + data.token)).text());
  });
  for (const [label, message] of Object.entries(${JSON.stringify(buttons)})) {
    const button = document.body.appendChild(document.createElement('button'));
    button.textContent = label;
    button.onclick = () => say(message);
  }
  let score = 0;
  document.getElementById('score').onclick = () => show('score', 'Score: ' + ++score);
  say({ id: 'pageLoaded', gameId: ${JSON.stringify(gameId)} ?? undefined });`;

/** The game, or links to all that anybody may play. */
function renderGames(state: State, gameId: string | null, theme: string): string {
  // A game without a public web build can't be embedded, so its page shows the list of games
  // instead. The links keep the theme.
  const build = state.games.get(gameId ?? '')?.publicWebBuildId;
  if (!build) return renderPublicGames(state, (id) => `${pagesPath}games/${id}?theme=${theme}`);
  return `<p><a href="${pagesPath}${theme}">All games</a></p>
    <iframe src="/website/instant-builds/${build}/" title="Game" allow="autoplay; fullscreen; gamepad"
      style="width: 100%; height: 75vh; border: 0"></iframe>`;
}

/**
 * Goes from the token to the user's id, and from there to the account. An unknown token, a missing
 * account and an account without a username all give undefined.
 */
const getUserName = ({ accounts, websiteTokens }: State, token: string | null): string | undefined =>
  accounts.get(websiteTokens.get(token ?? '') ?? '')?.username ?? undefined;

export function showEmbeddedPage({ url, state, send, sendHtml }: HostedRequest): void {
  // "games/ada-game-1" gives the kind "games" and the wanted id "ada-game-1"; "light" alone is a
  // kind with nothing wanted, which leads to the list.
  const [kind = '', wanted = null] = url.pathname.slice(pagesPath.length).split('/').map(decodeURIComponent);
  const games = [...state.games.values()];
  // For "random" this is the first game with a public web build, so the choice stays the same as
  // long as the games do.
  const id = wanted === 'random' ? games.find((game) => game.publicWebBuildId)!.id : wanted;
  // Called by the script of a page that is already open, which shows the answer as it is. So this
  // is plain text, also when the token is wrong.
  if (kind === 'sign-in') {
    const name = getUserName(state, url.searchParams.get('token'));
    send(name ? 200 : 403, 'text/plain', name ? `Logged in as ${name}.` : 'Wrong token');
    return;
  }
  const isProfile = kind === 'user';
  // The query goes before the path, and whatever isn't "light" is dark: "light" and
  // "games/ada-game-1?theme=light" are light, "games/ada-game-1" is dark.
  const theme = (url.searchParams.get('theme') ?? kind) === 'light' ? 'light' : 'dark';
  // Also tells whether the page exists: an unknown user or game has no title and ends in the 404
  // below.
  const title = isProfile
    ? state.accounts.get(id ?? '')?.username
    : id
      ? state.games.get(id)?.gameName
      : 'Games';
  if (!title) {
    sendHtml(404, 'There is no such page.');
    return;
  }
  // Gets the id after "random" was resolved, so the editor learns which game is really shown. A
  // profile reports no game.
  const script = getScript(isProfile ? buttonsOfProfile : buttonsOfPlay, isProfile ? null : id);
  const content = isProfile ? '' : renderGames(state, id, theme);
  // The script comes last because it looks for the score button as soon as it runs.
  sendHtml(
    200,
    `<style>:root { color-scheme: ${theme}; font: 16px sans-serif }</style>
    <h1>${escapeHtml(title)}</h1><p id="user"></p>${content}
    <button id="score">Score: 0</button><script>${script}</script>`,
  );
}
