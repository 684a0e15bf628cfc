import { createContext } from 'react';

/** Called with what the user chose in a profile. */
export interface PublicProfileCallbacks {
  onAssetPackOpen?: (assetPack: unknown) => void;
  onGameTemplateOpen?: (gameTemplate: unknown) => void;
  onGameOpen?: (gameId: string) => void;
  onExampleOpen?: (example: unknown) => void;
}

export interface PublicProfileRequest {
  userId: string;
  /** In place of what the editor does by itself. */
  callbacks?: PublicProfileCallbacks;
}

/** Shows the public profiles of other users. Nothing happens without the games website, which has them. */
export const PublicProfileContext = createContext<{
  openUserPublicProfile: (profile: PublicProfileRequest) => void;
}>({ openUserPublicProfile() {} });
