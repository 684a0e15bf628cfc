/*
 * Shows the painting commands as icon buttons, tools on one side and flips on the other, and hands
 * the same commands to `useCommands`. Its props are the commands' context as it stands, so a
 * button and its registered command agree on when they are on or enabled, and on what they do.
 */
import { ActionButton } from '@editor/commands/ActionButton';
import { type Command, isEnabled } from '@editor/commands/Command';
import { useCommands } from '@editor/commands/useCommands';
import { Row } from '@ui/layout/Row';
import { type PaintingToolbarContext, tileMapCommands } from '../commands';

export function PaintingToolbar(context: PaintingToolbarContext) {
  // As a hook, this runs only while the toolbar is mounted; a visualizer that doesn't show the
  // toolbar doesn't register the commands.
  useCommands(tileMapCommands, context);
  const renderButton = (id: string, command: Command<PaintingToolbarContext>) => (
    <ActionButton
      id={id}
      action={command}
      color="secondary"
      selected={command.isOn?.(context)}
      disabled={!isEnabled(command, context)}
      onClick={() => command.handler?.(context)}
    >
      {command.Icon && <command.Icon style={{ fontSize: 18 }} />}
    </ActionButton>
  );
  return (
    <div style={{ display: 'flex', flexWrap: 'wrap', justifyContent: 'space-between' }}>
      <Row noMargin>
        {renderButton('freehandBrush', tileMapCommands.TILEMAP_FREEHAND_BRUSH)}
        {renderButton('rectanglePaint', tileMapCommands.TILEMAP_RECTANGLE_PAINT)}
        {renderButton('fillBucket', tileMapCommands.TILEMAP_FILL_BUCKET)}
        {renderButton('tilePicker', tileMapCommands.TILEMAP_TILE_PICKER)}
        {renderButton('eraseBrush', tileMapCommands.TILEMAP_ERASE)}
      </Row>
      <Row noMargin>
        {renderButton('horizontalFlip', tileMapCommands.TILEMAP_FLIP_HORIZONTALLY)}
        {renderButton('verticalFlip', tileMapCommands.TILEMAP_FLIP_VERTICALLY)}
      </Row>
    </div>
  );
}
