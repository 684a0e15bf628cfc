import { type UserPublicProfile, userApi } from '@editor/services/user';
import { hasService } from '@foundation/services/serviceUrls';

/** Without the online services, nobody is found. */
export const searchCreatorPublicProfilesByUsername = async (
  username: string,
): Promise<UserPublicProfile[]> =>
  hasService('user')
    ? userApi('GET /user-public-profile/search', { query: { username, type: 'creator' } })
    : [];

/** By id. Unknown users are missing. */
export const getUserPublicProfilesByIds = async (
  ids: readonly string[],
): Promise<Record<string, UserPublicProfile>> =>
  hasService('user') && ids.length > 0
    ? userApi('GET /user-public-profile', { query: { id: ids.join(',') } })
    : {};
