import { WebApiError } from '@foundation/services/WebApiError';
import { expect, it } from 'vitest';
import { AuthenticationError } from '../Authentication';
import { getAccountErrorTexts } from './accountErrorTexts';

it.each([
  [new AuthenticationError('auth/account-exists-with-different-credential'), {}],
  [new AuthenticationError('auth/email-already-in-use'), { email: expect.stringContaining('already used') }],
  [new AuthenticationError('auth/network-request-failed'), { password: expect.stringContaining('reached') }],
  [new Error('Failed to fetch'), { password: expect.stringContaining('reached') }],
  [
    new AuthenticationError('auth/operation-not-allowed'),
    { password: 'The service refused the request (auth/operation-not-allowed).' },
  ],
  [new AuthenticationError('auth/internal'), { password: expect.stringContaining('has a problem') }],
  [new WebApiError('/user', 503, null, null), { password: expect.stringContaining('has a problem') }],
])('says what happened: %s', (error, texts) => expect(getAccountErrorTexts(error)).toEqual(texts));
