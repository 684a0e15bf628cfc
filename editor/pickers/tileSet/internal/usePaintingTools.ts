/*
 * Derives the state of the painting tools from the current selection, which the caller owns, and
 * answers actions by calling `select` with a new one. The hook itself remembers two things: the
 * last painting selection, and the selection that the picker replaced.
 */
import {
  createPaintingTileMapTileSelection,
  getPaintingTileMapTileSelection,
  type PaintingTileMapTileSelection,
  type TileFlips,
  type TileMapTileSelection,
} from '@editor/project/tileMap/TileMapTileSelection';
import { useState } from 'react';
import type { Block } from './tileBlocks';

export type ToolKind = Exclude<TileMapTileSelection['kind'], 'multiple'>;

const firstTile: Block = [
  { x: 0, y: 0 },
  { x: 0, y: 0 },
];

/** Turns what the user does with the tools and the atlas into selections. Tiles and flips outlast a change of tool. */
export function usePaintingTools(
  selection: TileMapTileSelection | null,
  select: (selection: TileMapTileSelection | null) => void,
) {
  const painting = getPaintingTileMapTileSelection(selection);
  // Updated while rendering, so React renders again at once. Comparing the contents keeps this
  // from looping if an equal painting comes as a new object each time.
  const [lastPainting, setLastPainting] = useState(painting);
  if (painting && painting !== lastPainting && JSON.stringify(painting) !== JSON.stringify(lastPainting))
    setLastPainting(painting);
  const [toolBeforePicker, setToolBeforePicker] = useState<TileMapTileSelection | null>(null);
  const flips: TileFlips = {
    horizontal: (painting ?? lastPainting)?.flipHorizontally ?? false,
    vertical: (painting ?? lastPainting)?.flipVertically ?? false,
  };

  // `kind` stands last, to replace the one of the created selection.
  const paint = (kind: PaintingTileMapTileSelection['kind'], coordinates: Block) =>
    select({ ...createPaintingTileMapTileSelection(null, coordinates, flips), kind });

  return {
    currentKind: selection?.kind,
    flips,
    canFlip: painting !== null,

    toggleTool(kind: ToolKind): void {
      // Set on every change of tool, so that `chooseBlock` can't go back to a tool from before an
      // earlier use of the picker.
      setToolBeforePicker(kind === 'picker' ? selection : null);
      if (selection?.kind === kind) select(null);
      else if (kind === 'picker' || kind === 'erase') select({ kind });
      else paint(kind, lastPainting?.coordinates ?? firstTile);
    },
    toggleFlip(flip: keyof TileFlips): void {
      // Without a painting selection there is nothing to change: `flips` then only repeats the
      // last one.
      if (painting)
        select({
          ...painting,
          [flip === 'horizontal' ? 'flipHorizontally' : 'flipVertically']: !flips[flip],
        });
    },
    /** The picker gives way to the tool that it interrupted. */
    chooseBlock(block: Block): void {
      select(
        createPaintingTileMapTileSelection(
          selection?.kind === 'picker' ? toolBeforePicker : selection,
          block,
          flips,
        ),
      );
    },
  };
}

export type PaintingTools = ReturnType<typeof usePaintingTools>;
