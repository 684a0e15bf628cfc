import { BlockList, isIPv6 } from 'node:net';

/** The addresses of this computer and of its networks, at which services answer that trust whoever reaches them. */
const localAddresses = new BlockList();
for (const [network, bits] of [
  ['0.0.0.0', 8],
  ['10.0.0.0', 8],
  ['100.64.0.0', 10],
  ['127.0.0.0', 8],
  ['169.254.0.0', 16],
  ['172.16.0.0', 12],
  ['192.168.0.0', 16],
  ['224.0.0.0', 3],
] as const)
  localAddresses.addSubnet(network, bits, 'ipv4');
for (const [network, bits] of [
  ['::', 127],
  ['fc00::', 7],
  ['fe80::', 10],
  ['ff00::', 8],
] as const)
  localAddresses.addSubnet(network, bits, 'ipv6');

/** Whether an IP address is on the internet, rather than on this computer or in a private network. */
export const isOutsideAddress = (address: string): boolean =>
  !localAddresses.check(address, isIPv6(address) ? 'ipv6' : 'ipv4');
