import { gameFrames } from '@editor/preview/gameFrames';
import { EmbeddedGameFrameHole } from '@editor/preview/inGameEdition/EmbeddedGameFrameHole';
import { GameFrameNotice } from '@editor/preview/inGameEdition/GameFrameNotice';
import { usePreviewsState } from '@editor/workbench/usePreviews';
import { t } from '@foundation/i18n';
import { useEffect } from 'react';
import { is3DObject } from '../model/SceneTarget';
import { useSceneEditor, useSelectedInstances } from '../model/useSceneEditor';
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
    <>
      <EmbeddedGameFrameHole
        isActive={isActive}
        showRestartInGameEditorAfterErrorButton={showRestartInGameEditorAfterErrorButton}
        onRestartInGameEditor={editor.workbench.previews.onRestartInGameEditor}
      />
      <FlatSelectionNotice />
    </>
  );
}

/** Says why the selected instances have no handles. */
function FlatSelectionNotice() {
  const { target } = useSceneEditor();
  const instances = useSelectedInstances();
  if (instances.length === 0 || instances.some((instance) => is3DObject(target, instance.getObjectName())))
    return null;
  return <GameFrameNotice>{t("2D objects can't be edited when in 3D mode")}</GameFrameNotice>;
}
