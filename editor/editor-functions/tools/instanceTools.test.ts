/*
 * Tests the tools that place, describe and rewrite instances by calling them by name on a project
 * that is rebuilt before each test. Results are checked both in the tools' answers and in the
 * instances of the scene "Level". The running game is replaced by a mock, for which the surface
 * tests supply a simple floor, while the raw data tests first place and paint a tile map.
 */
import type { Project } from '@core/library';
import type { RaycastRequest } from '@core/tables/raycasts';
import { raycastInGameEditor } from '@editor/preview/inGameEdition/inGameEditorRegistry';
import { openHistory, subscribeToInterruptions, undoEdit } from '@editor/project/edits/edit';
import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { callTool, makeToolProject, levelScope as scope } from '../testing/callTool';
import { expectRefusal } from '../testing/expectRefusal';

// Vitest hoists this above the imports, so the tools get the mock too. Until a test gives
// `raycastInGameEditor` an implementation, it returns undefined.
vi.mock('@editor/preview/inGameEdition/inGameEditorRegistry', () => ({
  getInGameEditorUpdateStatus: () => 'up-to-date',
  raycastInGameEditor: vi.fn(),
}));

let project: Project;
const getInstances = () => project.getLayout('Level').getInitialInstances();
const getPositions = () => getInstances().instances.map((each) => [each.x, each.y, each.getZ()].join());
const wall = { scope, object_name: 'Wall', layer_name: 'base', brush_kind: 'point', brush_position: '0,0' };
/**
 * Later keys win, even when their value is undefined or null, which is how tests take the default
 * `brush_position` away.
 */
const put = (args: object) => callTool(project, 'put_2d_instances', { ...wall, ...args });
const putCrate = (args: object) =>
  callTool(project, 'put_3d_instances', {
    ...wall,
    object_name: 'Crate',
    instances_size: '10,20,30',
    ...args,
  });

beforeEach(() => {
  project = makeToolProject();
  const types = {
    Wall: 'TiledSpriteObject::TiledSprite',
    Crate: 'Scene3D::Cube3DObject',
    Label: 'TextObject::Text',
    Map: 'TileMap::SimpleTileMap',
  };
  for (const [name, type] of Object.entries(types))
    project.getLayout('Level').getObjects().insertNewObject(project, type, name, 0);
});

describe('Putting instances', () => {
  // A line includes both ends, so 3 instances over 100 are 100 / 2 = 50 apart. The 6 instances of
  // the first grid fill a row of 4 and start a second one. With a single column, X stays at the
  // start. Centering a 10 by 20 box on 0,0 puts its corner at -5,-10.
  it.each<[object, string[]]>([
    [
      { brush_kind: 'line', brush_end_position: '100,0', new_instances_count: 3 },
      ['0,0,0', '50,0,0', '100,0,0'],
    ],
    [
      { brush_kind: 'grid', brush_end_position: '300,100', new_instances_count: 6 },
      ['0,0,0', '100,0,0', '200,0,0', '300,0,0', '0,100,0', '100,100,0'],
    ],
    [{ brush_kind: 'grid', brush_end_position: '0,8', row_count: 2, column_count: 1 }, ['0,0,0', '0,8,0']],
    [{ brush_position_anchor: 'center', instances_size: '10,20' }, ['-5,-10,0']],
  ])('lays out %j', async (args, positions) => {
    await put(args);
    expect(getPositions()).toEqual(positions);
  });

  it('leaves what it only turns where a drag has found it', async () => {
    await put({});
    const [instance] = getInstances().instances;
    instance!.setX(70);
    // Moving X back to 0 plays the part of a drag that is cancelled when the tool interrupts it.
    // The tool must not write back the 70 from before the interruption, as this call only asks for
    // a rotation.
    onTestFinished(subscribeToInterruptions(() => void instance!.setX(0)));
    await put({ brush_kind: 'none', brush_position: undefined, instances_rotation: 90 });
    expect([getPositions(), instance!.angle]).toEqual([['0,0,0'], 90]);
  });

  it('is one undo step for each call, which says what really changed', async () => {
    const target = { kind: 'instances', place: { project }, instances: getInstances() } as const;
    onTestFinished(openHistory(target, 10));
    await put({ brush_kind: 'random_in_circle', brush_size: 50, new_instances_count: 3 });
    // The positions are random, so they are kept here to compare with after the undo steps.
    const scattered = getPositions();
    const { instances } = await callTool(project, 'describe_instances', {
      scope,
      filter_by_object_name: 'wall, X',
    });
    // One id exists and one doesn't: the known instance is still moved and the other is reported.
    // The expected message leaves out the opacity, and repeating the same call must report that
    // nothing changed.
    const move = {
      brush_kind: 'none',
      brush_position: '500,0',
      existing_instance_ids: `${instances[0].id},gone`,
      instances_opacity: 255,
    };
    expect((await put(move)).message).toBe(
      'Repositioned 1 instance of "Wall" using point brush. Instance ids not found: gone. Verify ids and layer names.',
    );
    expect(await put(move)).toMatchObject({ nothingChanged: true });
    await put({ brush_kind: 'erase', brush_size: 50 });
    expect(getPositions()).toEqual(['500,0,0']);
    undoEdit(target);
    // The first undo brings back the erased walls and the second one the moved wall. If the call
    // that changed nothing had added a step, the second undo would be spent on it and the wall
    // would stay at 500.
    undoEdit(target);
    expect(getPositions()).toEqual(scattered);
  });

  // Limits apply to the product of rows and columns too: 5000 × 5000 is 25,000,000. `1e999` parses
  // to Infinity and `left` to no number at all, so neither is a usable coordinate. An unknown id
  // is refused here because no known one goes with it.
  it.each<[object, string]>([
    [{ new_instances_count: 1e9 }, 'at most 10000'],
    [{ brush_kind: 'grid', brush_end_position: '9,9', row_count: 5000, column_count: 5000 }, 'at most 10000'],
    [{ brush_position: '1e999,left' }, 'A valid `brush_position` is required'],
    [{ brush_kind: 'line' }, 'requires brush_end_position'],
    [{ instances_size: '64' }, '"width,height"'],
    [{ layer_name: 'Sky' }, 'Existing layers: "" (the base layer)'],
    [{ object_name: 'Cat' }, 'Use only existing objects'],
    [{ object_name: 'Label', brush_position_anchor: 'center' }, 'needs the box of "Label"'],
    [{ existing_instance_ids: 'gone' }, 'None of the specified instance ids'],
    [{ brush_kind: 'erase', brush_position: null }, 'nothing to erase'],
    [{ drop_to_surface: { include_objects: 'Cat' } }, 'no object or group named "Cat"'],
  ])('refuses %j', (args, text) => expectRefusal(project, 'put_2d_instances', { ...wall, ...args }, text));
});

// The fake floor is hit only by rays that start at or above Z = 100 and end at or below it, at an
// X above 0. Each answer also names the scene that is open in the game.
describe('Surfaces', () => {
  /** A floor at Z = 100, wherever X is positive. */
  const answer = ({ rays }: RaycastRequest, sceneName = 'Level') => ({
    editedLocation: {
      sceneName,
      externalLayoutName: null,
      eventsBasedObjectType: null,
      eventsBasedObjectVariantName: '',
    },
    hits: rays.map(({ from: [x = 0, y = 0, top = 0], to: [, , bottom = 0] }) =>
      x > 0 && top >= 100 && bottom <= 100
        ? { x, y, z: 100, objectName: 'Floor', instanceUuid: 'floor' }
        : null,
    ),
  });
  // The reset drops recorded calls and any implementation set by the previous test, so that calls
  // can be counted from zero.
  beforeEach(
    () =>
      void vi
        .mocked(raycastInGameEditor)
        .mockReset()
        .mockImplementation(async (request) => answer(request)),
  );

  // The 600 crates are 1 apart, with their bottom centers on the line. The first center is at X =
  // 0, where there is no floor, so it stays at Z = 0, and the second, at X = 1, is lifted to 100.
  // A request without rays goes first, then 500 and 100 rays.
  it('carry the bottom centers of dropped instances, in batches of rays', async () => {
    const line = { brush_kind: 'line', brush_end_position: '599,0', new_instances_count: 600 };
    expect((await putCrate({ ...line, drop_to_surface: {} })).message).toContain('(599 of 600 found one)');
    expect(getPositions().slice(0, 2)).toEqual(['-5,-10,0', '-4,-10,100']);
    expect(vi.mocked(raycastInGameEditor).mock.calls.map(([{ rays }]) => rays.length)).toEqual([0, 500, 100]);
  });

  // The crate's bottom is at 105, so the gap is 105 - 100 = 5. It spans X from 10 to 20, and two
  // cells of 5 have their centers at 12.5 and 17.5.
  it('are reported with the gap', async () => {
    await putCrate({ brush_position: '10,0,105' });
    const { instances } = await callTool(project, 'describe_instances', {
      scope,
      surface_beneath: { grid: 2 },
    });
    expect(instances).toMatchObject([
      { surfaceBeneath: { z: 100, gap: 5 }, surfaceGrid: { xs: [12.5, 17.5], highest: null } },
    ]);
  });

  it('are only looked for in a game that the user agrees to run', async () => {
    const requireTrust = () => Promise.reject(new Error('Not agreed.'));
    const args = { scope, surface_beneath: {} };
    await putCrate({ brush_position: '10,0,105' });
    const { message } = await callTool(project, 'describe_instances', args, { requireTrust });
    expect([message, vi.mocked(raycastInGameEditor).mock.calls]).toEqual(['Not agreed.', []]);
  });

  // The request without rays is answered from "Level" and the one with rays from "Menu", as if the
  // scene had changed between the two.
  it('leave the scene as it was when another one is opened', async () => {
    vi.mocked(raycastInGameEditor).mockImplementation(async (request) =>
      answer(request, request.rays.length ? 'Menu' : 'Level'),
    );
    await expectRefusal(
      project,
      'put_2d_instances',
      { ...wall, drop_to_surface: {} },
      'another scene was opened',
    );
  });

  it('leave an instance where the user has moved it meanwhile', async () => {
    await putCrate({ brush_position: '10,0,300' });
    const [crate] = getInstances().instances;
    // The crate moves while the rays are being answered. It would otherwise drop from 300 to 100,
    // but must keep both the new X and its old Z.
    vi.mocked(raycastInGameEditor).mockImplementation(async (request) => {
      crate!.setX(70);
      return answer(request);
    });
    const drop = { brush_kind: 'none', brush_position: null, drop_to_surface: {} };
    const existing_instance_ids = crate!.persistentUuid;
    expect((await putCrate({ ...drop, existing_instance_ids })).message).toContain('during the call');
    expect(getPositions()).toEqual(['70,0,300']);
  });
});

describe('Raw data', () => {
  const empty = {
    numberProperties: [],
    stringProperties: [],
    flippedX: false,
    flippedY: false,
    flippedZ: false,
  };
  // The map is itself JSON inside a string property, so it gets stringified twice by the time it
  // is sent. `dimX` follows the row's length.
  const paint = (row: number[]) => {
    const map = {
      tileWidth: 8,
      tileHeight: 8,
      dimX: row.length,
      dimY: 1,
      layers: [{ id: 0, alpha: 1, tiles: [row] }],
    };
    return { stringProperties: [{ name: 'tilemap', value: JSON.stringify(map) }] };
  };
  const makeArguments = (rawJson: object) => ({
    scope,
    changes: [
      {
        instance_id: getInstances().instances[0]!.persistentUuid,
        raw_json: JSON.stringify({ ...empty, ...rawJson }),
      },
    ],
  });
  // Two columns by two rows give the tiles 0 to 3, which is why painting tile 4 is refused below.
  beforeEach(async () => {
    const configuration = project.getLayout('Level').getObjects().getObject('Map').getConfiguration();
    for (const name of ['columnCount', 'rowCount']) configuration.updateProperty(name, '2');
    await put({ object_name: 'Map' });
    await callTool(project, 'change_instances_raw_json', makeArguments(paint([0])));
  });

  // One tile stretched to 20 by 20 sets the displayed tile size, so a row of two must become 40 by
  // 20. The -1 counts towards the width as well.
  it('keeps the size of tiles when a resized map gets more of them', async () => {
    await put({ object_name: 'Map', brush_kind: 'none', brush_position: null, instances_size: '20,20' });
    await callTool(project, 'change_instances_raw_json', makeArguments(paint([-1, 3 + 2 ** 31])));
    expect(getInstances().instances).toMatchObject([{ width: 40, height: 20 }]);
  });

  // `makeArguments` is called inside the test, not in the table, because it needs the instance
  // that `beforeEach` places. The empty change fails because the defaults hold no string
  // properties, which would remove the painted map.
  it.each<[object, string]>([
    [paint([4]), 'has the tile 4'],
    [{}, '"tilemap" can\'t be removed'],
    [{ ...paint([1]), flippedZ: true }, 'only for flippable 3D objects'],
    [{ x: 1 }, 'are set with `put_2d_instances`'],
    [{ ...paint([1]), numberProperties: [{ name: 'Life', value: 1 }] }, '`add_or_edit_variable`'],
  ])('refuses change %#', (rawJson, text) =>
    expectRefusal(project, 'change_instances_raw_json', makeArguments(rawJson), text),
  );
});
