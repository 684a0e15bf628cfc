import { createContext } from 'react';

/** Called with what the user chose in a profile. */
export interface PublicProfileCallbacks {
  onAssetPackOpen?: (assetPack: unknown) => void;
  onGameTemplateOpen?: (gameTemplate: unknown) => void;
  onGameOpen?: (gameId: string) => void;
  onExampleOpen?: (example: unknown) => void;
}

/** Shows the public profiles of other users. Nothing happens while the online services are off. */
export const PublicProfileContext = createContext<{
  openUserPublicProfile: (profile: { userId: string; callbacks?: PublicProfileCallbacks }) => void;
  configureNewProjectActions: (actions: Record<string, unknown>) => void;
}>({ openUserPublicProfile() {}, configureNewProjectActions() {} });
