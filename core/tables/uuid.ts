const randomBytes = new Uint8Array(4096);
let used = randomBytes.length;

const hexadecimal = Array.from({ length: 256 }, (_, byte) => byte.toString(16).padStart(2, '0'));

/**
 * A new random UUID. The random bytes are pooled: a scene can need thousands at once. `crypto.randomUUID` is missing where a
 * page is served without encryption.
 */
export function newUuid(): string {
  if (used === randomBytes.length) {
    crypto.getRandomValues(randomBytes);
    used = 0;
  }
  let uuid = '';
  for (let index = 0; index < 16; index++) {
    let byte = randomBytes[used++] ?? 0;
    if (index === 6) byte = (byte & 0x0f) | 0x40;
    if (index === 8) byte = (byte & 0x3f) | 0x80;
    if (index === 4 || index === 6 || index === 8 || index === 10) uuid += '-';
    uuid += hexadecimal[byte];
  }
  return uuid;
}
