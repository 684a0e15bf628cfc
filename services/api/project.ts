/*
 * Keeps the cloud projects in a map, and answers the requests for them, their versions, their
 * files and their collaborators. Most handlers for a single project go through getProject, which
 * checks the user's level and returns the stored object, so that changes to it last. Saving takes
 * several calls in order: the client asks for upload addresses, uploads the file of the version,
 * and then commits it. Projects leave through toCloudProject, which holds back the owner, the
 * versions and the collaborators.
 */
import { randomUUID } from 'node:crypto';
import type {
  CloudProjectVersion,
  ProjectUserAcl,
  projectApi,
  RequestedResource,
} from '@editor/services/project';
import { type Handlers, refuse } from '../handlers';
import {
  getVersionPath,
  type ProjectFilesState,
  permitUpload,
  seedProjectFiles,
} from '../hosts/projectFiles';
import type { State } from '../state';
import { getAccessLevel, mayReadProject, mayReadProjectsOf, type StoredProject } from './projectAccess';
import { getCapabilities } from './usage';

interface ProjectsState extends ProjectFilesState {
  projects: Map<string, StoredProject>;
}

export const seedProjects = (): ProjectsState => ({ projects: new Map(), ...seedProjectFiles() });

/** Returns a project with which the user may do this much. */
function getProject(
  { state, userId }: { state: State; userId: string },
  id: string,
  levels: readonly ProjectUserAcl['level'][] = ['owner', 'writer', 'reader'],
): StoredProject {
  // A project that doesn't exist is a 404, one that the user may not use this way a 403.
  const project = state.projects.get(id) ?? refuse(404);
  const level = getAccessLevel(project, userId);
  return level && levels.includes(level) ? project : refuse(403);
}
const writers = ['owner', 'writer'] as const;

/**
 * Takes three fields out and lets all others through. A new field of StoredProject that clients
 * shouldn't see has to be added to this list.
 */
const toCloudProject = ({ ownerId: _, versions: __, collaborators: ___, ...project }: StoredProject) =>
  project;

/**
 * Counts what the user owns, not what others share with them. Deleted projects stay in the map
 * until they are restored, but don't count.
 */
const countProjects = (state: State, userId: string): number =>
  [...state.projects.values()].filter((project) => project.ownerId === userId && !project.deletedAt).length;

/**
 * Has to run before the project is added or restored, since it asks whether there is room for one
 * more: with a maximum of 3, a user with 2 projects passes and one with 3 is refused.
 */
function refuseTooMany(state: State, userId: string, code: string): void {
  if (countProjects(state, userId) >= getCapabilities(state, userId).cloudProjects.maximumCount)
    refuse(403, code);
}

const now = (): string => new Date().toISOString();
const dayInMs = 86_400_000;

/**
 * Finds a version in three steps: access to the project, existence of the version, then its age.
 * The levels are handed on to getProject, so that a caller can ask for writers only.
 */
function getVersion(
  call: { state: State; userId: string; path: { id: string; versionId: string } },
  levels?: Parameters<typeof getProject>[2],
): CloudProjectVersion {
  const project = call.state.projects.get(call.path.id);
  // Comes before getProject to refuse with a code of its own, which getProject doesn't give. A
  // missing project falls through to the 404 there.
  if (project && !getAccessLevel(project, call.userId)) refuse(403, 'project-version/cannot-access-project');
  const version = getProject(call, call.path.id, levels).versions.find(
    ({ id }) => id === call.path.versionId,
  );
  if (!version) refuse(404);
  const { retentionDays } = getCapabilities(call.state, call.userId).versionHistory;
  // The plan of the user who asks decides, not that of the owner. With 7 days, a version is
  // refused once it is older than 604,800,000 milliseconds.
  if (Date.now() - Date.parse(version.createdAt) > retentionDays * dayInMs)
    refuse(403, 'project-version/version-outside-retention');
  return version;
}

function addCollaborator(state: State, project: StoredProject, acl: ProjectUserAcl): ProjectUserAcl {
  const code = (reason: string): string => `project-user-acl-creation/${reason}`;
  const account = [...state.accounts.values()].find(({ email }) => email === acl.email) ?? refuse(404);
  if (account.id === project.ownerId) refuse(400, code('user-is-owner'));
  if (getAccessLevel(project, account.id)) refuse(400, code('user-already-added'));
  // The limit is that of the project's owner, whoever is being added.
  const most = getCapabilities(state, project.ownerId).cloudProjects.maximumGuestCollaboratorsPerProject;
  // Without this line, a maximum of 0 would be refused by the next one, as too many collaborators,
  // though none are allowed at all.
  if (most === 0) refuse(403, code('collaborators-not-allowed'));
  if (project.collaborators.length >= most) refuse(403, code('too-many-guest-collaborators-on-project'));
  // The userId in the request is that of the owner who invites, as the POST handler demands. It is
  // replaced here by that of the invited account, by which access is looked up later.
  const added = { ...acl, userId: account.id };
  project.collaborators.push(added);
  return added;
}

export const projectHandlers: Handlers<typeof projectApi> = {
  'GET /project': ({ userId, state }) =>
    [...state.projects.values()].filter((project) => getAccessLevel(project, userId)).map(toCloudProject),
  'POST /project'({ body, userId, state }) {
    refuseTooMany(state, userId, 'project-creation/too-many-projects');
    // A new project has no currentVersion until the first commit. Deleting it before then removes
    // it for good.
    const project: StoredProject = {
      id: randomUUID(),
      name: body.name.slice(0, 60),
      gameId: body.gameId,
      lastModifiedAt: now(),
      ownerId: userId,
      versions: [],
      collaborators: [],
    };
    state.projects.set(project.id, project);
    return toCloudProject(project);
  },
  'GET /project/:id': (call) => toCloudProject(getProject(call, call.path.id)),
  'PATCH /project/:id': (call) =>
    toCloudProject(Object.assign(getProject(call, call.path.id, writers), call.body)),
  'DELETE /project/:id'(call) {
    const project = getProject(call, call.path.id, ['owner']);
    // What was never saved can't be restored either.
    if (project.currentVersion) project.deletedAt = now();
    else call.state.projects.delete(project.id);
    return toCloudProject(project);
  },
  'POST /project/:id/action/restore'(call) {
    const project = getProject(call, call.path.id, ['owner']);
    refuseTooMany(call.state, call.userId, 'project-restoration/too-many-projects');
    const { projectRestorationTimeWindowInSeconds: window } = getCapabilities(
      call.state,
      call.userId,
    ).cloudProjects;
    // A negative window means that there is no time limit. The window is in seconds, so 60 allows
    // 60,000 milliseconds. A project that isn't deleted counts as deleted just now, and passes.
    if (window >= 0 && Date.now() - Date.parse(project.deletedAt ?? now()) > window * 1000)
      refuse(403, 'project-restoration/restoration-window-expired');
    delete project.deletedAt;
    return toCloudProject(project);
  },
  'GET /user/:ownerId/project': ({ path, userId, state }) =>
    mayReadProjectsOf(state, path.ownerId, userId)
      ? [...state.projects.values()].filter(({ ownerId }) => ownerId === path.ownerId).map(toCloudProject)
      : refuse(403),
  'GET /user/:ownerId/project/:id'({ path, userId, state }) {
    const project = state.projects.get(path.id);
    if (!mayReadProjectsOf(state, path.ownerId, userId)) refuse(403);
    // The project must belong to the owner named in the path. One of somebody else is a 404, just
    // like one that doesn't exist.
    return project?.ownerId === path.ownerId ? toCloudProject(project) : refuse(404);
  },

  'GET /project/:id/action/authorize'({ path, userId, state, setCookie }) {
    const project = state.projects.get(path.id) ?? refuse(404);
    if (!mayReadProject(state, project, userId)) refuse(403);
    const token = randomUUID();
    state.fileTokens.set(token, { userId, projectId: project.id });
    // The path ties the cookie to the files of this one project, so cookies for several projects
    // can exist side by side.
    setCookie('vn_resource', token, `/files/project-resources/${project.id}`);
    return { vn_resource_jwt: token };
  },
  'GET /action/clear-authorization': {
    public({ state, setCookie }) {
      // Cookies of the same name with different paths are separate, so each project's path needs a
      // call of its own.
      for (const id of state.projects.keys())
        setCookie('vn_resource', null, `/files/project-resources/${id}`);
    },
  },
  'POST /project/:id/action/create-presigned-urls'(call) {
    const { id } = getProject(call, call.path.id, writers);
    // The body comes in one of two forms. This one is for versions: each entry gets a new id, and
    // commit later looks for the file under the path that getVersionPath makes of it.
    if ('resources' in call.body)
      return call.body.resources.map(() => permitUpload(call.state, getVersionPath(id, randomUUID())));
    return call.body.requestedResources.map((resource: RequestedResource) => {
      // Keeps files of the same name apart. Encoding the name keeps it a single part of the path:
      // "a/b.png" becomes "a%2Fb.png".
      const prefix = randomUUID().slice(0, 8);
      const path = `/${id}/resources/${prefix}-${encodeURIComponent(resource.filename)}`;
      return permitUpload(call.state, path, resource);
    });
  },
  'POST /project/:id/action/commit'(call) {
    const { state, userId, body } = call;
    const project = getProject(call, call.path.id, writers);
    // The editor didn't get the answer, and asks again.
    if (project.versions.some(({ id }) => id === body.newVersion)) return;
    // The upload has to come first, or the project would get a current version without a file.
    if (!state.projectFiles.has(getVersionPath(project.id, body.newVersion))) refuse(404);
    // Stays undefined when nothing is restored or the id is unknown. The spread below then adds
    // nothing.
    const restored = project.versions.find(({ id }) => id === body.restoredFromVersionId);
    // The date and label of the restored version are copied, so renaming that version later
    // doesn't change what is said here.
    const version: CloudProjectVersion = {
      id: body.newVersion,
      createdAt: now(),
      userId,
      ...(restored && {
        restoredFromVersion: {
          createdAt: restored.createdAt,
          ...(restored.label && { label: restored.label }),
        },
      }),
    };
    // Puts the newest version first.
    project.versions.unshift(version);
    project.currentVersion = version.id;
    project.lastModifiedAt = project.committedAt = version.createdAt;
    project.lastCommittedBy = userId;
  },

  'GET /project/:id/version': (call) => getProject(call, call.path.id).versions,
  'GET /project/:id/version/:versionId': (call) => getVersion(call),
  'PATCH /project/:id/version/:versionId': (call) =>
    Object.assign(getVersion(call, writers), { label: call.body.label.slice(0, 50) || undefined }),

  'GET /project-user-acl': (call) => getProject(call, call.query.projectId ?? '', ['owner']).collaborators,
  'POST /project-user-acl'(call) {
    if (call.body.userId !== call.userId) refuse(403);
    return addCollaborator(call.state, getProject(call, call.body.projectId, ['owner']), call.body);
  },
  'DELETE /project-user-acl'(call) {
    const { projectId = '', targetUserId = '' } = call.query;
    // Collaborators may leave.
    const project = getProject(call, projectId, targetUserId === call.userId ? undefined : ['owner']);
    // Removing somebody who isn't in the list changes nothing and is no error.
    project.collaborators = project.collaborators.filter(({ userId }) => userId !== targetUserId);
  },
};
