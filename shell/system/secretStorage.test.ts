/*
 * Checks encryption with a key store in memory, so the system's passwords stay untouched. Each
 * step calls encryptWith anew: only the key in the store connects them.
 */
import { expect, test } from 'vitest';
import { encryptWith, openSecretStorage } from './secretStorage';

function makeStore() {
  let key: string | null = null;
  const getPassword = () => key;
  const setPassword = (changed: string | null) => {
    key = changed;
  };
  return { getPassword, setPassword };
}

test('a secret is only read with the key that the system keeps, and unchanged', () => {
  const store = makeStore();
  const secret = encryptWith(() => store).encrypt('sk-ü-secret');
  expect(Buffer.from(secret).includes('secret')).toBe(false);
  expect(encryptWith(() => store).decrypt(secret)).toBe('sk-ü-secret');
  // Each encryption draws a new random iv, so equal texts give different bytes.
  expect(encryptWith(() => store).encrypt('sk-ü-secret')).not.toEqual(secret);

  // The last byte is encrypted text, behind 12 bytes of iv and 16 of tag. Cutting at 20 leaves 8
  // bytes of tag.
  const changed = Uint8Array.from(secret, (byte, index) => (index === secret.length - 1 ? byte ^ 1 : byte));
  for (const bytes of [changed, secret.subarray(0, 20), new Uint8Array()])
    expect(() => encryptWith(() => store).decrypt(bytes)).toThrow();
  const other = makeStore();
  expect(() => encryptWith(() => other).decrypt(secret)).toThrow('The key of this secret is gone.');
  // Now the other store has a key, but the wrong one.
  encryptWith(() => other).encrypt('another');
  expect(() => encryptWith(() => other).decrypt(secret)).toThrow();
});

test('nothing is stored on a system without such a store', () => {
  const storage = openSecretStorage('linux', 'Kelvaro');
  expect(storage.isAvailable()).toBe(false);
  expect(() => storage.encrypt('secret')).toThrow();
});
