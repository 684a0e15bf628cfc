// @vitest-environment happy-dom
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, it, vi } from 'vitest';
import { type PlatformApiClient, PlatformApiError } from '../PlatformApiClient';
import { getPlatformSession } from '../platformSession';
import { writeStoredDesktopSession } from './desktopSession';
import { PlatformScreens } from './PlatformScreens';

vi.mock('@foundation/optionalRequire', async (load) => ({ ...(await load<object>()), isDesktop: true }));

it('the desktop stays signed in when it starts before the network', async () => {
  vi.stubGlobal('fetch', async () => new Response());
  const [wallet, nickname, baseUrl] = ['wallet', 'ada', 'https://platform.example'];
  const stored = { token: 'token', wallet, nickname, apiUrl: baseUrl };
  writeStoredDesktopSession(stored);
  const getMe = vi
    .fn()
    .mockRejectedValueOnce(new PlatformApiError(0, 'unreachable', ''))
    .mockResolvedValue({ wallet, nickname });
  const doNothing = () => {};
  renderWidget(
    <PlatformScreens
      api={{ baseUrl, getMe } as unknown as PlatformApiClient}
      session={null}
      isSignInOpen={false}
      isNicknameOpen={false}
      onCloseSignIn={doNothing}
      onOpenNickname={doNothing}
      onCloseNickname={doNothing}
      onSignOut={doNothing}
    />,
  );
  await expect.poll(() => getPlatformSession(baseUrl)).toEqual(stored);
});
