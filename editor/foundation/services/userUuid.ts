import { toHexDigits } from '../files/hashes';

/** An anonymous user id, by which a store recognises a buyer who isn't signed in. */
const storageKey = 'vn-user-uuid';
let userUuid: string | null = null;

export function getUserUuid(): string {
  userUuid ??= readStoredUuid();
  return userUuid || resetUserUuid();
}

function readStoredUuid(): string | null {
  try {
    return localStorage.getItem(storageKey);
  } catch (error) {
    console.warn('Unable to load stored user UUID', error);
    return null;
  }
}

function resetUserUuid(): string {
  userUuid = makeUuid();
  try {
    localStorage.setItem(storageKey, userUuid);
  } catch (error) {
    console.warn('Unable to save a new user UUID', error);
  }
  return userUuid;
}

/** A version 4 UUID. `crypto.randomUUID` is missing where a page is served without encryption. */
export function makeUuid(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(16));
  bytes[6] = (bytes[6]! & 0x0f) | 0x40;
  bytes[8] = (bytes[8]! & 0x3f) | 0x80;
  return toHexDigits(bytes).replace(/^(.{8})(.{4})(.{4})(.{4})(.{12})$/, '$1-$2-$3-$4-$5');
}
