/** A site for videos. They are still, but they play. */
import type { HostedRequest } from './hosts';

export function showVideo({ url, response, sendHtml }: HostedRequest): void {
  if (!url.pathname.startsWith('/videos/pictures/')) {
    // The id goes into the HTML unescaped, so only letters, digits, "_" and "-" may stay: "a%3Cb"
    // becomes "a3Cb".
    const id = url.pathname
      .split('/')
      .at(-1)!
      .replace(/[^\w-]/g, '');
    // Single quotes, because the script stands in an onclick attribute that double quotes enclose.
    const play = "this.textContent = 'Playing'";
    sendHtml(
      200,
      `<style>:root { color-scheme: dark; background: #222 }</style><h1>${id}</h1><button onclick="${play}">Play</button>`,
    );
    return;
  }
  response.writeHead(200, { 'Content-Type': 'image/svg+xml' });
  response.end(
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 16 9"><path fill="#3b6ea5" d="M0 0h16v9H0z"/><path fill="#fff" d="m6.5 2.5 4 2-4 2z"/></svg>',
  );
}
