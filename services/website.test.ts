/*
 * Starts the services once for the whole file and fetches every tutorial's page from them.
 */
import { afterAll, expect, it } from 'vitest';
import { startServices } from './startServices';

const services = await startServices();
afterAll(() => services.close());

async function read(url: string): Promise<string> {
  const response = await fetch(new URL(url, services.url));
  expect(response.status, url).toBe(200);
  return response.text();
}

it('has a page for each tutorial', async () => {
  // Links carry a "{server}" placeholder; without it, read resolves them against the local URL.
  for (const { link, title } of services.state.tutorials)
    expect(await read(link.replace('{server}', ''))).toContain(`<h1>${title}</h1>`);
});
