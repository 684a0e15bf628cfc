import { list } from './answers';
import { makeServiceClient, shape } from './makeServiceClient';

export interface Release {
  /** The version. */
  name: string;
  /** In Markdown. */
  description?: string;
}

export const releaseApi = makeServiceClient('release', {
  /** Newest first. */
  'GET /release': { isPublic: true, query: shape<{ last: number }>(), answer: list<Release>('name') },
});
