/** Without letters and digits that look alike: children copy their passwords from paper. */
const characters = 'abcdefghjkmnpqrstuvwxyz23456789';
const length = 10;

/** Makes a random password for a student. */
export function makePassword(): string {
  let password = '';
  while (password.length < length) {
    const [byte] = crypto.getRandomValues(new Uint8Array(1));
    // The remainder of any byte would prefer the first characters.
    if (byte! < 256 - (256 % characters.length)) password += characters[byte! % characters.length];
  }
  return password;
}
