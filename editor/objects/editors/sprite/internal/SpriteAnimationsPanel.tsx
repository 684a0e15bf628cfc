/*
 * Lists the animations of an object as rows, each with a header and, for each direction, a toolbar
 * above a strip of frames. Rows are reordered by dragging, by the steps of the drag handle or from
 * a menu, and all three end in the same move of the editing object. That object also carries out
 * renaming, removal and imports, so the components here hold no copy of the animations. When the
 * list is locked the names are plain text and nothing can be moved. An empty list shows a
 * placeholder that offers to import or draw images.
 */
import type { Animation } from '@core/library';
import { i18n, msg, t } from '@foundation/i18n';
import { IconButton } from '@ui/buttons/IconButton';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { createDragSourceAndDropTarget } from '@ui/dragAndDrop/createDragSourceAndDropTarget';
import { DragHandle } from '@ui/dragAndDrop/DragHandle';
import { DropIndicator } from '@ui/dragAndDrop/DropIndicator';
import { SemiControlledTextField } from '@ui/fields/SemiControlledTextField';
import { BrushIcon, DeleteIcon, MoreIcon } from '@ui/icons/icons';
import { RenderWhenNearViewport } from '@ui/layout/RenderWhenNearViewport';
import { ElementWithContextMenu } from '@ui/menus/ElementWithContextMenu';
import { EmptyStatePlaceholder } from '@ui/status/EmptyStatePlaceholder';
import { Text } from '@ui/text/Text';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { useWindowSize } from '@ui/window/useWindowSize';
import { type ReactNode, useContext, useRef } from 'react';
import { addAnimation, losesCustomMask } from './frames';
import { SpriteDirectionToolbar } from './SpriteDirectionToolbar';
import { SpriteFramesStrip } from './SpriteFramesStrip';
import { buildImageSourcesMenu, type SpriteEditing } from './useSpriteEditing';

/** The height of a toolbar and its strip of frames. */
const directionHeight = 147;

/**
 * Created once, outside the component: a new component type on each render would make React
 * remount the rows and break off a drag.
 */
const DraggableRow = createDragSourceAndDropTarget('sprite-animations-list', { touchDragStart: 'immediate' });

export function SpriteAnimationsPanel({ editing }: { editing: SpriteEditing }) {
  const { list, isLocked } = editing;
  // One ref for all rows, since the row that receives the drop is not the one where the drag
  // began.
  const draggedIndex = useRef(0);
  // A locked list gets no placeholder, because its actions would add an animation.
  if (list.hasNoAnimations()) return isLocked ? null : <NoAnimations editing={editing} />;

  // Rows are keyed by the animation and not by its index, so a row keeps its fields and their
  // state when it moves. A step of the drag handle beyond either end finds no animation and does
  // nothing.
  return list.animations.map((animation, index) => (
    <DraggableRow
      key={animation.ptr}
      beginDrag={() => {
        // The dragged item itself stays empty, and the drop reads the index from the ref.
        draggedIndex.current = index;
        return {};
      }}
      canDrop={() => !isLocked}
      drop={() => {
        const from = draggedIndex.current;
        // The animation lands before the row it is dropped on. Moving down, its own removal shifts
        // that row up by one: from 0 onto 3 the target is 2. Moving up needs no correction: from 3
        // onto 1 it is 1.
        editing.moveAnimation(from, index > from ? index - 1 : index);
      }}
    >
      {({ connectDragSource, connectDropTarget, isOver, canDrop }) =>
        connectDropTarget(
          <div style={{ paddingBlock: 8 }}>
            {isOver && <DropIndicator canDrop={canDrop} />}
            {isLocked ? (
              <Text size="block-title">{animation.name}</Text>
            ) : (
              <AnimationHeader editing={editing} animation={animation} index={index}>
                {connectDragSource(
                  <span>
                    <DragHandle
                      onMove={(step) =>
                        list.animations[index + step] && editing.moveAnimation(index, index + step)
                      }
                    />
                  </span>,
                )}
              </AnimationHeader>
            )}
            {animation.directions.map((direction) => (
              <RenderWhenNearViewport key={direction.ptr} placeholderHeight={directionHeight}>
                <SpriteDirectionToolbar
                  editing={editing}
                  direction={direction}
                  animationName={animation.name}
                />
                <SpriteFramesStrip editing={editing} direction={direction} />
              </RenderWhenNearViewport>
            ))}
          </div>,
        )
      }
    </DraggableRow>
  ));
}

/**
 * Importing uses the first image source, and a menu of sources appears only when there are
 * several. Without an image editor the drawing action is left out.
 */
function NoAnimations({ editing }: { editing: SpriteEditing }) {
  const { imageSources, imageEditor } = editing;
  const { isMobile } = useWindowSize();
  // The animation has to exist before the external editor opens, so it is added first and the
  // result of that change is what gets edited.
  const draw = () => editing.editExternally(editing.change(() => addAnimation(editing.list)));
  return (
    <div style={{ paddingBlock: 48 }}>
      <EmptyStatePlaceholder
        title={t('Add your first animation')}
        description={t('Animations are a sequence of images.')}
        actionLabel={t('Import images')}
        onAction={() => imageSources[0] && editing.importImages(imageSources[0])}
        actionBuildSplitMenuTemplate={
          imageSources.length > 1 ? () => buildImageSourcesMenu(editing) : undefined
        }
        secondaryActionLabel={imageEditor && (isMobile ? t('Draw') : i18n._(imageEditor.createDisplayName))}
        secondaryActionIcon={<BrushIcon />}
        onSecondaryAction={imageEditor && draw}
        helpPagePath="/objects/sprite"
        tutorialId="intermediate-changing-animations"
      />
    </div>
  );
}

/**
 * The index is the current place in the list. It is used for the title and for moves and removal,
 * while renaming goes by the animation itself.
 */
interface AnimationHeaderProps {
  editing: SpriteEditing;
  animation: Animation;
  index: number;
  /** The drag handle. */
  children: ReactNode;
}

function AnimationHeader({ editing, animation, index, children }: AnimationHeaderProps) {
  const { list } = editing;
  const theme = useContext(UiThemeContext);
  const { showConfirmation } = useAlertDialogs();

  // Asks first, with a stronger warning when the removal would also cost the object its custom
  // collision mask.
  const remove = async () => {
    // Looks at the frames of all directions together, since they disappear at once. This is worked
    // out before the dialog opens, and the same answer goes to the removal, so what happens to the
    // mask matches the warning.
    const losesMask = losesCustomMask(
      list,
      animation.directions.flatMap(({ sprites }) => sprites),
    );
    const isConfirmed = await showConfirmation({
      title: msg('Remove the animation'),
      message: losesMask
        ? msg(
            'Are you sure you want to remove this animation? You will lose the custom collision mask you have set for this object.',
          )
        : msg('Are you sure you want to remove this animation?'),
      confirmButtonLabel: msg('Remove'),
      dismissButtonLabel: msg('Cancel'),
    });
    // Dismissing the dialog leaves both the animation and the mask untouched.
    if (isConfirmed) editing.removeAnimation(index, losesMask);
  };
  // Positions count from 0, like the number in the header. Four animations give top, position 1,
  // position 2 and bottom. The top is tested first, so a single animation is labelled as top.
  const getMoveLabel = (target: number) => {
    if (target === 0) return t('Move to top');
    return target === list.animations.length - 1
      ? t('Move to bottom')
      : t('Move to position {index}', { index: target });
  };

  return (
    <div
      style={{
        display: 'flex',
        alignItems: 'center',
        gap: 8,
        padding: 4,
        marginBottom: 4,
        borderRadius: 4,
        backgroundColor: theme.listItem.groupBackgroundColor,
      }}
    >
      {children}
      <Text noMargin noShrink style={{ minWidth: 90 }}>
        {t('Animation #{animationIndex}', { animationIndex: index })}
      </Text>
      <SemiControlledTextField
        commitOnBlur
        fullWidth
        translatableHintText={msg('Optional animation name')}
        value={animation.name}
        errorText={editing.getNameError(animation)}
        onChange={(name) => editing.renameAnimation(animation, name)}
      />
      <IconButton size="small" tooltip={msg('Remove the animation')} onClick={remove}>
        <DeleteIcon />
      </IconButton>
      <ElementWithContextMenu
        element={
          <IconButton size="small" aria-label={t('Move')}>
            <MoreIcon />
          </IconButton>
        }
        buildMenuTemplate={() =>
          list.animations.map((_animation, target) => ({
            label: getMoveLabel(target),
            enabled: target !== index,
            // The target is the final position, so it needs no correction for the removed row,
            // unlike a drop. The entry for the current position is disabled.
            click: () => editing.moveAnimation(index, target),
          }))
        }
      />
    </div>
  );
}
