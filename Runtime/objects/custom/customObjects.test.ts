/*
 * Plays custom objects in small scenes and checks how they treat their children: coordinates,
 * layout, properties, collisions, variants, edits of the type and deletion. Most tests use a
 * button type from `makeType` and start it with `play`, which registers the class, runs one frame
 * and returns the button with its mark. The button is at 200;100 unless a test places it
 * elsewhere, and its area is 100 x 40, so a width of 200 means an inner scale of 2, or twice the
 * room if the children are laid out.
 */
import type { CustomObjectTypeData, InstanceData } from '@core/tables/savedFormat';
import { describe, expect, test, vi } from 'vitest';
import { EventsBasedBehavior } from '../../behaviors/EventsBasedBehavior';
import { registerBehavior, registerObject } from '../../registry';
import { box, playScene } from '../../testing/playScene';
import { evtTools } from '../../tools/index';
import type { ObjectLists } from '../../tools/lists';
import type { SpriteRuntimeObject } from '../sprite/SpriteRuntimeObject';
import type { TextRuntimeObject } from '../TextRuntimeObject';
import { CustomRuntimeObject } from './CustomRuntimeObject';
import { readProperties } from './properties';

/**
 * Only the horizontal edges are given; a test that needs the vertical ones adds them to `content`.
 */
const anchored = (leftEdgeAnchor: string, rightEdgeAnchor: string) => ({
  name: 'Anchor',
  type: 'AnchorBehavior::AnchorBehavior',
  content: { leftEdgeAnchor, rightEdgeAnchor },
});

/** A button of 100 x 40 with a frame that fills it, a mark at X 80 and a label. */
const makeType = (changes: Partial<CustomObjectTypeData> = {}): CustomObjectTypeData => ({
  name: 'Button',
  propertyDescriptors: [
    { name: 'Caption', type: 'String', value: 'Press' },
    { name: '_PropertyMapping', choices: [{ value: 'Label.Text=Caption' }, { value: 'nonsense' }] },
  ],
  defaultVariant: {
    area: { minX: 0, minY: 0, minZ: 0, maxX: 100, maxY: 40, maxZ: 0 },
    objects: [box('Mark', 20, 20), { name: 'Label', type: 'TextObject::Text', content: { text: 'Text' } }],
    layers: [{ name: '' }],
    instances: [
      { name: 'Mark', x: 80, y: 10 },
      { name: 'Label', x: 0, y: 0 },
    ],
  },
  ...changes,
});

/**
 * The button's own Caption is 'Start', unlike the default 'Press' of the type and the 'Text' of
 * the label, so a test can tell where a text came from.
 */
async function play(type: CustomObjectTypeData, instance: Partial<InstanceData> = {}) {
  registerObject('Ui::Button', CustomRuntimeObject);
  const { scene, run } = await playScene(
    [{ name: 'Start', type: 'Ui::Button', content: { Caption: 'Start' } }],
    [{ name: 'Start', x: 200, y: 100, ...instance }],
    {
      data: { eventsFunctionsExtensions: [{ name: 'Ui', eventsBasedObjects: [type] }] },
      scene: { layers: [{ name: '' }, { name: 'Pause' }] },
    },
  );
  // One frame has run before a test gets the objects.
  run(1);
  const button = scene.getObjects('Start')[0] as CustomRuntimeObject;
  return { button, scene, run, mark: button.children.getObjects('Mark')[0]! };
}

describe('a custom object', () => {
  test('plays its own animations, also after they were edited', async () => {
    const walk = (...images: string[]) => ({
      animations: [{ directions: [{ timeBetweenFrames: 0.1, sprites: images.map((image) => ({ image })) }] }],
    });
    registerObject('Ui::Hero', CustomRuntimeObject);
    const { scene, run } = await playScene(
      [{ name: 'Hero', type: 'Ui::Hero', animatable: walk('a', 'b') }],
      [{ name: 'Hero' }],
    );
    const hero = scene.getObjects('Hero')[0] as CustomRuntimeObject;
    run(7);
    // Each image lasts 0.1 seconds. After 7 frames the second one shows and hasn't ended yet.
    expect([hero.getAnimationFrame(), hero.hasAnimationEnded()]).toEqual([1, false]);
    hero.updateFrom({ ...hero.data, animatable: walk('a', 'b', 'c') });
    run(6);
    // 6 frames later the added third image shows, so the edited animation went on from where it
    // was instead of starting again.
    expect(hero.getAnimationFrame()).toBe(2);
  });

  test('is stretched with its children, and turns with them', async () => {
    const { button, scene, mark } = await play(makeType(), { customSize: true, width: 200, height: 40 });
    // The child's own X is not affected by the stretching; only the conversion to the outside
    // doubles it.
    expect(mark.getX()).toBe(80);
    // 200 + 80 * 2 = 360 and 100 + 10 = 110. Turned by 180 degrees around the center 300;120, the
    // point gets to 240;130.
    expect(button.toOutside(80, 10)).toEqual({ x: 360, y: 110 });
    button.setAngle(180);
    const turned = button.toOutside(80, 10);
    expect(turned.x).toBeCloseTo(240);
    expect(turned.y).toBeCloseTo(130);
    expect(button.toInside(turned.x, turned.y).x).toBeCloseTo(80);
    evtTools.camera.centerOnObject(scene, new Map([['Mark', [mark]]]), '');
    const layer = scene.getLayer('');
    // The middle of the mark is at 90;20 inside, which is 80;0 from the button's center when
    // stretched. Turned by 180 degrees that is 300 - 80 = 220 and 120.
    expect([layer.getCameraX(), layer.getCameraY()].map(Math.round)).toEqual([220, 120]);
  });

  test('has its children animated where the screen shows them and around its origin, and deleted off screen', async () => {
    const sprites = ['a', 'b'].map((image) => ({ image }));
    const torch = {
      name: 'Torch',
      type: 'Sprite',
      updateIfNotVisible: false,
      animations: [{ directions: [{ timeBetweenFrames: 0.1, sprites }] }],
    };
    const shot = box('Shot', 10, 10, { name: 'End', type: 'DestroyOutsideBehavior::DestroyOutside' });
    const type = makeType({
      defaultVariant: {
        area: { minX: 0, minY: 0, minZ: 0, maxX: 2400, maxY: 600, maxZ: 0 },
        objects: [torch, shot],
        layers: [{ name: '' }],
        instances: [
          { name: 'Torch', x: 2000, y: 100 },
          { name: 'Torch', x: 0, y: 100 },
          { name: 'Shot', x: 400, y: 100 },
        ],
      },
    });
    // With the button at X -1600, the torch at 2000 is at 400 in the scene, while the one at the
    // inner origin is far to the left of it. Both are expected to be animated.
    const { button, run } = await play(type, { x: -1600, y: 0 });
    run(6);
    const torches = button.children.getObjects('Torch') as SpriteRuntimeObject[];
    expect(torches.map((each) => each.getAnimationFrame())).toEqual([1, 1]);
    // The same shot is moved each time, so the place where it gets deleted has to be the last one.
    // In the scene the places are -1200, 400 and 1400.
    const areThere = [400, 2000, 3000].map((x) => {
      button.children.getObjects('Shot')[0]!.setX(x);
      run(2);
      return button.children.getObjects('Shot').length === 1;
    });
    expect(areThere).toEqual([true, true, false]);
  });

  test('hides the layer that it is told of, its own or one of the scene', async () => {
    const { button, scene } = await play(makeType());
    // The button has no layer of this name, so the one of the scene is meant. The unnamed layer
    // exists in both, and there the button's own is hidden.
    evtTools.camera.hideLayer(button.children, 'Pause');
    expect([button.children, scene].map((each) => each.getLayer('').isVisible())).toEqual([true, true]);
    expect(scene.getLayer('Pause').isVisible()).toBe(false);
    evtTools.camera.hideLayer(button.children, '');
    expect([button.children, scene].map((each) => each.getLayer('').isVisible())).toEqual([false, true]);
  });

  // Twice as wide as it was made.
  test.each([
    ['WindowLeft', 'WindowRight', 80, 120],
    ['WindowRight', 'None', 180, 20],
    ['Proportional', 'Proportional', 160, 40],
    ['WindowCenter', 'WindowCenter', 130, 20],
    ['None', 'None', 80, 20],
  ])('lays out a child anchored at %s and %s', async (left, right, x, width) => {
    // The mark goes from 80 to 100 in an area of 100 that becomes 200 wide. An edge held on the
    // right moves by 100, one held at the center by 50, a proportional one doubles its place and
    // one held on the left stays. Left and right together thus give 80 to 200, a width of 120.
    const type = makeType({ isInnerAreaFollowingParentSize: true });
    for (const child of type.defaultVariant!.objects!) child.behaviors = [anchored(left, right)];
    const { button, mark, run } = await play(type, { customSize: true, width: 200, height: 40 });
    expect([mark.getX(), mark.getWidth()]).toEqual([x, width]);

    const resize = (newWidth: number) => {
      button.setWidth(newWidth);
      run(1);
      const children = button.children.getAllInstances();
      return children.map((child) => [child.getX(), child.getWidth()].map(Math.round));
    };
    const laidOut = resize(200);
    // At a width of 0 proportional places would all become 0 and couldn't be restored; the
    // smallest inner area of 0.01 keeps them. The results are rounded because of the tiny numbers
    // on the way.
    resize(0);
    expect(resize(200)).toEqual(laidOut);
  });

  test('keeps a label in its middle that is anchored on all sides', async () => {
    const type = makeType({ isInnerAreaFollowingParentSize: true });
    const anchor = anchored('WindowLeft', 'WindowRight');
    Object.assign(anchor.content, { topEdgeAnchor: 'WindowTop', bottomEdgeAnchor: 'WindowBottom' });
    const [mark, label] = type.defaultVariant!.objects!;
    const content = { text: 'Text', verticalTextAlignment: 'center' };
    type.defaultVariant!.objects = [mark!, { ...label!, content, behaviors: [anchor] }];
    // The middle of the 40 high area. The label is centered vertically, so its Y is its middle and
    // not its top.
    type.defaultVariant!.instances![1]!.y = 20;
    const { button, run } = await play(type, { customSize: true, width: 100, height: 80 });
    const getY = () => Math.round(button.children.getObjects('Label')[0]!.getY());
    // Half of the button's height of 80; after the change to 200 it is 100. The label's own height
    // doesn't matter for it.
    expect(getY()).toBe(40);
    button.setHeight(200);
    run(1);
    expect(getY()).toBe(100);
  });

  test('stays as it was placed in the 3D editor, where only its children are laid out', async () => {
    const type = makeType({ isInnerAreaFollowingParentSize: true });
    const anchor = anchored('WindowRight', 'None');
    type.defaultVariant!.objects![0]!.behaviors = [anchor];
    const { scene } = await play(type);
    registerBehavior(
      'Ui::Growing',
      class extends EventsBasedBehavior {
        override onCreated() {
          // Would make the object 500 wide if its behaviors were started, which the expected width
          // of 200 rules out.
          this.owner.setWidth(500);
        }
      },
    );
    scene.game.options.isInGameEdition = true;
    // Set before the object is created, so that an anchor at the right of the window would have a
    // reason to move it.
    scene.game.setResolution(1600, 600);
    const behaviors = [anchor, { name: 'Growing', type: 'Ui::Growing' }];
    scene.registerObject({ name: 'Placed', type: 'Ui::Button', behaviors });
    scene.createInstances([{ name: 'Placed', x: 10, customSize: true, width: 200, height: 40 }]);
    const placed = scene.getObjects('Placed')[0] as CustomRuntimeObject;
    const [mark] = placed.children.getObjects('Mark');
    // The object keeps its X of 10 and width of 200 although it has the same anchor as the mark.
    // The mark inside does follow the right edge: 80 + 100 = 180.
    expect([placed.getX(), placed.getWidth(), mark?.getX()]).toEqual([10, 200, 180]);
  });

  test('passes its properties to its children, also when they change', async () => {
    const { button } = await play(makeType());
    const label = button.children.getObjects('Label')[0] as TextRuntimeObject;
    expect(label.getText()).toBe('Start');
    // Changes the label directly, as events can. The new caption then replaces the text, but the
    // color stays because the label's data for it didn't change.
    label.setText('Wait');
    label.setColor('255;0;0');
    button.setProperty('Caption', 'Go on');
    expect([label.getText(), label.getColor()]).toEqual(['Go on', '255;0;0']);
    // A number has to reach the label as text, or its size couldn't be estimated by splitting it
    // into lines.
    button.setProperty('Caption', 3);
    expect([label.getText(), label.getWidth()]).toEqual(['3', expect.any(Number)]);
    // The new data has no Caption, so the type's default 'Press' takes the place of 'Start' in the
    // data and also replaces the 3 set above.
    button.updateFrom({ name: 'Start', type: 'Ui::Button' });
    expect(label.getText()).toBe('Press');
  });

  test('passes its properties through the custom objects inside of it', async () => {
    registerObject('Ui::Menu', CustomRuntimeObject);
    registerObject('Ui::Button', CustomRuntimeObject);
    // Title goes to the Caption of Top, and from there to the text of its label. Top is a custom
    // object, so the name Caption keeps its capital letter in the data.
    const menu: CustomObjectTypeData = {
      name: 'Menu',
      propertyDescriptors: [
        { name: 'Title', type: 'String', value: 'Play' },
        { name: '_PropertyMapping', choices: [{ value: 'Top.Caption=Title' }] },
      ],
      defaultVariant: { objects: [{ name: 'Top', type: 'Ui::Button' }], instances: [{ name: 'Top' }] },
    };
    const { scene } = await playScene([{ name: 'Menu', type: 'Ui::Menu' }], [{ name: 'Menu' }], {
      data: { eventsFunctionsExtensions: [{ name: 'Ui', eventsBasedObjects: [menu, makeType()] }] },
    });
    const [outer] = scene.getObjects('Menu') as [CustomRuntimeObject];
    const [button] = outer.children.getObjects('Top') as [CustomRuntimeObject];
    const [label] = button.children.getObjects('Label') as [TextRuntimeObject];
    expect(label.getText()).toBe('Play');
    outer.setProperty('Title', 'Again');
    expect(label.getText()).toBe('Again');
  });

  test('collides where its children are, also after several changes in a frame', async () => {
    const { button, mark } = await play(makeType());
    // The mark covers 280 to 300 and 110 to 130 in the scene. Moved to 60;20 it covers 260 to 280
    // and 120 to 140, and with a width of 40 it reaches 300, which takes in X 295.
    expect(button.isPointInside(285, 115)).toBe(true);
    expect(button.isPointInside(270, 135)).toBe(false);
    mark.setPosition(60, 20);
    // Asked between the two changes on purpose: each one must renew the hit boxes, also right
    // after they have been read.
    expect(button.isPointInside(270, 135)).toBe(true);
    mark.setWidth(40);
    expect(button.isPointInside(295, 135)).toBe(true);
  });

  test('neither shows nor collides with a child that was deleted', async () => {
    const { button, mark, scene } = await play(makeType());
    const removed: unknown[] = [];
    button.children.setRenderer({
      addObject() {},
      removeObjects: (objects) => removed.push(...objects),
      updateLayers() {},
      updateCameras() {},
      destroy() {},
    });
    scene.render();
    // Reads the hit boxes before the deletion, so that outdated ones would be noticed after it.
    expect(button.isPointInside(285, 115)).toBe(true);
    mark.deleteFromScene();
    expect(button.isPointInside(285, 115)).toBe(false);
    scene.render();
    // The renderer of the inside is told about the child, once, although the button itself stays.
    expect(removed).toEqual([mark]);
  });

  test.each([0, 300])(
    'has children that see what is outside of it, with %i others far away',
    async (count) => {
      const { mark, scene } = await play(makeType(), {
        customSize: true,
        width: 200,
        height: 40,
        angle: 180,
      });
      scene.registerObject(box('Rock', 20, 20));
      // Straight below the mark, which is upside down.
      const rock = scene.createObject('Rock', { x: 210, y: 210 })!;
      for (let i = 0; i < count; i++) scene.createObject('Rock', { x: 2000 });
      // Down is 90 degrees in the scene, but the mark measures in the coordinates of the button,
      // which is turned by 180 degrees.
      expect(mark.getAngleToObject(rock)).toBeCloseTo(-90);
      expect(mark.getDistanceToObject(rock)).toBeCloseTo(100);

      const { areNear, collide } = evtTools.objects;
      const pick = (isPair: (marks: ObjectLists, rocks: ObjectLists) => boolean) => {
        // New lists for each call, because picking removes the objects that don't match; the
        // length at the end tells how many rocks were picked.
        const rocks = new Map([['Rock', [...scene.getObjects('Rock')]]]);
        const marks = new Map([['Mark', [mark]]]);
        return [isPair(marks, rocks), isPair(rocks, marks), rocks.get('Rock')!.length];
      };
      // Just below and just above the distance of 100. None of the far rocks may be picked, so the
      // count is 1 at most.
      expect(pick((some, others) => areNear(some, others, 99, false))).toEqual([false, false, 0]);
      expect(pick((some, others) => areNear(some, others, 101, false))).toEqual([true, true, 1]);
      expect(pick((some, others) => collide(some, others, false))).toEqual([false, false, 0]);
      // The rock now covers 185 to 205 and overlaps the mark by 5 pixels at its left side.
      rock.setPosition(185, 110);
      expect(pick((some, others) => collide(some, others, false))).toEqual([true, true, 1]);
      mark.separateFrom([rock]);
      // The mark has to move 5 pixels to the right in the scene. Inside the button, which is
      // turned and stretched to twice its width, that is 2.5 to the left: 80 - 2.5.
      expect(mark.getX()).toBeCloseTo(77.5);
      expect(pick((some, others) => collide(some, others, false))).toEqual([false, false, 0]);
    },
  );

  test('shows the default variant when the chosen one is gone', async () => {
    const type = makeType({ variants: [{ name: 'Small', instances: [] }] });
    const { scene } = await play(type);
    scene.registerObject({ name: 'Small', type: 'Ui::Button', variant: 'Small' });
    scene.registerObject({ name: 'Gone', type: 'Ui::Button', variant: 'Gone' });
    const countChildren = (name: string) =>
      (scene.createObject(name) as CustomRuntimeObject).children.getInstancesCount();
    // 'Small' exists and has no instances, while 'Gone' isn't found and gets the mark and the
    // label of the default variant.
    expect([countChildren('Small'), countChildren('Gone')]).toEqual([0, 2]);
  });

  test('follows its type when that is changed while the game runs, and keeps its values', async () => {
    const { button, scene, mark } = await play(makeType());
    button.setProperty('Caption', 'Go on');
    const { game } = scene;
    const change = (type: CustomObjectTypeData) => {
      game.data = { ...game.data, eventsFunctionsExtensions: [{ name: 'Ui', eventsBasedObjects: [type] }] };
      scene.followReload();
    };
    const label = button.children.getObjects('Label')[0] as TextRuntimeObject;
    // The first round adds the property to the type and the second changes its default. The same
    // label is asked each time, so it must have been updated and not replaced.
    for (const size of [3, 4]) {
      const mapping = { name: '_PropertyMapping', choices: [{ value: 'Label.CharacterSize=Size' }] };
      const propertyDescriptors = [{ name: 'Size', type: 'Number', value: String(size) }, mapping];
      change({ ...makeType(), propertyDescriptors });
      expect([button.getProperty('Size'), label.getCharacterSize()]).toEqual([size, size]);
    }
    // A place that only the running mark has: it would be 80 again if the child were created anew.
    mark.setX(70);
    const wider = makeType();
    wider.defaultVariant!.objects![0] = box('Mark', 30, 20);
    change(wider);
    expect([mark.wasDeleted(), mark.getX(), mark.getWidth()]).toEqual([false, 70, 30]);

    const type = makeType();
    // A larger area and another instance change the layout, so this time the children are created
    // anew, and the first mark is back at 80. The button had its original width and thus grows to
    // 150.
    type.defaultVariant!.area!.maxX = 150;
    type.defaultVariant!.instances!.push({ name: 'Mark', x: 120 });
    change(type);
    expect(button.getWidth()).toBe(150);
    expect(button.children.getObjects('Mark').map((each) => each.getX())).toEqual([80, 120]);
    // The caption set at the start has outlived all the changes, even those to a type without that
    // property.
    expect((button.children.getObjects('Label')[0] as TextRuntimeObject).getText()).toBe('Go on');
  });

  test('that contains itself has children, but no endless ones', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    const type = makeType();
    // The outer button creates its children as usual. The inner one finds the same variant in its
    // parent and stops there, which also is why exactly one error is expected.
    type.defaultVariant!.objects!.push({ name: 'Inner', type: 'Ui::Button' });
    type.defaultVariant!.instances!.push({ name: 'Inner' });
    const { button } = await play(type);
    const inner = button.children.getObjects('Inner')[0] as CustomRuntimeObject;
    expect(inner.children.getAllInstances()).toEqual([]);
    expect(console.error).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('inside of itself'));
  });

  test('deletes its children with it', async () => {
    const { button, mark, scene, run } = await play(makeType());
    button.deleteFromScene();
    // The deleted objects are dropped from the scene's count in the course of a frame.
    run(1);
    expect(mark.wasDeleted()).toBe(true);
    expect(scene.getInstancesCount()).toBe(0);
  });
});

test('values that were stored before their property got another type are converted', () => {
  const descriptors = [
    { name: 'Speed', type: 'Number', value: '1' },
    { name: 'Label', type: 'String', value: '' },
    { name: 'Lives', type: 'Number', value: '3' },
  ];
  // Defaults are stored as text as well: Lives has no value and becomes the number 3 from '3'. The
  // stored '5' becomes a number and the stored 7 a text, as their descriptors say.
  expect(readProperties(descriptors, { Speed: '5', Label: 7 })).toEqual({ Speed: 5, Label: '7', Lives: 3 });
});
