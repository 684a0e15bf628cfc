/** No request leaves the page for the hosts of the engine's maker, unless the services are there. */
import { ProductConfig } from '../ProductConfig';
import { serviceDomains } from './serviceDomains';

const refusal = 'Blocked a request to a Varnoth service: the services are off in this editor.';
const blockedSchemes = ['http:', 'https:', 'ws:', 'wss:'];

/** False for everything once the services of this run are themselves at the maker's. */
export const isBlockedServiceUrl = (url: string | null | undefined): boolean =>
  isMakersUrl(url) && !isMakersUrl(ProductConfig.servicesUrl);

function isMakersUrl(url: string | null | undefined): boolean {
  if (!url || !URL.canParse(url)) return false;
  const { protocol, hostname } = new URL(url);
  const host = hostname.replace(/\.$/, ''); // A fully qualified name may end with a full stop.
  return (
    blockedSchemes.includes(protocol) &&
    Object.values(serviceDomains).some((domain) => host === domain || host.endsWith(`.${domain}`))
  );
}

/** The URL of a `fetch` argument: a string, a URL object or a request object. */
function addressOf(target: unknown): string {
  if (typeof target === 'string') return target;
  if (typeof target !== 'object' || target === null) return '';
  if ('href' in target && typeof target.href === 'string') return target.href;
  if ('url' in target && typeof target.url === 'string') return target.url;
  return '';
}

function refuses(target: unknown, facility: string): boolean {
  const address = addressOf(target);
  if (!isBlockedServiceUrl(address)) return false;
  console.warn(`[Privacy] ${refusal} (${facility} ${address})`);
  return true;
}

/** Installed once, before any other code of the page can send a request. */
export function installPrivacyFilter(): void {
  if (isMakersUrl(ProductConfig.servicesUrl) || typeof window === 'undefined') return;

  if (typeof window.fetch === 'function') {
    const send = window.fetch;
    window.fetch = (...request) =>
      refuses(request[0], 'fetch') ? Promise.reject(new TypeError(refusal)) : send.apply(window, request);
  }

  if (typeof window.XMLHttpRequest === 'function') {
    const { open } = XMLHttpRequest.prototype;
    XMLHttpRequest.prototype.open = function (this: XMLHttpRequest, ...request: unknown[]) {
      if (refuses(request[1], 'XMLHttpRequest')) throw new Error(refusal);
      return Reflect.apply(open, this, request);
    };
  }

  if (typeof navigator.sendBeacon === 'function') {
    const { sendBeacon } = navigator;
    navigator.sendBeacon = (...request) =>
      !refuses(request[0], 'sendBeacon') && sendBeacon.apply(navigator, request);
  }
}
