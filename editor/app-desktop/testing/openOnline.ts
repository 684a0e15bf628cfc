import { signInDesktop } from '@editor/platform/testing/signInDesktop';
import { TestWallet } from '@editor/platform/testing/TestWallet';
import { logInFromPalette } from '@editor/storage/cloud/testing/cloudPeople';
import { onTestFinished } from 'vitest';
import { people } from '../../../services/people';
import { startPlatform } from '../../../services/platform/startPlatform';
import { startServices } from '../../../services/startServices';
import { openRichProject } from './openRichProject';
import { registerOnPlatform } from './visitServices';

/** Opens the project that has something of everything, with the online services: signed in everywhere, or nowhere. */
export async function openRichProjectOnline({ isSignedIn }: { isSignedIn: boolean }) {
  const services = await startServices();
  onTestFinished(() => services.close());
  // On the desktop, nobody gets past the platform's sign-in.
  const platform = isSignedIn ? await startPlatform() : undefined;
  onTestFinished(() => platform?.close());
  const opened = await openRichProject({ servicesUrl: services.url, platformUrl: platform?.url });
  onTestFinished(opened.close);
  if (platform) {
    // She also teaches: so she has all sections of the home page.
    services.state.teams.get('cleo-class')!.admins.add(people.ada.id);
    await signInDesktop(opened.page, platform, new TestWallet(), people.ada.username);
    await logInFromPalette(opened.page, people.ada);
    await registerOnPlatform(opened.page);
  }
  return { ...opened, services };
}
