import type { Direction, Sprite } from '@core/library';
import { ImageThumbnail } from '@editor/pickers/resources/ImageThumbnail';
import { mapFor } from '@editor/project/mapFor';
import { msg, t } from '@foundation/i18n';
import { RaisedButtonWithSplitMenu } from '@ui/buttons/buttonsWithSplitMenu';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { ColumnDropIndicator } from '@ui/dragAndDrop/ColumnDropIndicator';
import { createDragSourceAndDropTarget } from '@ui/dragAndDrop/createDragSourceAndDropTarget';
import { createDropTarget } from '@ui/dragAndDrop/createDropTarget';
import { longTouchMenuDelay } from '@ui/dragAndDrop/touchDrag';
import { useDragAutoScroll } from '@ui/dragAndDrop/useDragAutoScroll';
import { AddIcon } from '@ui/icons/icons';
import { ContextMenu, type ContextMenuHandle } from '@ui/menus/ContextMenu';
import { HoldForMenuProgress } from '@ui/menus/HoldForMenuProgress';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import { useRef, useState } from 'react';
import { useDragDropManager } from 'react-dnd';
import { duplicateFrames, losesCustomMask, moveFrames, removeFrames } from './frames';
import { buildImageSourcesMenu, type SpriteEditing } from './useSpriteEditing';

type DraggedFrame = { directionPtr: number };
const dragType = 'sprite-editor-sprites-list';
const DraggableFrame = createDragSourceAndDropTarget<DraggedFrame>(dragType, { touchDragStart: 'afterHold' });
const EndZone = createDropTarget<DraggedFrame>(dragType);

export function SpriteFramesStrip({ editing, direction }: { editing: SpriteEditing; direction: Direction }) {
  const { project, list, change, imageSources } = editing;
  const { sprites } = direction;
  const { showConfirmation } = useAlertDialogs();
  const [selection, setSelection] = useState<readonly Sprite[]>([]);
  const selected = sprites.filter((frame) => selection.includes(frame));
  const strip = useRef<HTMLDivElement>(null);
  const menu = useRef<ContextMenuHandle>(null);
  const dragDropManager = useDragDropManager();
  const draggedIndex = useRef(0);
  const { startAutoScroll, stopAutoScroll } = useDragAutoScroll(() => strip.current);

  const canDrop = (item: DraggedFrame) => item.directionPtr === direction.ptr;
  const dropBefore = (index: number) => {
    const from = draggedIndex.current;
    const to = index > from ? index - 1 : index;
    if (to !== from) change(() => direction.moveSprite(from, to));
  };

  const deleteSelection = async () => {
    const losesMask = losesCustomMask(list, selected);
    const question = {
      title: msg('Remove the sprite'),
      message: msg(
        'You are about to remove the last sprite of this object, which has a custom collision mask. The custom collision mask will be lost. Are you sure you want to continue?',
      ),
      confirmButtonLabel: msg('Remove'),
      dismissButtonLabel: msg('Cancel'),
    };
    if (losesMask && !(await showConfirmation(question))) return;
    change(() => {
      removeFrames(direction, selected);
      if (losesMask) list.setAdaptCollisionMaskAutomatically(true);
    });
  };
  const duplicateSelection = () => {
    change(() => duplicateFrames(direction, selected));
    setSelection([]);
  };

  const buildMenu = (): MenuItemTemplate[] => {
    const end = sprites.length - selected.length;
    const moveTo = (label: string, position: number) => ({
      label,
      enabled: selected.some((frame, offset) => sprites[position + offset] !== frame),
      click: () => change(() => moveFrames(direction, selected, position)),
    });
    const moves: MenuItemTemplate[] = [
      { type: 'separator' },
      moveTo(t('Move to beginning'), 0),
      {
        label: t('Move to position'),
        visible: end >= 2,
        submenu: mapFor(1, Math.max(1, end), (index) => moveTo(t('Position {index}', { index }), index)),
      },
      moveTo(t('Move to end'), end),
    ];
    return [
      { label: t('Delete selection'), click: deleteSelection },
      { label: t('Duplicate selection'), click: duplicateSelection },
      ...(sprites.length > 1 ? moves : []),
    ];
  };

  const renderFrame = (frame: Sprite, index: number) => (
    <DraggableFrame
      key={frame.ptr}
      beginDrag={() => {
        draggedIndex.current = index;
        startAutoScroll();
        return { directionPtr: direction.ptr };
      }}
      endDrag={stopAutoScroll}
      canDrag={() => sprites.length > 1}
      canDrop={canDrop}
      drop={() => dropBefore(index)}
    >
      {({ connectDragSource, connectDropTarget, isOver, canDrop, isReadyToDrag }) =>
        connectDropTarget(
          <div style={{ display: 'flex', flexShrink: 0, height: 100 }}>
            {isOver && canDrop && <ColumnDropIndicator />}
            {connectDragSource(
              <div
                style={{
                  position: 'relative',
                  scale: isReadyToDrag ? 1.05 : 1,
                  transition: 'scale 100ms ease-out',
                }}
              >
                <ImageThumbnail
                  project={project}
                  resourceName={frame.image}
                  selectable
                  selected={selected.includes(frame)}
                  onSelect={(isChecked) =>
                    setSelection(
                      isChecked ? [...selected, frame] : selected.filter((other) => other !== frame),
                    )
                  }
                  longTouchDelay={longTouchMenuDelay}
                  onContextMenu={(x, y) => {
                    // A touch that is held for the menu may have started a drag.
                    if (dragDropManager.getMonitor().isDragging()) dragDropManager.getActions().endDrag();
                    if (!selected.includes(frame)) setSelection([frame]);
                    menu.current?.open(x, y);
                  }}
                />
                {isReadyToDrag && <HoldForMenuProgress />}
              </div>,
            )}
          </div>,
        )
      }
    </DraggableFrame>
  );

  return (
    <div style={{ display: 'flex', alignItems: 'center', gap: 8 }}>
      <div ref={strip} style={{ display: 'flex', flex: 1, gap: 5, minWidth: 0, overflow: 'auto hidden' }}>
        {sprites.map(renderFrame)}
        {sprites.length === 0 ? (
          <ImageThumbnail project={project} resourceName="" />
        ) : (
          <EndZone canDrop={canDrop} drop={() => dropBefore(sprites.length)}>
            {({ connectDropTarget, isOver, canDrop }) =>
              connectDropTarget(
                <div style={{ flex: '1 0 30px', height: 100 }}>
                  {isOver && canDrop && <ColumnDropIndicator />}
                </div>,
              )
            }
          </EndZone>
        )}
      </div>
      <ContextMenu ref={menu} buildMenuTemplate={buildMenu} />
      <RaisedButtonWithSplitMenu
        icon={<AddIcon />}
        label={t('Add a sprite')}
        disabled={imageSources.length === 0}
        onClick={() => editing.importImages(imageSources[0]!, direction)}
        buildMenuTemplate={() => buildImageSourcesMenu(editing, direction)}
      />
    </div>
  );
}
