/** The games website: games, and what anybody may see of a user. */
import type { Game } from '@editor/services/game';
import type { HostedRequest } from './hosts';

const escapeHtml = (text: string): string =>
  text.replace(/[&<>"]/g, (character) => `&#${character.charCodeAt(0)};`);

function playGame({ response, sendHtml }: HostedRequest, game: Game | undefined): void {
  if (!game?.publicWebBuildId) return void sendHtml(404, 'There is no such game.');
  response.writeHead(302, { Location: `/website/instant-builds/${game.publicWebBuildId}/` }).end();
}

/** "/website/games/ID" plays what the game's owner has published. */
export const showGamePage = (hosted: HostedRequest): void =>
  playGame(hosted, hosted.state.games.get(hosted.url.pathname.replace('/website/games/', '')));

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
    sendHtml(200, `<h1>${escapeHtml(username || id)}</h1><p>${escapeHtml(description)}</p>`);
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
