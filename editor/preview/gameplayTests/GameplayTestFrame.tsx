/*
 * Mounts the window's layout while the shared store holds a game, and tells the store whether a
 * game can be shown at all. `loadGameplayTestFrame` throws until the effect here has set
 * `isMounted`.
 */
import { loadLater } from '@foundation/loadLater';
import { useStoreValue } from '@foundation/Store';
import { Suspense, useEffect } from 'react';
import type { PreviewDebuggerServer } from '../PreviewDebuggerServer';
import { closeGameplayTestFrame, gameplayTestFrameStore } from './frameState';

const GameplayTestFrameLayout = loadLater(
  async () => (await import('./internal/GameplayTestFrameLayout')).GameplayTestFrameLayout,
);

interface GameplayTestFrameProps {
  previewDebuggerServer: PreviewDebuggerServer | null;
  onStopRequested(): void;
}

/** The floating window in which gameplay tests play. Renders nothing until a game is loaded into it. */
export function GameplayTestFrame(props: GameplayTestFrameProps) {
  const game = useStoreValue(gameplayTestFrameStore, (state) => state.game);
  useEffect(() => {
    gameplayTestFrameStore.update({ isMounted: true });
    return () => {
      gameplayTestFrameStore.update({ isMounted: false });
      // A game left in the store would be loaded again by the next mount.
      closeGameplayTestFrame();
    };
  }, []);
  // The location is the key: a game at another one gets a new iframe, and a layout whose own state
  // starts afresh.
  return (
    game && (
      <Suspense>
        <GameplayTestFrameLayout key={game.previewIndexHtmlLocation} {...game} {...props} />
      </Suspense>
    )
  );
}
