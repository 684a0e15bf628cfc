import { list, nothing, orNull, pages, record, texts } from './answers';
import { shape } from './endpoints';
import { makeServiceClient } from './makeServiceClient';

export interface CloudProject {
  id: string;
  name: string;
  /** The project's UUID. */
  gameId?: string;
  /** Missing until the project has been saved once. */
  currentVersion?: string;
  /** As all of these times, in the ISO format. */
  lastModifiedAt: string;
  committedAt?: string;
  /** A user's id. */
  lastCommittedBy?: string;
  deletedAt?: string;
}

/** One save. */
export interface CloudProjectVersion {
  id: string;
  createdAt: string;
  label?: string;
  /** Who saved it. */
  userId?: string;
  restoredFromVersion?: { label?: string; createdAt: string };
}

/** What somebody may do with a project of another user. */
export interface ProjectUserAcl {
  projectId: string;
  userId: string;
  email: string;
  feature: 'collaboration';
  level: 'owner' | 'writer' | 'reader';
}

/** A file of a project that is to be uploaded. */
export interface RequestedResource {
  type: 'project-resource';
  filename: string;
  /** In bytes. */
  size: number;
  sha512TruncatedTo256: string;
}

const project = orNull(record<CloudProject>('id'));
const version = orNull(record<CloudProjectVersion>('id'));

export const projectApi = makeServiceClient('project', {
  /** The user's own projects, deleted ones too, and those that others share. */
  'GET /project': { answer: list<CloudProject>('id', 'name') },
  'POST /project': { body: shape<{ name: string; gameId: string }>(), answer: record<CloudProject>('id') },
  'GET /project/:id': { answer: project },
  'PATCH /project/:id': { body: shape<{ name?: string; gameId?: string }>(), answer: project },
  'DELETE /project/:id': { answer: project },
  'POST /project/:id/action/restore': { body: shape<object>(), answer: project },
  /** The projects of a member of the user's team. */
  'GET /user/:ownerId/project': { answer: list<CloudProject>('id', 'name') },
  'GET /user/:ownerId/project/:id': { answer: project },

  /** Gives access to the project's files: to this page with a cookie, and to others with a token. */
  'GET /project/:id/action/authorize': {
    withCookies: true,
    answer: orNull(record<{ vn_resource_jwt?: string }>()),
  },
  'GET /action/clear-authorization': { isPublic: true, withCookies: true, answer: nothing },
  /** Answers a path on the host of the projects' files for each file that is to be uploaded. */
  'POST /project/:id/action/create-presigned-urls': {
    body: shape<{ resources: ['newProjectVersion'] } | { requestedResources: RequestedResource[] }>(),
    isWhole: true,
    answer: texts,
  },
  /** Makes an uploaded version the current one. */
  'POST /project/:id/action/commit': {
    body: shape<{ newVersion: string; previousVersion?: string; restoredFromVersionId?: string }>(),
    answer: nothing,
  },

  /** Newest first. */
  'GET /project/:id/version': {
    query: shape<{ goal?: 'history'; perPage?: number }>(),
    answer: pages<CloudProjectVersion>('id', 'createdAt'),
  },
  'GET /project/:id/version/:versionId': { answer: version },
  'PATCH /project/:id/version/:versionId': { body: shape<{ label: string }>(), answer: version },

  'GET /project-user-acl': {
    query: shape<{ projectId: string }>(),
    answer: list<ProjectUserAcl>('projectId', 'userId'),
  },
  /** The caller invites the user who has this address. */
  'POST /project-user-acl': {
    body: shape<Pick<ProjectUserAcl, 'projectId' | 'userId' | 'feature' | 'level' | 'email'>>(),
    answer: orNull(record<ProjectUserAcl>('projectId')),
  },
  'DELETE /project-user-acl': {
    query: shape<{ projectId: string; feature: ProjectUserAcl['feature']; targetUserId: string }>(),
    answer: nothing,
  },
});
