/*
 * Reads the pages of the local services over HTTP and follows their links. The tests share one
 * server and its state, so the build that the second one stores stays there until the server
 * closes.
 */
import { strToU8 } from 'fflate';
import { afterAll, expect, it } from 'vitest';
import { startServices } from '../startServices';

const services = await startServices();
afterAll(() => services.close());

async function read(url: string): Promise<string> {
  const response = await fetch(new URL(url, services.url));
  expect(response.status, url).toBe(200);
  return response.text();
}

it('has a page for each tutorial', async () => {
  for (const { link, title } of services.state.tutorials)
    expect(await read(link.replace('{server}', ''))).toContain(`<h1>${title}</h1>`);
});

it('lists the games that anybody may find, and plays them', async () => {
  services.state.instantBuilds.set('ada-build-1', { 'index.html': strToU8('Robots!') });
  const embedded = '/website/app-embedded/v1/dark';
  for (const page of [embedded, '/website/games/', '/website/ada']) {
    const list = await read(page);
    expect(list).toContain('Rooftop Robots');
    expect(list).not.toContain('Lantern Lake');
    const game = await read(/<a href="([^"]+)"/.exec(list)![1]!);
    const frame = /<iframe src="([^"]+)"/.exec(game)?.[1];
    expect(frame ? await read(frame) : game).toContain('Robots!');
    // Only the embedded page leads to a frame. The links of the website redirect to the build, and
    // fetch follows them, so game is already the build's own page.
    expect(frame !== undefined).toBe(page === embedded);
  }
});
