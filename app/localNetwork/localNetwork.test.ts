import { once } from 'node:events';
import { type AddressInfo, createServer } from 'node:net';
import type { NetworkInterfaceInfo } from 'node:os';
import { expect, onTestFinished, test } from 'vitest';
import { findLocalIp } from './findLocalIp';
import { getAvailablePort } from './getAvailablePort';
import { listenOnAvailablePort } from './listenOnAvailablePort';

const address = (address: string, internal = false): NetworkInterfaceInfo => ({
  address,
  internal,
  family: 'IPv4',
  netmask: '255.0.0.0',
  mac: '00:00:00:00:00:00',
  cidr: null,
});

test.each([
  [
    'a virtual machine adapter is passed over',
    { 'VirtualBox Host-Only': ['192.168.56.1'], wifi: ['10.0.0.5'] },
    '10.0.0.5',
  ],
  [
    'public addresses just outside the private ranges',
    { eth0: ['172.32.0.1', '192.169.0.1', '172.15.0.1'] },
    null,
  ],
  [
    'the first private one counts',
    { eth0: ['8.8.8.8', '172.31.255.255'], eth1: ['172.16.0.1'] },
    '172.31.255.255',
  ],
])('local address: %s', (_, interfaces, expected) => {
  const infos = Object.entries(interfaces).map(([name, list]) => [name, list.map((ip) => address(ip))]);
  expect(findLocalIp(Object.fromEntries(infos))).toBe(expected);
});

const listen = async (port: number): Promise<number> => {
  const server = createServer().listen(port);
  onTestFinished(() => void server.close());
  await once(server, 'listening');
  return (server.address() as AddressInfo).port;
};

test('a taken port is skipped, and the error names the range', async () => {
  const port = await listen(0);
  expect(await getAvailablePort(port, port + 20)).toBeGreaterThan(port);
  await expect(getAvailablePort(port, port)).rejects.toThrow(
    `Tried all ports between ${port} and ${port} - stopping.`,
  );
});

test('a port that another server takes at the last moment is left to it', async () => {
  const tried: number[] = [];
  const port = await listenOnAvailablePort(4100, 4999, async (port) => {
    if (tried.push(port) === 1) await listen(port);
    await listen(port);
  });
  expect(port).toBe(tried[1]);
  expect(port).toBeGreaterThan(tried[0]!);
});
