/*
 * Edits the selected instances together: their own fields, the tiles to paint, their behaviors
 * and, for a single instance, its variables. Deleted instances are filtered out first, then the
 * first one left and its object decide which fields exist. Fields write to the instances
 * themselves, after which onModified reports the change with a merge key that tells which edits
 * form one undo step. Keys pressed in the panel pass through two handlers, one that closes such a
 * step and one that runs undo and redo.
 */
import type { InitialInstance, vnObject } from '@core/library';
import { TileSetVisualizer } from '@editor/pickers/tileSet/TileSetVisualizer';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { CompactPropertiesEditor } from '@editor/properties/compact/CompactPropertiesEditor';
import { CompactPropertiesSeparator } from '@editor/properties/compact/CompactPropertiesSeparator';
import { findUsedObjectVariables } from '@editor/variables/dialogs/variablesTabs';
import { VariablesList } from '@editor/variables/VariablesList';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { t } from '@foundation/i18n';
import { EditorKeyboardHandler } from '@ui/keyboard/EditorKeyboardHandler';
import { isValidateKey } from '@ui/keyboard/keys';
import { Text } from '@ui/text/Text';
import { type KeyboardEvent, useCallback, useEffect, useRef } from 'react';
import { findObject, getObjectMetadata } from '../../../model/SceneTarget';
import { useSceneEditor, useSceneEditorState, useThrottledMeasures } from '../../../model/useSceneEditor';
import { FoldableSection } from '../sections/FoldableSection';
import { PanelScrollView } from '../sections/PanelParts';
import { usePanelState } from '../sections/usePanelState';
import { InstanceBehaviorsSection } from './InstanceBehaviorsSection';
import { buildInstanceSchema } from './instanceSchema';

/** Undo in a number field would bring back some of its digits, and the instance would jump there. */
function useUndoKeys() {
  const editor = useSceneEditor();
  const keyboard = useLazyValue(
    () => new EditorKeyboardHandler({ shortcutCallbacks: { onUndo: editor.undo, onRedo: editor.redo } }),
  );
  return (event: KeyboardEvent<HTMLElement>) => {
    const target = event.target as HTMLInputElement;
    // Text that doesn't begin with a number keeps the browser's own undo. "12px" parses as 12 and
    // so counts as a number field, while "abc" and an empty field count as text.
    const isTypingText =
      target.matches('input, textarea') && !Number.isFinite(Number.parseFloat(target.value));
    // React also bubbles events from portals, such as a menu opened by a field, whose elements lie
    // outside the panel in the DOM. Those are ignored.
    if (isTypingText || !event.currentTarget.contains(target)) return;
    const { ctrlKey, metaKey, altKey, shiftKey, keyCode } = event;
    // The handler gets a copy of the event without its target, so it can't tell that the key was
    // pressed in an input. The real event is still the one that is stopped.
    keyboard.onKeyDown({
      ...{ ctrlKey, metaKey, altKey, shiftKey, keyCode, target: null },
      preventDefault: () => event.preventDefault(),
      stopPropagation: () => event.stopPropagation(),
    });
  };
}

/** All that is typed until a field is left, or Enter takes it, is one step: a corrected slip leaves none of its own. */
function useMergeKeys(instance: InitialInstance | undefined) {
  // The object's identity is the merge key: edits that carry the same object belong together, and
  // a new object starts another step even for the same field. A ref fits because changing it needs
  // no render.
  const typing = useRef<{ fieldName: string } | null>(null);
  const end = () => {
    typing.current = null;
  };
  return {
    onFocus: end,
    onKeyDown(event: KeyboardEvent<HTMLElement>) {
      const { value } = event.target as HTMLInputElement;
      // Enter on something unreadable as a number doesn't close the step: "6oo" gives NaN and
      // typing goes on, while "600" ends it.
      if (isValidateKey(event) && Number.isFinite(Number(value))) end();
    },
    getMergeKey(fieldName: string) {
      // Away from a text input, as with a toggle button, a string is used: the same field of the
      // same first instance gives the same key each time.
      if (!document.activeElement?.matches('input[type=text]')) return `${fieldName} of ${instance?.ptr}`;
      // Moving on to another field makes a new object. Further keys in the same field reuse the
      // one that is there.
      if (typing.current?.fieldName !== fieldName) typing.current = { fieldName };
      return typing.current;
    },
  };
}

/** Every field writes to all the instances. */
export function InstancePropertiesEditor({ instances: selected }: { instances: readonly InitialInstance[] }) {
  const editor = useSceneEditor();
  const { target, projectScopedContainersAccessor: accessor } = editor;
  // Draft edits of instances are left out, so a change still in progress doesn't render the panel
  // through this hook. Refactorings count whatever their kind, since they may rename what is shown
  // here.
  useEditRevision(
    ({ target: { kind }, isDraft, refactors }) =>
      !!refactors || kind === 'objects' || kind === 'layers' || (kind === 'instances' && !isDraft),
    { canWait: true },
  );
  // Several instances take longer to read, and mostly show "Multiple values" anyway.
  useThrottledMeasures(selected.length > 1 ? 1000 : 100);

  // The selection can still hold instances deleted a moment ago, so this filter comes before
  // anything else is read from them.
  const instances = selected.filter((instance) => instance.isAlive);
  const objectNames = new Set(instances.map((instance) => instance.getObjectName()));
  // Each object is looked up once, however many instances it has: ten instances of two objects
  // give two entries. A name without an object adds none.
  const objects = [...objectNames].flatMap((name) => findObject(target, name) ?? []);
  const [object] = objects;
  const [first] = instances;
  // The object may be missing at this point, hence the empty fallbacks: the hooks must run in the
  // same order on each render, so the early return has to wait until after them.
  const state = usePanelState('instances-of-object', object?.getPersistentUuid() ?? '');
  const objectName = object?.getName() ?? '';
  const findUsedVariables = useCallback(
    () => findUsedObjectVariables(accessor.getScope(), objectName),
    [accessor, objectName],
  );
  const undoByKey = useUndoKeys();
  const typing = useMergeKeys(first);
  if (!object || !first) return null;

  // The fields have already written their values, so no function is passed for the edit to run.
  // The instances are named as changed, and the merge key is read now, while the edited field
  // still has the focus.
  const onModified = (fieldName: string) =>
    editor.editInstances(undefined, { changed: instances, mergeKey: typing.getMergeKey(fieldName) });
  return (
    <PanelScrollView
      id="instance-properties-editor"
      state={state}
      onFocus={typing.onFocus}
      onKeyDown={(event) => {
        typing.onKeyDown(event);
        undoByKey(event);
      }}
    >
      <CompactPropertiesEditor
        project={target.project}
        schema={buildInstanceSchema(editor, first, getObjectMetadata(target, object))}
        instances={instances}
        onInstancesModified={(_instances, fieldName) => onModified(fieldName)}
      />
      {object.getType() === 'TileMap::SimpleTileMap' && <TilePainter object={object} />}
      <InstanceBehaviorsSection
        instances={instances}
        object={object}
        objects={objects}
        onModified={onModified}
      />
      {instances.length === 1 && (
        <FoldableSection
          title={t('Instance Variables')}
          {...state.getFolding('variables')}
          onOpenFullEditor={() => editor.openDialog('instanceVariables', { instance: first })}
        >
          <VariablesList
            size="compact"
            areObjectVariables
            isListLocked
            directlyStoreValueChangesWhileEditing
            projectScopedContainersAccessor={accessor}
            variablesContainer={first.getVariables()}
            inheritedVariablesContainer={object.getVariables()}
            editTarget={editor.instancesTarget}
            changed={instances}
            onComputeAllVariableNames={findUsedVariables}
            compactEmptyPlaceholderText={t('There are no variables on this instance.')}
          />
        </FoldableSection>
      )}
    </PanelScrollView>
  );
}

/**
 * The chosen tiles are kept in the editor's store and not in this component, so what is picked
 * here can be read elsewhere in the editor, and a selection changed elsewhere shows up here.
 */
function TilePainter({ object }: { object: vnObject }) {
  const { store, target } = useSceneEditor();
  const selection = useSceneEditorState((state) => state.tileMapTileSelection);
  // Without its toolbar, nothing would show that the pointer still paints.
  useEffect(() => () => store.update({ tileMapTileSelection: null }), [store]);
  return (
    <>
      <CompactPropertiesSeparator />
      <Text size="sub-title">{t('Tilemap painter')}</Text>
      <TileSetVisualizer
        project={target.project}
        objectConfiguration={object.getConfiguration()}
        tileMapTileSelection={selection}
        onSelectTileMapTile={(tileMapTileSelection) => store.update({ tileMapTileSelection })}
        showPaintingToolbar
        allowRectangleSelection
        interactive
      />
    </>
  );
}
