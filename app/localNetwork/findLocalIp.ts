import { networkInterfaces } from 'node:os';

const virtualMachineAdapter = /^(VirtualBox|VMware)/;
const privateAddress = /^(10\.|172\.(1[6-9]|2\d|3[01])\.|192\.168\.)/;

/** The address under which other devices of the local network reach this computer, or null. */
export function findLocalIp(interfaces = networkInterfaces()): string | null {
  const addresses = Object.entries(interfaces)
    .filter(([name]) => !virtualMachineAdapter.test(name))
    .flatMap(([, addresses = []]) => addresses);
  const found = addresses.find(
    ({ family, internal, address }) => family === 'IPv4' && !internal && privateAddress.test(address),
  );
  return found?.address ?? null;
}
