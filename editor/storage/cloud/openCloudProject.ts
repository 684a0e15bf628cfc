import type { AuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { type PageFiles, pageFilesTooLargeForCloud, restorePageFiles } from '@editor/project/pageFiles';
import { isBlobURL } from '@editor/project/resourceUrls';
import type { Session } from '@editor/services/makeServiceClient';
import { type CloudProject, projectApi } from '@editor/services/project';
import { delay } from '@foundation/async/delay';
import { msg } from '@foundation/i18n';
import { extractWebApiError, NotLoggedInError } from '@foundation/services/WebApiError';
import type { FileMetadata, OpenedFile, StorageProviderOperations } from '../StorageProvider';
import { type CloudAutosave, type CloudAutosaveKey, cloudAutosaves } from './CloudProjectAutosaveCache';
import { CloudProjectReadingError } from './cloudErrors';
import {
  authorizeCloudProjectResources,
  cloudProjectResourceMaxSize,
  getCloudProjectZip,
  hasRecentAccess,
} from './cloudFiles';
import { unzipFirstEntryAsText } from './versionArchive';

type OnProgress = Parameters<NonNullable<StorageProviderOperations['onOpen']>>[1];

export interface ProjectContent {
  resources?: { resources?: { name: string; file: string }[] };
}

const autosavePrefix = 'cache-autosave:';
/** In milliseconds. */
const longestLogin = 10_000;

let lastUserId: string | null = null;

/** Whoever was signed out by the service counts: their changes are still kept. Null for somebody who has logged out. */
export const getUserIdForAutosaves = ({ store }: AuthenticatedUser): string | null =>
  store.getState().session?.userId ?? lastUserId;

export function forgetLastUser(): void {
  lastUserId = null;
}

/** Who last opened or saved a project in this page, by its id, and from when the content is. */
const projectUses = new Map<string, { userId: string; time: number }>();
export const noteProjectUse = ({ userId }: Session, cloudProjectId: string, time = Date.now()): void =>
  void projectUses.set(cloudProjectId, { userId, time });

/**
 * Versions that were committed with changes of the open project, without an answer so far. When one of them is current, it
 * was, and nobody else made it.
 */
export const unansweredCommits = new Set<string>();

/** Whether a save would replace one that the user hasn't seen. */
export const isUnseen = (
  { currentVersion, committedAt }: CloudProject,
  seenVersion: string | undefined,
  ownCommits: Iterable<string> = unansweredCommits,
): boolean =>
  !!seenVersion &&
  !!currentVersion &&
  !!committedAt &&
  currentVersion !== seenVersion &&
  ![...ownCommits].includes(currentVersion);

/** Whether this page has opened or made the autosave. Otherwise, it holds other changes than the open project. */
export const isOfOpenProject = ({ createdAt }: CloudAutosave, cloudProjectId: string): boolean =>
  createdAt >= (projectUses.get(cloudProjectId)?.time ?? Number.POSITIVE_INFINITY);

/** Whoever has logged in while the project was open may not be able to open it, and would never find the changes. */
export const getAutosaveKey = (userId: string, cloudProjectId: string): CloudAutosaveKey => ({
  userId: projectUses.get(cloudProjectId)?.userId ?? userId,
  cloudProjectId,
});

/** Files of a saved project that couldn't be uploaded, such as large ones, are kept apart: no opening asks about them. */
export const getFilesKey = ({ userId, cloudProjectId }: CloudAutosaveKey): CloudAutosaveKey => ({
  userId,
  cloudProjectId: `${cloudProjectId}/files`,
});

/** Right after the start, it isn't known yet who is signed in. */
export async function getSession({ store }: AuthenticatedUser): Promise<Session> {
  await Promise.race([store.waitFor(({ loginState }) => loginState !== null), delay(longestLogin)]);
  const { session } = store.getState();
  if (!session) throw new NotLoggedInError();
  lastUserId = session.userId;
  return session;
}

/** Never rejects while somebody is logged in: without access, only the files can't be loaded. */
export async function ensureCanAccess(
  user: AuthenticatedUser,
  { fileIdentifier }: FileMetadata,
): Promise<void> {
  const session = await getSession(user);
  if (!hasRecentAccess(fileIdentifier)) await authorizeCloudProjectResources(session, fileIdentifier);
}

async function getCloudProject(
  session: Session,
  { fileIdentifier: id, ownerId }: FileMetadata,
): Promise<CloudProject> {
  const project = ownerId
    ? await projectApi('GET /user/:ownerId/project/:id', { path: { ownerId, id }, session })
    : await projectApi('GET /project/:id', { path: { id }, session });
  if (!project) throw new Error("Cloud project couldn't be fetched.");
  return project;
}

export async function openCloudProject(
  user: AuthenticatedUser,
  fileMetadata: FileMetadata,
  onProgress?: OnProgress,
): Promise<OpenedFile> {
  const session = await getSession(user);
  const { fileIdentifier } = fileMetadata;
  if (fileIdentifier.startsWith(autosavePrefix))
    return openAutosave(session, fileIdentifier.slice(autosavePrefix.length));
  onProgress?.(25, msg('Calibrating sensors'));
  const project = await getCloudProject(session, fileMetadata);
  onProgress?.(50, msg('Starting engine'));
  await authorizeCloudProjectResources(session, project.id);
  onProgress?.(75, msg('Checking tools'));
  const version = fileMetadata.version ?? project.currentVersion;
  const archive = await getCloudProjectZip(session, project, version).catch((cause) => {
    if (!isGone(cause)) throw cause;
    throw new CloudProjectReadingError('This save of the project is missing.', { cause });
  });
  onProgress?.(100, msg('Opening portal'));
  const content = await readVersion(archive);
  const filesKey = getFilesKey({ userId: session.userId, cloudProjectId: project.id });
  const kept = await cloudAutosaves.get(filesKey).catch((error) => {
    console.error('Unable to look for files that are only on this computer:', error);
  });
  if (kept) await restoreKeptFiles(content, kept);
  const time = Date.now();
  return {
    content,
    ...(version && { version }),
    onOpened: () => noteProjectUse(session, project.id, time),
  };
}

function restoreFiles(content: ProjectContent, files: PageFiles): void {
  const urls = restorePageFiles(content, files);
  for (const [formerUrl, { size }] of Object.entries(files))
    if (size > cloudProjectResourceMaxSize) pageFilesTooLargeForCloud.add(urls.get(formerUrl)!);
}

/**
 * The kept files have the URLs of the latest save here, since each opening gives them new ones. In earlier versions, they
 * are found by the names of their resources.
 */
async function restoreKeptFiles(content: ProjectContent, { project, files }: CloudAutosave): Promise<void> {
  const missing = (content.resources?.resources ?? []).filter(
    ({ file }) => isBlobURL(file) && !(file in files),
  );
  if (missing.length > 0) {
    const latest = JSON.parse(await project.text()) as ProjectContent;
    const latestFiles = new Map(latest.resources?.resources?.map(({ name, file }) => [name, file]));
    for (const resource of missing) resource.file = latestFiles.get(resource.name) ?? resource.file;
  }
  restoreFiles(content, files);
}

const isGone = (error: unknown): boolean => extractWebApiError(error)?.status === 404;

async function readVersion(archive: Blob): Promise<object> {
  try {
    const content: unknown = JSON.parse(await unzipFirstEntryAsText(archive));
    if (typeof content !== 'object' || content === null) throw new Error('The file holds no project.');
    return content;
  } catch (cause) {
    throw new CloudProjectReadingError('This save of the project is corrupt.', { cause });
  }
}

/** Whether a project can be read from this version. Rejects when that can't be told, as without a connection. */
export async function isCloudProjectVersionSane(
  session: Session,
  projectId: string,
  versionId: string,
): Promise<boolean> {
  try {
    await readVersion(await getCloudProjectZip(session, { id: projectId }, versionId));
    return true;
  } catch (error) {
    if (error instanceof CloudProjectReadingError || isGone(error)) return false;
    throw error;
  }
}

async function openAutosave(session: Session, cloudProjectId: string): Promise<OpenedFile> {
  const autosave = await cloudAutosaves.get({ userId: session.userId, cloudProjectId });
  if (!autosave) throw new Error(`Could not find cache entry for project id ${cloudProjectId}.`);
  await authorizeCloudProjectResources(session, cloudProjectId);
  const content = JSON.parse(await autosave.project.text()) as object;
  restoreFiles(content, autosave.files);
  return {
    content,
    ...(autosave.version && { version: autosave.version }),
    onOpened() {
      noteProjectUse(session, cloudProjectId, autosave.createdAt);
      for (const version of autosave.commits ?? []) unansweredCommits.add(version);
    },
  };
}

export const getAutosaveMetadata = (file: FileMetadata): FileMetadata => ({
  ...file,
  fileIdentifier: autosavePrefix + file.fileIdentifier,
});

/**
 * Every autosave holds changes that aren't in the cloud, also when somebody else has saved since: a save removes that of
 * its user.
 */
export async function getAutoSaveCreationDate(
  user: AuthenticatedUser,
  { fileIdentifier: cloudProjectId }: FileMetadata,
): Promise<number | null> {
  try {
    const { userId } = await getSession(user);
    return (await cloudAutosaves.get({ userId, cloudProjectId }))?.createdAt ?? null;
  } catch (error) {
    console.error('An error occurred while getting autosave creation date:', error);
    return null;
  }
}

export async function isAutoSaveMissingOtherSaves(
  user: AuthenticatedUser,
  fileMetadata: FileMetadata,
): Promise<boolean> {
  const session = await getSession(user);
  const { userId } = session;
  const autosave = await cloudAutosaves.get({ userId, cloudProjectId: fileMetadata.fileIdentifier });
  return (
    !!autosave && isUnseen(await getCloudProject(session, fileMetadata), autosave.version, autosave.commits)
  );
}
