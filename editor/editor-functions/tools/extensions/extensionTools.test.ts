/*
 * Runs the extension tools through callTool on a small project: the extension Kit with the
 * behavior Health and the object Bar, and a scene Level whose event calls the function Hit of
 * Health. makeGame builds that project with the very tools under test, so each test starts from a
 * state they produced. The argument objects at the top are spread into the calls and extended case
 * by case. Tables cover refusals, open dialogs, broken events and call forms, while the longer
 * tests chain several edits and read back events, areas or JSON.
 */
import type { Project } from '@core/library';
import { unloadProjectEventsFunctionsExtension } from '@editor/extensions/EventsFunctionsExtensionsLoader';
import { openHistory, redoEdit, subscribeToRemovals, undoEdit } from '@editor/project/edits/edit';
import { storeOriginName } from '@editor/project/extensions';
import { serializeToJSObject } from '@editor/project/serialization/serialization';
import { openInDialog } from '@editor/project/testing/openInDialog';
import { expect, it, onTestFinished, vi } from 'vitest';
import { callTool, levelScope, makeToolProject } from '../../testing/callTool';
import { expectRefusal } from '../../testing/expectRefusal';
import { readLevel, toEventScript } from '../../testing/writeEvents';

const kit = { extension_name: 'Kit' };
const health = { ...kit, custom_behavior_name: 'Health' };
const bar = { ...kit, custom_object_name: 'Bar' };
/**
 * Tools for functions take a nested `scope`, while those for the extension, behavior or object
 * itself take the same names flat. Both shapes are built from the constants above.
 */
const inKit = { scope: { type: 'extension', ...kit } };
const inHealth = { scope: { type: 'custom_behavior', ...health } };
const hit = { ...inHealth, function_name: 'Hit' };
const points = { ...inHealth, function_name: 'Points' };
const setting = (setting_name: string, new_value: unknown) => ({
  changed_settings: [{ setting_name, new_value }],
});
const script = (event_script: string) => ({ extension_names_list: '', event_batches: [{ event_script }] });

/**
 * Fails at the call that went wrong and shows the tool's own message as the reason, so a broken
 * setup step is not mistaken for a failure of a later assertion. Use callTool directly where a
 * refusal is expected.
 */
async function run(project: Project, tool: string, args: object) {
  const result = await callTool(project, tool, args);
  expect(result.success, result.message).toBe(true);
  return result;
}

async function makeGame() {
  const project = makeToolProject();
  // The platform outlives the project, and would keep the name taken.
  onTestFinished(() => unloadProjectEventsFunctionsExtension(project, 'Kit'));
  // The order matters, since each step uses what earlier ones made. The getter Points comes from
  // the property's generated pair, Hit exists before its events, and Hero has the behavior before
  // the scene event calls it. That event uses both Hit and the getter, so later edits of either
  // one show up in the scene.
  const calls: [string, object][] = [
    ['create_extension', kit],
    ['create_custom_object', bar],
    ['create_custom_behavior', health],
    [
      'change_custom_behavior',
      {
        ...health,
        changed_properties: [
          { property_name: 'Points', default_value: '9', generate_getter_and_setter: true },
        ],
      },
    ],
    [
      'create_custom_function',
      {
        ...hit,
        parameters: [
          { name: 'Damage', type: 'number' },
          { name: 'Cause', type: 'string' },
        ],
      },
    ],
    ['generate_events', { ...hit, ...script('always:\n  SetNumberVariable(Points, -, Damage)') }],
    ['create_or_replace_object', { scope: levelScope, object_name: 'Hero', object_type: 'Sprite' }],
    ['add_behavior', { scope: levelScope, object_name: 'Hero', behavior_type: 'Kit::Health' }],
    [
      'generate_events',
      {
        scope: levelScope,
        ...script('always:\n  Kit::Health::Hit(Hero, Health, Hero.Health::Points(), "fall")'),
      },
    ],
  ];
  // Awaited one by one, because the calls depend on each other and change the same project.
  for (const [tool, args] of calls) await run(project, tool, args);
  return project;
}

const parameters = (...changed_parameters: object[]) => ({ ...hit, changed_parameters });
/**
 * Adds a valid new full name to the property changes under test. If a tool applied its settings
 * before checking the properties, that name would stay in the project and the comparison after the
 * refusal would fail.
 */
const properties = (...changed_properties: object[]) => ({
  ...health,
  ...setting('fullName', 'Life'),
  changed_properties,
});

// Each row gives a tool, wrong arguments and a part of the expected message. Several rows put a
// valid change ahead of the wrong one, such as variant "A" before "a::b", to prove that nothing is
// applied halfway. In the row with "between 0 and 0", deleting Cause leaves Damage as the only
// movable parameter, so index 1 is out of range. "1e999" overflows to infinity and must not pass
// as a number.
it.each<[string, object, string]>([
  ['create_extension', { extension_name: 'A', duplicated_extension_name: 'B' }, 'Existing extensions: "Kit"'],
  [
    'change_extension_properties',
    { ...kit, delete_this_extension: true },
    'is on objects of type "Sprite", scene "Level" calls it.',
  ],
  ['change_extension_properties', { ...kit, new_name: 'Sprite' }, 'already used'],
  [
    'change_extension_properties',
    { ...kit, changed_dependencies: [{ dependency_name: 'a', type: 'npm' }, { dependency_name: 'b' }] },
    'needs a `type`',
  ],
  ['create_custom_behavior', { ...health, object_type: 'Sprit' }, 'does not exist'],
  ['create_custom_behavior', { ...health, is_private: 'yes' }, '`is_private`'],
  ['change_custom_behavior', { ...health, delete_this_custom_behavior: true }, 'delete_even_if_used'],
  ['change_custom_behavior', { ...health, ...setting('isPrivate', 2) }, 'must be true or false (got 2)'],
  [
    'change_custom_behavior',
    properties({ property_name: 'A' }, { property_name: 'B', choices: 'x' }),
    'pass `type` too',
  ],
  [
    'change_custom_behavior',
    properties({ property_name: 'A', type: 'Choice', choices: ['Small', 'Big'], default_value: 'Huge' }),
    'one of its choices: "Small", "Big"',
  ],
  [
    'change_custom_behavior',
    properties({ property_name: 'A', type: 'Boolean', default_value: 'yes' }),
    'must be "true" or "false"',
  ],
  ['change_custom_behavior', properties({ property_name: 'A', type: 'Behavior' }), 'needs `extra_info`'],
  [
    'change_custom_behavior',
    {
      ...properties({ property_name: 'A' }),
      changed_shared_properties: [{ property_name: 'B', measurement_unit: 'furlong' }],
    },
    '"PixelSpeed"',
  ],
  [
    'change_custom_object',
    { ...bar, changed_variants: [{ variant_name: 'A' }, { variant_name: 'a::b' }] },
    'cannot contain',
  ],
  ['change_custom_object', { ...bar, ...setting('areaMaxX', '1e999') }, 'must be a number'],
  ['change_custom_object', { ...bar, forward_child_object_functions: ['A'] }, 'Existing child objects: none'],
  ['change_custom_object', { ...bar, new_name: 'Health' }, 'already used by a custom behavior'],
  [
    'change_custom_behavior',
    { ...health, new_name: bar.custom_object_name },
    'already used by a custom object',
  ],
  ['create_custom_function', hit, 'already exists'],
  [
    'create_custom_function',
    { ...inHealth, function_name: 'onCreated', function_type: 'Condition' },
    'always an Action',
  ],
  ['create_custom_function', { ...inHealth, function_name: 'onSceneLoaded' }, 'scope of type "extension"'],
  [
    'create_custom_function',
    { ...inHealth, function_name: 'A', function_type: 'ActionWithOperator' },
    'Available getters: "Points"',
  ],
  [
    'create_custom_function',
    {
      ...inKit,
      function_name: 'A',
      parameters: [{ name: 'B', type: 'behavior', extra_info: 'Kit::Health' }],
    },
    'right after',
  ],
  [
    'create_custom_function',
    { ...inKit, function_name: 'A', parameters: [{ name: 'B', type: 'float' }] },
    '"number"',
  ],
  [
    'change_custom_function',
    { ...points, ...setting('functionType', 'Action') },
    'is the getter of "SetPoints"',
  ],
  [
    'change_custom_function',
    { ...points, changed_parameters: [{ parameter_name: 'Value', type: 'number' }] },
    'Pick another name',
  ],
  ['change_custom_function', parameters({ parameter_name: 'Object', new_name: 'A' }), "can't be renamed"],
  [
    'change_custom_function',
    parameters(
      { parameter_name: 'Cause', delete_this_parameter: true },
      { parameter_name: 'Damage', new_index: 1 },
    ),
    'between 0 and 0',
  ],
  ['inspect_extension', { ...kit, variant_name: '' }, 'requires `custom_object_name`'],
])('%s changes nothing with wrong arguments (%#)', async (tool, args, expected) => {
  const project = await makeGame();
  // The snapshot covers the whole serialized project, so a change left anywhere by the refused
  // call is caught, not just one on the entity it names.
  const before = serializeToJSObject(project);
  expect(await callTool(project, tool, args)).toMatchObject({
    success: false,
    message: expect.stringContaining(expected),
  });
  expect(serializeToJSObject(project)).toEqual(before);
});

it('keeps events and objects working through renames and moved parameters', async () => {
  const project = await makeGame();
  // Indexes leave out the leading Object and Behavior. The parameters Damage, Cause become Amount,
  // Cause, then Cause, Amount once Cause goes to 0, and Force at 1 gives Cause, Force, Amount.
  await run(project, 'change_custom_function', {
    ...parameters(
      { parameter_name: 'Damage', new_name: 'Amount' },
      { parameter_name: 'Cause', new_index: 0 },
      { parameter_name: 'Force', type: 'number', optional: 'true', new_index: 1 },
    ),
    new_name: 'Hurt',
  });
  // This renames the getter function alone; the property Points gets its own new name in the next
  // call. The setter is therefore still listed as SetPoints further down, but reads its value with
  // Left.
  await run(project, 'change_custom_function', { ...points, new_name: 'Left' });
  await run(project, 'change_custom_behavior', {
    ...health,
    changed_properties: [{ property_name: 'Points', new_name: 'Lives' }],
    new_name: 'Life',
  });
  await run(project, 'change_extension_properties', { ...kit, new_name: 'Combat' });

  // The scene call follows all four renames. "fall" has moved ahead with Cause, the getter call
  // has moved behind with Amount, and the gap between the commas is the optional Force, which the
  // existing call leaves empty.
  expect(readLevel(project)).toContain('Combat::Life::Hurt(Hero, Health, "fall", , Hero.Health::Left())');
  const functions = project.getEventsBasedBehavior('Combat::Life').getEventsFunctions();
  // The function's own events follow too: the property reads Lives and the parameter reads Amount.
  expect(toEventScript(functions.getEventsFunction('Hurt').getEvents())).toContain('(Lives, -, Amount)');
  const { customBehavior } = await run(project, 'inspect_extension', {
    extension_name: 'Combat',
    custom_behavior_name: 'Life',
  });
  expect(customBehavior.functions.map(({ callForm }: { callForm: string }) => callForm).sort()).toEqual([
    'Combat::Life::Hurt(Object, Behavior, Cause, Force, Amount)',
    'Combat::Life::SetPoints(Object, Behavior, =, Value) | read the value with Object.Behavior::Left()',
    'Object.Behavior::Left() | Combat::Life::Left(Object, Behavior, >, Value)',
  ]);

  // Target is a new parameter that is not optional, and the existing call has no value for it. The
  // change is still made, but the answer has to name the event that stopped working.
  const { warnings } = await run(project, 'change_custom_function', {
    scope: { type: 'custom_behavior', extension_name: 'Combat', custom_behavior_name: 'Life' },
    function_name: 'Hurt',
    changed_parameters: [{ parameter_name: 'Target', type: 'objectList' }],
  });
  expect(warnings).toContain('no longer work: scene "Level": event-0.');
});

it.each([
  ['change_extension_properties', { ...kit, delete_this_extension: true, delete_even_if_used: true }],
  ['change_custom_object', { ...bar, delete_this_custom_object: true }],
  [
    'change_custom_object',
    { ...bar, changed_variants: [{ variant_name: 'Red', delete_this_variant: true }] },
  ],
  ['change_custom_behavior', { ...health, delete_this_custom_behavior: true, delete_even_if_used: true }],
  ['change_custom_function', { ...hit, delete_this_function: true }],
])('%s closes no tab whose dialog has changes: %o', async (tool, deletion) => {
  const project = await makeGame();
  // The variant Red has to exist for the case that deletes it, and it must be made before the
  // dialog opens.
  await run(project, 'change_custom_object', { ...bar, changed_variants: [{ variant_name: 'Red' }] });
  // From here on a dialog holds changes that are not applied. Even the cases with
  // `delete_even_if_used` have to be refused, because that flag does not cover losing them.
  openInDialog({}, 1);
  await expectRefusal(project, tool, deletion, "changes that aren't applied");
});

it.each([
  ['change_custom_function', { ...hit, ...setting('functionType', 'Condition') }],
  ['change_custom_function', { ...hit, delete_this_function: true }],
  ['change_custom_function', { ...points, ...setting('expressionType', 'string') }],
  ['change_custom_behavior', { ...health, delete_this_custom_behavior: true, delete_even_if_used: true }],
  [
    'change_custom_behavior',
    { ...health, changed_properties: [{ property_name: 'Points', type: 'String' }] },
  ],
])('names the events that %s breaks with %o', async (tool, change) => {
  // These changes succeed, so run is used and the warnings are checked. Either place may be named:
  // deleting Hit breaks the event in Level, while turning Points into a String breaks the number
  // action inside Hit.
  const { warnings } = await run(await makeGame(), tool, change);
  expect(warnings).toMatch(/no longer work: (scene "Level"|function "Kit \/ Health \/ Hit"): event-0/);
});

// The expected forms depend on the scope and the function type. An ExpressionAndCondition has two,
// one to read the value and one to compare it. A copy of Hit keeps Damage and Cause, and the
// parameter passed with the call comes after them.
it.each<[object, object, string[]]>([
  [inKit, { function_type: 'Condition' }, ['Kit::Try(Target)']],
  [inKit, { function_type: 'StringExpression' }, ['Kit::Try(Target)']],
  [
    { scope: { type: 'custom_object', ...bar } },
    { function_type: 'ExpressionAndCondition' },
    ['Object.Try(Target)', 'Kit::Bar::Try(Object, Target, >, Value)'],
  ],
  [
    inHealth,
    { duplicated_function_name: 'Hit' },
    ['Kit::Health::Try(Object, Behavior, Damage, Cause, Target)'],
  ],
])('says how to call a new function (%#)', async (scope, args, callForms) => {
  const call = { ...scope, ...args, function_name: 'Try', parameters: [{ name: 'Target', type: 'object' }] };
  expect(await run(await makeGame(), 'create_custom_function', call)).toMatchObject({ callForms });
});

it('leaves calls without an optional behavior when its parameter only gets another label', async () => {
  const project = await makeGame();
  const shield = { parameter_name: 'Shield', type: 'behavior', extra_info: 'Kit::Health' };
  // Although Shield is optional, adding it fills the existing call with the Health behavior of
  // Hero, which gives the third argument in the next assertion.
  await run(project, 'change_custom_function', parameters({ ...shield, optional: true, new_index: 0 }));
  expect(readLevel(project)).toContain('(Hero, Health, Health, ');
  const { events } = project.getLayout('Level');
  // Index 2 is Shield, after the object and the behavior at 0 and 1. Emptying it stands for a user
  // who chose to pass no behavior.
  events.getEventAt(0).actions!.instructions[0]!.setParameter(2, '');
  const before = readLevel(project);
  // Type and extra info are repeated with the values they have, so the label is the only
  // difference. Filling the emptied argument again here would undo the user's choice, hence the
  // exact comparison.
  await run(project, 'change_custom_function', parameters({ ...shield, label: 'What takes the damage' }));
  expect(readLevel(project)).toBe(before);
});

it('has calls pass a behavior of the object after which its parameter is moved', async () => {
  const project = await makeGame();
  const swap = { ...inKit, function_name: 'Swap' };
  const objects = ['From', 'To'].map((name) => ({ name, type: 'objectList' }));
  await run(project, 'create_custom_function', { ...swap, function_type: 'Action', parameters: objects });
  const rock = { scope: levelScope, object_name: 'Rock', object_type: 'Sprite' };
  await run(project, 'create_or_replace_object', rock);
  await run(project, 'generate_events', {
    scope: levelScope,
    ...script('always:\n  Kit::Swap(Hero, Rock)'),
  });
  const shield = { parameter_name: 'Shield', type: 'behavior', extra_info: 'Kit::Health' };
  // Index 1 puts Shield between From and To, so it belongs to the object before it. The call
  // passes Hero as From, and Hero has a Health behavior, while Rock has none: taking the behavior
  // from the wrong object would find nothing to pass.
  await run(project, 'change_custom_function', {
    ...swap,
    changed_parameters: [{ ...shield, optional: true, new_index: 1 }],
  });
  expect(readLevel(project)).toContain('Kit::Swap(Hero, Health, Rock)');
});

it('only changes a copy of an extension from the store, and closes editors before it deletes', async () => {
  const project = await makeGame();
  // Marking Kit as coming from the store makes it read-only for these tools, so the next call is
  // refused for that reason and not because Bar already exists.
  project.getEventsFunctionsExtension('Kit').setOrigin(storeOriginName, 'Kit');
  expect((await callTool(project, 'create_custom_object', bar)).message).toContain('read-only');
  // The requested name is taken by the source itself, so the copy ends up as Kit2. The empty entry
  // in the tags is dropped, which turns "a, ,b" into "a, b".
  await run(project, 'create_extension', { ...kit, duplicated_extension_name: 'Kit', tags: 'a, ,b' });
  const copy = { extension_name: 'Kit2' };
  expect((await run(project, 'inspect_extension', copy)).extension).toMatchObject({
    isReadOnly: false,
    tags: 'a, b',
  });
  await run(project, 'create_custom_behavior', {
    ...copy,
    custom_behavior_name: 'Armor',
    duplicated_custom_behavior_name: 'Health',
  });
  await run(project, 'add_behavior', {
    scope: levelScope,
    object_name: 'Hero',
    behavior_type: 'Kit2::Armor',
  });

  // The assertion runs at the moment of the notification: editors must be told while the behavior
  // still exists, so that they can close before what they show is removed.
  const onRemoval = vi.fn(() => expect(project.hasEventsBasedBehavior('Kit2::Armor')).toBe(true));
  const stop = subscribeToRemovals(onRemoval);
  const deletion = {
    ...copy,
    custom_behavior_name: 'Armor',
    delete_this_custom_behavior: true,
    delete_even_if_used: true,
  };
  const { message } = await callTool(project, 'change_custom_behavior', deletion);
  // Unsubscribed before the extension is deleted below. Armor no longer exists by then, so a
  // further notification would fail the assertion inside the callback and add to its count.
  stop();
  expect(message).toContain('removed it from 1 object(s)');
  expect(onRemoval).toHaveBeenCalledOnce();
  // No `delete_even_if_used` is needed any more, because deleting Armor also took it off Hero. Kit
  // alone remains, hence the count of 1.
  await run(project, 'change_extension_properties', { ...copy, delete_this_extension: true });
  expect(project.getEventsFunctionsExtensionsCount()).toBe(1);
});

// The instance is 64 by 32 at 10;20, so its center is at 42;36. Turned by 90 degrees it covers 26
// to 58 across and 4 to 68 down, an area of 32 by 64. Moving that corner to the origin shifts it
// by -26;-4, and the position becomes -16;16, because the position is that of the unturned corner.
it.each([
  ['min_at_origin', 0, '0;0 to 64;32', [0, 0]],
  ['centered_on_origin', 0, '-32;-16 to 32;16', [-32, -16]],
  ['min_at_origin', 90, '0;0 to 32;64', [-16, 16]],
])('fits the area of each variant (%s, turned by %d)', async (mode, angle, area, position) => {
  const project = await makeGame();
  const scope = { type: 'custom_object_variant', ...bar, variant_name: '' };
  await run(project, 'create_or_replace_object', {
    scope,
    object_name: 'Fill',
    object_type: 'TiledSpriteObject::TiledSprite',
  });
  const { defaultVariant } = project.getEventsBasedObject('Kit::Bar');
  const { instances } = defaultVariant;
  const instance = instances.insertNewInitialInstance();
  instance.setObjectName('Fill');
  instance.setX(10);
  instance.setY(20);
  instance.setAngle(angle);
  instance.setHasCustomSize(true);
  instance.setCustomWidth(64);
  instance.setCustomHeight(32);
  // The same name is asked for twice. The first variant copies the default one with its instance,
  // the second starts without instances and is renamed to "Big2".
  const changed_variants = [
    { variant_name: 'Big', duplicated_from_variant_name: '' },
    { variant_name: 'Big' },
  ];
  // The history is opened on the instances of the default variant alone. It must exist before the
  // tool runs, so that the fitting is recorded as a step that can be undone.
  const target = { kind: 'instances', place: { project }, instances } as const;
  onTestFinished(openHistory(target, 10));
  const before = defaultVariant.save();
  const result = await run(project, 'change_custom_object', {
    ...bar,
    changed_variants,
    fit_area_to_children: mode,
  });
  expect(result.variantNames).toEqual(['Big', 'Big2']);
  expect(result.message).toContain(`the variant "Big" to its children: ${area}`);
  expect([instance.getX(), instance.getY()]).toEqual(position);
  const { variant } = await run(project, 'inspect_extension', { ...bar, variant_name: 'Big2' });
  // Big2 still has the child object Fill, but no instance of it was copied.
  expect(variant).toMatchObject({ childObjects: [{ objectName: 'Fill' }], instances: [] });

  const fitted = defaultVariant.save();
  // The whole variant is compared, so one undo has to restore the area together with the position
  // of the instance, and one redo has to bring both back.
  undoEdit(target);
  expect(defaultVariant.save()).toEqual(before);
  redoEdit(target);
  expect(defaultVariant.save()).toEqual(fitted);

  // The children are in their places already.
  defaultVariant.setAreaMaxX(500);
  await run(project, 'change_custom_object', { ...bar, fit_area_to_children: mode });
  expect(defaultVariant.save()).toEqual(fitted);
  undoEdit(target);
  expect(defaultVariant.getAreaMaxX()).toBe(500);
});

it('fits no area to a 3D model that it cannot measure', async () => {
  const project = await makeGame();
  const scope = { type: 'custom_object_variant', ...bar, variant_name: '' };
  await run(project, 'create_or_replace_object', {
    scope,
    object_name: 'Model',
    object_type: 'Scene3D::Model3DObject',
  });
  await run(project, 'put_3d_instances', {
    scope,
    object_name: 'Model',
    layer_name: '',
    brush_kind: 'point',
    brush_position: '5,5,5',
    instances_size: '64,64,64',
  });
  // The call succeeds even though no area could be fitted; the message tells why. A size given to
  // the instance does not stand in for the unknown size of the model.
  const { message } = await run(project, 'change_custom_object', {
    ...bar,
    fit_area_to_children: 'min_at_origin',
  });
  expect(message).toContain('was NOT fitted: the size of "Model" is unknown');
});

it('changes dependencies and shared properties, forwards functions and deletes a variant in use', async () => {
  const project = await makeGame();
  // The changes are applied in order, so the second entry finds the dependency under the name the
  // first one gave it. It needs no type for that reason, and the result is one dependency, not
  // two.
  const changed_dependencies = [
    { dependency_name: 'a', type: 'npm', new_name: 'b' },
    { dependency_name: 'b', version: '1.0.0' },
  ];
  await run(project, 'change_extension_properties', { ...kit, changed_dependencies });
  expect((await run(project, 'inspect_extension', kit)).extension.dependencies).toEqual([
    { dependencyName: 'b', type: 'npm', version: '1.0.0' },
  ]);

  // The values are normalized when stored: the unit symbol "px/s" becomes "PixelSpeed" and "True"
  // becomes "true". They are read back through Hero in the scene, where the shared properties take
  // effect.
  await run(project, 'change_custom_behavior', {
    ...health,
    changed_shared_properties: [
      { property_name: 'Regen', default_value: '2', measurement_unit: 'px/s' },
      { property_name: 'Shown', type: 'Boolean', default_value: 'True' },
    ],
  });
  const behavior = await run(project, 'inspect_behavior_properties', {
    scope: levelScope,
    object_name: 'Hero',
    behavior_name: 'Health',
  });
  expect(behavior.sharedProperties).toMatchObject([
    { name: 'Regen', value: '2', unit: 'PixelSpeed' },
    { name: 'Shown', value: 'true' },
  ]);

  const hud = { ...kit, custom_object_name: 'Hud' };
  // Bar needs a function of its own before Hud can forward it. The forwarding function generated
  // on Hud then appears as Fill as well, as the inspection below shows.
  await run(project, 'create_custom_function', {
    scope: { type: 'custom_object', ...bar },
    function_name: 'Fill',
  });
  await run(project, 'change_custom_object', { ...bar, changed_variants: [{ variant_name: 'Red' }] });
  await run(project, 'create_custom_object', hud);
  const child = { scope: { type: 'custom_object_variant', ...hud, variant_name: '' }, object_name: 'Life' };
  await run(project, 'create_or_replace_object', { ...child, object_type: 'Kit::Bar' });
  await run(project, 'change_custom_object', { ...hud, forward_child_object_functions: ['Life'] });
  expect((await run(project, 'inspect_extension', hud)).customObject.functions).toMatchObject([
    { callForm: 'Kit::Hud::Fill(Object)' },
  ]);

  // Reads the child afresh each time, as the same values are compared before and after the
  // deletion. The raw JSON also serves as the base for the next change, so that only the variant
  // differs.
  const readChild = async () =>
    (await run(project, 'inspect_object_properties_effects', { ...child, include_raw_json: true })).rawJson;
  await run(project, 'change_object_properties_effects', {
    ...child,
    raw_json: JSON.stringify({ ...(await readChild()), variant: 'Red' }),
  });
  expect((await readChild()).variant).toBe('Red');
  await run(project, 'change_custom_object', {
    ...bar,
    changed_variants: [{ variant_name: 'Red', delete_this_variant: true }],
  });
  // Deleting a variant in use is not refused: the child that showed Red falls back to the default
  // variant, whose name is empty.
  expect((await readChild()).variant).toBe('');
});
