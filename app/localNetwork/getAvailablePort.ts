import { createServer } from 'node:net';

/** The first port from `startingAt` to `limit` that nothing listens on at this moment, on any interface. */
export async function getAvailablePort(startingAt: number, limit: number): Promise<number> {
  for (let port = startingAt; port <= limit; port++) if (await isFree(port)) return port;
  throw new Error(`Tried all ports between ${startingAt} and ${limit} - stopping.`);
}

const canListen = (port: number, host?: string) =>
  new Promise<boolean>((resolve) => {
    const probe = createServer();
    probe.once('error', () => resolve(false));
    probe.listen(port, host, () => probe.close(() => resolve(true)));
  });

/** Some systems let a server listen on all interfaces, although another one gets what is sent to the loopback address. */
const isFree = async (port: number) => (await canListen(port)) && (await canListen(port, '127.0.0.1'));
