import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import type { InstanceData } from '@core/tables/savedFormat';
import { makeMissingModel } from '@runtime/drawing/models/readModel';
import { registerObject } from '@runtime/engine';
import { ModelLoader } from '@runtime/three/models/ModelLoader';
import { AnimationClip, Box3, BoxGeometry, Group, InstancedMesh, Matrix4, Mesh } from 'three';
import { afterEach, expect, test, vi } from 'vitest';
import { near } from '../../testing/near';
import { body, cube, describeCubes } from '../../testing/playCubes';
import { playScene } from '../../testing/playScene';
import type { NavMeshCharacterRuntimeBehavior } from '../NavMeshPathfinding/NavMeshCharacterRuntimeBehavior';
import type { RuntimeObject3D } from './A_RuntimeObject3D';
import { CustomRuntimeObject3D } from './CustomRuntimeObject3D';
import type { ClipPlayer, Model3DRuntimeObject } from './Model3DRuntimeObject';
import './Cube3DRuntimeObject';
import './Model3DRuntimeObject';
import '../NavMeshPathfinding/NavMeshCharacterRuntimeBehavior';
import { scene3d } from './Scene3DTools';

afterEach(() => vi.restoreAllMocks());

test('events read and change how far a model is in its animation', async () => {
  const animations = [
    { name: 'once', source: 'Jump' },
    { name: 'again and again', source: 'Jump', loop: true },
    { name: 'missing', source: 'Fall' },
  ];
  const { scene, run } = await playScene(
    [{ name: 'Figure', type: 'Scene3D::Model3DObject', content: { animations } }],
    [{ name: 'Figure' }],
  );
  const figure = scene.getObjects('Figure')[0] as Model3DRuntimeObject;
  const model = { ...figure.getModel(), animations: [new AnimationClip('Jump', 1)] };
  vi.spyOn(figure, 'getModel').mockReturnValue(model);
  const look = () => [
    figure.getAnimationDuration(),
    figure.getAnimationElapsedTime(),
    figure.hasAnimationEnded(),
  ];
  const seen = animations.map((_, index) => {
    figure.setAnimationIndex(index);
    run(30);
    const before = look();
    figure.setAnimationElapsedTime(0.75);
    run(30);
    return [before, look()];
  });
  expect(seen).toEqual([
    [
      [1, near(0.5, 0.001), false],
      [1, 1, true],
    ],
    [
      [1, near(0.5, 0.001), false],
      [1, near(0.25, 0.001), false],
    ],
    [
      [0, 0, true],
      [0, 0, true],
    ],
  ]);
});

test('a running game takes over how long the animations of a model blend', async () => {
  const makeFigure = (crossfadeDuration: number) => ({
    name: 'Figure',
    type: 'Scene3D::Model3DObject',
    content: { animations: [{ name: 'Walk' }, { name: 'Run' }], crossfadeDuration },
  });
  const { scene, run } = await playScene([makeFigure(0.1)], [{ name: 'Figure' }]);
  const figure = scene.getObjects('Figure')[0] as Model3DRuntimeObject;
  const play = vi.fn();
  figure.setPlayer({ play, advance() {}, hasEnded: () => false } as object as ClipPlayer);
  figure.updateFrom(makeFigure(0.5));
  for (const name of ['Walk', 'Run']) figure.setAnimationName(name);
  figure.playChosenAnimation();
  expect(play).toHaveBeenLastCalledWith(expect.objectContaining({ name: 'Run' }), 0.5);

  // Events that always choose one, and another one while a key is pressed, start none anew. A single event does.
  for (const [frames, starts] of [
    [1, 0],
    [1, 0],
    [2, 1],
  ] as const) {
    run(frames);
    play.mockClear();
    for (const name of ['Walk', 'Run']) figure.setAnimationName(name);
    figure.playChosenAnimation();
    expect(play).toHaveBeenCalledTimes(starts);
  }
});

test.each<[string, Partial<InstanceData>, number[]]>([
  ['its own size', {}, [80, 80, 80]],
  ['an own width and height', { customSize: true, width: 50, height: 60 }, [50, 60, 80]],
  ['an own depth', { customDepth: true, depth: 100 }, [80, 80, 100]],
])('a model that arrives late has %s', async (_, instance, size) => {
  const content = { width: 100, height: 100, depth: 100, keepAspectRatio: false };
  const { scene } = await playScene(
    [{ name: 'Figure', type: 'Scene3D::Model3DObject', content }],
    [{ name: 'Figure', ...instance }],
  );
  const figure = scene.getObjects('Figure')[0] as Model3DRuntimeObject;
  figure.content = { ...content, width: 80, height: 80, depth: 80 };
  figure.showAgain();
  expect([figure.getWidth(), figure.getHeight(), figure.getDepth()]).toEqual(size);
});

test('bodies and walkers notice that the file of a model has changed, though its size is the same', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const navigation = (type: string, content = {}) => ({
    name: type,
    type: `NavMeshPathfinding::NavMesh${type}Behavior`,
    content,
  });
  const { objects, instances } = describeCubes([
    cube('Floor', [1400, 1000, 50], [-200, -500, -50], body({ bodyType: 'Static' }), navigation('Obstacle')),
    cube('Crate', [80, 80, 80], [260, -40, 400], body()),
    cube('Walker', [40, 40, 100], [-20, -20, 0], navigation('Character')),
  ]);
  const gate = {
    name: 'Gate',
    type: 'Scene3D::Model3DObject',
    content: { width: 100, height: 1000, depth: 400, keepAspectRatio: false },
    behaviors: [body({ shape: 'Mesh' }), navigation('Obstacle', { shape: 'Mesh' })],
  };
  const { scene, run } = await playScene(
    [...objects, gate],
    [...instances, { name: 'Gate', x: 300, y: 0, z: 200 }],
  );
  const crate = scene.getObjects('Crate')[0] as RuntimeObject3D;
  const walker = scene.getObjects('Walker')[0]!.getBehavior('Character') as NavMeshCharacterRuntimeBehavior;
  const look = () => {
    run(90);
    walker.moveTo(600, 0, 0);
    return [crate.getZ(), walker.pathFound()];
  };
  expect(look()).toEqual([near(400, 1), false]);
  const posts = [-5, 5].map((z) => new Mesh(new BoxGeometry().translate(0, 0, z)));
  const opened = { ...makeMissingModel(), scene: new Group().add(...posts) };
  vi.spyOn(ModelLoader.prototype, 'get').mockReturnValue(opened);
  expect(look()).toEqual([near(0, 1), true]);
});

test('a wall of repeated parts is solid where it is seen, also once it is flipped about its end', async () => {
  const parts = new InstancedMesh(new BoxGeometry().translate(0.5, 0.5, 0), undefined, 4);
  for (let index = 0; index < 4; index++)
    parts.setMatrixAt(index, new Matrix4().makeTranslation(index, 0, 0));
  const model = { ...makeMissingModel(), scene: new Group().add(parts) };
  vi.spyOn(ModelLoader.prototype, 'get').mockReturnValue(model);
  const { objects, instances } = describeCubes([cube('Crate', [80, 80, 80], [-240, -40, 300], body())]);
  const { scene, run } = await playScene(
    [
      {
        name: 'Wall',
        type: 'Scene3D::Model3DObject',
        content: { width: 400, height: 100, depth: 100 },
        behaviors: [body({ bodyType: 'Static' })],
      },
      ...objects,
    ],
    [{ name: 'Wall' }, ...instances],
  );
  const wall = scene.getObjects('Wall')[0] as Model3DRuntimeObject;
  const look = () => {
    run(1);
    const { min, max } = wall.getLocalBox();
    const seen = new Box3().setFromArray(wall.getTriangles());
    expect([...seen.min, ...seen.max]).toEqual([...min, ...max].map((value) => near(value, 0.01)));
    return [wall.getLeft(), wall.getRight(), min.x, max.x, min.z, max.z];
  };
  expect(look()).toEqual([0, 400, 0, 400, 0, 100].map((value) => near(value, 0.01)));
  wall.flipX(true);
  expect(look()).toEqual([-400, 0, -400, 0, 0, 100].map((value) => near(value, 0.01)));
  run(120);
  expect((scene.getObjects('Crate')[0] as RuntimeObject3D).getZ()).toEqual(near(100, 1));
  wall.flipZ(true);
  run(120);
  expect((scene.getObjects('Crate')[0] as RuntimeObject3D).getZ()).toEqual(near(0, 1));
});

test('the model of a scene that has ended takes no memory', async () => {
  setFlagsFromString('--expose-gc');
  const collectGarbage: () => void = runInNewContext('gc');
  const get = vi.spyOn(ModelLoader.prototype, 'get').mockReturnValue(makeMissingModel());
  const { game } = await playScene(
    [{ name: 'Figure', type: 'Scene3D::Model3DObject', content: {} }],
    [{ name: 'Figure' }],
    { data: { layouts: [{ name: 'End', layers: [{ name: '' }] }] } },
  );
  const model = new WeakRef(get(''));
  game.getSceneStack().replace('End', true);
  get.mockReset();
  await new Promise((done) => setTimeout(done));
  collectGarbage();
  expect(model.deref()).toBeUndefined();
});

test('the camera looks at a part of a custom object', async () => {
  registerObject('Kit::Crane', CustomRuntimeObject3D);
  const hook = { name: 'Hook', type: 'Scene3D::Cube3DObject', content: { width: 20, height: 20, depth: 20 } };
  const area = { minX: 0, minY: 0, minZ: 0, maxX: 100, maxY: 100, maxZ: 100 };
  const instances = [{ name: 'Hook', x: 100, y: 50, z: 100 }];
  const crane = {
    name: 'Crane',
    defaultVariant: { area, objects: [hook], layers: [{ name: '' }], instances },
  };
  const { scene } = await playScene(
    [{ name: 'Crane', type: 'Kit::Crane' }],
    [{ name: 'Crane', x: 1000, y: 400, z: 300, angle: 90, customDepth: true, depth: 200 }],
    { data: { eventsFunctionsExtensions: [{ name: 'Kit', eventsBasedObjects: [crane] }] } },
  );
  const [placed] = scene.getObjects('Crane') as CustomRuntimeObject3D[];
  const layer = scene.getLayer('');
  layer.setCameraX(1040);
  layer.setCameraY(410);
  layer.setCameraZ(520);
  const { camera } = scene3d;
  camera.turnCameraTowardObject(scene, placed!.children.getObjects('Hook')[0]!, '');
  const directions = [camera.getCameraForwardX, camera.getCameraForwardY, camera.getCameraForwardZ];
  expect(directions.map((get) => get(scene, ''))).toEqual([0, 1, 0].map((value) => near(value, 1e-6)));
});

test.each(['perspective', 'orthographic'])(
  'the player points at what a tilted %s camera shows',
  async (cameraType) => {
    const { objects, instances } = describeCubes([cube('Post', [40, 40, 200], [380, 280, 0])]);
    const { scene } = await playScene(objects, instances, { scene: { layers: [{ name: '', cameraType }] } });
    const layer = scene.getLayer('');
    layer.setCameraX(400);
    layer.setCameraY(1000);
    layer.setCameraZ(100);
    scene3d.camera.turnCameraTowardPosition(scene, 400, 300, 100, '');
    const [x, y] = [scene.game.getResolutionWidth() / 2, scene.game.getResolutionHeight() / 2];
    // The front of the post is 680 pixels away.
    const zoom = cameraType === 'perspective' ? y / Math.tan(Math.PI / 8) / 680 : layer.getCameraZoom();
    const isSeen = (right: number, up: number) =>
      scene.getObjects('Post')[0]!.findSeenPoint({ x: x + right * zoom, y: y - up * zoom }, true) !== null;
    expect([isSeen(0, 0), isSeen(18, 97), isSeen(-18, -97)]).toEqual([true, true, true]);
    expect([isSeen(0, 103), isSeen(0, -103), isSeen(22, 0)]).toEqual([false, false, false]);
  },
);

test.each([
  ['on one level', [64, 64, 32]],
  ['on one level, with a gap', [64, 56, 32]],
  ['on two levels', [64, 64, 26]],
] as const)('the player points at one of several blocks %s, whatever stands on it', async (_, [...size]) => {
  const { objects, instances } = describeCubes([
    cube('Grass', size, [400, 400, -32]),
    cube('Path', [64, 64, 32], [400, 464, -32]),
    cube('Tower', [40, 40, 80], [412, 476, 0]),
  ]);
  const step = { name: 'Path', x: 400, y: 528 };
  const { scene } = await playScene(objects, [...instances, step]);
  scene.getLayer('').setCameraY(900);
  scene3d.camera.turnCameraTowardPosition(scene, 432, 464, 0, '');
  const [x, y] = [scene.game.getResolutionWidth() / 2, scene.game.getResolutionHeight() / 2];
  const findPointed = (down: number, sought?: string[]) =>
    ['Grass', 'Path', 'Tower']
      .flatMap((name) => scene.getObjects(name))
      .filter((object) => object.findSeenPoint({ x, y: y + down }, true, sought))
      .map((object) => [object.name, object.y]);
  expect(findPointed(-20, ['Grass', 'Tower']), 'as one group').toEqual([['Tower', 476]]);
  expect([-20, 5, 42].map((down) => findPointed(down))).toEqual([
    [
      ['Grass', 400],
      ['Tower', 476],
    ],
    [
      ['Path', 464],
      ['Tower', 476],
    ],
    [['Path', 528]],
  ]);
});

test('the player points at a tile behind a building that gets into its own', async () => {
  const { objects, instances } = describeCubes([
    cube('Tile', [64, 64, 10], [400, 400, 0]),
    cube('Tower', [64, 64, 80], [400, 464, 0]),
  ]);
  const { scene } = await playScene(objects, [...instances, { name: 'Tile', x: 400, y: 464 }]);
  scene.getLayer('').setCameraY(900);
  scene3d.camera.turnCameraTowardPosition(scene, 432, 432, 10, '');
  const center = { x: scene.game.getResolutionWidth() / 2, y: scene.game.getResolutionHeight() / 2 };
  expect(scene.getObjects('Tile').filter((tile) => tile.findSeenPoint(center, true))).toHaveLength(1);
  expect(scene.getObjects('Tower')[0]!.findSeenPoint(center, true)).not.toBeNull();
});

test('what the player takes at its top stays under the cursor, whatever is below', async () => {
  const drag = { name: 'Drag', type: 'DraggableBehavior::Draggable' };
  const { objects, instances } = describeCubes([
    cube('Post', [40, 40, 200], [380, 280, 0], drag),
    cube('Mat', [80, 80, 10], [360, 260, -10], drag),
  ]);
  const { game, scene, run } = await playScene(objects, instances);
  const distance = scene.getLayer('').getCameraZ();
  run(1);
  game.input.onMouseMove(400, 300);
  game.input.onMouseButtonPressed(0);
  run(1);
  game.input.onMouseMove(500, 300);
  run(1);
  expect(scene.getObjects('Post')[0]!.getX()).toEqual(near(380 + (100 * (distance - 200)) / distance, 0.1));
});
