/*
 * Builds the editor model of one extension, shares it with the panes and dialogs through a
 * context, and decides when edits reach the model's reloader. While the tab is active the reloader
 * follows the edits. They are committed when the tab stops being active, when the focus leaves the
 * editor, and before a preview or export. Calls from the workbench go to the events sheet through
 * a shared ref, or change the selection in the model. The model's containers are deleted last,
 * after the panes are gone.
 */
import type { EventsFunctionsExtension, Project } from '@core/library';
import type { EditorContainerProps } from '@editor/workbench/EditorContainerProps';
import { useWorkbench } from '@editor/workbench/Workbench';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { useWindowSize } from '@ui/window/useWindowSize';
import { createRef, useEffect, useImperativeHandle, useLayoutEffect, useMemo, useRef } from 'react';
import { ExtensionEditorDialogs } from './dialogs/ExtensionEditorDialogs';
import { DockedPanes } from './display/DockedPanes';
import { type PaneHandles, PanesContext } from './display/PanesContext';
import { StackedPanes } from './display/StackedPanes';
import { ExtensionEditor } from './model/ExtensionEditor';
import { deselectItem, keepSelectionAlive, selectByName, showRenamedItems } from './model/selection';
import { ExtensionEditorContext } from './model/useExtensionEditor';

interface EventsFunctionsExtensionEditorProps extends EditorContainerProps<'events functions extension'> {
  project: Project;
  extension: EventsFunctionsExtension;
}

function useNewEditor({
  project,
  extension,
  extraEditorProps,
  isActive,
}: EventsFunctionsExtensionEditorProps) {
  const workbench = useWorkbench();
  const editor = useLazyValue(() => {
    const editor = new ExtensionEditor(project, extension, workbench);
    // Selected before the editor is handed to the panes, so that they start with the requested
    // item.
    selectByName(editor, {
      functionName: extraEditorProps?.initiallyFocusedFunctionName,
      behaviorName: extraEditorProps?.initiallyFocusedBehaviorName,
      objectName: extraEditorProps?.initiallyFocusedObjectName,
    });
    return editor;
  });

  useLayoutEffect(() => keepSelectionAlive(editor), [editor]);
  useLayoutEffect(() => showRenamedItems(editor), [editor]);
  // Later than the cleanups of the panes, which may still read their scope.
  useEffect(() => () => queueMicrotask(() => editor.containers.delete()), [editor]);
  // The cleanup runs both when the tab is left and when it is closed. It stops following before it
  // commits.
  useLayoutEffect(() => {
    if (!isActive) return;
    const stopFollowing = editor.reloader.followEdits();
    return () => {
      stopFollowing();
      // The extension may have been deleted while its tab was open, and then there is nothing left
      // to commit.
      if (editor.extension.isAlive) editor.reloader.commitEdits();
    };
  }, [editor, isActive]);
  return editor;
}

/** Edits one extension: its list of functions, the events of one of them, and its configuration. */
export function EventsFunctionsExtensionEditor(props: EventsFunctionsExtensionEditorProps) {
  const { isActive } = props;
  const editor = useNewEditor(props);
  const { isMobile } = useWindowSize();
  const handles = useLazyValue(
    (): PaneHandles => ({
      eventsSheet: createRef(),
      functionConfiguration: createRef(),
      entityEditor: createRef(),
      propertyList: createRef(),
    }),
  );
  const { eventsSheet } = handles;

  // Without a dependency list, the handle is rebuilt after each render, so its methods see the
  // current isActive. Calls for the events sheet do nothing while no sheet is mounted.
  useImperativeHandle(props.ref, () => ({
    selectAllInsideEditor: () => eventsSheet.current?.selectAllEvents(),
    scrollToEventPath: (path) => eventsSheet.current?.scrollToEventPath(path),
    setGlobalSearchResults: (...results) => eventsSheet.current?.setGlobalSearchResults(...results),
    clearGlobalSearchResults: () => eventsSheet.current?.clearGlobalSearchResults(),
    selectEventsFunctionByName: (functionName, behaviorName, objectName) =>
      selectByName(editor, { functionName, behaviorName, objectName }),
    selectEventsBasedBehaviorByName: (behaviorName) => selectByName(editor, { behaviorName }),
    selectEventsBasedObjectByName: (objectName) => selectByName(editor, { objectName }),
    onWillDeleteExtensionItem(item) {
      deselectItem(editor, item);
    },
    previewOrExportWillStart() {
      // An inactive tab has already committed in the cleanup of its effect.
      if (isActive) editor.reloader.commitEdits();
    },
  }));

  // Moving the focus from one field to another is a blur followed by a focus.
  const focusLossTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const onFocus = () => clearTimeout(focusLossTimer.current);
  const onBlur = () => {
    // A timeout without a delay runs after the focus event that directly follows the blur, so
    // onFocus can still cancel it. Only a focus that really leaves the area leads to a commit.
    focusLossTimer.current = setTimeout(() => {
      if (editor.extension.isAlive) editor.reloader.commitEdits();
    });
  };

  // A new object here renders the consumers of the context again, so it is only made when isActive
  // changes.
  const panes = useMemo(() => ({ ...handles, isActive }), [isActive]);
  return (
    <ExtensionEditorContext value={editor}>
      <PanesContext value={panes}>
        {/* biome-ignore lint/a11y/noStaticElementInteractions: it only watches the focus of what is inside */}
        <div
          ref={editor.area}
          style={{ display: 'flex', flex: 1, minWidth: 0, minHeight: 0 }}
          onFocus={onFocus}
          onBlur={onBlur}
        >
          {isMobile ? <StackedPanes /> : <DockedPanes />}
          <ExtensionEditorDialogs />
        </div>
      </PanesContext>
    </ExtensionEditorContext>
  );
}
