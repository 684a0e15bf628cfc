/*
 * Draws a preview of the dragged object at the pointer, except where a scene draws the object
 * itself. The drag monitor supplies the item and position, and isShownByScene compares that
 * position with the elements on the page.
 */
import { getEmbeddedGameFrameHoleRect } from '@editor/preview/inGameEdition/EmbeddedGameFrameHole';
import { styled } from '@mui/material/styles';
import { UsageTaggedImage } from '@ui/media/UsageTaggedImage';
import { useScreenType } from '@ui/window/useScreenType';
import { useDragLayer, type XYCoord } from 'react-dnd';

/**
 * Covers the window, so it must ignore the pointer or it would block the drop targets below.
 */
const Layer = styled('div')({ position: 'fixed', inset: 0, zIndex: 1500, pointerEvents: 'none' });

/** What can be seen of a dragged object. */
interface DraggedItem {
  name?: string;
  thumbnail?: string;
}

const isInside = ({ left, right, top, bottom }: DOMRect, { x, y }: XYCoord): boolean =>
  x >= left && x <= right && y >= top && y <= bottom;

/** Scenes show where the object would land, in its real size. */
function isShownByScene(pointer: XYCoord): boolean {
  // The first element found decides: inside the embedded game's hole, outside the panel drawer, or
  // inside the canvas of the active scene editor. With none of them, the preview is shown.
  const hole = getEmbeddedGameFrameHoleRect();
  if (hole) return isInside(hole, pointer);
  const panelDrawer = document.getElementById('swipeable-drawer-container');
  if (panelDrawer) return !isInside(panelDrawer.getBoundingClientRect(), pointer);
  const canvas = document.querySelector('#scene-editor[data-active="true"] #instances-editor-canvas');
  return !!canvas && isInside(canvas.getBoundingClientRect(), pointer);
}

/** The drag layer: shows the thumbnail or name of a dragged object at the pointer, anywhere in the window. */
export function InstanceDragLayer() {
  const isTouchScreen = useScreenType() === 'touch';
  const { item, pointer } = useDragLayer((monitor) => ({
    item: monitor.isDragging() ? (monitor.getItem() as DraggedItem | null) : null,
    pointer: monitor.getClientOffset(),
  }));
  // Also covers the time without a drag, when there is no item, and items with neither a thumbnail
  // nor a name.
  if (!pointer || !(item?.thumbnail || item?.name) || isShownByScene(pointer)) return null;
  // Limits the thumbnail's sides in pixels. It is centred on the pointer, whereas a name is placed
  // above and to the right.
  const size = isTouchScreen ? 80 : 48;
  const style = { position: 'absolute', left: pointer.x, top: pointer.y } as const;
  return (
    <Layer>
      {item.thumbnail ? (
        <UsageTaggedImage
          src={item.thumbnail}
          alt=""
          style={{ ...style, maxWidth: size, maxHeight: size, transform: 'translate(-50%, -50%)' }}
        />
      ) : (
        <span style={{ ...style, transform: 'translate(16px, calc(-100% - 16px))' }}>{item.name}</span>
      )}
    </Layer>
  );
}
