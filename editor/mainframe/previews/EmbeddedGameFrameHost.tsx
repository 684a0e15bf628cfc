import { EmbeddedGameFrame } from '@editor/preview/inGameEdition/EmbeddedGameFrame';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';
import { InGameEditorNotices } from './InGameEditorNotices';
import { launchInGameEdition } from './launchPreview';

/** Each open project has an in-game editor of its own, which stays empty until a scene is edited in 3D. */
export function EmbeddedGameFrameHost() {
  const { frame } = useMainFrame();
  const project = useMainFrameState(({ currentProject }) => currentProject);
  const server = useMainFrameState(({ previewLauncher }) => previewLauncher?.getPreviewDebuggerServer());
  if (!project || !server) return null;
  return (
    <EmbeddedGameFrame
      key={project.ptr}
      server={server}
      isEnabled={() => frame.store.getState().gameEditorMode === 'embedded-game'}
      onEnable={() => frame.store.update({ gameEditorMode: 'embedded-game' })}
      launch={(request) => launchInGameEdition(frame, request)}
    >
      <InGameEditorNotices />
    </EmbeddedGameFrame>
  );
}
