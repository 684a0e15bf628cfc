import { gameFrames } from '@editor/preview/gameFrames';
import { EmbeddedGameFrameHole } from '@editor/preview/inGameEdition/EmbeddedGameFrameHole';
import { usePreviewsState } from '@editor/workbench/usePreviews';
import { useEffect } from 'react';
import { useSceneEditor } from '../model/useSceneEditor';
import { InGameEditorLink } from './InGameEditorLink';

/** Takes the place of the canvas in 3D mode. */
export function InGameEditorPane({ isActive }: { isActive: boolean }) {
  const editor = useSceneEditor();
  const { previewDebuggerServer: server, showRestartInGameEditorAfterErrorButton } = usePreviewsState();
  useEffect(() => {
    const edition = gameFrames.embeddedGameFrame;
    if (isActive && edition && server) return new InGameEditorLink(editor, edition, server).connect();
    return undefined;
  }, [editor, isActive, server]);
  return (
    <EmbeddedGameFrameHole
      isActive={isActive}
      showRestartInGameEditorAfterErrorButton={showRestartInGameEditorAfterErrorButton}
      onRestartInGameEditor={editor.workbench.previews.onRestartInGameEditor}
    />
  );
}
