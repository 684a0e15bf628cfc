/*
 * Checks what becomes of an order that fails. `startBuild` rejects in each case, and the builds
 * listed before and after it decide, together with the kind of failure, whether a build is found
 * or which message is given.
 */
import { buildApi, startBuild } from '@editor/services/build';
import type { Session } from '@editor/services/makeServiceClient';
import { WebApiError } from '@foundation/services/WebApiError';
import { expect, it, vi } from 'vitest';
import { orderBuild } from './orderBuild';

// Without a factory, the functions of the module become mocks that return undefined, so each case
// sets their answers.
vi.mock('@editor/services/build');

const web = { id: 'new', type: 'web-build' };
const refusal = (status: number) => new WebApiError('The service', status, null, null);
const interruption = new TypeError('Failed to fetch');

// In the second row, `new` isn't among the earlier ids and has the right type, so it is taken in
// spite of the 404. A 504 proves nothing about the build, unlike a 403 or a 400.
it.each<[string, Error, object[], string]>([
  ['takes the build whose answer was lost', interruption, [web], 'new'],
  ['takes it when the browser has asked again, and was refused', refusal(404), [web], 'new'],
  ['leaves other builds', interruption, [{ id: 'old', type: 'web-build' }], 'may have started'],
  ['leaves builds of another type', interruption, [{ ...web, type: 'cordova-build' }], 'may have started'],
  ['believes no gateway that gave up waiting', refusal(504), [], 'may have started'],
  ['says that nothing is left', refusal(403), [], 'no builds or credits left'],
  ['passes other refusals on', refusal(400), [], 'status 400'],
])('%s', async (_, failure, laterBuilds, expected) => {
  const order = vi.mocked(startBuild).mockReset().mockRejectedValue(failure);
  vi.mocked(buildApi)
    .mockResolvedValueOnce([{ id: 'old', type: 'web-build' }] as never)
    .mockResolvedValueOnce(laterBuilds as never);
  const details = { gameId: 'moon', key: 'key', gameName: 'Moon', gameVersion: '1', payWithCredits: true };
  const result = await orderBuild({} as Session, { type: 'web-build' }, details).then(
    ({ id }) => id,
    ({ message }) => message,
  );
  // Holds an id or an error message, as the promise was turned into a string either way.
  expect(result).toContain(expected);
  // The rule that matters most: a lost answer must not lead to a second order, which could be paid
  // for twice.
  expect(order).toHaveBeenCalledTimes(1);
});
