/** Without those that look alike: children copy their passwords from paper. They are 32, so that all are as likely. */
const characters = 'abcdefghijkmnpqrstuvwxyz23456789';
const length = 10;

/** Makes a random password for a student. */
export const makePassword = (): string =>
  Array.from(
    crypto.getRandomValues(new Uint8Array(length)),
    (byte) => characters[byte % characters.length],
  ).join('');
