import { getAvailablePort } from './getAvailablePort';

/**
 * Begins to listen on the first free port, and gives it. Another server can take the port just before: then the search
 * begins again.
 */
export async function listenOnAvailablePort(
  startingAt: number,
  limit: number,
  listen: (port: number) => Promise<unknown>,
): Promise<number> {
  for (;;) {
    const port = await getAvailablePort(startingAt, limit);
    try {
      await listen(port);
      return port;
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error;
    }
  }
}
