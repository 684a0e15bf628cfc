import { useActionItems } from '@editor/commands/useActionItems';
import { useCommands } from '@editor/commands/useCommands';
import { gameFrames } from '@editor/preview/gameFrames';
import { useMissedEdits } from '@editor/project/edits/useProjectEdits';
import { makeDisposableAccessor } from '@editor/project/scope/ExtensionScopeContainers';
import { CanvasResourcesLoader } from '@editor/rendering/CanvasResourcesLoader';
import type { EditorContainerProps } from '@editor/workbench/EditorContainerProps';
import { EditorToolbar } from '@editor/workbench/EditorToolbar';
import { takeFocus } from '@editor/workbench/takeFocus';
import { usePreviewsState } from '@editor/workbench/usePreviews';
import { useWorkbench } from '@editor/workbench/Workbench';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { RevisionsWhileShown } from '@foundation/hooks/useRevision';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { i18n, t } from '@foundation/i18n';
import { EditorKeyboardHandler } from '@ui/keyboard/EditorKeyboardHandler';
import { isFocusOutsideEditorFrame } from '@ui/keyboard/isFocusOutsideEditorFrame';
import { ContextMenu, type ContextMenuHandle } from '@ui/menus/ContextMenu';
import { DismissableInfoBar } from '@ui/status/DismissableInfoBar';
import { MessageSnackbar } from '@ui/status/MessageSnackbar';
import { useWindowSize } from '@ui/window/useWindowSize';
import { type KeyboardEvent, useEffect, useImperativeHandle, useLayoutEffect, useRef } from 'react';
import { InstanceShapes } from './canvas/InstanceShapes';
import { sceneCommands } from './commands';
import { SceneEditorDialogsHost } from './dialogs/SceneEditorDialogsHost';
import { MosaicEditorDisplay } from './display/MosaicEditorDisplay';
import { SwipeableDrawerEditorDisplay } from './display/SwipeableDrawerEditorDisplay';
import { followProject } from './model/followProject';
import { SceneEditor } from './model/SceneEditor';
import type { SceneTarget } from './model/SceneTarget';
import { SceneEditorContext, useSceneEditor, useSceneEditorState } from './model/useSceneEditor';
import { buildContextMenu } from './operations/contextMenu';
import { cancelOrDeselect } from './operations/selection';
import { SceneEditorToolbar } from './toolbar/SceneEditorToolbar';

interface SceneEditorViewProps extends Pick<EditorContainerProps, 'ref' | 'editorId' | 'isActive'> {
  /** Read once: another target needs another `key`. */
  target: SceneTarget;
  onOpenMoreSettings?(): void;
}

/** Makes the editor, and keeps it in step with the project and with the files that its objects load. */
function useNewSceneEditor({ editorId, target, onOpenMoreSettings }: SceneEditorViewProps): SceneEditor {
  const workbench = useWorkbench();
  const { editor, shapes, scope } = useLazyValue(() => {
    const shapes = new InstanceShapes(target);
    const { project, layout, externalLayout, eventsFunctionsExtension, eventsBasedObject } = target;
    const scope = makeDisposableAccessor({
      project,
      layout,
      externalLayout,
      eventsFunctionsExtension,
      eventsBasedObject,
    });
    const editor = new SceneEditor({
      editorId,
      target,
      workbench,
      onOpenMoreSettings,
      projectScopedContainersAccessor: scope.accessor,
      getInstanceShape: shapes.getShape,
    });
    return { editor, shapes, scope };
  });

  useLayoutEffect(() => {
    shapes.onChanged = () => editor.measurer.invalidate();
    const stops = [
      followProject(editor),
      editor.objectChanged.subscribe((objectName) => shapes.reset(objectName)),
      CanvasResourcesLoader.subscribeToLoads(shapes.refreshSoon),
      () => shapes.reset(),
      scope.dispose,
    ];
    return () => {
      for (const stop of stops) stop();
    };
  }, [editor, shapes, scope]);
  useMissedEdits(() => {
    shapes.reset();
    editor.measurer.invalidate();
  });
  return editor;
}

/** The editor of a scene, an external layout or a variant of a custom object, with all that it shows. */
export function SceneEditorView(props: SceneEditorViewProps) {
  const { isActive } = props;
  const editor = useNewSceneEditor(props);
  useCommands(sceneCommands, editor);
  const { gameEditorMode } = usePreviewsState();
  const { isMobile } = useWindowSize();

  // Each tab has its own mode, which the frame takes over when the tab is shown.
  useLayoutEffect(() => {
    if (isActive)
      editor.workbench.previews.setGameEditorMode(editor.state.instancesEditorSettings.gameEditorMode);
  }, [editor, isActive]);
  // The frame may also change it by itself, after a crash of the in-game editor.
  const lastFrameMode = useRef(gameEditorMode);
  useLayoutEffect(() => {
    if (isActive && gameEditorMode !== lastFrameMode.current)
      editor.setInstancesEditorSettings({ gameEditorMode });
    lastFrameMode.current = gameEditorMode;
  }, [editor, isActive, gameEditorMode]);

  useImperativeHandle(props.ref, () => ({
    getLayout: () => editor.target.layout,
    saveUiSettings: () => editor.saveUiSettings(),
    notifyChangesToInGameEditor(request) {
      if (editor.inGameEditor && !editor.isEditingObject()) editor.inGameEditor.switchEdition(request);
      else gameFrames.embeddedGameFrame?.notifyChanges(request);
    },
  }));

  const area = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const focus = () => {
      const canvas = area.current?.querySelector<HTMLElement>('#instances-editor-canvas');
      (canvas ?? area.current)?.focus({ preventScroll: true });
    };
    return isActive ? takeFocus(area.current, focus) : undefined;
  }, [isActive]);

  // The canvas takes its keys earlier: these are for a focus in the panels, and above the in-game editor.
  const keyboard = useLazyValue(
    () =>
      new EditorKeyboardHandler({
        shortcutCallbacks: {
          onUndo: editor.undo,
          onRedo: editor.redo,
          onEscape: () => cancelOrDeselect(editor),
        },
      }),
  );
  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    if (!event.defaultPrevented && !isFocusOutsideEditorFrame(event.currentTarget.ownerDocument))
      keyboard.onKeyDown(event);
  };

  const Display = isMobile ? SwipeableDrawerEditorDisplay : MosaicEditorDisplay;
  return (
    <SceneEditorContext value={editor}>
      <EditorToolbar>
        <SceneEditorToolbar isCompact={isMobile} />
      </EditorToolbar>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it only hears the keys of what is inside */}
      <div
        ref={area}
        id="scene-editor"
        data-active={isActive ? 'true' : undefined}
        tabIndex={-1}
        style={{ position: 'relative', display: 'flex', flex: 1, minHeight: 0, outline: 0 }}
        onKeyDown={onKeyDown}
      >
        <RevisionsWhileShown isShown={isActive}>
          <Display isActive={isActive} />
        </RevisionsWhileShown>
        <SceneEditorDialogsHost />
        <SceneContextMenu />
        <HiddenLayerWarning />
        <InfoBar />
      </div>
    </SceneEditorContext>
  );
}

function SceneContextMenu() {
  const editor = useSceneEditor();
  const itemOf = useActionItems(editor);
  const menu = useRef<ContextMenuHandle<{ isOnBackground: boolean }>>(null);
  useEffect(
    () => editor.contextMenuRequested.subscribe(({ x, y, ...options }) => menu.current?.open(x, y, options)),
    [editor],
  );
  return (
    <ContextMenu
      ref={menu}
      buildMenuTemplate={(_i18n, options) => buildContextMenu(editor, itemOf, options)}
    />
  );
}

function InfoBar() {
  const editor = useSceneEditor();
  const details = useSceneEditorState((state) => state.infoBar);
  const hide = useStableCallback(() => editor.store.update({ infoBar: null }));
  if (!details) return null;
  return <DismissableInfoBar identifier={details.identifier} message={i18n._(details.message)} hide={hide} />;
}

function HiddenLayerWarning() {
  const editor = useSceneEditor();
  const layer = useSceneEditorState((state) => state.invisibleLayerOnWhichInstancesHaveJustBeenAdded);
  const hide = useStableCallback(() =>
    editor.store.update({ invisibleLayerOnWhichInstancesHaveJustBeenAdded: null }),
  );
  if (layer === null) return null;
  return (
    <MessageSnackbar
      visible
      duration={7000}
      hide={hide}
      message={t(
        'You just added an instance to a hidden layer ("{0}"). Open the layer panel to make it visible.',
        {
          0: layer || t('Base layer'),
        },
      )}
    />
  );
}
