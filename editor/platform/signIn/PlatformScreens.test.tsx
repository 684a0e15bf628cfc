// @vitest-environment happy-dom
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, it, vi } from 'vitest';
import { type PlatformApiClient, PlatformApiError } from '../PlatformApiClient';
import { getPlatformSession } from '../platformSession';
import { writeStoredDesktopSession } from './desktopSession';
import { PlatformScreens } from './PlatformScreens';

vi.mock('@foundation/optionalRequire', async (load) => ({ ...(await load<object>()), isDesktop: true }));

const [wallet, nickname, baseUrl] = ['wallet', 'ada', 'https://platform.example'];
const stored = { token: 'token', wallet, nickname, apiUrl: baseUrl };

/** Starts the desktop when somebody was signed in before, and the first question who that is fails. */
function start(failure: PlatformApiError) {
  vi.stubGlobal('fetch', async () => new Response());
  writeStoredDesktopSession(stored);
  const getMe = vi.fn().mockRejectedValueOnce(failure).mockResolvedValue({ wallet, nickname });
  const doNothing = () => {};
  return renderWidget(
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
}

it('the desktop asks for a new sign-in when the platform fails to check the earlier one', async () => {
  await start(new PlatformApiError(500, 'internal', '')).findByText('Sign in with wallet in browser');
  expect(getPlatformSession(baseUrl)).toBeNull();
});

it('the desktop stays signed in when it starts before the network', async () => {
  start(new PlatformApiError(0, 'unreachable', ''));
  await expect.poll(() => getPlatformSession(baseUrl)).toEqual(stored);
});
