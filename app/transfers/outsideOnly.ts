import { lookup } from 'node:dns';
import { isIP, type LookupFunction } from 'node:net';
import { Agent, buildConnector } from 'undici';
import { isOutsideAddress } from './isOutsideAddress';

const refuse = (host: string): Error =>
  new Error(
    `${host} is on this computer or in its network, where projects may not read. Download the file yourself, and add it from your disk.`,
  );

/** A name can lead anywhere, and elsewhere a moment later: what counts is the address that is connected to. */
const lookUpOutside: LookupFunction = (host, options, callback) =>
  lookup(host, { ...options, all: true }, (error, found = []) => {
    const [first] = found;
    if (error || !first) callback(error, '');
    else if (!found.every(({ address }) => isOutsideAddress(address))) callback(refuse(host), '');
    else if (options.all) callback(null, found);
    else callback(null, first.address, first.family);
  });

const connect = buildConnector({ lookup: lookUpOutside });

/** Lets `fetch` connect to the internet, also through redirects, but not to this computer or its network. */
export const outsideOnly = new Agent({
  connect(target, callback) {
    // No lookup is done for an address.
    const address = target.hostname.replace(/^\[|\]$/g, '');
    if (isIP(address) && !isOutsideAddress(address)) callback(refuse(address), null);
    else connect(target, callback);
  },
});
