import { createContext } from 'react';

export interface UserPublicProfile {
  id: string;
  username: string | null;
}

export interface UserProfilesService {
  searchCreatorPublicProfilesByUsername(text: string): Promise<UserPublicProfile[]>;
  /** By id. Unknown users are missing. */
  getUserPublicProfilesByIds(ids: readonly string[]): Promise<Record<string, UserPublicProfile>>;
}

/** Without the online services, nobody is found. */
export const UserProfilesContext = createContext<UserProfilesService>({
  searchCreatorPublicProfilesByUsername: async () => [],
  getUserPublicProfilesByIds: async () => ({}),
});
