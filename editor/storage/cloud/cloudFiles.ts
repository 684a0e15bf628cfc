/** The files of cloud projects: their versions, and their resources. */
import type { Session } from '@editor/services/makeServiceClient';
import { type CloudProject, projectApi } from '@editor/services/project';
import { runInPool } from '@foundation/async/runInPool';
import { fetchFile } from '@foundation/files/fetchFile';
import {
  addResourceTokenToUrl,
  forgetCloudProjectResourceTokens,
  getCloudResourceAccess,
  setCloudProjectResourceToken,
} from '@foundation/files/projectResourcesUrls';
import { readResponse } from '@foundation/files/readResponse';
import { sendBlob } from '@foundation/files/uploads';
import { getServiceUrl } from '@foundation/services/serviceUrls';
import { extractWebApiError, WebApiError } from '@foundation/services/WebApiError';
import { hashFile } from './hashFile';

/** In bytes. */
export const cloudProjectResourceMaxSize = 15_000_000;

const mostUploadsAtOnce = 10;
/** In milliseconds: the service ends an access after a time that it doesn't tell. */
const longestAccess = 10 * 60_000;

const authorizations = new Map<string, Promise<boolean>>();
/** Who has got access to the files of which project, and when. */
const accesses = new Map<string, { session: Session; time: number }>();

/** Gives this page, and the games that it starts, access to the project's files. Returns false when that fails. */
export function authorizeCloudProjectResources(session: Session, projectId: string): Promise<boolean> {
  // Several uploads can find at the same time that the access has expired.
  const running =
    authorizations.get(projectId) ??
    authorize(session, projectId).finally(() => authorizations.delete(projectId));
  authorizations.set(projectId, running);
  return running;
}

async function authorize(session: Session, projectId: string): Promise<boolean> {
  try {
    const answer = await projectApi('GET /project/:id/action/authorize', {
      path: { id: projectId },
      session,
    });
    const token = answer?.vn_resource_jwt;
    if (typeof token === 'string') setCloudProjectResourceToken(projectId, token);
    accesses.set(projectId, { session, time: Date.now() });
    return true;
  } catch (error) {
    console.warn(`The files of the cloud project ${projectId} may not be accessible:`, error);
    return false;
  }
}

export const hasRecentAccess = (projectId: string): boolean =>
  Date.now() - (accesses.get(projectId)?.time ?? 0) < longestAccess;

/** For a file that was refused although the project is open. Returns whether it is worth another try. */
export async function renewAccess(projectId: string): Promise<boolean> {
  const access = accesses.get(projectId);
  return !!access && authorizeCloudProjectResources(access.session, projectId);
}

export async function clearCloudProjectResourcesAuthorization(): Promise<void> {
  forgetCloudProjectResourceTokens();
  accesses.clear();
  await projectApi('GET /action/clear-authorization');
}

function assertOk(status: number): void {
  if (status < 200 || status >= 300)
    throw new WebApiError("The host of the projects' files", status, null, null);
}

/** The access may have expired: it is then asked for once more. */
async function withAccess<Result>(
  session: Session,
  projectId: string,
  url: string,
  request: (url: string) => Promise<Result>,
): Promise<Result> {
  if (!getCloudResourceAccess(projectId)) await authorizeCloudProjectResources(session, projectId);
  return request(addResourceTokenToUrl(url)).catch(async (error) => {
    if (extractWebApiError(error)?.status !== 403) throw error;
    await authorizeCloudProjectResources(session, projectId);
    return request(addResourceTokenToUrl(url));
  });
}

/** The service answers with paths on the host of the files. Nothing is uploaded elsewhere. */
function getUploadUrl(path: string): string {
  if (!/^\/(?!\/)/.test(path)) throw new Error("The service gave an upload URL that isn't on its own host.");
  return getServiceUrl('projectResources') + path;
}

const upload = (
  session: Session,
  projectId: string,
  path: string,
  content: Blob,
  signal?: AbortSignal,
): Promise<void> =>
  withAccess(session, projectId, getUploadUrl(path), async (url) =>
    assertOk(
      await sendBlob(content, url, {
        method: 'POST',
        contentType: content.type || 'application/octet-stream',
        withCredentials: true,
        signal,
      }),
    ),
  );

export interface UploadedResource {
  /** Null when the upload failed. */
  url: string | null;
  error: Error | null;
}

/** Uploads files for the project's resources. The results are in the order of the files: one can fail alone. */
export async function uploadProjectResourceFiles(
  session: Session,
  projectId: string,
  files: readonly File[],
  onProgress: (done: number, total: number) => void,
  signal?: AbortSignal,
): Promise<UploadedResource[]> {
  if (files.length === 0) return [];
  const paths = await projectApi('POST /project/:id/action/create-presigned-urls', {
    path: { id: projectId },
    session,
    signal,
    body: {
      requestedResources: await Promise.all(
        files.map(async (file) => ({
          type: 'project-resource' as const,
          filename: file.name,
          size: file.size,
          sha512TruncatedTo256: await hashFile(file),
        })),
      ),
    },
  });
  const results: UploadedResource[] = files.map(() => ({ url: null, error: null }));
  let done = 0;
  await runInPool([...files.entries()], mostUploadsAtOnce, async ([index, file]) => {
    const path = paths[index] ?? '';
    results[index] = await upload(session, projectId, path, file, signal).then(
      () => ({ url: getUploadUrl(path).replace(/\?.*/s, ''), error: null }),
      (error) => ({ url: null, error }),
    );
    onProgress(++done, files.length);
  });
  return results;
}

/** Uploads a version, which only counts once it is committed. Returns its id. */
export async function uploadVersion(
  session: Session,
  projectId: string,
  path: string,
  archive: Blob,
): Promise<string> {
  const [, versionId] = /\/([^/?]+)\.zip(?:\?|$)/.exec(path) ?? [];
  if (!versionId) throw new Error('The service gave no id for the new version.');
  await upload(session, projectId, path, archive);
  return versionId;
}

/** The archive of a version, or of the current one. */
export async function getCloudProjectZip(
  session: Session,
  { id, currentVersion }: Pick<CloudProject, 'id' | 'currentVersion'>,
  versionId: string | undefined = currentVersion,
): Promise<Blob> {
  if (!versionId) throw new Error('This project was created, but never saved.');
  const path = `/${encodeURIComponent(id)}/versions/${encodeURIComponent(versionId)}.zip`;
  return withAccess(session, id, getServiceUrl('projectResources') + path, async (url) => {
    const response = await fetchFile(url, { credentials: 'include' });
    if (!response.ok) await response.body?.cancel();
    assertOk(response.status);
    return readResponse(response);
  });
}
