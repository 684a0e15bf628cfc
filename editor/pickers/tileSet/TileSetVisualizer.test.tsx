// @vitest-environment happy-dom
import { CommandManager, CommandManagerContext } from '@editor/commands/CommandManager';
import type { TileMapTileSelection } from '@editor/project/tileMap/TileMapTileSelection';
import { vn } from '@runtime/testing/loadExtensions';
import { act, fireEvent, screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { TileSetVisualizer } from './TileSetVisualizer';
import { dragOverAtlas, loadAtlas } from './testing/atlas';

vi.stubGlobal('vn', vn);

function Painter({
  onSelect,
  ...props
}: Pick<Parameters<typeof TileSetVisualizer>[0], 'project' | 'objectConfiguration'> & {
  onSelect(selection: TileMapTileSelection | null): void;
}) {
  const [selection, setSelection] = useState<TileMapTileSelection | null>(null);
  onSelect(selection);
  return (
    <TileSetVisualizer
      {...props}
      tileMapTileSelection={selection}
      onSelectTileMapTile={setSelection}
      allowRectangleSelection
      showPaintingToolbar
      interactive
    />
  );
}

function show(columnCount = 4) {
  const project = new vn.Project();
  const configuration = project
    .getObjects()
    .insertNewObject(project, 'TileMap::SimpleTileMap', 'Map', 0)
    .getConfiguration();
  configuration.load({ content: { atlasImage: 'tiles.png', tileSize: 10, columnCount, rowCount: 3 } });
  const commands = new CommandManager();
  const onSelect = vi.fn();
  const { user } = renderWidget(
    <CommandManagerContext value={commands}>
      <Painter project={project} objectConfiguration={configuration} onSelect={onSelect} />
    </CommandManagerContext>,
  );
  loadAtlas(40, 30);
  const press = (name: string) => user.click(screen.getByRole('button', { name: new RegExp(`^${name}`) }));
  return { commands, press, getSelection: () => onSelect.mock.lastCall![0] };
}

it('keeps the tiles and the flips from one tool to the next', async () => {
  const { commands, press, getSelection } = show();
  // Backwards, and out of the atlas.
  dragOverAtlas([25, 15], [15, 99]);
  const block = {
    coordinates: [
      { x: 1, y: 1 },
      { x: 2, y: 2 },
    ],
    flipHorizontally: false,
    flipVertically: false,
  };
  expect(getSelection()).toEqual({ ...block, kind: 'rectangle' });

  await press('Horizontal flip');
  await press('Erase');
  expect([getSelection(), commands.getNamedCommand('TILEMAP_FLIP_VERTICALLY')]).toEqual([
    { kind: 'erase' },
    null,
  ]);
  act(() => commands.getNamedCommand('TILEMAP_FREEHAND_BRUSH')!.handler!());
  const brush = { ...block, kind: 'freehand', flipHorizontally: true };
  expect(getSelection()).toEqual(brush);

  await press('Tile picker');
  dragOverAtlas([35, 5]);
  expect(getSelection()).toEqual({
    ...brush,
    coordinates: [
      { x: 3, y: 0 },
      { x: 3, y: 0 },
    ],
  });
  await press('Freehand brush');
  expect(getSelection()).toBeNull();
});

it('lets a finger choose only after it has rested', async () => {
  const { getSelection } = show();
  dragOverAtlas([5, 5], [15, 5], 'touch');
  expect(getSelection()).toBeNull();

  const [image, at] = [screen.getByRole('img'), { clientX: 15, clientY: 5 }];
  fireEvent.pointerDown(image, { ...at, pointerType: 'touch' });
  fireEvent.touchStart(image, { touches: [at] });
  expect((await screen.findByRole('tooltip')).textContent).toBe('1');
  fireEvent.pointerUp(image, { ...at, pointerType: 'touch' });
  expect(getSelection()).toMatchObject({
    coordinates: [
      { x: 1, y: 0 },
      { x: 1, y: 0 },
    ],
  });
});

it('chooses nothing in an atlas without columns', () => {
  const { getSelection } = show(0);
  dragOverAtlas([5, 5]);
  expect(getSelection()).toBeNull();
});
