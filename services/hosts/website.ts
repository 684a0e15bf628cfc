/** The games website: games, and what anybody may see of a user. */
import type { Game } from '@editor/services/game';
import type { State } from '../state';
import type { HostedRequest } from './hosts';

export const escapeHtml = (text: string): string =>
  text.replace(/[&<>"]/g, (character) => `&#${character.charCodeAt(0)};`);

/** Links to the games that anybody may find: those of one user, or all. */
export function renderPublicGames(
  { games }: State,
  getLink: (gameId: string) => string,
  ownerId?: string,
): string {
  const links = [...games.values()]
    .filter(
      ({ discoverable, publicWebBuildId, ownerIds }) =>
        discoverable && publicWebBuildId && (!ownerId || ownerIds.includes(ownerId)),
    )
    .map(({ id, gameName, thumbnailUrl }) => {
      const picture = thumbnailUrl ? `<img src="${escapeHtml(thumbnailUrl)}" alt="" height="120"><br>` : '';
      return `<p><a href="${getLink(encodeURIComponent(id))}">${picture}${escapeHtml(gameName)}</a></p>`;
    });
  return links.join('') || '<p>There are no public games yet.</p>';
}

const getGamePage = (gameId: string): string => `/website/games/${gameId}`;

function playGame({ response, sendHtml }: HostedRequest, game: Game | undefined): void {
  if (!game?.publicWebBuildId) return void sendHtml(404, 'There is no such game.');
  response.writeHead(302, { Location: `/website/instant-builds/${game.publicWebBuildId}/` }).end();
}

/** "/website/games/ID" plays what the game's owner has published, and "/website/games/" lists the public games. */
export function showGamePage(hosted: HostedRequest): void {
  const { url, state, sendHtml } = hosted;
  const id = decodeURIComponent(url.pathname).replace('/website/games/', '');
  if (id) playGame(hosted, state.games.get(id));
  else sendHtml(200, `<h1>Games</h1>${renderPublicGames(state, getGamePage)}`);
}

/** "/website/user/ID" or "/website/USERNAME", and the user's games at "/website/USERNAME/GAME". */
export function showUserPage(hosted: HostedRequest): void {
  const { url, state, sendHtml } = hosted;
  const path = decodeURIComponent(url.pathname).replace('/website/', '');
  const game = [...state.games.values()].find(
    ({ cachedCurrentSlug: slug }) => slug && path === `${slug.username}/${slug.gameSlug}`,
  );
  if (game) return void playGame(hosted, game);
  const account = [...state.accounts.values()].find(
    ({ id, username }) => path === `user/${id}` || path.toLowerCase() === username?.toLowerCase(),
  );
  if (!account) sendHtml(404, 'There is no such user.');
  else {
    const { id, username, description = '' } = account;
    const games = renderPublicGames(state, getGamePage, id);
    sendHtml(200, `<h1>${escapeHtml(username || id)}</h1><p>${escapeHtml(description)}</p>${games}`);
  }
}

/** A colour that follows from the hash in the path. */
export function showAvatar({ url, response }: HostedRequest): void {
  const hue = Number.parseInt(url.pathname.split('/').at(-1)!.slice(0, 4), 16) % 360 || 0;
  response.writeHead(200, { 'Content-Type': 'image/svg+xml' });
  response.end(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1 1"><path fill="hsl(${hue} 60% 50%)" d="M0 0h1v1H0z"/></svg>`,
  );
}
