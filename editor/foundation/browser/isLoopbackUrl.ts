const loopbackHosts = ['localhost', '127.0.0.1', '[::1]'];

/** Whether a server on this computer answers the URL. */
export const isLoopbackUrl = (url: string): boolean =>
  URL.canParse(url) && loopbackHosts.includes(new URL(url).hostname);
