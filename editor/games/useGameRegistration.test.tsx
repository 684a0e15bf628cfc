// @vitest-environment happy-dom
import { createCoreLibrary } from '@core/initialize';
import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import { makeUser } from '@editor/account/testing/makeUser';
import { startTestServices } from '@editor/services/testing/startTestServices';
import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { people } from '../../services/people';
import { signIn } from '../../services/testing/signIn';
import { useGameRegistration } from './useGameRegistration';

vi.stubGlobal('vn', createCoreLibrary());
const services = await startTestServices();

// The failure is injected into the registration call alone, so the hook has to recover by loading
// the game again by itself.
it('knows a game that was registered though the answer got lost', async () => {
  const user = makeUser({ session: await signIn(services, people.ben) });
  const project = new vn.Project();
  const { result } = renderHook(() => useGameRegistration(project), {
    wrapper: ({ children }) => <AuthenticatedUserContext value={user}>{children}</AuthenticatedUserContext>,
  });
  // The first load runs in an effect, so its outcome has to be awaited. Seeing 'not-found' here
  // proves that the game found at the end comes from the registration below.
  await expect.poll(() => result.current.gameAvailabilityError).toBe('not-found');
  services.failNext('game POST /game/:id', 'answer is lost');
  // The rejection still reaches the caller, but after the hook's finally block has awaited a
  // refresh, so the game is already in its state here.
  await act(() => expect(result.current.registerGameIfNeeded()).rejects.toThrow());
  expect(result.current.game?.id).toBe(project.getProjectUuid());
});
