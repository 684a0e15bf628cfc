/*
 * Checks that ending a session compares both its platform and its token.
 */
import { expect, test } from 'vitest';
import { endPlatformSession, getPlatformSession, setPlatformSession } from './platformSession';

test('a refusal ends only the sign-in that was refused, neither a later one nor that of another platform', () => {
  const sign = (apiUrl: string, token: string) => ({ token, wallet: 'wallet', nickname: null, apiUrl });
  const refused = sign('https://project.example', 'first');
  const later = sign('https://project.example', 'second');
  const other = sign('https://editor.example', 'first');
  // `later` replaces `refused`, since both have the same `apiUrl`. `other` has the token of
  // `refused`, but a separate place in the map.
  for (const session of [refused, other, later]) setPlatformSession(session);
  const getAll = () => [later, other].map(({ apiUrl }) => getPlatformSession(apiUrl));
  // Changes nothing, because the stored token is `second` by now.
  endPlatformSession(refused);
  expect(getAll()).toEqual([later, other]);
  endPlatformSession(later);
  expect(getAll()).toEqual([null, other]);
});
