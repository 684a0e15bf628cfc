/*
 * Chooses what fills the middle of a scene tab: the 2D canvas, the in-game editor, or a notice
 * when WebGL keeps the latter from running. The choice comes from the editor's settings and the
 * renderer status, which `useCentralContent` joins so that the surrounding display can make the
 * same decision. An error boundary around the three keeps a crash in one from taking down the
 * panels beside it.
 */
import { useWebGLRendererStatus, type WebGLRendererStatus } from '@editor/preview/webGLRendererStatus';
import { t } from '@foundation/i18n';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { BlockingOverlay } from '@ui/dialogs/BlockingOverlay';
import { ErrorBoundary } from '@ui/errors/ErrorBoundary';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { RowStack } from '@ui/layout/RowStack';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { InstancesEditor } from '../canvas/InstancesEditor';
import { InGameEditorPane } from '../inGame/InGameEditorPane';
import { useSceneEditor, useSceneEditorState } from '../model/useSceneEditor';
import { Mode2DIcon, Mode3DIcon } from '../toolbar/icons';

/** Whether the in-game editor is wanted, and if so, what keeps it from running. */
export function useCentralContent() {
  // Selects a boolean rather than the settings object, so the result stays equal when other
  // settings change.
  const isInGame = useSceneEditorState(
    (state) => state.instancesEditorSettings.gameEditorMode === 'embedded-game',
  );
  // The hook is told whether the in-game editor is wanted. `CentralPane` shows the notice on
  // `failure` alone, without asking for `isInGame`, so this must be empty in 2D mode or the notice
  // would cover the canvas.
  const failure = useWebGLRendererStatus(isInGame);
  return { isInGame, failure };
}

interface CentralPaneProps {
  /**
   * While false, the 2D canvas stays mounted but pauses its rendering. The in-game pane is handed
   * the same flag.
   */
  isActive: boolean;
  withScrollbars?: boolean;
  /** The height of the drawer, which the canvas runs under and the in-game editor ends above. */
  marginBottom?: number;
}

/**
 * The margin is applied for the in-game editor alone. With a drawer of 300 pixels, that editor
 * ends 300 pixels higher, while the 2D canvas keeps its size and is partly covered.
 */
export function CentralPane({ isActive, withScrollbars, marginBottom = 0 }: CentralPaneProps) {
  const { isInGame, failure } = useCentralContent();
  return (
    <div style={{ position: 'relative', flex: 1, minWidth: 0, marginBottom: isInGame ? marginBottom : 0 }}>
      <ErrorBoundary componentTitle={t('Instances editor')} scope="scene-editor-canvas">
        {!isInGame && <InstancesEditor pauseRendering={!isActive} withScrollbars={withScrollbars} />}
        {isInGame && !failure && <InGameEditorPane isActive={isActive} />}
        {failure && <Editor3DUnavailableNotice reason={failure} />}
      </ErrorBoundary>
    </div>
  );
}

/**
 * Stands in for the in-game editor and offers the way back to 2D. Its button changes the mode in
 * the editor, from which `useCentralContent` reads it, so the notice needs no closing of its own.
 */
function Editor3DUnavailableNotice({ reason }: { reason: WebGLRendererStatus }) {
  const editor = useSceneEditor();
  // Any other reason is worded as a failure to start, for which a restart is suggested too.
  const isUnsupported = reason === 'webgl2-not-supported';
  return (
    <BlockingOverlay>
      <ColumnStack>
        <RowStack noMargin alignItems="center">
          <Mode3DIcon fontSize="large" />
          <Text size="block-title">
            {isUnsupported
              ? t('The 3D editor is not available on this device.')
              : t('The 3D editor could not start.')}
          </Text>
        </RowStack>
        <NoticeMessage kind="warning">
          {isUnsupported
            ? t(
                'The 3D editor requires WebGL2, which is not supported by this device. Updating your graphics drivers can solve this. In the meantime, you can use the 2D editor.',
              )
            : t(
                'The 3D rendering could not be initialized on this device. Restarting Kelvaro or updating your graphics drivers can solve this. In the meantime, you can use the 2D editor.',
              )}
        </NoticeMessage>
        <RowStack noMargin justifyContent="flex-end">
          <RaisedButton
            primary
            icon={<Mode2DIcon />}
            label={t('Switch to the 2D editor')}
            onClick={() => editor.setGameEditorMode('instances-editor')}
          />
        </RowStack>
      </ColumnStack>
    </BlockingOverlay>
  );
}
