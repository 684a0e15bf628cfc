import { createPublicKey, generateKeyPairSync, sign, verify } from 'node:crypto';
import { base58 } from '@scure/base';

/** An Ed25519 key in the format that Node.js reads, up to the key itself. */
const keyStart = Buffer.from('302a300506032b6570032100', 'hex');

/** The signature is in base58. */
export function isSignedBy(address: string, message: Uint8Array, signature: string): boolean {
  try {
    const key = createPublicKey({
      key: Buffer.concat([keyStart, base58.decode(address)]),
      format: 'der',
      type: 'spki',
    });
    return verify(null, message, key, base58.decode(signature));
  } catch {
    return false;
  }
}

export interface Signer {
  address: string;
  sign(message: Uint8Array): Uint8Array;
}

export function makeSigner(): Signer {
  const { publicKey, privateKey } = generateKeyPairSync('ed25519');
  const bytes = publicKey.export({ format: 'der', type: 'spki' }).subarray(-32);
  return { address: base58.encode(bytes), sign: (message) => sign(null, message, privateKey) };
}
