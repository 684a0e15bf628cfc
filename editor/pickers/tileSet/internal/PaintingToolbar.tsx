import { useCommand } from '@editor/commands/useCommand';
import { type MessageDescriptor, msg } from '@foundation/i18n';
import type { CommandName } from '@foundation/preferences/CommandName';
import { getNativeMenuAccelerator } from '@foundation/preferences/shortcuts';
import { useShortcutMap } from '@foundation/preferences/useShortcutMap';
import { IconButton } from '@ui/buttons/IconButton';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { Row } from '@ui/layout/Row';
import {
  Brush,
  CaretsToAxisDashedHorizontal,
  CaretsToAxisDashedVertical,
  Eraser,
  PaintBucket,
  Pipette,
  RectangleHorizontal,
} from 'lucide-react';
import type { PaintingTools } from './usePaintingTools';

interface Tool {
  id: string;
  command: CommandName;
  tooltip: MessageDescriptor;
  Icon: ReturnType<typeof outlineIcon>;
}

const tools = [
  {
    kind: 'freehand',
    id: 'freehandBrush',
    command: 'TILEMAP_FREEHAND_BRUSH',
    tooltip: msg('Freehand brush'),
    Icon: outlineIcon(Brush),
  },
  {
    kind: 'rectangle',
    id: 'rectanglePaint',
    command: 'TILEMAP_RECTANGLE_PAINT',
    tooltip: msg('Rectangle paint'),
    Icon: outlineIcon(RectangleHorizontal),
  },
  {
    kind: 'floodfill',
    id: 'fillBucket',
    command: 'TILEMAP_FILL_BUCKET',
    tooltip: msg('Fill bucket'),
    Icon: outlineIcon(PaintBucket),
  },
  {
    kind: 'picker',
    id: 'tilePicker',
    command: 'TILEMAP_TILE_PICKER',
    tooltip: msg('Tile picker'),
    Icon: outlineIcon(Pipette),
  },
  {
    kind: 'erase',
    id: 'eraseBrush',
    command: 'TILEMAP_ERASE',
    tooltip: msg('Erase'),
    Icon: outlineIcon(Eraser),
  },
] as const;

const flipTools = [
  {
    flip: 'horizontal',
    id: 'horizontalFlip',
    command: 'TILEMAP_FLIP_HORIZONTALLY',
    tooltip: msg('Horizontal flip'),
    Icon: outlineIcon(CaretsToAxisDashedVertical),
  },
  {
    flip: 'vertical',
    id: 'verticalFlip',
    command: 'TILEMAP_FLIP_VERTICALLY',
    tooltip: msg('Vertical flip'),
    Icon: outlineIcon(CaretsToAxisDashedHorizontal),
  },
] as const;

interface ToolButtonProps {
  tool: Tool;
  isSelected: boolean;
  isEnabled: boolean;
  onToggle(): void;
}

/** A button and the command that does the same. */
function ToolButton({
  tool: { id, command, tooltip, Icon },
  isSelected,
  isEnabled,
  onToggle,
}: ToolButtonProps) {
  useCommand(command, isEnabled, { handler: onToggle });
  const shortcut = useShortcutMap()[command] ?? '';
  return (
    <IconButton
      id={id}
      size="small"
      tooltip={tooltip}
      acceleratorString={getNativeMenuAccelerator(shortcut)}
      selected={isSelected}
      disabled={!isEnabled}
      onClick={onToggle}
    >
      <Icon style={{ fontSize: 18 }} />
    </IconButton>
  );
}

export function PaintingToolbar({ state, hasAtlas }: { state: PaintingTools; hasAtlas: boolean }) {
  return (
    <Row noMargin justifyContent="space-between">
      <Row noMargin>
        {tools.map((tool) => (
          <ToolButton
            key={tool.id}
            tool={tool}
            isSelected={state.currentKind === tool.kind}
            isEnabled={hasAtlas || tool.kind === 'erase'}
            onToggle={() => state.toggleTool(tool.kind)}
          />
        ))}
      </Row>
      <Row noMargin>
        {flipTools.map((tool) => (
          <ToolButton
            key={tool.id}
            tool={tool}
            isSelected={state.flips[tool.flip]}
            isEnabled={state.canFlip}
            onToggle={() => state.toggleFlip(tool.flip)}
          />
        ))}
      </Row>
    </Row>
  );
}
