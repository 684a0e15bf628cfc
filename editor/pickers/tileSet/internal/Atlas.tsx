/*
 * Shows the image of a tile set and turns presses on it into blocks of tiles. Tiles can't be
 * located before the load event brings the image's natural size, so choosing and highlights wait
 * for it. A mouse press starts a block at once; a finger scrolls until a long touch starts one,
 * and `scrollingFrom` tells these two modes apart. Moves update `hovered`, which feeds the outline
 * and the tooltip, and a release hands the block from `pressed` to the tile under the pointer to
 * `onChoose`.
 */
import type { Cell } from '@editor/project/tileMap/TileMapTileSelection';
import {
  getTileIdFromCoordinates,
  isTileSetBadlyConfigured,
  type TileSet,
} from '@editor/project/tileMap/tileSet';
import { useLongTouch } from '@foundation/hooks/useLongTouch';
import { t } from '@foundation/i18n';
import Tooltip from '@mui/material/Tooltip';
import { CheckeredBackground } from '@ui/media/CheckeredBackground';
import { UsageTaggedImage } from '@ui/media/UsageTaggedImage';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { type CSSProperties, type PointerEvent, type SyntheticEvent, useRef, useState } from 'react';
import { type Block, getBlockBetween, getTileKey } from './tileBlocks';

/** The atlas fills the width of its panel, as long as its tiles can be hit and aren't huge. In pixels. */
const shownTileSizes = { min: 16, max: 64 };
/**
 * Also the tooltip's delay for touches, so that the tile's ID comes up about when a resting finger
 * starts to choose.
 */
const longTouchDelay = 600;

/** Light and dark, to be seen on any tile. */
const outline = 'inset 0 0 0 1px #fff, 0 0 0 1px #000';
const highlighted: CSSProperties = { boxShadow: outline, background: 'rgba(61, 135, 217, 0.45)' };

/**
 * Climbs from the parent on, so the given element is never the result. An ancestor counts when its
 * content is higher than itself and its style lets it scroll vertically; null when there is none.
 */
function findScrollingPanel(element: Element | null): Element | null {
  const parent = element?.parentElement;
  if (!parent) return null;
  const canScroll =
    parent.scrollHeight > parent.clientHeight && /auto|scroll/.test(getComputedStyle(parent).overflowY);
  return canScroll ? parent : findScrollingPanel(parent);
}

interface AtlasProps {
  url: string;
  tileSet: TileSet;
  highlights: readonly Block[];
  /** Null when nothing can be chosen. */
  onChoose: ((block: Block) => void) | null;
  onLoad(event: SyntheticEvent<HTMLImageElement>): void;
  onScrollY?(distance: number): void;
}

/** The atlas image, on which a click or a drag chooses a block of tiles. A finger scrolls, unless it rests first. */
export function Atlas({ url, tileSet, highlights, onChoose, onLoad, onScrollY }: AtlasProps) {
  const { tileSize, columnCount, rowCount } = tileSet;
  const scroller = useRef<HTMLDivElement>(null);
  const image = useRef<HTMLImageElement>(null);
  const [naturalSize, setNaturalSize] = useState<{ width: number; height: number } | 'failed' | null>(null);
  const [pressed, setPressed] = useState<Cell | null>(null);
  const [hovered, setHovered] = useState<Cell | null>(null);
  // The last position of a scrolling finger. While it is null, moves choose instead. It is a ref
  // because handlers need the newest value at once, and nothing shown depends on it.
  const scrollingFrom = useRef<{ clientX: number; clientY: number } | null>(null);

  const size = naturalSize === 'failed' ? null : naturalSize;
  // `getTileAt` reads `size` and the image without checking them, so call it only when this holds.
  const canChoose = onChoose && size && !isTileSetBadlyConfigured(tileSet);

  /** The nearest one, outside of the grid. */
  const getTileAt = ({ clientX, clientY }: { clientX: number; clientY: number }): Cell => {
    const { left, top, width } = image.current!.getBoundingClientRect();
    // The image is stretched to its box, and tiles with it. A 128 pixel wide atlas with tiles of
    // 32, shown 256 wide, has tiles of 64 on screen; a press 130 from its left is in column 2.
    const shownSize = (width / size!.width) * tileSize;
    // A captured pointer can be beyond the image. With those four columns, a distance of -5 gives
    // column 0, and 300 gives 3 instead of 4.
    const toIndex = (distance: number, count: number) =>
      Math.max(0, Math.min(count - 1, Math.floor(distance / shownSize)));
    return { x: toIndex(clientX - left, columnCount), y: toIndex(clientY - top, rowCount) };
  };
  const startChoosing = (tile: Cell) => {
    setPressed(tile);
    setHovered(tile);
  };
  const { contextMenuProps: longTouchProps } = useLongTouch(
    (touch) => {
      if (!canChoose) return;
      // The touch began as a scroll in `onPointerDown`. Unless that ends here, the next moves
      // would go on scrolling instead of stretching the block.
      scrollingFrom.current = null;
      startChoosing(getTileAt(touch));
    },
    { delay: longTouchDelay, doNotCancelOnScroll: true },
  );

  const onPointerDown = (event: PointerEvent) => {
    if (event.button !== 0) return;
    // Keeps the pointer's events coming here when it leaves the atlas, so that a drag can end
    // outside of it.
    event.currentTarget.setPointerCapture(event.pointerId);
    if (event.pointerType === 'touch') scrollingFrom.current = event;
    else if (canChoose) startChoosing(getTileAt(event));
  };
  const onPointerMove = (event: PointerEvent) => {
    const from = scrollingFrom.current;
    if (from) {
      // `touchAction: 'none'` keeps the browser from scrolling, so it's done by hand. Sideways the
      // atlas's own box moves; it hides its vertical overflow, so up and down is left to the panel
      // around it. A finger going up from 200 to 180 scrolls down by 20.
      scroller.current?.scrollBy(from.clientX - event.clientX, 0);
      const distance = from.clientY - event.clientY;
      if (onScrollY) onScrollY(distance);
      else findScrollingPanel(scroller.current)?.scrollBy(0, distance);
      scrollingFrom.current = event;
    } else if (canChoose) {
      const tile = getTileAt(event);
      // Moves within one tile keep the old state, which spares a render for each of them.
      if (!hovered || getTileKey(tile) !== getTileKey(hovered)) setHovered(tile);
    }
  };
  // A cancelled pointer ends here directly, which drops its block without choosing it.
  const endPress = () => {
    scrollingFrom.current = null;
    setPressed(null);
  };
  const onPointerUp = (event: PointerEvent) => {
    // After a scroll `pressed` is still null, so lifting the finger chooses nothing. A click
    // without a drag gives a block of one tile.
    if (pressed && canChoose) onChoose(getBlockBetween(pressed, getTileAt(event)));
    endPress();
  };

  const place = ([first, last]: Block): CSSProperties => {
    // Shares of the natural size keep blocks on their tiles at any shown width. In a 128 pixel
    // wide atlas with tiles of 32, column 1 starts at 25%.
    const percent = (tiles: number, length = 1) => `${((tiles * tileSize) / length) * 100}%`;
    return {
      position: 'absolute',
      left: percent(first.x, size?.width),
      top: percent(first.y, size?.height),
      width: percent(last.x - first.x + 1, size?.width),
      height: percent(last.y - first.y + 1, size?.height),
      pointerEvents: 'none',
    };
  };

  if (naturalSize === 'failed')
    return <CenteredEmptyMessage>{t("The atlas image can't be loaded.")}</CenteredEmptyMessage>;
  // Limits the shown width by way of the tile sizes: 8 columns make it 128 to 512 pixels. Until
  // the size is known, or with a tile size of 0, it counts as one column.
  const shownColumns = size && tileSize > 0 ? Math.max(1, size.width / tileSize) : 1;
  return (
    <div
      ref={scroller}
      style={{ overflowX: 'auto', overflowY: 'hidden', flexShrink: 0, contain: 'inline-size' }}
    >
      <Tooltip
        title={hovered ? String(getTileIdFromCoordinates({ ...hovered, columnCount })) : ''}
        placement="top"
        enterDelay={500}
        enterTouchDelay={longTouchDelay}
        followCursor
        describeChild
      >
        <div
          {...longTouchProps}
          onPointerDown={onPointerDown}
          onPointerMove={onPointerMove}
          onPointerUp={onPointerUp}
          onPointerCancel={endPress}
          onPointerLeave={() => setHovered(null)}
          style={{
            position: 'relative',
            overflow: 'hidden',
            minWidth: shownColumns * shownTileSizes.min,
            maxWidth: shownColumns * shownTileSizes.max,
            touchAction: 'none',
            userSelect: 'none',
            cursor: canChoose ? 'pointer' : undefined,
          }}
        >
          <CheckeredBackground />
          <UsageTaggedImage
            imageRef={image}
            src={url}
            alt={t('Tile set')}
            draggable={false}
            style={{ position: 'relative', display: 'block', width: '100%', imageRendering: 'pixelated' }}
            onLoad={(event) => {
              setNaturalSize({
                width: event.currentTarget.naturalWidth,
                height: event.currentTarget.naturalHeight,
              });
              onLoad(event);
            }}
            onError={() => setNaturalSize('failed')}
          />
          {size &&
            highlights.map((block) => (
              <div key={getTileKey(block[0])} style={{ ...place(block), ...highlighted }} />
            ))}
          {hovered && (
            <div
              style={{
                ...place(getBlockBetween(pressed ?? hovered, hovered)),
                ...(pressed ? highlighted : { boxShadow: outline }),
              }}
            />
          )}
        </div>
      </Tooltip>
    </div>
  );
}
