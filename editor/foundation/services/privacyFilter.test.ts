// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { ProductConfig } from '../ProductConfig';
import { installPrivacyFilter, isBlockedServiceUrl } from './privacyFilter';
import { serviceDomains } from './serviceDomains';

const { main, usageAnalytics } = serviceDomains;
const blockedUrl = `https://api.${main}/user`;
const otherUrl = 'https://example.org/';

// Parsing lowercases the host and the filter strips one final full stop, so the second URL ends
// with `.${main}` and is blocked. `not${main}` lacks the dot before the domain, `ftp:` is not
// among the blocked schemes, and a bare path can't be parsed without a base.
it.each<[string | null, boolean]>([
  [`https://${main}/`, true],
  [`https://API.${main.toUpperCase()}./x`, true],
  [`wss://socket.${usageAnalytics}`, true],
  [`https://not${main}/`, false],
  [`ftp://${main}/`, false],
  [`/${main}/page`, false],
  ['', false],
  [null, false],
])('%s is blocked: %s', (url, isBlocked) => {
  expect(isBlockedServiceUrl(url)).toBe(isBlocked);
});

describe('While the online services are off', () => {
  const fetch = vi.fn(async () => new Response());
  const sendBeacon = vi.fn(() => true);
  const open = vi.fn();
  const warn = vi.spyOn(console, 'warn').mockReturnValue();

  beforeEach(() => {
    vi.stubGlobal('fetch', fetch);
    // The filter patches `open` on the prototype. A new class for each test keeps one test's patch
    // out of the next.
    vi.stubGlobal(
      'XMLHttpRequest',
      class {
        open = undefined;
      },
    );
    XMLHttpRequest.prototype.open = open;
    // `vi.unstubAllGlobals` doesn't undo this assignment, so it is repeated before each test.
    // Otherwise a second installation would wrap the first one's wrapper.
    Object.assign(navigator, { sendBeacon });
  });
  afterEach(() => {
    vi.unstubAllGlobals();
    vi.clearAllMocks();
    // Module state that outlives a test. Left at one of the maker's hosts, it would make a later
    // installation return without patching anything.
    ProductConfig.servicesUrl = '';
  });

  it('blocks requests to their hosts, as a network failure', async () => {
    installPrivacyFilter();
    // A string, an object with `href` and one with `url` take the three branches by which the
    // filter finds the address.
    for (const target of [blockedUrl, new URL(blockedUrl), new Request(blockedUrl)])
      await expect(window.fetch(target)).rejects.toThrow(TypeError);
    // Counted before the two calls below, which warn as well.
    expect(warn).toHaveBeenCalledTimes(3);
    expect(warn).toHaveBeenLastCalledWith(
      `[Privacy] Blocked a request to a Varnoth service: the services are off in this editor. (fetch ${blockedUrl})`,
    );
    expect(() => XMLHttpRequest.prototype.open('GET', blockedUrl)).toThrow('the services are off');
    expect(navigator.sendBeacon(blockedUrl)).toBe(false);
    expect(fetch).not.toHaveBeenCalled();
    expect(open).not.toHaveBeenCalled();
    expect(sendBeacon).not.toHaveBeenCalled();
  });

  it('lets other requests through unchanged, to services elsewhere too', async () => {
    // This host is none of the maker's, so the filter is installed and their hosts stay blocked.
    ProductConfig.servicesUrl = 'http://127.0.0.1:8787';
    installPrivacyFilter();
    await expect(window.fetch(blockedUrl)).rejects.toThrow(TypeError);
    await window.fetch(otherUrl, { method: 'POST' });
    expect(fetch).toHaveBeenCalledWith(otherUrl, { method: 'POST' });
    XMLHttpRequest.prototype.open('GET', otherUrl, false);
    expect(open).toHaveBeenCalledWith('GET', otherUrl, false);
    expect(navigator.sendBeacon(otherUrl, 'data')).toBe(true);
    expect(sendBeacon).toHaveBeenCalledWith(otherUrl, 'data');
  });

  it('leaves the page alone when they are there', () => {
    ProductConfig.servicesUrl = `https://api.${main}`;
    expect(isBlockedServiceUrl(blockedUrl)).toBe(false);
    installPrivacyFilter();
    // Identity shows that no wrapper was installed, not even one that passes everything on.
    expect(window.fetch).toBe(fetch);
    expect(XMLHttpRequest.prototype.open).toBe(open);
    expect(navigator.sendBeacon).toBe(sendBeacon);
  });
});
