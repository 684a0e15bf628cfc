import { signInDesktop } from '@editor/platform/testing/signInDesktop';
import { TestWallet } from '@editor/platform/testing/TestWallet';
import { logInFromPalette } from '@editor/storage/cloud/testing/cloudPeople';
import { people } from '../../../services/people';
import { startPlatform } from '../../../services/platform/startPlatform';
import { startServices } from '../../../services/startServices';
import { openRichProject } from './openRichProject';
import { registerOnPlatform } from './visitServices';

/**
 * Opens the project that has something of everything, with the online services. Nobody is logged in there before
 * `logIn`; with the games platform, its sign-in is done, since it covers the window.
 */
export async function openRichProjectOnline({ hasPlatform }: { hasPlatform: boolean }) {
  const { ada } = people;
  const services = await startServices();
  const platform = hasPlatform ? await startPlatform() : undefined;
  const opened = await openRichProject({ servicesUrl: services.url, platformUrl: platform?.url });
  const { page } = opened;
  if (platform) await signInDesktop(page, platform, new TestWallet(), ada.username);

  return {
    ...opened,
    services,
    platform,
    async logIn() {
      // She also teaches: so she has all sections of the home page.
      services.state.teams.get('cleo-class')!.admins.add(ada.id);
      await logInFromPalette(page, ada);
      if (platform) await registerOnPlatform(page);
    },
    async rememberStart() {
      const startAgain = await opened.rememberStart();
      const servicesState = structuredClone(services.state);
      const { getTime, ...platformState } = platform?.state ?? {};
      const rememberedPlatform = structuredClone(platformState);
      return async () => {
        services.workAgain();
        platform?.workAgain();
        Object.assign(services.state, structuredClone(servicesState));
        if (platform) Object.assign(platform.state, structuredClone(rememberedPlatform));
        await startAgain();
      };
    },
    async close() {
      await opened.close();
      await Promise.all([services.close(), platform?.close()]);
    },
  };
}
