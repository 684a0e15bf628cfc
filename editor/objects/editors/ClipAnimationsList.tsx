/*
 * Shows an object's animations as draggable rows and edits them in place in the configuration. The
 * configuration is mutated and is not React state, so edits go through `change`, which applies
 * them, forces a render and notifies the parent. Adding, removing, moving and renaming go through
 * `changeList` first, which also drops the name errors and reports a size change. The last three
 * then tell the parent which index or name changed. For a child object, names, order and deletion
 * are locked, while source and loop stay editable.
 */
import type {
  Model3DAnimation,
  Model3DObjectConfiguration,
  SpineAnimation,
  SpineObjectConfiguration,
} from '@core/library';
import { mapFor } from '@editor/project/mapFor';
import { renameObjectAnimation } from '@editor/project/objects/objectRenaming';
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { type MessageDescriptor, msg, t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { IconButton } from '@ui/buttons/IconButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { createDragSourceAndDropTarget } from '@ui/dragAndDrop/createDragSourceAndDropTarget';
import { DragHandle } from '@ui/dragAndDrop/DragHandle';
import { DropIndicator } from '@ui/dragAndDrop/DropIndicator';
import { Checkbox } from '@ui/fields/Checkbox';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { SemiControlledTextField } from '@ui/fields/SemiControlledTextField';
import { AddIcon, DeleteIcon } from '@ui/icons/icons';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { RowStack } from '@ui/layout/RowStack';
import { EmptyStatePlaceholder } from '@ui/status/EmptyStatePlaceholder';
import { Text } from '@ui/text/Text';
import { useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import type { ObjectEditorProps } from './ObjectEditorProps';

type ClipAnimation = SpineAnimation | Model3DAnimation;

const DraggableRow = createDragSourceAndDropTarget('clip-animations-list', { touchDragStart: 'immediate' });

interface ClipAnimationsListProps {
  editorProps: ObjectEditorProps<SpineObjectConfiguration | Model3DObjectConfiguration>;
  /** The names of the animations in the object's file. */
  sources: readonly string[];
  /**
   * Must return a new object on each call, because `addAnimations` deletes it once it has been
   * passed to the configuration.
   */
  makeAnimation(): ClipAnimation;
  texts: { sourceLabel: string; emptyDescription: string; nothingToScan: MessageDescriptor };
}

/** The animations of an object that takes them from its file: a skeleton or a 3D model. */
export function ClipAnimationsList({ editorProps, sources, makeAnimation, texts }: ClipAnimationsListProps) {
  const { objectConfiguration: configuration, object, isChildObject } = editorProps;
  const forceUpdate = useForceUpdate();
  const { showAlert } = useAlertDialogs();
  // Keyed by row index and not by animation, so an entry would end up on the wrong row after a
  // move or a removal. `changeList` empties it with each such edit for that reason.
  const [nameErrors, setNameErrors] = useState<Record<number, string>>({});
  // Set when a drag begins and read on drop. A ref is enough, since nothing rendered depends on
  // it.
  const draggedIndex = useRef(0);
  const footer = useRef<HTMLDivElement>(null);
  // Read from the configuration on each render, so the callbacks below work on the list as it was
  // last rendered.
  const animations = mapFor(0, configuration.getAnimationsCount(), (index) =>
    configuration.getAnimation(index),
  );

  // The edit runs first, so that the parent finds the configuration already changed when
  // `onObjectUpdated` is called.
  const change = (apply: () => void) => {
    apply();
    forceUpdate();
    editorProps.onObjectUpdated?.();
  };
  // `onSizeUpdated` follows the edit because a row or an error text may have appeared or gone,
  // which changes the height of the list.
  const changeList = (apply: () => void) => {
    setNameErrors({});
    change(apply);
    editorProps.onSizeUpdated();
  };

  // Adds one animation per source, in the given order and as a single list edit, then scrolls to
  // the end of the list. An empty source gives a row with neither source nor name, left for the
  // user to fill in.
  const addAnimations = (newSources: readonly string[]) => {
    const addAll = () => {
      for (const source of newSources) {
        const animation = makeAnimation();
        animation.setSource(source);
        // An animation is named after its source unless that name is taken. The check sees the
        // animations added earlier in the same loop: for the sources Walk and Walk, the first is
        // named Walk and the second stays unnamed, so they do not share a name.
        animation.setName(configuration.hasAnimationNamed(source) ? '' : source);
        configuration.addAnimation(animation);
        // Has to stay after `addAnimation`, which would otherwise receive a deleted object.
        animation.delete();
      }
    };
    // `flushSync` makes React render the new rows before it returns. Without it, the scroll below
    // would run on the old layout and stop short of the added rows. The footer is not rendered for
    // a child object, hence the optional call.
    flushSync(() => changeList(addAll));
    footer.current?.scrollIntoView({ block: 'nearest' });
  };
  const addMissingAnimations = () => {
    // Compares sources and not names, so an animation the user has renamed still counts as present
    // and is not added a second time. With an empty `sources`, nothing is missing and the alert is
    // shown.
    const missing = sources.filter((source) =>
      animations.every((animation) => animation.getSource() !== source),
    );
    if (missing.length > 0) addAnimations(missing);
    else void showAlert({ title: msg('No new animation'), message: texts.nothingToScan });
  };

  // An unchanged name does nothing, and a name already in use leaves the configuration as it was
  // and puts an error on the row. An empty name skips the check for duplicates, so several
  // animations can be unnamed.
  const rename = (animation: ClipAnimation, index: number, newName: string) => {
    const oldName = animation.getName();
    if (newName === oldName) return;
    if (newName && configuration.hasAnimationNamed(newName)) {
      setNameErrors({
        ...nameErrors,
        [index]: t('The animation name {newName} is already taken', { newName }),
      });
      return;
    }
    changeList(() => animation.setName(newName));
    // The old name was read before `setName`, since `getName` would now return the new one. The
    // renaming elsewhere in the project is handed over as a callback holding both names, and is
    // left out when there is no object, as for a child object.
    if (object)
      editorProps.refactorOnApply?.(() =>
        renameObjectAnimation({ ...editorProps, object }, oldName, newName),
      );
  };
  const remove = (index: number) => {
    changeList(() => configuration.removeAnimation(index));
    // The parent gets the index the animation had before the removal.
    editorProps.onAnimationRemoved?.(index);
  };
  const move = (from: number, to: number) => {
    // Ignores targets outside the list. A handle moved up on row 0 asks for -1, and one moved down
    // on the last row asks for the length of the list; neither has an animation, so nothing
    // changes.
    if (!animations[to]) return;
    changeList(() => configuration.moveAnimation(from, to));
    editorProps.onAnimationMoved?.(from, to);
  };

  // Turns "in front of this row" into a final index. Taking the dragged row out shifts the later
  // rows up by one, so dragging row 0 in front of row 3 gives `move(0, 2)`, while dragging row 3
  // in front of row 1 gives `move(3, 1)`.
  const dropBefore = (index: number) => {
    const from = draggedIndex.current;
    move(from, index > from ? index - 1 : index);
  };

  // The index is captured by the row's callbacks, its field id and its error lookup, so it has to
  // match the position in the configuration. The list is rendered again after each edit, which
  // keeps the two in step.
  const renderRow = (animation: ClipAnimation, index: number) => (
    <DraggableRow
      key={animation.ptr}
      beginDrag={() => {
        draggedIndex.current = index;
        return {};
      }}
      canDrag={() => !isChildObject}
      canDrop={() => true}
      drop={() => dropBefore(index)}
    >
      {({ connectDragSource, connectDropTarget, isOver, canDrop }) =>
        connectDropTarget(
          <div style={{ paddingBlock: 8 }}>
            {isOver && <DropIndicator canDrop={canDrop} />}
            <ColumnStack noMargin>
              <RowStack noMargin alignItems="center">
                {connectDragSource(
                  <span>
                    <DragHandle disabled={isChildObject} onMove={(step) => move(index, index + step)} />
                  </span>,
                )}
                <Text noMargin noShrink style={{ minWidth: 90 }}>
                  {t('Animation #{animationIndex}', { animationIndex: index })}
                </Text>
                <SemiControlledTextField
                  commitOnBlur
                  fullWidth
                  disabled={isChildObject}
                  translatableHintText={msg('Optional animation name')}
                  value={animation.getName()}
                  errorText={nameErrors[index]}
                  onChange={(name) => rename(animation, index, name)}
                />
                <IconButton
                  size="small"
                  tooltip={msg('Delete')}
                  disabled={isChildObject}
                  onClick={() => remove(index)}
                >
                  <DeleteIcon />
                </IconButton>
              </RowStack>
              <RowStack noMargin alignItems="center">
                <SelectField
                  id={`animation-source-field-${index}`}
                  fullWidth
                  floatingLabelText={texts.sourceLabel}
                  translatableHintText={msg('Choose an animation')}
                  value={animation.getSource()}
                  onChange={(_event, _index, source) => change(() => animation.setSource(source))}
                >
                  {sources.map((source) => (
                    <SelectOption key={source} value={source} label={source} shouldNotTranslate />
                  ))}
                </SelectField>
                <Checkbox
                  label={t('Loop')}
                  style={{ width: 'auto' }}
                  checked={animation.shouldLoop()}
                  onCheck={(_event, isChecked) => change(() => animation.setShouldLoop(isChecked))}
                />
              </RowStack>
            </ColumnStack>
          </div>,
        )
      }
    </DraggableRow>
  );

  // An empty list offers its add button in the placeholder, so the footer shows its own once there
  // is at least one row. Both add a single animation without a source.
  return (
    <ColumnStack noMargin>
      {animations.length > 0 ? (
        animations.map(renderRow)
      ) : (
        <EmptyStatePlaceholder
          title={t('Add your first animation')}
          description={texts.emptyDescription}
          actionLabel={t('Add an animation')}
          onAction={() => addAnimations([''])}
        />
      )}
      {!isChildObject && (
        <div ref={footer}>
          <RowStack justifyContent="space-between">
            <FlatButton label={t('Scan missing animations')} onClick={addMissingAnimations} />
            {animations.length > 0 && (
              <RaisedButton
                primary
                icon={<AddIcon />}
                label={t('Add an animation')}
                onClick={() => addAnimations([''])}
              />
            )}
          </RowStack>
        </div>
      )}
    </ColumnStack>
  );
}
