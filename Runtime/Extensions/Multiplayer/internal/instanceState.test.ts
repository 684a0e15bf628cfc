// @vitest-environment happy-dom
import type { ObjectData } from '@core/tables/savedFormat';
import { expect, test, vi } from 'vitest';
import type { RuntimeObject } from '../../../objects/RuntimeObject';
import { objects, painting, tiledMap } from '../../../testing/extensionObjects';
import { playScene } from '../../../testing/playScene';
import { FieldReader, FieldWriter } from '../../internal/savedFields';
import type { AbstractTileMapRuntimeObject } from '../../TileMap/AbstractTileMapRuntimeObject';
import '../../TileMap/simpletilemapruntimeobject';
import '../../TileMap/tilemapruntimeobject';
import type { VoxelWorldRuntimeObject } from '../../Voxel/voxelworldruntimeobject';
import '../../Voxel/voxelworldruntimeobject';
import { InstanceChanges, readInstance } from './instanceState';

const size = 100;
const files = vi.hoisted(() => ({ map: {} }));
vi.mock('../../../resources/loadFile', () => ({ loadFile: async () => JSON.stringify(files.map) }));

const writer = new FieldWriter(() => undefined);
const reader = new FieldReader(new Map(), () => undefined);

/** The instance of its owner, and the same one of another player. */
async function share<Shared extends RuntimeObject>(object: ObjectData) {
  const cells = Array.from({ length: size }, () => Array.from({ length: size }, () => 0));
  files.map = tiledMap(
    size,
    cells.flat().map((id) => id + 1),
  );
  const data = { resources: { resources: [{ kind: 'tilemap', name: 'map', file: 'map.json' }] } };
  const instances = [1, 2].map(() => ({ name: object.name, stringProperties: painting(cells) }));
  const { scene } = await playScene([object], instances, { data });
  const [own, other] = scene.getAllInstances() as [Shared, Shared];
  const changes = new InstanceChanges();
  /** Returns how many characters the pieces of each message had. */
  const tell = (messages: number, isWhole = false) =>
    Array.from({ length: messages }, () => {
      const values = changes.pick(own, writer, { isWhole, hasBehaviors: true, isShared: () => true });
      const received = JSON.parse(JSON.stringify(values ?? {}));
      readInstance(other, received, writer, reader);
      return JSON.stringify(received.pieces ?? '').length;
    });
  return { own, other, changes, tell };
}

test.each([objects.Painted, objects.Tiled])('others see the changed tiles of a $type', async (object) => {
  const { own, other, changes, tell } = await share<AbstractTileMapRuntimeObject>(object);
  const look = (map: AbstractTileMapRuntimeObject) => [map.map?.toJSObject(), map.x, map.getWidth()];
  expect(Math.max(...tell(2, true))).toBe(2);
  own.removeTileAtGridCoordinates(70, 20);
  own.setTileAtGridCoordinates(1, 3, 4);
  own.flipTileOnYAtGridCoordinates(3, 4, true);
  tell(1);
  expect(look(other)).toEqual(look(own));
  expect(tell(3).at(-1)).toBe(2);

  // All tiles move, which is too much for one message.
  own.setTileAtGridCoordinates(1, -2, 5);
  expect(Math.max(...tell(60))).toBeLessThan(6000);
  expect(look(other)).toEqual(look(own));
  expect(tell(1)).toEqual([2]);

  // What the events of the other player did is corrected, and somebody new gets everything.
  other.removeTileAtGridCoordinates(50, 50);
  tell(20, true);
  expect(look(other)).toEqual(look(own));
  other.removeTileAtGridCoordinates(50, 50);
  changes.pieces.repeat();
  tell(60);
  expect(look(other)).toEqual(look(own));

  const before = look(other);
  const name = `${other.map?.getTileLayers()[0]?.id} 0 0`;
  const piece = other.readPiece(name)!;
  for (const nonsense of [null, [1, 2], piece.with(0, 1e9), piece.with(0, 0), piece.with(5, 0.5)])
    other.writePiece(name, nonsense);
  for (const place of ['nothing', name.replace(' 0', ' 3'), name.replace(' 0', ' -16')])
    other.writePiece(place, piece.with(5, -1));
  expect(look(other)).toEqual(before);
});

test('others see the changed blocks of a voxel world', async () => {
  const world = { name: 'World', type: 'Voxel::VoxelWorld', content: { terrainStyle: 'hills', seed: 1 } };
  const { own, other, tell } = await share<VoxelWorldRuntimeObject>(world);
  const look = ({ grid }: VoxelWorldRuntimeObject) => [grid.edits.pack(), grid.getGround(40, 40)];
  own.fillBlocks(-20, 0, 0, 20, 3, 3, 'brick');
  expect(tell(4).at(-1)).toBe(2);
  expect(look(other)).toEqual(look(own));
  other.writePiece('0 0 0', [[0, 0, 0, 7, 7]]);
  other.writePiece('nothing', null);
  expect(look(other)).toEqual(look(own));

  own.regenerate(7, false);
  tell(4);
  expect(look(other)).toEqual(look(own));
  expect(own.grid.edits.pack()).toEqual([]);
});
