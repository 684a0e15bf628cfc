import { expect, test } from 'vitest';
import { endPlatformSession, getPlatformSession, setPlatformSession } from './platformSession';

test("a project's platform can't end the sign-in to another one", () => {
  const sign = (apiUrl: string) => ({ token: apiUrl, wallet: 'wallet', nickname: null, apiUrl });
  setPlatformSession(sign('https://editor.example'));
  setPlatformSession(sign('https://project.example'));
  endPlatformSession('https://project.example');
  expect(getPlatformSession('https://project.example')).toBeNull();
  expect(getPlatformSession('https://editor.example')?.token).toBe('https://editor.example');
});
