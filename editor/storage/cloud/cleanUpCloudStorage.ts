import { forgetBoughtFiles } from '@foundation/files/boughtFiles';
import { offlineCaches } from '@foundation/files/editorSite';
import { cloudAutosaves } from './CloudProjectAutosaveCache';
import { clearCloudProjectResourcesAuthorization } from './cloudFiles';
import { forgetLastUser } from './openCloudProject';

/**
 * Removes what belongs to a user who isn't signed in any more: the access to files, and copies of projects. Whoever
 * didn't log out keeps the latter: they can hold work that isn't in the cloud yet.
 */
export async function cleanUpCloudStorage(userId: string, hasLoggedOut: boolean): Promise<void> {
  forgetBoughtFiles();
  // Nobody waits for the service: it may be down.
  clearCloudProjectResourcesAuthorization().catch((error) =>
    console.error('The access to the files of cloud projects could not be cleared:', error),
  );
  if (!hasLoggedOut) return;
  forgetLastUser();
  await Promise.all([
    cloudAutosaves.burst(userId),
    // Images of projects are among them. Only secure pages have any.
    ...Object.values(offlineCaches).map((name) => globalThis.caches?.delete(name)),
  ]);
}
