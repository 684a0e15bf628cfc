interface StoredCookie {
  /** With a leading dot when the hosts below it get the cookie too. */
  domain: string;
  path: string;
  secure: boolean;
}

/** Whether a browser would send this cookie with a request to a URL. */
export function isCookieSentTo({ domain, path, secure }: StoredCookie, url: URL): boolean {
  const isHost = domain.startsWith('.') ? `.${url.hostname}`.endsWith(domain) : url.hostname === domain;
  const isPath = url.pathname === path || url.pathname.startsWith(path.endsWith('/') ? path : `${path}/`);
  return isHost && isPath && (!secure || url.protocol === 'https:');
}
