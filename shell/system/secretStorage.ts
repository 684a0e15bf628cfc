import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import { createRequire } from 'node:module';
import type { SecretStorage } from '../api';

/** The system's store of passwords, which holds one key of this application. */
export interface KeyStore {
  getPassword(): string | null;
  setPassword(key: string): void;
}

const algorithm = 'aes-256-gcm';
const [ivLength, tagLength] = [12, 16];

/**
 * The system's stores take only short texts, and some show what they hold: they keep a random key, which encrypts the
 * secrets.
 */
export const encryptWith = (openStore: (() => KeyStore) | null): SecretStorage => ({
  isAvailable: () => openStore !== null,
  encrypt(text) {
    if (!openStore) throw new Error('This system stores no secrets.');
    const store = openStore();
    let key = store.getPassword();
    if (!key) {
      key = randomBytes(32).toString('base64');
      store.setPassword(key);
    }
    const iv = randomBytes(ivLength);
    const cipher = createCipheriv(algorithm, Buffer.from(key, 'base64'), iv);
    const encrypted = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()]);
    return Buffer.concat([iv, cipher.getAuthTag(), encrypted]);
  },
  decrypt(bytes) {
    const key = openStore?.().getPassword();
    if (!key) throw new Error('The key of this secret is gone.');
    const [iv, tag] = [bytes.subarray(0, ivLength), bytes.subarray(ivLength, ivLength + tagLength)];
    const decipher = createDecipheriv(algorithm, Buffer.from(key, 'base64'), iv, {
      authTagLength: tagLength,
    });
    decipher.setAuthTag(tag);
    const text = [decipher.update(bytes.subarray(ivLength + tagLength)), decipher.final()];
    return Buffer.concat(text).toString('utf8');
  },
});

/** Linux has no store that every desktop offers. */
export function openSecretStorage(platform: string, applicationName: string): SecretStorage {
  if (platform !== 'darwin' && platform !== 'win32') return encryptWith(null);
  return encryptWith(() => {
    // Native code, which can't be bundled. Few runs need it.
    const { Entry } = createRequire(import.meta.url)('@napi-rs/keyring') as typeof import('@napi-rs/keyring');
    return new Entry(applicationName, 'Storage key');
  });
}
