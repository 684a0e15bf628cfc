import { getAvailablePort } from './getAvailablePort';

/** Listens on the first free port, and returns it. If another server takes the port first, the search starts again. */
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
