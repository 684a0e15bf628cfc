import type { Project } from '@core/library';
import type { AuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { getUserPublicProfilesByIds } from '@editor/account/users/publicProfiles';
import { readPageFiles } from '@editor/project/pageFiles';
import { serializeToJSONInBackground } from '@editor/project/serialization/backgroundSerializer/BackgroundSerializer';
import { serializeChanges } from '@editor/project/serialization/serializeChanges';
import { serializeInSlices } from '@editor/project/serialization/serializeInSlices';
import { createOnce } from '@editor/services/lostAnswers';
import type { Session } from '@editor/services/makeServiceClient';
import { type CloudProject, projectApi } from '@editor/services/project';
import { retryIfFailed } from '@foundation/async/retryIfFailed';
import { i18n, msg } from '@foundation/i18n';
import { isRefused, WebApiError } from '@foundation/services/WebApiError';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import type {
  FileMetadata,
  SaveAsLocation,
  SaveOptions,
  SaveResult,
  StorageProviderOperations,
  StorageQuestions,
} from '../StorageProvider';
import { type CloudAutosaveKey, cloudAutosaves } from './CloudProjectAutosaveCache';
import { forgetAsKept, noteAsKept } from './cloudErrors';
import { uploadVersion } from './cloudFiles';
import {
  getAutosaveKey,
  getFilesKey,
  getSession,
  getUserIdForAutosaves,
  isOfOpenProject,
  isUnseen,
  noteProjectUse,
  type ProjectContent,
  unansweredCommits,
} from './openCloudProject';
import { packVersionInBackground } from './packVersionInBackground';

export const cloudProjectNameMaxLength = 60;

async function serialize(
  project: Project,
  { useBackgroundSerializer, canonicalEventSerialization }: Partial<SaveOptions>,
): Promise<Blob> {
  const json = useBackgroundSerializer
    ? await serializeToJSONInBackground(project)
    : await serializeInSlices(project, { canonicalEventSerialization });
  return new Blob([json, '\n']);
}

/** Keeps changes on this computer. Returns false when that isn't possible: a save must not fail for it. */
async function keepAutosave(
  key: CloudAutosaveKey,
  project: Project,
  json: Blob,
  version: string | undefined,
): Promise<boolean> {
  try {
    const name = project.getName();
    const files = await readPageFiles(project);
    const commits = [...unansweredCommits];
    await cloudAutosaves.put(key, { name, project: json, files, commits, ...(version && { version }) });
    return true;
  } catch (error) {
    console.error('[CloudProjectWriter] Unable to keep a copy of the changes:', error);
    return false;
  }
}

/**
 * Files that couldn't be uploaded would end with this page. Those that only earlier versions have stay, too:
 * `openCloudProject` finds them by the names of their resources. Returns false when that isn't possible.
 */
async function keepFiles(key: CloudAutosaveKey, project: Project, version: string): Promise<boolean> {
  try {
    const pageFiles = await readPageFiles(project);
    if (Object.keys(pageFiles).length === 0) return true;
    const earlier = await cloudAutosaves.get(key);
    const known = earlier ? (JSON.parse(await earlier.project.text()) as ProjectContent) : {};
    const own = project.getResourcesManager().resources.map((resource) => ({
      name: resource.getName(),
      file: resource.getFile(),
    }));
    const files = { ...earlier?.files, ...pageFiles };
    const named = [...(known.resources?.resources ?? []), ...own].filter(({ file }) => file in files);
    const latest = new Map(named.map(({ name, file }) => [name, file]));
    const resources = [...latest].map(([name, file]) => ({ name, file }));
    await cloudAutosaves.put(key, {
      name: project.getName(),
      project: new Blob([JSON.stringify({ resources: { resources } })]),
      files: Object.fromEntries(resources.map(({ file }) => [file, files[file]!])),
      version,
    });
    return true;
  } catch (error) {
    console.error('[CloudProjectWriter] Unable to keep files that are only on this computer:', error);
    return false;
  }
}

const removeAutosave = (key: CloudAutosaveKey): Promise<void> =>
  cloudAutosaves
    .remove(key)
    .catch((error) => console.error('[CloudProjectWriter] Unable to remove an autosave:', error));

/** Returns whether the changes are kept. */
export async function autoSaveCloudProject(
  user: AuthenticatedUser,
  project: Project,
  { fileIdentifier: cloudProjectId, version }: FileMetadata,
): Promise<boolean> {
  const userId = getUserIdForAutosaves(user);
  if (!userId) return false;
  const json = new Blob([await serializeChanges(project), '\n']);
  return keepAutosave(getAutosaveKey(userId, cloudProjectId), project, json, version);
}

/** For a project that the user has deleted. Its files stay: it can be restored. */
export const forgetAutosave = ({ userId }: Session, cloudProjectId: string): Promise<void> =>
  removeAutosave(getAutosaveKey(userId, cloudProjectId));

/** For the open project, once it was saved as a copy or its changes were canceled. Those that it was opened without stay. */
export async function forgetOwnAutosave(
  user: AuthenticatedUser,
  { fileIdentifier: cloudProjectId }: FileMetadata,
): Promise<void> {
  const userId = getUserIdForAutosaves(user);
  if (!userId) return;
  const key = getAutosaveKey(userId, cloudProjectId);
  const autosave = await cloudAutosaves.get(key);
  if (autosave && isOfOpenProject(autosave, cloudProjectId)) await removeAutosave(key);
}

async function getPresignedUrlForNewVersion(session: Session, id: string): Promise<string> {
  const [url] = await retryIfFailed({ times: 2 }, () =>
    projectApi('POST /project/:id/action/create-presigned-urls', {
      path: { id },
      session,
      body: { resources: ['newProjectVersion'] },
    }),
  );
  if (!url)
    throw new Error('No presigned url was returned from getting presigned url for version upload api call.');
  return url;
}

async function commitVersion(
  session: Session,
  id: string,
  body: { newVersion: string; previousVersion?: string; restoredFromVersionId?: string },
): Promise<void> {
  const commit = () => projectApi('POST /project/:id/action/commit', { path: { id }, session, body });
  try {
    // A second commit of the same version changes nothing.
    await commit().catch((error) => (isRefused(error) ? Promise.reject(error) : commit()));
    unansweredCommits.delete(body.newVersion);
  } catch (error) {
    if (isRefused(error)) unansweredCommits.delete(body.newVersion);
    throw error;
  }
}

interface VersionOptions extends Partial<SaveOptions> {
  /** Asked when all is uploaded, right before it becomes the current version: somebody may save meanwhile. */
  mayCommit?(): Promise<boolean>;
}

/** Saves the project as a new version, and returns its id. Null when it may not become the current one. */
async function saveVersion(
  session: Session,
  project: Project,
  cloudProjectId: string,
  { mayCommit, previousVersion, restoredFromVersionId, ...options }: VersionOptions = {},
): Promise<string | null> {
  const startTime = performance.now();
  const key = getAutosaveKey(session.userId, cloudProjectId);
  const json = await serialize(project, options);
  const serializationTime = performance.now() - startTime;
  // The editor may end at any time from here on.
  let keeping = keepAutosave(key, project, json, previousVersion);
  try {
    const [uploadPath, archive] = await Promise.all([
      getPresignedUrlForNewVersion(session, cloudProjectId),
      packVersionInBackground(json),
    ]);
    const newVersion = await retryIfFailed({ times: 2 }, () =>
      uploadVersion(session, cloudProjectId, uploadPath, archive),
    );
    // Whoever opens the autosave, because the editor ended before the answer, has already seen this version.
    unansweredCommits.add(newVersion);
    keeping = keeping.then(() => keepAutosave(key, project, json, previousVersion));
    if (mayCommit && !(await mayCommit())) return null;
    await keeping;
    await commitVersion(session, cloudProjectId, {
      newVersion,
      ...(previousVersion && { previousVersion }),
      ...(restoredFromVersionId && { restoredFromVersionId }),
    });
    noteProjectUse(session, cloudProjectId);
    const filesKey = getFilesKey({ userId: session.userId, cloudProjectId });
    // Until the files are kept elsewhere, only the autosave has them.
    if (await keepFiles(filesKey, project, newVersion)) await removeAutosave(key);
    console.info(
      `[CloudProjectWriter] Project saved in ${Math.round(performance.now() - startTime)}ms (including ${Math.round(serializationTime)}ms for serialization)`,
    );
    return newVersion;
  } catch (error) {
    if (await keeping) noteAsKept(error);
    throw error;
  }
}

async function confirmCloudProjectOverwrite(
  { userId }: Session,
  { committedAt, lastCommittedBy }: CloudProject,
  { showConfirmation }: StorageQuestions,
): Promise<boolean> {
  const time = new Date(committedAt!);
  const values = {
    date: time.toLocaleDateString('en-GB').replaceAll('/', '-'),
    time: time.toLocaleTimeString('en-GB'),
  };
  const getMessage = async () => {
    if (lastCommittedBy === userId)
      return msg(
        'You modified this project on the {date} at {time}. Do you want to overwrite your changes?',
        values,
      );
    const profiles = lastCommittedBy
      ? await getUserPublicProfilesByIds([lastCommittedBy]).catch(() => null)
      : null;
    const username = profiles?.[lastCommittedBy!]?.username;
    return username
      ? msg(
          'This project was modified by {username} on the {date} at {time}. Do you want to overwrite their changes?',
          { ...values, username: escapeMarkdown(username) },
        )
      : msg(
          'This project was modified by someone else on the {date} at {time}. Do you want to overwrite their changes?',
          values,
        );
  };
  return showConfirmation({
    level: 'warning',
    title: msg('Project was modified'),
    message: msg('{question} That save stays in the version history.', {
      question: i18n._(await getMessage()),
    }),
    confirmButtonLabel: msg('Overwrite'),
    makeDismissButtonPrimary: true,
  });
}

/** The service lists the project by the name and the game that it had when it was last saved. */
async function updateDetails(
  user: AuthenticatedUser,
  session: Session,
  project: Project,
  listed: CloudProject,
): Promise<void> {
  const name = project.getName().slice(0, cloudProjectNameMaxLength);
  const gameId = project.getProjectUuid();
  if ((name === listed.name || !name.trim()) && gameId === listed.gameId) return;
  try {
    const body = { gameId, ...(name.trim() && { name }) };
    await projectApi('PATCH /project/:id', { path: { id: listed.id }, session, body });
    user.onCloudProjectsChanged();
  } catch (error) {
    console.error('Could not update the name of the cloud project:', error);
  }
}

export async function saveCloudProject(
  user: AuthenticatedUser,
  project: Project,
  fileMetadata: FileMetadata,
  options: Partial<SaveOptions>,
  questions: StorageQuestions,
): Promise<SaveResult> {
  const session = await getSession(user).catch(async (error) => {
    if (await autoSaveCloudProject(user, project, fileMetadata)) noteAsKept(error);
    throw error;
  });
  const { fileIdentifier: id } = fileMetadata;
  const getListed = async (): Promise<CloudProject> => {
    // All is uploaded by now: a connection that fails for a moment must not undo that.
    const project = await retryIfFailed({ times: 2 }, () =>
      projectApi('GET /project/:id', { path: { id }, session }),
    );
    // In the trash, nobody would find the changes.
    if (!project || project.deletedAt) throw new WebApiError('/project/{id} of Project API', 404, null, null);
    return project;
  };
  let listed: CloudProject | null = null;
  let hasReplacedNewerVersion = false;
  const version = await saveVersion(session, project, id, {
    ...options,
    async mayCommit() {
      listed = await getListed();
      let seenVersion = fileMetadata.version;
      while (!options.skipNewVersionWarning && isUnseen(listed, seenVersion)) {
        if (!(await confirmCloudProjectOverwrite(session, listed, questions))) return false;
        // While the question was open, somebody may have saved again.
        seenVersion = listed.currentVersion;
        listed = await getListed();
      }
      hasReplacedNewerVersion = isUnseen(listed, seenVersion);
      return true;
    },
  });
  if (!version) return { wasSaved: false, fileMetadata };
  await updateDetails(user, session, project, listed!);
  return {
    wasSaved: true,
    hasReplacedNewerVersion,
    fileMetadata: {
      ...fileMetadata,
      version,
      name: project.getName(),
      gameId: project.getProjectUuid(),
      lastModifiedDate: Date.now(),
    },
  };
}

async function createCloudProject(session: Session, body: { name: string; gameId: string }): Promise<string> {
  const { id } = await createOnce(projectApi('POST /project', { session, body }), async () =>
    (await projectApi('GET /project', { session })).find(
      ({ name, gameId, currentVersion }) => !currentVersion && name === body.name && gameId === body.gameId,
    ),
  );
  return id;
}

type SaveAsCallbacks = Parameters<NonNullable<StorageProviderOperations['onSaveProjectAs']>>[2];

/** Saves the project as a new one in the cloud. When that fails, nothing of it stays there. */
export async function saveAsCloudProject(
  user: AuthenticatedUser,
  project: Project,
  location: SaveAsLocation | null,
  { onStartSaving, onMoveResources }: SaveAsCallbacks,
): Promise<SaveResult> {
  const name = location?.name ?? '';
  if (!name.trim()) throw new Error('A name was not chosen before saving as.');
  const session = await getSession(user);
  onStartSaving();
  const gameId = project.getProjectUuid();
  const id = await createCloudProject(session, { name: name.slice(0, cloudProjectNameMaxLength), gameId });
  try {
    const fileMetadata: FileMetadata = { fileIdentifier: id, name, gameId };
    await onMoveResources({ newFileMetadata: fileMetadata });
    const version = await saveVersion(session, project, id);
    if (!version) throw new Error('No version id was returned from committing api call.');
    // The files beside the one that it had on this computer aren't its own any more.
    project.setProjectFile('');
    return { wasSaved: true, fileMetadata: { ...fileMetadata, version, lastModifiedDate: Date.now() } };
  } catch (error) {
    console.error('An error occurred while creating a cloud project', error);
    await projectApi('DELETE /project/:id', { path: { id }, session }).catch((cause) =>
      console.error('The unfinished cloud project could not be deleted:', cause),
    );
    await removeAutosave({ userId: session.userId, cloudProjectId: id });
    forgetAsKept(error);
    throw error;
  } finally {
    user.onCloudProjectsChanged();
  }
}
