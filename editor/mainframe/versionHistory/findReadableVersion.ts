import type { Page } from '@editor/services/answers';
import type { Session } from '@editor/services/makeServiceClient';
import { type CloudProjectVersion, projectApi } from '@editor/services/project';
import { isCloudProjectVersionSane } from '@editor/storage/cloud/openCloudProject';
import { isRefused } from '@foundation/services/WebApiError';

/**
 * The newest version before the latest one from which a project can be read. Null when there is none. Rejects when none
 * was found, but the service has refused some.
 */
export async function findReadableVersion(
  session: Session,
  projectId: string,
): Promise<CloudProjectVersion | null> {
  let refusal: unknown = null;
  const isReadable = (versionId: string) =>
    isCloudProjectVersionSane(session, projectId, versionId).catch((error) => {
      if (!isRefused(error)) throw error;
      refusal = error;
      return false;
    });
  let nextPage: string | null = null;
  let first = 1;
  do {
    const page: Page<CloudProjectVersion> = await projectApi('GET /project/:id/version', {
      path: { id: projectId },
      query: {},
      session,
      ...(nextPage && { nextPage }),
    });
    // One after the other: usually the first one can be read.
    for (const version of page.items.slice(first)) if (await isReadable(version.id)) return version;
    ({ nextPage } = page);
    first = 0;
  } while (nextPage);
  if (refusal) throw refusal;
  return null;
}
