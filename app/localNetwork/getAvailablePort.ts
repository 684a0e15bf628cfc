import { createServer } from 'node:net';

/** The first port from `startingAt` to `limit` that nothing listens on at this moment, on any interface. */
export async function getAvailablePort(startingAt: number, limit: number): Promise<number> {
  for (let port = startingAt; port <= limit; port++) if (await isFree(port)) return port;
  throw new Error(`Tried all ports between ${startingAt} and ${limit} - stopping.`);
}

const isFree = (port: number) =>
  new Promise<boolean>((resolve) => {
    const probe = createServer();
    probe.once('error', () => resolve(false));
    probe.listen(port, () => probe.close(() => resolve(true)));
  });
