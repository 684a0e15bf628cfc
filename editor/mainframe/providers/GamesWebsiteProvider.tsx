/*
 * Lets the editor's children ask for a user's public profile, and shows embedded pages of the
 * games website beside them. A request passes through the context into the `profile` state, which
 * mounts the dialog. What users choose there, or in the Play frame, becomes a route change, an
 * opened template or a call to the requester's own callbacks. Without the gamesWebsite service,
 * the children are returned as they are.
 */
import { useGamesPlatform } from '@editor/home/play/GamesPlatform';
import { RouterContext } from '@editor/workbench/RouterContext';
import { loadLater } from '@foundation/loadLater';
import { useStoreValue } from '@foundation/Store';
import { hasService } from '@foundation/services/serviceUrls';
import { PublicProfileContext, type PublicProfileRequest } from '@ui/chips/PublicProfileContext';
import { type ReactNode, Suspense, useContext, useMemo, useState } from 'react';
import { openProfile } from '../navigation/openProfile';
import { openTemplate } from '../project/openTemplate';
import { useMainFrame } from '../state/MainFrameContext';

const PublicProfileDialog = loadLater(
  async () => (await import('@editor/profile/PublicProfileDialog')).PublicProfileDialog,
);
const GamesPlatformFrame = loadLater(
  async () => (await import('@editor/home/play/GamesPlatformFrame')).GamesPlatformFrame,
);

/** Shows the pages of the games website that the editor embeds: public profiles, and that of the Play section. */
export function GamesWebsiteProvider({ children }: { children: ReactNode }) {
  const { frame } = useMainFrame();
  const { navigateToRoute } = useContext(RouterContext);
  const [profile, setProfile] = useState<PublicProfileRequest | null>(null);
  // The state setter keeps its identity, so the service never changes and opening a profile
  // doesn't render the context's consumers again.
  const service = useMemo(() => ({ openUserPublicProfile: setProfile }), []);
  const hasPlatform = useStoreValue(useGamesPlatform(), ({ url }) => url !== null);
  // Stays below the hooks, because React needs the same hooks to run in each render.
  if (!hasService('gamesWebsite')) return children;

  // Object() turns null and undefined into an empty object, so that reading `id` can't throw. For
  // 'asset-pack' and { id: 'a1' }, the store opens with { 'asset-pack': 'product-a1' }; without a
  // string id, nothing happens.
  const openProduct = (kind: string) => (product: unknown) => {
    const { id } = Object(product) as { id?: unknown };
    if (typeof id === 'string') navigateToRoute('store', { [kind]: `product-${id}` });
  };
  const openExample = (slug: unknown) => {
    if (typeof slug === 'string') void openTemplate(frame, slug);
  };
  // The callbacks of the request come last, so they replace the defaults of the same name.
  const actions = {
    onAssetPackOpen: openProduct('asset-pack'),
    onGameTemplateOpen: openProduct('game-template'),
    onGameOpen: (gameId: string) => navigateToRoute('play', { 'playable-game-id': gameId }),
    onExampleOpen: (example: unknown) => openExample(Object(example).slug),
    ...profile?.callbacks,
  };
  // Closes before acting: if the action itself requests another profile, that later state update
  // wins and the new dialog stays open.
  const closeAfter =
    <Chosen,>(act: (chosen: Chosen) => void) =>
    (chosen: Chosen) => {
      setProfile(null);
      act(chosen);
    };
  return (
    <PublicProfileContext value={service}>
      {children}
      <Suspense>
        {hasPlatform && (
          <GamesPlatformFrame onOpenExample={openExample} onOpenProfile={() => void openProfile(frame)} />
        )}
        {profile && (
          <PublicProfileDialog
            key={profile.userId}
            userId={profile.userId}
            onClose={() => setProfile(null)}
            onAssetPackOpen={closeAfter(actions.onAssetPackOpen)}
            onGameTemplateOpen={closeAfter(actions.onGameTemplateOpen)}
            onGameOpen={closeAfter(actions.onGameOpen)}
            onExampleOpen={closeAfter(actions.onExampleOpen)}
          />
        )}
      </Suspense>
    </PublicProfileContext>
  );
}
