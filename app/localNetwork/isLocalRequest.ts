import type { IncomingHttpHeaders } from 'node:http';
import { isIP } from 'node:net';
import { hostname, networkInterfaces } from 'node:os';

const getHostname = (url: string): string =>
  URL.canParse(url) ? new URL(url).hostname.replace(/^\[|\]$/g, '') : '';

function isThisComputer(name: string): boolean {
  const ownName = hostname().toLowerCase();
  const addresses = Object.values(networkInterfaces()).flatMap((some = []) =>
    some.map(({ address }) => address),
  );
  return /(^|\.)localhost$/.test(name) || [ownName, `${ownName}.local`, ...addresses].includes(name);
}

/**
 * False for what a website makes a browser send to a server of this computer: its Origin is the website's, and with
 * DNS rebinding its Host is the website's domain.
 */
export function isLocalRequest({ host = '', origin }: IncomingHttpHeaders): boolean {
  const name = getHostname(`http://${host}`);
  // Emulators and forwarded ports reach this computer by addresses that it doesn't know.
  if (!isIP(name) && !isThisComputer(name)) return false;
  return origin === undefined || getHostname(origin) === name || isThisComputer(getHostname(origin));
}
