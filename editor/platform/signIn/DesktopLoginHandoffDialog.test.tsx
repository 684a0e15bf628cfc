// @vitest-environment happy-dom
import { screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { afterEach, expect, it, vi } from 'vitest';
import type { PlatformApiClient } from '../PlatformApiClient';
import { DesktopLoginHandoffDialog } from './DesktopLoginHandoffDialog';

afterEach(() => vi.restoreAllMocks());

it.each([
  ['offers to approve a sign-in in a window of its own', false],
  ["offers nothing in another page's frame", true],
])('%s', (_, isHidden) => {
  window.history.replaceState(null, '', `/?desktopLogin=${'a'.repeat(32)}`);
  if (isHidden) vi.spyOn(window, 'top', 'get').mockReturnValue({} as Window);
  const session = { token: 'token', wallet: 'wallet', nickname: 'ada', apiUrl: 'https://platform.example' };
  renderWidget(
    <DesktopLoginHandoffDialog
      api={{} as PlatformApiClient}
      session={session}
      openNicknameDialog={() => {}}
    />,
  );
  expect(screen.queryByText('Approve sign-in on my device') === null).toBe(isHidden);
});
