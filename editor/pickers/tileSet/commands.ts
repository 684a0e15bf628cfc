/*
 * Joins each painting command's texts, icon and shortcut with three functions: when it is enabled,
 * when it is on, and what it runs. The functions come from `tool` or `flip`, so commands of a kind
 * differ just by the argument given there. Nothing is stored here: the functions read the context
 * passed to them, and handlers go on to `toggleTool` or `toggleFlip` of its state.
 */
import { defineCommands } from '@editor/commands/Command';
import { msg } from '@foundation/i18n';
import { outlineIcon } from '@ui/icons/outlineIcon';
import {
  Brush,
  CaretsToAxisDashedHorizontal,
  CaretsToAxisDashedVertical,
  Eraser,
  PaintBucket,
  Pipette,
  RectangleHorizontal,
} from 'lucide-react';
import type { PaintingTools, ToolKind } from './internal/usePaintingTools';

export interface PaintingToolbarContext {
  state: PaintingTools;
  hasAtlas: boolean;
}

const tool = (kind: ToolKind) => ({
  // Without an atlas there are no tiles to paint or pick, so the eraser alone stays enabled.
  isEnabled: ({ hasAtlas }: PaintingToolbarContext) => hasAtlas || kind === 'erase',
  isOn: ({ state }: PaintingToolbarContext) => state.currentKind === kind,
  // Running the command of the tool that is already on turns it off, since `toggleTool` then
  // selects null.
  handler: ({ state }: PaintingToolbarContext) => state.toggleTool(kind),
});

const flip = (direction: 'horizontal' | 'vertical') => ({
  isEnabled: ({ state }: PaintingToolbarContext) => state.canFlip,
  // `flips` falls back to the last painting selection, so a flip can show as on while `canFlip` is
  // false.
  isOn: ({ state }: PaintingToolbarContext) => state.flips[direction],
  handler: ({ state }: PaintingToolbarContext) => state.toggleFlip(direction),
});

export const tileMapCommands = defineCommands<PaintingToolbarContext>('TILEMAP')({
  TILEMAP_FREEHAND_BRUSH: {
    displayText: msg('Freehand tile brush'),
    tooltip: msg('Freehand brush'),
    Icon: outlineIcon(Brush),
    shortcut: 'KeyB',
    ...tool('freehand'),
  },
  TILEMAP_RECTANGLE_PAINT: {
    displayText: msg('Rectangle tile paint'),
    tooltip: msg('Rectangle paint'),
    Icon: outlineIcon(RectangleHorizontal),
    shortcut: 'KeyR',
    ...tool('rectangle'),
  },
  TILEMAP_FILL_BUCKET: {
    displayText: msg('Tile fill bucket'),
    tooltip: msg('Fill bucket'),
    Icon: outlineIcon(PaintBucket),
    shortcut: 'Shift+KeyF',
    ...tool('floodfill'),
  },
  TILEMAP_TILE_PICKER: {
    displayText: msg('Tile picker'),
    Icon: outlineIcon(Pipette),
    shortcut: 'Shift+KeyP',
    ...tool('picker'),
  },
  TILEMAP_ERASE: {
    displayText: msg('Tile eraser'),
    tooltip: msg('Erase'),
    Icon: outlineIcon(Eraser),
    shortcut: 'Shift+KeyE',
    ...tool('erase'),
  },
  TILEMAP_FLIP_HORIZONTALLY: {
    displayText: msg('Flip tile horizontally'),
    tooltip: msg('Horizontal flip'),
    Icon: outlineIcon(CaretsToAxisDashedVertical),
    shortcut: 'Shift+KeyH',
    ...flip('horizontal'),
  },
  TILEMAP_FLIP_VERTICALLY: {
    displayText: msg('Flip tile vertically'),
    tooltip: msg('Vertical flip'),
    Icon: outlineIcon(CaretsToAxisDashedHorizontal),
    shortcut: 'Shift+KeyY',
    ...flip('vertical'),
  },
});
