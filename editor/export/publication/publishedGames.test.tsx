// @vitest-environment happy-dom
import { PreferencesStore } from '@foundation/preferences/PreferencesStore';
import { PreferencesContext } from '@foundation/preferences/usePreference';
import { renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { copyPublications, usePublicationQuestion } from './publishedGames';

/**
 * vi.mock is moved above the imports, so the mock it uses must be created by vi.hoisted to exist
 * by then.
 */
const showConfirmation = vi.hoisted(() => vi.fn<() => Promise<boolean>>());
vi.mock('@ui/dialogs/useAlertDialogs', () => ({ useAlertDialogs: () => ({ showConfirmation }) }));

it('asks before a game is replaced, but not for a project that has published it here', async () => {
  const preferences = new PreferencesStore();
  // Resolves with the answer and the number of questions asked for it. mockClear forgets earlier
  // calls but keeps the queued answers.
  const publish = async (projectKey: string, isLive: boolean) => {
    showConfirmation.mockClear();
    const { result } = renderHook(() => usePublicationQuestion(projectKey), {
      wrapper: ({ children }) => <PreferencesContext value={preferences}>{children}</PreferencesContext>,
    });
    const isAllowed = await result.current({ id: 'game', name: 'Reef', url: 'https://reef.example', isLive });
    return [isAllowed, showConfirmation.mock.calls.length];
  };
  // A game without a page needs no question, but its id is remembered, which is why the live one
  // on the next line passes too.
  expect(await publish('own', false)).toEqual([true, 0]);
  expect(await publish('own', true)).toEqual([true, 0]);
  copyPublications(preferences, 'own', 'moved');
  expect(await publish('moved', true)).toEqual([true, 0]);

  showConfirmation.mockResolvedValueOnce(false).mockResolvedValueOnce(true);
  // A refusal isn't remembered, so the next attempt asks again. The consent it then gets is, and
  // the third attempt asks nothing.
  expect(await publish('downloaded', true)).toEqual([false, 1]);
  expect(await publish('downloaded', true)).toEqual([true, 1]);
  expect(await publish('downloaded', true)).toEqual([true, 0]);
});
