import type { Session } from '@editor/services/makeServiceClient';
import { type CloudProjectVersion, projectApi } from '@editor/services/project';
import { isCloudProjectVersionSane } from '@editor/storage/cloud/openCloudProject';

/** The newest version before the latest one from which a project can be read. Null when there is none. */
export async function findReadableVersion(
  session: Session,
  projectId: string,
): Promise<CloudProjectVersion | null> {
  const { items } = await projectApi('GET /project/:id/version', {
    path: { id: projectId },
    query: {},
    session,
  });
  // One after the other: usually the first one can be read.
  for (const version of items.slice(1))
    if (await isCloudProjectVersionSane(session, projectId, version.id)) return version;
  return null;
}
