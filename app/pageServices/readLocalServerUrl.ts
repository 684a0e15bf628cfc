import type { Log } from '../log';

const loopbackHosts = ['localhost', '127.0.0.1', '[::1]'];

/**
 * Reads from the environment where a server is that the editor is to use. Only this computer is accepted: whoever can
 * set a variable must not be able to send the user's password and projects elsewhere.
 */
export function readLocalServerUrl(variable: string, log: Log): string {
  const url = process.env[variable]?.trim() ?? '';
  if (!url) return '';
  const { protocol, hostname } = URL.canParse(url) ? new URL(url) : { protocol: '', hostname: '' };
  if (/^https?:$/.test(protocol) && loopbackHosts.includes(hostname)) return url;
  log.warn(`${variable} is ignored: it must be the http URL of a server on this computer.`);
  return '';
}
