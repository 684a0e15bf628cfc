import { list } from './answers';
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

export const projectApi = makeServiceClient('project', {
  /** The user's own projects, deleted ones too, and those that others share. */
  'GET /project': { answer: list<CloudProject>('id', 'name') },
});
