/*
 * Runs the editor in a real browser: a page with the game in an iframe plays the part of the
 * surrounding editor, posting commands and recording what comes back. Tests send a command or use
 * the mouse and keyboard, then wait with next or ask for the matching message. They share one game
 * and one inbox and run in order, so selection, gizmo mode, camera and project carry over from one
 * test to the following ones, and several tests restore what they changed.
 */
import { LayersContainer } from '@core/model/layers/LayersContainer';
import type { GameData, InstanceData } from '@core/tables/savedFormat';
import { drawing } from '@core/testing/drawing';
import { patience } from '@core/testing/launchBrowser';
import { closeBrowser, type OpenedPage } from '@core/testing/openPage';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { openGame } from '../testing/openGame';
import type { InstanceChanges } from './messages';

/**
 * With sides of 100 and y at 250, the center of a cube is at x + 50 and y 300. The extra fields
 * come last, so they can replace the position too.
 */
const cube = (uuid: string, x: number, more: InstanceData | object = {}): InstanceData => ({
  name: 'Cube',
  persistentUuid: uuid,
  x,
  y: 250,
  z: 0,
  ...more,
});
const data: GameData = {
  resources: {
    resources: [
      { kind: 'image', name: 'red', file: drawing(8, 8, '<rect width="8" height="8" fill="#f00"/>') },
    ],
  },
  layouts: [
    {
      name: 'Yard',
      r: 30,
      v: 30,
      b: 40,
      layers: [{ name: '' }],
      objects: [
        {
          name: 'Cube',
          type: 'Scene3D::Cube3DObject',
          content: {
            width: 100,
            height: 100,
            depth: 100,
            materialType: 'Basic',
            ...Object.fromEntries(
              ['front', 'back', 'left', 'right', 'top', 'bottom'].map((face) => [
                `${face}FaceResourceName`,
                'red',
              ]),
            ),
          },
        },
      ],
      instances: [cube('a', 200), cube('b', 500), cube('c', 350, { sealed: true, y: 50 })],
    },
    { name: 'Empty', layers: [{ name: '' }], objects: [], instances: [] },
    {
      name: 'Flat',
      layers: [{ name: 'Back' }, { name: '' }],
      objects: [
        { name: 'Heart', type: 'TiledSpriteObject::TiledSprite', content: { width: 100, height: 100 } },
        { name: 'Sky', type: 'TiledSpriteObject::TiledSprite', content: { width: 800, height: 600 } },
      ],
      instances: [
        { name: 'Heart', persistentUuid: 'heart', x: 200, y: 250, layer: '' },
        { name: 'Sky', persistentUuid: 'sky', x: 0, y: 0, layer: 'Back', zOrder: 9 },
      ],
    },
  ],
};
/** Straight down, with pixels of the scene as large as those of the frame. */
const fromAbove = {
  cameraMode: 'orbit',
  positionX: 400,
  positionY: 300,
  positionZ: 0,
  rotationAngle: 0,
  elevationAngle: 90,
  distance: 300 / Math.tan(Math.PI / 8),
};
const scripts = [
  'A_RuntimeObject3D',
  'A_RuntimeObject3DRenderer',
  'Cube3DRuntimeObject',
  'Cube3DRuntimeObjectRenderer',
];

interface Message {
  command: string;
  editorId?: string;
  messageId?: string;
  /**
   * A value of type never can be cast to any payload type, so each test states the shape that it
   * expects.
   */
  payload: never;
}
let game: OpenedPage;
/**
 * The iframe is looked up for each message, so this still works after the frame has been reloaded.
 * Commands go in as objects, while the answers arrive as JSON text.
 */
const send = (message: object) =>
  game.page.evaluate((text) => {
    document.querySelector('iframe')?.contentWindow?.postMessage(JSON.parse(text), '*');
  }, JSON.stringify(message));
/** Messages received but not consumed yet. */
const inbox: Message[] = [];
/** The next message with that command. Those before it are forgotten. */
const next = <Payload>(command: string, isIt = (_: Message) => true): Promise<Payload> =>
  vi.waitUntil(
    async () => {
      // Reading and emptying the array in one evaluation means that no message can arrive between
      // the two and be lost.
      inbox.push(...((await game.page.evaluate('received.splice(0)')) as Message[]));
      const position = inbox.findIndex((message) => message.command === command && isIt(message));
      // A match at position 2 removes three messages and returns the last of them. While there is
      // no match the result is false, which makes waitUntil try again.
      return position >= 0 && (inbox.splice(0, position + 1).at(-1)!.payload as Payload);
    },
    { timeout: patience },
  ) as Promise<Payload>;
/**
 * Messages about other scenes are skipped, so a late status of the previous scene does not end the
 * wait.
 */
const nextScene = (name: string) =>
  next('status', ({ payload }) => (payload as { sceneName: string }).sceneName === name);
const ask = async <Payload>(command: string, payload: object = {}): Promise<Payload> => {
  // The answer carries the id of its question, so an older answer to the same command cannot be
  // mistaken for it.
  const messageId = `${command} ${Math.random()}`;
  await send({ command, messageId, payload });
  return next<Payload>(command, (message) => message.messageId === messageId);
};

const castRays = (rays: object[]) =>
  ask<{ editedLocation: object | null }>('raycast', {
    rays,
    mode: '3d',
    includedObjectNames: null,
    excludedObjectNames: [],
    excludedInstanceUuids: [],
  });

/** Picking happens while a frame is rendered. */
const drawFrames = () =>
  game.page
    .frames()[1]!
    .evaluate('new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)))');

beforeAll(async () => {
  // The code registered for the scene throws as soon as it is run, so a scene that is played
  // instead of edited does not go unnoticed.
  game = await openGame({
    data,
    options: {
      isPreview: true,
      isInGameEdition: true,
      debuggerConnection: { kind: 'windowMessage' },
      editorId: 'scene 1',
      sceneName: 'Yard',
      editorCameraState3D: fromAbove,
    },
    code: "vnrt.registerSceneCode('Yard', () => () => { throw new Error('Nothing should play'); });",
    scripts: [
      'vnrt-3d.js',
      'vnrt-debugger.js',
      'vnrt-in-game-editor.js',
      ...scripts.map((name) => `Extensions/3D/${name}.js`),
    ],
  });
  // Without margin and border, the mouse coordinates of the page are also those of the frame. The
  // script that records messages comes before the iframe, so the first status is not missed.
  await game.page.setContent(
    `<style>body { margin: 0 }</style>
    <script>received = []; onmessage = ({ data }) => received.push(JSON.parse(data));</script>
    <iframe src="${game.url}?gameFrameLoadId=3" width="800" height="600" style="border: 0"></iframe>`,
  );
  expect(await next('status')).toMatchObject({
    isInGameEdition: true,
    is3DRenderingAvailable: true,
    gameFrameLoadId: '3',
  });
  await nextScene('Yard');
  // Later tests press Digit3 to switch to resizing.
  const inGameEditorSettings = { shortcuts: { IN_GAME_EDITOR_SCALE_MODE: 'Digit3' } };
  await send({ command: 'setInGameEditorSettings', payload: { inGameEditorSettings } });
  await game.page.frames()[1]?.waitForFunction('window.gamePage');
  await drawFrames();
});
afterAll(async () => {
  await game.close();
  await closeBrowser();
});

const click = (x: number, y: number) => game.page.mouse.click(x, y);

test('a click selects an instance, and its handles move it', async () => {
  await click(250, 300);
  // The editor id shows which edited scene a message belongs to, and must be the one given in the
  // options.
  const selected = await next<InstanceChanges>('updateInstances', ({ editorId }) => editorId === 'scene 1');
  expect(selected).toMatchObject({
    selectedInstances: [{ persistentUuid: 'a', defaultWidth: 100, defaultDepth: 100 }],
    updatedInstances: [],
  });
  expect(await ask('getSelectionAABB')).toEqual({
    minX: 200,
    minY: 250,
    minZ: 0,
    maxX: 300,
    maxY: 350,
    maxZ: 100,
  });

  // By the small square beside their middle, which covers the ground.
  const { mouse } = game.page;
  await mouse.move(260, 278);
  // The handle under the pointer is found while drawing, so the button must not go down before
  // that.
  await drawFrames();
  await mouse.down();
  await mouse.move(300, 298, { steps: 4 });
  await mouse.up();
  const moved = await next<InstanceChanges>(
    'updateInstances',
    ({ payload }) => (payload as InstanceChanges).updatedInstances.length > 0,
  );
  expect(moved.updatedInstances).toHaveLength(1);
  expect(moved.updatedInstances[0]).toMatchObject({ persistentUuid: 'a', customSize: false });
  // The drag covers 40 by 20 pixels from x 200 and y 250. The limits only ask for more than 25 and
  // 10 units, since a pixel is not exactly one unit at the height of the handle.
  expect(moved.updatedInstances[0]?.x).toBeGreaterThan(225);
  expect(moved.updatedInstances[0]?.y).toBeGreaterThan(260);
});

test('a box selects what is in it, Escape nothing, and a double click asks to edit the object', async () => {
  const { mouse, keyboard } = game.page;
  const nextChanges = () => next<InstanceChanges>('updateInstances');
  await mouse.move(20, 20);
  await mouse.down();
  await mouse.move(780, 580, { steps: 2 });
  await mouse.up();
  // The third cube lies in the box as well, but it is sealed.
  expect((await nextChanges()).selectedInstances).toMatchObject([
    { persistentUuid: 'a' },
    { persistentUuid: 'b' },
  ]);
  await keyboard.press('Escape');
  expect((await nextChanges()).selectedInstances).toEqual([]);
  // The button is released outside of the frame.
  await mouse.move(20, 20);
  await mouse.down();
  await mouse.move(450, 590);
  await mouse.move(450, 650);
  await mouse.up();
  await mouse.move(700, 590);
  // The box ended at x 450, before the second cube starts at 500. Had the move to 700 after the
  // release still stretched it, that cube would be selected too.
  expect((await nextChanges()).selectedInstances).toMatchObject([{ persistentUuid: 'a' }]);
  await mouse.dblclick(590, 340);
  await next('updateInstances', ({ payload }) => (payload as InstanceChanges).objectNameToEdit === 'Cube');
});

// No selection is sent here: the test works on the cube that the double click before it left
// selected. The instance sets only width and height, so the depth of 100 is that of the object.
// Afterwards the instance gives up its own size, as the object now provides it.
test("the size of an instance can become its object's", async () => {
  await send({
    command: 'updateInstances',
    payload: { instances: [cube('b', 500, { customSize: true, width: 70, height: 80 })] },
  });
  await game.page.keyboard.press('Digit3');
  await game.page.frames()[1]!.getByText('Use this size for the object').click();
  expect(await next('updateObjectProperties')).toEqual({
    objectName: 'Cube',
    properties: { width: '70', height: '80', depth: '100' },
  });
  expect((await next<InstanceChanges>('updateInstances')).updatedInstances).toMatchObject([
    { customSize: false },
  ]);
});

// The gizmo is still in the resize mode that the previous test chose. The cube starts at x 350, so
// its center is exactly in the middle of the frame, under the pointer.
test('the handle in the middle resizes all sides, even when it is grabbed at its very center', async () => {
  await send({ command: 'updateInstances', payload: { instances: [cube('b', 350, { rotationX: 20 })] } });
  await send({ command: 'setSelectedInstances', payload: { instanceUuids: ['b'] } });
  const { mouse } = game.page;
  await mouse.move(400, 300);
  await drawFrames();
  await mouse.down();
  // An eighth of the frame's height, 75 pixels, doubles the size.
  await mouse.move(400 + 600 / 8, 300, { steps: 4 });
  await mouse.up();
  const resized = await next<InstanceChanges>(
    'updateInstances',
    ({ payload }) => (payload as InstanceChanges).updatedInstances.length > 0,
  );
  // The center stays at 400, 300, 50 while the sides grow from 100 to 200, so each coordinate is
  // the center minus 100. The rotation has no part in this, because positions are those of the
  // unrotated box.
  expect(resized.updatedInstances).toMatchObject([
    { x: 300, y: 200, z: -50, width: 200, height: 200, depth: 200 },
  ]);
  // Later tests expect this cube unrotated and back at x 500.
  await send({ command: 'updateInstances', payload: { instances: [cube('b', 500)] } });
});

test('sealed instances, locked layers and empty places select nothing', async () => {
  const getClicked = async (x: number, y: number) => {
    await click(x, y);
    return (await next<InstanceChanges>('updateInstances')).selectedInstances;
  };
  // This is the center of the sealed cube, which spans 350 to 450 in x and 50 to 150 in y.
  expect(await getClicked(400, 100)).toEqual([]);

  const layers = new LayersContainer();
  /** The mouse can be faster than a message. */
  const showLayers = async () => {
    await send({ command: 'hotReloadLayers', payload: { layers: layers.save(), areEffectsHidden: false } });
    await drawFrames();
  };
  // The same cube is clicked with its layer locked and then unlocked, so the lock alone explains
  // the different results.
  layers.getLayer('').setLocked(true);
  await showLayers();
  expect(await getClicked(550, 300)).toEqual([]);
  layers.getLayer('').setLocked(false);
  await showLayers();
  // Not where the last click was: that would be a double click.
  expect(await getClicked(530, 280)).toMatchObject([{ persistentUuid: 'b' }]);
});

test('an instance with a size of its own keeps it when its object changes', async () => {
  const [yard] = data.layouts!;
  const [object] = yard!.objects!;
  const resizeObject = (side: number) => {
    // The content is copied, because the other tests use the shared project data with sides of
    // 100.
    const content = { ...object!['content'], width: side, height: side, depth: side };
    return send({
      command: 'hotReloadObjects',
      payload: { updatedObjects: [{ ...object!, content }] },
    });
  };
  const select = (uuid: string) =>
    send({ command: 'setSelectedInstances', payload: { instanceUuids: [uuid] } });
  // As large as the object, until that changes.
  const ownSize = { customSize: true, width: 100, height: 100, customDepth: true, depth: 100 };
  await send({ command: 'updateInstances', payload: { instances: [cube('b', 500, ownSize)] } });
  await resizeObject(40);
  await select('b');
  // Its own size equals the old size of the object. It must still span 500 to 600 after the object
  // shrinks to 40, while the cube without a size of its own shrinks to 350 to 390.
  expect(await ask('getSelectionAABB')).toMatchObject({ minX: 500, maxX: 600, minZ: 0, maxZ: 100 });
  await select('c');
  expect(await ask('getSelectionAABB')).toMatchObject({ minX: 350, maxX: 390, minZ: 0, maxZ: 40 });
  await resizeObject(100);
  await send({ command: 'updateInstances', payload: { instances: [cube('b', 500)] } });
});

test('what the editor changes is shown, without echoing it back', async () => {
  await send({
    command: 'addInstances',
    payload: { instances: [cube('d', 600, { y: 450 })], moveUnderCursor: false },
  });
  await send({
    command: 'updateInstances',
    payload: { instances: [cube('b', 620, { customSize: true, width: 50, height: 60 })] },
  });
  await send({ command: 'setSelectedInstances', payload: { instanceUuids: ['b', 'd'] } });
  // This takes the first message of its kind. If the addition or the update were echoed, that echo
  // would come first and fail the checks on the empty lists.
  const answer = await next<InstanceChanges>('updateInstances');
  expect(answer).toMatchObject({
    isSendingBackSelectionForDefaultSize: true,
    updatedInstances: [],
    addedInstances: [],
  });
  // The bounds join both cubes: 620 to 670 by 250 to 310 for the resized one, and 600 to 700 by
  // 450 to 550 for the added one.
  expect(await ask('getSelectionAABB')).toMatchObject({ minX: 600, minY: 250, maxX: 700, maxY: 550 });
  await send({ command: 'deleteSelection', payload: {} });
  // The ray goes down through the center of the added cube, so a hit would mean that it outlived
  // the deletion.
  const rays = [{ from: [650, 500, 1000], to: [650, 500, -1000] }];
  expect(await castRays(rays)).toMatchObject({ hits: [null] });
});

// Both rays go down through the cube whose top is at z 100. The second one excludes that instance,
// and with nothing else below it the hit is null rather than a point on the ground.
test('rays find the highest surface below them', async () => {
  const rays = [
    { from: [390, 100, 1000], to: [390, 100, -1000] },
    { from: [390, 100, 1000], to: [390, 100, -1000], excludedInstanceUuid: 'c' },
  ];
  expect(await castRays(rays)).toEqual({
    editedLocation: {
      sceneName: 'Yard',
      externalLayoutName: null,
      eventsBasedObjectType: null,
      eventsBasedObjectVariantName: null,
    },
    hits: [{ x: 390, y: 100, z: expect.closeTo(100), objectName: 'Cube', instanceUuid: 'c' }, null],
  });
});

test('an object that is dropped on the frame stands where the pointer is', async () => {
  const drag = { command: 'dragNewInstance', x: 400, y: 500, name: 'Cube', isAltPressed: false };
  // The drag is first announced without a drop, and the instances are replaced before it ends. The
  // drop must still add exactly one cube.
  await send({ ...drag, dropped: false });
  // An agent deletes something meanwhile.
  await send({ command: 'hotReloadAllInstances', payload: { instances: data.layouts![0]!.instances } });
  // Takes a message from before the drop, so that the following one can be the answer to it.
  await next('updateInstances');
  await send({ ...drag, dropped: true });
  const { addedInstances, selectedInstances } = await next<InstanceChanges>('updateInstances');
  // The cube is centered under the pointer at 400, 500, so its corner is half a side less in both
  // directions.
  expect(addedInstances).toEqual([
    expect.objectContaining({ name: 'Cube', x: expect.closeTo(350), y: expect.closeTo(450), z: 0 }),
  ]);
  const [added] = addedInstances;
  expect(selectedInstances[0]?.persistentUuid).toBe(added?.persistentUuid);
  expect(await castRays([{ from: [400, 500, 1000], to: [400, 500, -1000] }])).toMatchObject({
    hits: [{ instanceUuid: added?.persistentUuid }],
  });
});

test('a hot reload shows the changed project, where the camera was', async () => {
  const [yard, ...others] = data.layouts!;
  const projectData = {
    ...data,
    layouts: [{ ...yard!, instances: [cube('new', 600, { y: 400 })] }, ...others],
  };
  await send({
    command: 'hotReload',
    payload: { shouldReloadResources: false, projectData, runtimeGameOptions: {} },
  });
  expect(await next('hotReloader.logs')).toMatchObject({ isInGameEdition: true, logs: [] });
  await next('status');
  // The new cube spans 600 to 700 by 400 to 500. The reload names no camera, so a click on its
  // center only hits it if the view from above was kept.
  await click(650, 450);
  const { selectedInstances } = await next<InstanceChanges>('updateInstances');
  expect(selectedInstances.map(({ persistentUuid }) => persistentUuid)).toEqual(['new']);
});

const switchTo = (editorId: string, sceneName: string, cameraState3D?: object) =>
  send({
    command: 'switchForInGameEdition',
    editorId,
    sceneName,
    cameraState3D,
    externalLayoutName: null,
    eventsBasedObjectType: null,
    eventsBasedObjectVariantName: null,
  });

// Nothing waits for either switch, so the selection arrives while the scene may still be loading.
// The cube exists only in the second of the two scenes, and the id ties the answer to this
// request.
test('what is selected while a scene is loading is selected in it', async () => {
  await switchTo('scene 2', 'Empty');
  await switchTo('scene 1', 'Yard');
  const messageId = 'selection 7';
  await send({ command: 'setSelectedInstances', messageId, payload: { instanceUuids: ['new'] } });
  const answer = await next<InstanceChanges>('updateInstances', (message) => message.messageId === messageId);
  expect(answer.selectedInstances).toMatchObject([{ persistentUuid: 'new' }]);
});

test('a scene that is switched to during a hot reload is shown after it', async () => {
  // The reload itself names the first scene. The switch sent right after it must win, although the
  // reload finishes later.
  const runtimeGameOptions = { editorId: 'scene 1', sceneName: 'Yard' };
  await send({
    command: 'hotReload',
    payload: { shouldReloadResources: true, projectData: data, runtimeGameOptions },
  });
  await switchTo('scene 2', 'Empty');
  await next('hotReloader.logs');
  // Without rays this only asks what is being edited. The answer is null while no scene is shown,
  // which keeps waitUntil polling.
  const findShown = async () => (await castRays([])).editedLocation;
  expect(await vi.waitUntil(findShown, { timeout: patience })).toMatchObject({ sceneName: 'Empty' });
});

test('2D objects are selected by a click on the one in front, or by a box', async () => {
  await switchTo('scene 3', 'Flat', fromAbove);
  const getSelected = async () => {
    const { selectedInstances } = await next<InstanceChanges>(
      'updateInstances',
      ({ editorId }) => editorId === 'scene 3',
    );
    return selectedInstances.map(({ persistentUuid }) => persistentUuid);
  };
  await nextScene('Flat');
  await click(250, 300);
  // The sky has the higher z order, but the heart is on a later layer, and that decides which one
  // is in front.
  expect(await getSelected()).toEqual(['heart']);
  await click(600, 300);
  expect(await getSelected()).toEqual(['sky']);
  const { mouse } = game.page;
  await mouse.move(150, 200);
  await mouse.down();
  await mouse.move(350, 400);
  await mouse.up();
  // The box surrounds the heart, from 200 to 300 by 250 to 350. It only covers a part of the sky,
  // which is therefore not selected, although the drag starts on it.
  expect(await getSelected()).toEqual(['heart']);
});

test('keys without a use here go to the editor, with the ids of the scene that was switched to', async () => {
  await switchTo('scene 2', 'Empty');
  await nextScene('Empty');
  // The click gives the frame the keyboard focus. Digit3 has a use in the frame, so the messages
  // awaited below come from the two combinations with Control.
  await click(400, 300);
  await game.page.keyboard.press('Digit3');
  await game.page.keyboard.press('Control+KeyZ');
  await next('undo', ({ editorId }) => editorId === 'scene 2');
  await game.page.keyboard.press('Control+KeyS');
  const shortcut = await next(
    'handleKeyboardShortcutFromInGameEditor',
    ({ payload }) => (payload as { keyCode: number }).keyCode === 83,
  );
  expect(shortcut).toMatchObject({ ctrlKey: true, altKey: false });
});

test('a first view is drawn when the visible area is known, so that it never jumps', async () => {
  const frame = game.page.frames()[1]!;
  await frame.waitForFunction('gamePage.isCovered');
  // The counter takes the place of the real drawing, so the test can tell whether a frame would
  // have been drawn.
  await frame.evaluate('drawnFrames = 0; gamePage.draw = () => drawnFrames++; 0');
  await switchTo('scene 1', 'Yard');
  await nextScene('Yard');
  await drawFrames();
  // The scene is loaded and frames have passed, but no visible area has been sent for this view
  // yet.
  expect(await frame.evaluate('drawnFrames')).toBe(0);
  const visibleScreenArea = { minX: 0.2, minY: 0, maxX: 0.8, maxY: 1 };
  await send({ command: 'setVisibleScreenArea', payload: { visibleScreenArea } });
  await frame.waitForFunction('drawnFrames > 0');
  // Deleting the counter uncovers the method that it was hiding.
  await frame.evaluate('delete gamePage.draw');
});

const expectNoMore = async (unwanted: string) => {
  // This request is a marker: its answer comes after anything that was already sent. If the
  // unwanted message is found first, the poll keeps returning it and fails at the end. Nothing is
  // removed from the inbox here.
  await send({ command: 'getSelectionAABB' });
  const isLastOrUnwanted = ({ command }: Message) => ['getSelectionAABB', unwanted].includes(command);
  await expect
    .poll(async () => {
      inbox.push(...((await game.page.evaluate('received.splice(0)')) as Message[]));
      return inbox.find(isLastOrUnwanted)?.command;
    })
    .toBe('getSelectionAABB');
};

test('an error in every frame is reported once', async () => {
  await game.page.frames()[1]!.evaluate("gamePage.game.step = () => { throw new Error('Broken'); }; 0");
  await next('game.crashed');
  // One more frame is run by hand, so the error has surely occurred again before the real step is
  // restored.
  await game.page.frames()[1]!.evaluate('gamePage.runFrame(16); delete gamePage.game.step');
  await expectNoMore('game.crashed');
});

test('the first 3D model of a game is loaded by a script that comes with a hot reload', async () => {
  const projectData = {
    ...data,
    resources: { resources: [{ kind: 'model3D', name: 'rock', file: 'rock.glb' }] },
  };
  // This script is not among those that the game was opened with, so the model can only be loaded
  // once the reload has brought it in.
  const scriptFiles = [{ path: 'Extensions/3D/Model3DRuntimeObject.js', hash: 1 }];
  await send({
    command: 'hotReload',
    payload: { shouldReloadResources: false, projectData, runtimeGameOptions: { scriptFiles } },
  });
  await next('hotReloader.logs');
  expect(await game.page.frames()[1]!.evaluate('gamePage.game.resources.getLoadedNames()')).toContain('rock');
});

test('an object that is dragged by its body slides along the floor', async () => {
  const { mouse } = game.page;
  await send({
    command: 'switchForInGameEdition',
    editorId: 'scene 1',
    sceneName: 'Yard',
    cameraState3D: {
      cameraMode: 'orbit',
      positionX: 550,
      positionY: 300,
      positionZ: 50,
      rotationAngle: 0,
      elevationAngle: 30,
      distance: 700,
    },
  });
  await send({ command: 'setSelectedInstances', payload: { instanceUuids: ['b'] } });
  await drawFrames();
  // Earlier tests left the gizmo in resize mode. The label is the one that the toolbar gives its
  // first button.
  await game.page.frames()[1]!.getByLabel('Move').click();
  // Beside the handles first, then by the one in the middle.
  for (const [x, y] of [
    [365, 330],
    [400, 300],
  ] as const) {
    await mouse.move(x, y);
    await drawFrames();
    await mouse.down();
    // The camera looks at the center of the cube from 30 degrees above the ground. Dragging 80
    // pixels down could thus mean nearer or lower; y must grow while z stays 0.
    await mouse.move(x + 40, y + 80, { steps: 4 });
    await mouse.up();
    const { updatedInstances } = await next<InstanceChanges>(
      'updateInstances',
      ({ payload }) => (payload as InstanceChanges).updatedInstances.length > 0,
    );
    expect(updatedInstances).toMatchObject([{ persistentUuid: 'b', z: 0 }]);
    expect(updatedInstances[0]?.y).toBeGreaterThan(300);
    // The second way to grab the cube starts from the same place as the first.
    await send({ command: 'updateInstances', payload: { instances: [cube('b', 500)] } });
    await drawFrames();
  }
});

test('a drag goes on when an agent changes the project meanwhile', async () => {
  const { mouse } = game.page;
  await switchTo('scene 1', 'Yard', fromAbove);
  await send({ command: 'setSelectedInstances', payload: { instanceUuids: ['b'] } });
  await next('updateInstances');
  // This is the small square again, 10 right of and 22 above the center of the cube, as in the
  // first drag.
  await mouse.move(560, 278);
  await drawFrames();
  await mouse.down();
  await mouse.move(600, 278, { steps: 2 });
  const [yard, ...others] = data.layouts!;
  const instances = [...yard!.instances!, cube('new', 0)];
  const payload = {
    shouldReloadResources: false,
    projectData: { ...data, layouts: [{ ...yard!, instances }, ...others] },
    runtimeGameOptions: {},
  };
  await send({ command: 'hotReload', payload });
  await next('hotReloader.logs');
  // The pointer rests until a scene is shown again, so the last move reaches the reloaded one.
  await vi.waitUntil(async () => (await castRays([])).editedLocation, { timeout: patience });
  await mouse.move(620, 278);
  await mouse.up();
  const { updatedInstances } = await next<InstanceChanges>(
    'updateInstances',
    (message) => (message.payload as InstanceChanges).updatedInstances.length > 0,
  );
  // Both moves add up to 60 pixels from x 500, and a precision of -1 accepts less than 5 units of
  // difference. A drag that started over after the reload would end near 520. The pointer kept its
  // height, so y is unchanged.
  expect(updatedInstances).toMatchObject([{ persistentUuid: 'b', x: expect.closeTo(560, -1), y: 250 }]);
});

test('a game that waits for files answers and can show another scene, and one without a scene is silent', async () => {
  const { page } = game;
  // The handler does nothing, so this request stays pending and the game keeps waiting for the
  // file.
  await page.route('**/slow.json', () => {});
  await page.route('**/game.js', async (route) => {
    const response = await route.fetch();
    // The appended lines add a file that never arrives, and give the scene named Empty a resource
    // list without entries, so it can be shown without that file.
    const changes = `
      vnrt.projectData.resources.resources.push({ kind: 'json', name: 'slow', file: 'slow.json' });
      vnrt.projectData.layouts[1].usedResources = [];`;
    await route.fulfill({ response, body: (await response.text()) + changes });
  });
  // The changed address reloads the iframe, which then runs the altered script.
  await page.evaluate("document.querySelector('iframe').src += '0'");
  await next('status', ({ editorId }) => editorId === '');
  await send({ command: 'getStatus', messageId: 'check' });
  await next('status', ({ editorId, messageId }) => editorId === '' && messageId === 'check');
  const frame = page.frames()[1]!;
  await frame.waitForFunction('window.gamePage');
  await frame.evaluate('drawnFrames = 0; gamePage.draw = () => drawnFrames++; 0');
  const visibleScreenArea = { minX: 0, minY: 0, maxX: 1, maxY: 1 };
  await send({ command: 'setVisibleScreenArea', payload: { visibleScreenArea } });
  await switchTo('scene 2', 'Empty');
  await nextScene('Empty');
  await drawFrames();
  // Drawing shows that the switch did not wait for the pending file.
  expect(await frame.evaluate('drawnFrames')).toBeGreaterThan(0);

  await switchTo('scene 3', 'Deleted');
  await send({ command: 'getStatus', messageId: 'check' });
  // No scene has that name, so the request for a status stays unanswered, while the marker still
  // gets its answer.
  await expectNoMore('status');
});
