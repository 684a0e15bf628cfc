/*
 * Runs the object and behavior tools on a real project and checks both their answers and the state
 * they leave behind. Most tests start from makeGame, which builds its objects with the tools
 * themselves, so a broken create or change tool fails them during the setup. A table covers wrong
 * arguments, which must leave the serialized project identical. The longer tests chain calls where
 * each step relies on the names, order or values left by the previous one.
 */
import type { Project } from '@core/library';
import { edit, openHistory, undoEdit } from '@editor/project/edits/edit';
import { enumerateObjectTypes } from '@editor/project/objects/enumerateObjects';
import { serializeToJSObject } from '@editor/project/serialization/serialization';
import { expect, it, onTestFinished, vi } from 'vitest';
import { callTool, levelScope, makeToolProject } from '../../testing/callTool';
import { writeEvents } from '../../testing/writeEvents';

// Not the renderer itself: tools import it twice at once, and Vitest may then hand out the real module.
vi.mock(import('../../resources/images'), async (importOriginal) => ({
  ...(await importOriginal()),
  // A fixed size replaces the loading of image files; the test that asks for raw JSON expects
  // exactly these numbers.
  loadImageSize: async () => ({ width: 64, height: 32 }),
}));

const [create, inspect, change] = [
  'create_or_replace_object',
  'inspect_object_properties_effects',
  'change_object_properties_effects',
];
const platformer = 'PlatformBehavior::PlatformerObjectBehavior';
/**
 * The test about variants spreads this scope and overrides variant_name to reach "Red".
 */
const carScope = {
  type: 'custom_object_variant',
  extension_name: 'Kit',
  custom_object_name: 'Car',
  variant_name: '',
};

/**
 * The arguments are spread last, so a row or test can replace the scope of the level with its own.
 * The name may also be that of a group for the behavior tools.
 */
const call = (project: Project, tool: string, objectName: string, args: object = {}) =>
  callTool(project, tool, { scope: levelScope, object_name: objectName, ...args });
const set = (values: Record<string, string>) => ({
  changed_properties: Object.entries(values).map(([property_name, new_value]) => ({
    property_name,
    new_value,
  })),
});
/**
 * One animation with a single frame. The fields of frame are spread over that frame, so a test can
 * replace the image or add a collision mask while keeping the rest.
 */
const animation = (name: string, frame: object = {}) => ({
  name,
  directions: [{ sprites: [{ image: 'art/Hero.png', points: [{ name: 'Gun', x: 1, y: 2 }], ...frame }] }],
});
/**
 * Contains the top-level keys that a Sprite configuration must have; leaving some out is refused,
 * as the row with only preScale shows.
 */
const spriteJson = (...animations: object[]) => ({
  raw_json: JSON.stringify({
    preScale: 1,
    updateIfNotVisible: false,
    adaptCollisionMaskAutomatically: false,
    animations,
  }),
});
/**
 * Builds one polygon from pairs of coordinates. The points (0,0), (1,1), (1,0), (0,1) give two
 * crossing edges, which is how the table gets a polygon that isn't convex.
 */
const mask = (...points: number[][]) => ({ customCollisionMask: [points.map(([x, y]) => ({ x, y }))] });

/**
 * Makes the scene "Level" with a Sprite "Hero" (animations "Idle" and "Walk"), a text "Score", a
 * group "All" holding both, and an empty custom object "Kit::Car".
 */
async function makeGame() {
  const project = makeToolProject();
  const image = new vn.ImageResource();
  image.setName('art/Hero.png');
  // Must come before the raw JSON of "Hero" is set, because an image name without a resource is
  // refused.
  project.getResourcesManager().addResource(image);
  project.insertNewEventsFunctionsExtension('Kit', 0).getEventsBasedObjects().insertNew('Car', 0);
  await call(project, create, 'Hero', { object_type: 'Sprite' });
  await call(project, change, 'Hero', spriteJson(animation('Idle'), animation('Walk')));
  await call(project, create, 'Score', { object_type: 'TextObject::Text' });
  const scene = project.getLayout('Level');
  const group = scene.getObjects().getObjectGroups().insertNew('All', 0);
  for (const name of ['Hero', 'Score']) group.addObject(name);
  return { project, scene };
}

// Each row gives a tool, an object name, the arguments and a part of the expected answer. In the
// raw JSON, 1e400 is valid syntax but parses to Infinity, which JSON can't store. The row that
// sends "Run" and "Idle" keeps "Idle" under its name, so the tool has to work out that the missing
// "Walk", at index 1, is the one to be renamed.
it.each([
  [create, '', {}, 'is empty'],
  [create, 'All', { object_type: 'Sprite' }, 'name of a group or a variable'],
  [create, 'my hero', { object_type: 'Sprite' }, 'not a valid name'],
  [create, 'Score', { object_type: 'Sprite' }, 'Cannot (re)create'],
  [create, 'A', { object_type: 'Text' }, 'Did you mean "TextObject::Text"?'],
  [create, 'A', { search_terms: 'coin' }, 'online services'],
  [create, 'Hero', { replace_existing_object: true, search_terms: 'coin' }, 'online services'],
  [create, 'A', { duplicated_object_name: 'Nobody' }, 'Not duplicated'],
  [create, 'A', { scope: carScope, object_type: 'Kit::Car' }, 'would be circular'],
  [create, 'Object', { scope: carScope, object_type: 'Sprite' }, 'reserved child name'],
  [inspect, 'Nobody', {}, 'Existing objects: "Hero", "Score".'],
  [change, 'Hero', { raw_json: '{}', ...set({ a: 'b' }) }, 'separate calls'],
  [change, 'Hero', { raw_json: {} }, 'JSON.stringify'],
  [change, 'Hero', { raw_json: '{"preScale":1}' }, 'missing updateIfNotVisible'],
  [change, 'Hero', { raw_json: '{"a":[1e400]}' }, "`raw_json.a[0]` can't be stored"],
  [change, 'Hero', { raw_json: '{"__proto__":{}}' }, "can't be stored"],
  [change, 'Hero', spriteJson(animation('Idle', { image: 'hero.png' })), 'Did you mean "art/Hero.png"'],
  [change, 'Hero', spriteJson(animation('Idle', mask([0, 0], [1, 1], [1, 0], [0, 1]))), 'not convex'],
  [change, 'Hero', spriteJson(animation('Idle', { customCollisionMask: [[1]] })), 'not a list of polygons'],
  [
    change,
    'Hero',
    spriteJson(animation('Run'), animation('Idle')),
    '{ old_name: "Walk", new_name: "Run", index: 1 }',
  ],
  [change, 'Hero', { renamed_animations: [{ old_name: 'Idle', new_name: 'Walk' }] }, 'Two animations'],
  [change, 'Hero', { renamed_points: [{ old_name: 'Gun', new_name: 'Origin' }] }, "can't be named"],
  [change, 'Score', set({ x: '1' }), 'per-instance attribute'],
  // Not the one of its shadow.
  [change, 'Score', set({ opacity: '100' }), 'per-instance attribute'],
  [change, 'Score', set({ bold: 'maybe' }), 'Use "true" or "false".'],
  [change, 'Score', set({ characterSize: '1e999' }), 'Use a number'],
  [change, 'Score', set({ characterSize: '1,920' }), 'only a single number is allowed'],
  [change, 'Score', set({ font: 'art\\hero.png' }), 'has kind "image" but expected "font"'],
  [
    'add_behavior',
    'Hero',
    { behavior_type: 'Platformer::PlatformerObjectBehavior' },
    `Did you mean "${platformer}"?`,
  ],
  ['add_behavior', 'Hero', { behavior_type: 'Scene3D::Base3DBehavior' }, 'cannot be added'],
  ['add_behavior', 'Hero', { behavior_type: 'Physics3D::Physics3DBehavior' }, 'needs a capability'],
  ['remove_behavior', 'Hero', { behavior_name: 'Opacity' }, 'default capability'],
  ['inspect_behavior_properties', 'All', { behavior_name: 'Fly' }, 'Existing behaviors:'],
])('%s of "%s" changes nothing with wrong arguments (%#)', async (tool, name, args, expected) => {
  const { project } = await makeGame();
  // Taken after the setup, so the comparison covers this one call.
  const before = serializeToJSObject(project);
  const { message, warnings = '', didModifyProject } = await call(project, tool, name, args);
  // Some problems are reported as the main message and others as warnings, so both are searched.
  expect(message + warnings).toContain(expected);
  expect(didModifyProject).toBe(false);
  expect(serializeToJSObject(project)).toEqual(before);
});

it('sets properties, copies an object, makes it global, renames and deletes it', async () => {
  const { project, scene } = await makeGame();
  // The first two changes are valid although "Bold" and "TRUE" differ in case from the stored
  // form. The third is not, as a size is a single number.
  const result = await call(
    project,
    change,
    'Score',
    set({ Bold: 'TRUE', color: '#ff8000', character_size: '10, 20' }),
  );
  // The pattern allows no line break, so it also proves that the two valid changes caused no
  // warning.
  expect(result.warnings).toMatch(/^[^\n]*multi-dimensional[^\n]*$/);
  // Copied after the change, so "Lives" starts out bold and orange; the check on "All2" below
  // depends on it.
  await call(project, create, 'Lives', { duplicated_object_name: 'Score' });
  await call(project, create, 'Lives', { target_object_scope: 'global' });
  // "All" is taken by the group of the scene, so the object ends up as "All2". The next call tries
  // again and must warn while keeping that name.
  await call(project, change, 'Lives', set({ name: 'All' }));
  expect((await call(project, change, 'All2', set({ name: 'All' }))).warnings).toContain('is taken');
  expect(project.getObjects().objects.map((object) => object.getName())).toEqual(['All2']);
  // The hexadecimal color is stored as decimal parts: ff is 255, 80 is 128 and 00 is 0.
  expect((await call(project, inspect, 'All2')).properties).toEqual(
    expect.arrayContaining([
      expect.objectContaining({ name: 'bold', value: 'true' }),
      expect.objectContaining({ name: 'color', value: '255;128;0' }),
    ]),
  );

  // Placed so that the deletion has an instance to remove; otherwise the instance count of 0 would
  // prove nothing.
  scene.getInitialInstances().insertNewInitialInstance().setObjectName('All2');
  await call(project, change, 'All2', { delete_this_object: true });
  expect([project.getObjects().getObjectsCount(), scene.getInitialInstances().getInstancesCount()]).toEqual([
    0, 0,
  ]);
});

it('creates no namesake of an object that the user added in the meantime', async () => {
  const { project, scene } = await makeGame();
  const objects = scene.getObjects();
  // The callback runs while the tool waits for the extension, and plays the user who adds a "Taxi"
  // of another type at that moment.
  const result = await callTool(
    project,
    create,
    { scope: levelScope, object_name: 'Taxi', object_type: 'Kit::Car' },
    { ensureExtensionsUpToDate: async () => void objects.insertNewObject(project, 'Sprite', 'Taxi', 0) },
  );
  expect(result).toMatchObject({ success: false, message: expect.stringContaining('just created') });
  // "Hero", "Score" and the user's "Taxi"; a fourth object would be the unwanted namesake.
  expect(objects.getObjectsCount()).toBe(3);
});

it('keeps instances and events on their animation, also those that undo brings back', async () => {
  const { project, scene } = await makeGame();
  const instances = scene.getInitialInstances();
  // Animation 1 is "Walk" at this point, as makeGame puts "Idle" first.
  const placeHero = () => {
    const hero = instances.insertNewInitialInstance();
    hero.setObjectName('Hero');
    hero.setRawDoubleProperty('animation', 1);
    return hero;
  };
  placeHero();
  const deleted = placeHero();
  const target = { kind: 'instances', place: { project, layout: scene }, instances } as const;
  // The history must be open before the removal, or there would be nothing to undo. What
  // openHistory returns is run when the test ends.
  onTestFinished(openHistory(target, 10));
  edit(target, () => instances.removeInstance(deleted));
  const { rawJson, frameImageSizes } = await call(project, inspect, 'Hero', { include_raw_json: true });
  expect(frameImageSizes).toEqual({ 'art/Hero.png': { width: 64, height: 32 } });
  // Sending back what was read must count as no change; otherwise a plain round trip would create
  // an edit.
  expect(await call(project, change, 'Hero', { raw_json: JSON.stringify(rawJson) })).toMatchObject({
    nothingChanged: true,
  });

  // The order becomes "Walk", "Idle", so an instance that showed animation 1 has to switch to 0 to
  // keep showing "Walk".
  rawJson.animations.reverse();
  const { warnings } = await call(project, change, 'Hero', {
    raw_json: JSON.stringify({ ...rawJson, speed: 1 }),
  });
  expect(warnings).toContain('Ignored keys: speed');
  // Brings back the hero removed before the reordering. It was stored with animation 1, so the 0
  // expected for both shows that instances held in the history are updated too.
  undoEdit(target);
  expect(instances.instances.map((each) => each.getRawDoubleProperty('animation'))).toEqual([0, 0]);

  // The event uses the point "Gun", so the renaming below has something to update in the events.
  await writeEvents(project, { event_script: 'always:\n  SetX(Hero, =, Hero.PointX("Gun"))' });
  await call(project, change, 'Hero', {
    renamed_animations: [{ old_name: 'Walk', new_name: 'Run' }],
    renamed_points: [{ old_name: 'Gun', new_name: 'Hand' }],
  });
  // The reversed order from before is still in place, hence "Run" comes first.
  expect((await call(project, inspect, 'Hero')).animationNames).toBe('Run, Idle');
  expect(JSON.stringify(serializeToJSObject(scene.getEvents()))).toContain('Hand');
});

it('keeps the variants of a custom object in step with its children', async () => {
  const { project } = await makeGame();
  const car = project.getEventsBasedObject('Kit::Car');
  // Created while the custom object has no children, so whatever is later found in "Red" got there
  // through changes to the default variant.
  const red = car.getVariants().insertNewVariant('Red', 0);
  const inCar = { scope: carScope };
  await call(project, create, 'Box', { ...inCar, object_type: 'Scene3D::Cube3DObject' });
  // The cube is the first child and a 3D object, which is what switches the custom object to 3D.
  expect(car.isRenderedIn3D()).toBe(true);
  // Copies from the scene into the custom object, so source and target have different scopes.
  await call(project, create, 'Body', {
    ...inCar,
    duplicated_object_name: 'Hero',
    duplicated_object_scope: levelScope,
  });
  await call(project, change, 'Body', {
    ...inCar,
    renamed_animations: [{ old_name: 'Walk', new_name: 'Run' }],
  });
  await call(project, change, 'Body', { ...inCar, ...set({ name: 'Hull' }) });
  // Checks in one go that the copy, the renamed animation and the renamed object all reached the
  // other variant. "Run" is at index 1, where "Walk" was.
  expect(red.getObjects().getObject('Hull').getConfiguration().getAnimationName(1)).toBe('Run');
  // The animations of a child are shared by the variants, so replacing them from "Red" has to be
  // refused.
  const inRed = { scope: { ...carScope, variant_name: 'Red' }, ...spriteJson(animation('Idle')) };
  expect((await call(project, change, 'Hull', inRed)).message).toContain("can't change in a named variant");

  const glow = { effect_name: 'Glow', effect_type: 'Effects::Glow', ...set({ distance: '7' }) };
  await call(project, change, 'Hull', { ...inCar, changed_effects: [glow] });
  const { scope } = inRed;
  const changeInRed = (changed_effects: object[]) =>
    call(project, change, 'Hull', { scope, changed_effects });
  const removal = [{ effect_name: 'Glow', delete_this_effect: true }];
  // Adding and removing effects is up to the default variant, while a named variant may change the
  // values of an effect, as the 8 below shows.
  expect((await changeInRed(removal)).message).toContain('Do this on the default variant');
  const effects = red.getObjects().getObject('Hull').getEffects();
  expect(effects.getEffect('Glow').getDoubleParameter('distance')).toBe(7);
  await changeInRed([{ effect_name: 'Glow', ...set({ distance: '8' }) }]);
  // "Red" now has its own value, yet the removal on the default variant below must still take the
  // effect away here.
  expect(effects.getEffect('Glow').getDoubleParameter('distance')).toBe(8);
  await call(project, change, 'Hull', { ...inCar, changed_effects: removal });
  expect(effects.getEffectsCount()).toBe(0);
});

it('adds, changes and removes the behaviors of a group', async () => {
  const { project, scene } = await makeGame();
  const added = await call(project, 'add_behavior', 'All', { behavior_type: platformer });
  // One for each member of the group, "Hero" and "Score".
  expect(added.addedBehaviors).toHaveLength(2);
  const behavior = { behavior_name: 'PlatformerObject' };
  // Mixes a valid value, a misspelled name and the network setting: the bad name must not keep the
  // other two from being applied.
  const changed = await call(project, 'change_behavior_property', 'All', {
    ...behavior,
    ...set({ JumpSpeed: '700', JumpSped: '1', synchronized_over_network: 'false' }),
  });
  // The s flag lets the pattern run across line breaks, so the two warnings may be on separate
  // lines but must come in this order.
  expect(changed.warnings).toMatch(/Did you mean "JumpSpeed"\?.*has no effect until/is);
  // Reads a single member to show that the change made through the group reached the object
  // itself.
  expect(await call(project, 'inspect_behavior_properties', 'Score', behavior)).toMatchObject({
    properties: expect.arrayContaining([expect.objectContaining({ value: '700' })]),
    synchronizedOverNetwork: false,
  });

  await call(project, create, 'Box', { object_type: 'Scene3D::Cube3DObject' });
  // The "Physics3D" behavior used below is never added explicitly: it comes along as a requirement
  // of this one.
  await call(project, 'add_behavior', 'Box', { behavior_type: 'Physics3D::PhysicsCharacter3D' });
  const physics = { behavior_name: 'Physics3D' };
  await call(project, 'change_behavior_property', 'Box', { ...physics, ...set({ gravityZ: '-5' }) });
  // Gravity belongs to the scene and not to the object, so the value has to be looked up in the
  // shared data of the behavior.
  expect(scene.getBehaviorSharedData('Physics3D').getProperties().get('gravityZ').getValue()).toBe('-5');
  const removed = await call(project, 'change_behavior_property', 'Box', {
    ...physics,
    delete_this_behavior: true,
  });
  // The character behavior can't work without the physics one, so it has to go as well, and the
  // message must say so.
  expect(removed.message).toContain('also removed dependents: PhysicsCharacter3D');
});

// Guards the promise that the JSON given by the inspecting tool can be passed back as it is, for
// each type the project can enumerate.
it('takes back the raw configuration of every type of object unchanged', async () => {
  const project = makeToolProject();
  for (const [index, { type }] of enumerateObjectTypes(project, null).entries()) {
    // Numbered names are used because a type contains "::", which isn't allowed in an object name.
    const name = `Object${index}`;
    await call(project, create, name, { object_type: type });
    const { rawJson } = await call(project, inspect, name, { include_raw_json: true });
    const result = await call(project, change, name, { raw_json: JSON.stringify(rawJson) });
    // The type goes into the failure text, since the loop would otherwise not tell which one
    // broke.
    expect(result, `${type}: ${result.message}`).toMatchObject({ nothingChanged: true });
  }
});
