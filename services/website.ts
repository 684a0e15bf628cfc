/** The games website: so far, what anybody may see of a user. */
import type { HostedRequest } from './hosts';

const escapeHtml = (text: string): string =>
  text.replace(/[&<>"]/g, (character) => `&#${character.charCodeAt(0)};`);

/** "/website/user/ID" or "/website/USERNAME". */
export function showUserPage({ url, state, sendHtml }: HostedRequest): void {
  const path = decodeURIComponent(url.pathname).replace('/website/', '');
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
