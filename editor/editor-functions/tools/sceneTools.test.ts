/*
 * Exercises the scene, project and variable tools of the editor through `callTool`, the way a tool
 * call with JSON-like arguments arrives, and then checks both the reply and the project itself.
 * Before each test a new project is built: scene "Level" with the sprites Bat and Rat, layer "Sky"
 * with a sun effect and one Bat instance on it, an empty external layout "Cave" of that scene, and
 * a second scene "Menu". The tests share this project through one variable, so a helper that reads
 * it must run inside a test and not while the cases are being collected. Besides plain results,
 * the tests pin down undo across two histories, edit and removal events, open dialogs and failing
 * downloads. Calls that must be turned down go through `expectRefusal` with a part of the expected
 * text.
 */
import type { Layout, Project } from '@core/library';
import {
  openHistory,
  redoEdit,
  subscribeToEdits,
  subscribeToRemovals,
  undoEdit,
} from '@editor/project/edits/edit';
import { openInDialog } from '@editor/project/testing/openInDialog';
import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { editorFunctions } from '../editorFunctions';
import { getVariableJsonValue } from '../eventScript/writeEventScript';
import { callTool, makeToolProject, levelScope as scope } from '../testing/callTool';
import { expectRefusal } from '../testing/expectRefusal';

/**
 * Kept as constants because the same names serve both as tool names in calls and as keys into
 * `editorFunctions` when the examples are run.
 */
const changeScene = 'change_scene_properties_layers_effects_groups';
const changeProject = 'change_project_properties_resources';
const caveScope = { type: 'external_layout', external_layout_name: 'Cave' };
/**
 * Meant to be spread into the arguments of one call. Two spreads in the same object would not add
 * up, since the second `changed_properties` replaces the first; a test that sets several
 * properties has to join the arrays itself.
 */
const set = (property_name: string, new_value: string) => ({
  changed_properties: [{ property_name, new_value }],
});

/**
 * Reassigned before each test, which is why the level is looked up by a function and not stored
 * once. The lookup goes by the name "Level", so a test that renames the scene has to fetch it by
 * its new name afterwards.
 */
let project: Project;
const getLevel = () => project.getLayout('Level');
/**
 * The arguments are spread after the scope, so a caller can pass a `scope` of its own to aim at
 * something other than the level.
 */
const change = (args: object) => callTool(project, changeScene, { scope, ...args });

// The order matters: "Cave" refers to "Level", the effect needs the layer "Sky" that the same call
// adds, and the instance needs both the Bat object and that layer. The scenes and the layer are
// made with the tools themselves, so a fault in `create_scene` or in the scene tool shows up in
// nearly all the tests here.
beforeEach(async () => {
  project = makeToolProject();
  // Each object goes in at index 0, so the later one ends up in front: the list reads Rat, Bat.
  // The group test below takes them apart in that order.
  for (const name of ['Bat', 'Rat']) getLevel().getObjects().insertNewObject(project, 'Sprite', name, 0);
  await callTool(project, 'create_scene', { scene_name: 'Cave', as_external_layout_of_scene: 'Level' });
  await callTool(project, 'create_scene', {
    scene_name: 'Menu',
    include_ui_layer: true,
    background_color: '#ff8000',
  });
  await change({
    changed_layers: [{ layer_name: 'Sky' }],
    changed_layer_effects: [
      { layer_name: 'Sky', effect_name: 'Sun', effect_type: 'Scene3D::DirectionalLight' },
    ],
  });
  // The id is fixed so that tests can compare it after a move and can address the instance by the
  // short form "bat".
  const bat = getLevel().getInitialInstances().insertNewInitialInstance();
  Object.assign(bat, { objectName: 'Bat', layer: 'Sky', persistentUuid: 'bat-0000001' });
});

// Keeps the examples in the tool descriptions honest: each one is cut out of the description and
// run as it stands. For this to work the example has to be the last thing in the description, be
// valid JSON, and follow the text "Example: ", which may not occur a second time.
it.each([
  'create_scene',
  changeScene,
  changeProject,
  'add_or_edit_variable',
  'inspect_variables',
  'put_2d_instances',
  'put_3d_instances',
])('runs the example of %s', async (name) => {
  // Sets the stage the examples run on: a level without "Sky", and with Coin and Crate as 3D
  // cubes. An example that names other objects needs them added here.
  getLevel().getLayers().removeLayer('Sky');
  for (const object of ['Coin', 'Crate'])
    getLevel().getObjects().insertNewObject(project, 'Scene3D::Cube3DObject', object, 0);
  const example = JSON.parse(editorFunctions[name]!.description.split('Example: ')[1]!);
  const { success, warnings } = await callTool(project, name, example);
  // Checking the warnings as well as the success matters, because a call can succeed with some of
  // its changes skipped.
  expect([success, warnings]).toEqual([true, undefined]);
});

describe('Scenes', () => {
  it('are created with lights, as their layers are, and read back', async () => {
    // "Sky" was added by `changed_layers` in the setup with nothing said about lights; the setup's
    // own effect is called "Sun", so "3D Sun Light" must have come with the layer.
    expect(getLevel().getLayers().getLayer('Sky').getEffects().hasEffectNamed('3D Sun Light')).toBe(true);
    const menu = await callTool(project, 'inspect_scene_properties_layers_effects', { scene_name: 'Menu' });
    // Both layers of "Menu", the base layer with the empty name and "UI", must have exactly two
    // effects. The first may be anything, as `{}` matches any object, while the second has to be
    // the sun light.
    expect(menu).toMatchObject({
      properties: { backgroundColor: '#ff8000', isFirstScene: false },
      layers: ['', 'UI'].map((name) => ({ name, effects: [{}, { effectName: '3D Sun Light' }] })),
    });
  });

  // The behavior is added to a global object before the scene exists, so the new scene has to pick
  // up the shared data when it is created. Without it, the scene would hold objects whose behavior
  // finds no shared settings.
  it('have the shared properties of the behaviors that global objects use', async () => {
    const ball = project.getObjects().insertNewObject(project, 'Sprite', 'Ball', 0);
    ball.addNewBehavior(project, 'Physics2::Physics2Behavior', 'Physics2');
    await callTool(project, 'create_scene', { scene_name: 'Court' });
    expect(project.getLayout('Court').hasBehaviorSharedData('Physics2')).toBe(true);
  });

  // One call both renames the scene and changes a layer. "Menu" is taken, so the scene becomes
  // "Menu2", and the layer line that follows in the same call must find and report the scene under
  // that name.
  it('keep their external layouts and their first place when renamed, and later lines use the new name', async () => {
    project.setFirstLayout('Level');
    const onEdit = vi.fn();
    const stop = subscribeToEdits(onEdit);
    const args = {
      scope,
      ...set('Name', 'Menu'),
      changed_layers: [{ layer_name: 'Sky', new_layer_name: 'Air' }],
    };
    const { message } = await callTool(project, changeScene, args);
    stop();
    expect(message).toContain('to "Air" for scene "Menu2"');
    // The first scene and the external layout refer to the scene by name, so both references have
    // to be rewritten along with it.
    expect([project.getFirstLayout(), project.getExternalLayout('Cave').getAssociatedLayout()]).toEqual([
      'Menu2',
      'Menu2',
    ]);
    // The instance refers to its layer by name too, and has to follow "Sky" to "Air".
    expect(project.getLayout('Menu2').getInitialInstances().instances[0]?.layer).toBe('Air');
    // The subscribers learn the final name "Menu2", not the requested "Menu"; anything that tracks
    // scenes by name depends on that.
    const items = [{ from: { kind: 'scene', name: 'Level' }, to: { kind: 'scene', name: 'Menu2' } }];
    expect(onEdit).toHaveBeenCalledWith(expect.objectContaining({ items }));
  });

  it('are deleted once their tabs are closed', async () => {
    project.setFirstLayout('Level');
    // The expectation sits inside the callback because the moment counts: listeners have to be
    // told while the scene still exists, so that tabs can close before their scene is gone.
    const onRemoval = vi.fn(() => expect(project.hasLayoutNamed('Level')).toBe(true));
    const stop = subscribeToRemovals(onRemoval);
    await callTool(project, changeScene, { scope, delete_this_scene: true });
    stop();
    // The deleted scene was also the first one. Its name must not linger there, so the first scene
    // falls back to the empty name and not to "Menu".
    expect([project.hasLayoutNamed('Level'), project.getFirstLayout()]).toEqual([false, '']);
    expect(onRemoval).toHaveBeenCalledOnce();
  });

  // Three ways to lose what the dialog edits: deleting the scene, deleting the external layout,
  // and tying that layout to another scene. The dialog is for Bat, an object of "Level", yet it
  // blocks the two changes to "Cave" as well.
  it.each([
    { scope, delete_this_scene: true },
    { scope: caveScope, delete_this_scene: true },
    { scope: caveScope, ...set('associatedScene', 'Menu') },
  ])('stay as they are while a dialog has changes, which would be gone with its tab: %j', (args) => {
    openInDialog(getLevel().getObjects().getObject('Bat'), 1);
    return expectRefusal(project, changeScene, args, "changes that aren't applied");
  });

  // Two kinds of failure are told apart. A store that fails costs just its own effect: the layer
  // rename and the group stay, and the reason lands in the warnings. An abort by the user must
  // reject the whole call, so that it isn't mistaken for one more failed download.
  it('keep their other changes when the asset store fails, unless the user has stopped it', async () => {
    const stop = new AbortController();
    // The effect names the layer "Air", which exists under that name only after the rename in the
    // same call; layers are therefore handled before effects.
    const args = {
      changed_layers: [{ layer_name: 'Sky', new_layer_name: 'Air' }],
      changed_layer_effects: [{ layer_name: 'Air', effect_name: 'Haze', asset_id: 'haze' }],
      changed_groups: [{ group_name: 'Animals', objects_to_add: ['Bat'] }],
    };
    const call = () =>
      callTool(
        project,
        changeScene,
        { scope, ...args },
        {
          searchAndInstallEffectAsset: () => Promise.reject(new Error('Offline')),
          signal: stop.signal,
        },
      );
    // The signal isn't aborted yet here. The same controller serves the second call, after
    // `abort`.
    const { message, warnings } = await call();
    expect(message).toMatch(/Renamed layer "Sky" to "Air".*Animals/s);
    expect(warnings).toContain('Offline');
    stop.abort();
    await expect(call()).rejects.toThrow('aborted');
  });

  // Moving instances touches two containers, each with its own undo history. Undoing or redoing
  // from either side has to act on both, or the Bat would exist twice or not at all. The parameter
  // picks the side: 0 is the level, 1 is "Cave".
  it.each([0, 1])(
    'have instances that were moved in one place only, also after undo (%i)',
    async (edited) => {
      const targets = [getLevel(), project.getExternalLayout('Cave')].map(
        (place) =>
          ({ kind: 'instances', place: { project }, instances: place.getInitialInstances() }) as const,
      );
      // Both histories must be open before the move, so that it is recorded in them. `openHistory`
      // returns the function that closes it again, which runs even when the test fails.
      for (const target of targets) onTestFinished(openHistory(target, 10));
      const count = () => targets.map(({ instances }) => instances.getInstancesCount());
      await change({ move_instances: { to_scope: caveScope } });
      undoEdit(targets[edited]!);
      // Traced with the one Bat, the counts of level and "Cave" go from [1, 0] to [0, 1] by the
      // move, back to [1, 0] by the undo, and to [0, 1] again by the redo.
      expect(count()).toEqual([1, 0]);
      redoEdit(targets[edited]!);
      expect(count()).toEqual([0, 1]);
    },
  );

  // Undo can't simply restore the old list, since the project has changed in the meantime. Three
  // instances leave the level: Bat on "Sky", Owl on the base layer and Owl on "Sky". Then Owl is
  // renamed to Crow and "Sky" is deleted, so just the base layer Owl has a place to return to, and
  // it returns as Crow.
  it('bring moved instances back to the objects and layers that are left, under their new names', async () => {
    const level = getLevel();
    const cave = project.getExternalLayout('Cave').getInitialInstances();
    level.objects.insertNewObject(project, 'Sprite', 'Owl', 0);
    for (const layer of ['', 'Sky']) {
      const owl = level.getInitialInstances().insertNewInitialInstance();
      owl.setObjectName('Owl');
      owl.setLayer(layer);
    }
    // The history belongs to "Cave", while the rename and the layer deletion happen in the level;
    // the undo has to take account of changes that its own history doesn't contain. The layout is
    // passed along as the place these instances belong to.
    const target = { kind: 'instances', place: { project, layout: level }, instances: cave } as const;
    onTestFinished(openHistory(target, 10));
    await change({ move_instances: { to_scope: caveScope } });
    await callTool(project, 'change_object_properties_effects', {
      ...{ scope, object_name: 'Owl' },
      changed_properties: [{ property_name: 'Name', new_value: 'Crow' }],
    });
    await change({ changed_layers: [{ layer_name: 'Sky', delete_this_layer: true }] });
    undoEdit(target);
    expect(level.getInitialInstances().instances.map((each) => [each.objectName, each.layer])).toEqual([
      ['Crow', ''],
    ]);
  });

  // A move must keep the persistent id, as tools and variables address an instance by it; a copy
  // with a new id would break such references.
  it('hand their instances over with their ids', async () => {
    expect(await change({ move_instances: { to_scope: caveScope } })).toMatchObject({
      movedInstancesCountByObjectName: { Bat: 1 },
    });
    expect(getLevel().getInitialInstances().instances).toEqual([]);
    expect(project.getExternalLayout('Cave').getInitialInstances().instances).toMatchObject([
      { persistentUuid: 'bat-0000001' },
    ]);
    // Now that "Cave" holds an instance on "Sky", it can't be tied to "Menu", whose layers are the
    // base layer and "UI". The instance would be left on a layer that doesn't exist.
    await expectRefusal(
      project,
      changeScene,
      { scope: caveScope, ...set('associatedScene', 'Menu') },
      'does not have: "Sky"',
    );
  });

  // With a target layer, here the base layer with its empty name, the Bat is moved and survives.
  // Without one it is deleted together with "Sky". An empty string is thus a real target and must
  // not be treated as a missing argument.
  it.each([
    [{ move_instances_to_layer: '' }, ['']],
    [{}, []],
  ])('lose a layer with %j', async (item, layers) => {
    await change({ changed_layers: [{ layer_name: 'Sky', delete_this_layer: true, ...item }] });
    expect(
      getLevel()
        .getInitialInstances()
        .instances.map(({ layer }) => layer),
    ).toEqual(layers);
  });

  // All values arrive as text, and the type of each property decides where it is stored: "0.2"
  // becomes a number, "#00ff00" becomes "0;255;0", and "TRUE" becomes a boolean. The names are
  // matched without regard to case, as "Intensity" ends up as `intensity`.
  it('store the properties of an effect by type, under its new name', async () => {
    const changed_properties = Object.entries({
      Intensity: '0.2',
      color: '#00ff00',
      isCastingShadow: 'TRUE',
    }).map(([property_name, new_value]) => ({ property_name, new_value }));
    await change({
      changed_layer_effects: [
        { layer_name: 'Sky', effect_name: 'Sun', new_effect_name: 'Moon', changed_properties },
      ],
    });
    expect(getLevel().getLayers().getLayer('Sky').getEffects().getEffect('Moon').save()).toMatchObject({
      doubleParameters: { intensity: 0.2 },
      stringParameters: { color: '0;255;0' },
      booleanParameters: { isCastingShadow: true },
    });
  });

  // The two group lines run in order: the first creates "Foes" with Bat, the second renames it and
  // adds Rat. Rat has neither the behavior nor the variable "Life", and receives both, so that
  // events written for the group work on each member.
  it('give an object that joins a group what its members share', async () => {
    const [rat, bat] = getLevel().getObjects().objects;
    bat!.addNewBehavior(project, 'DraggableBehavior::Draggable', 'Drag');
    bat!.getVariables().insertNew('Life', 0).setValue(3);
    const { message } = await change({
      changed_groups: [
        { group_name: 'Foes', objects_to_add: ['Bat'] },
        { group_name: 'Foes', new_group_name: 'Enemies', objects_to_add: ['Rat'] },
      ],
    });
    expect(message).toContain('variable(s) "Life" (Number)');
    expect(message).toContain('Group "Enemies" in scene "Level" now contains');
    expect([rat!.hasBehaviorNamed('Drag'), rat!.getVariables().has('Life')]).toEqual([true, true]);
    expect(getLevel().getObjects().getObjectGroups().get('Enemies').objectNames).toEqual(['Bat', 'Rat']);
  });

  // Unlike the earlier dialog test, no pending changes are needed here: an open dialog for the
  // very thing that a call would alter is enough. Each case pairs a getter for the opened thing
  // with the change that touches it. The getter is a function because the level doesn't exist yet
  // when the table is built.
  it.each<[string, (level: Layout) => object, object]>([
    [
      'a layer',
      ({ layers }) => layers.getLayer('Sky'),
      { changed_layers: [{ layer_name: 'Sky', delete_this_layer: true }] },
    ],
    [
      'a group',
      ({ objects }) => objects.groups.get('Foes'),
      { changed_groups: [{ group_name: 'Foes', delete_this_group: true }] },
    ],
    [
      'an object',
      ({ objects }) => objects.getObject('Rat'),
      { changed_groups: [{ group_name: 'Foes', objects_to_add: ['Rat'] }] },
    ],
  ])('keep %s as it is while a dialog is open for it', async (_what, getOpened, args) => {
    // "Foes" gets Bat alone, so that adding Rat in the last case is a real change to Rat and not a
    // repeat.
    await change({ changed_groups: [{ group_name: 'Foes', objects_to_add: ['Bat'] }] });
    openInDialog(getOpened(getLevel()));
    await expectRefusal(project, changeScene, { scope, ...args }, 'Ask the user to close it');
  });

  // A case may carry a `scope` of its own, which wins over the level as it is spread later. Where
  // a case has several parts, such as the move to "Menu" that comes with a property, the text
  // tells which part is expected to be reported. Aliases are reported by the real name:
  // `game_resolution_width` comes back as `windowWidth`.
  it.each<[object, string]>([
    [set('name', ' '), 'cannot be empty'],
    [set('backgroundColor', 'blue'), 'Use a color such as'],
    [set('game_resolution_width', 'abc'), 'Invalid windowWidth'],
    [set('isFirstScene', 'false'), 'Nothing changed'],
    [{ changed_layers: [{ layer_name: '', delete_this_layer: true }] }, 'cannot be deleted'],
    [{ changed_layers: [{ layer_name: 'Base' }] }, 'Use "" to target it'],
    [
      { changed_layers: [{ layer_name: 'Sky', delete_this_layer: true, move_instances_to_layer: 'X' }] },
      'NOT deleted',
    ],
    [
      { changed_layer_effects: [{ layer_name: '', effect_name: 'A', effect_type: 'Nope' }] },
      'Effects::Sepia',
    ],
    [
      { changed_layer_effects: [{ layer_name: 'Sky', effect_name: 'Sun', effect_type: 'Effects::Sepia' }] },
      'stays a "Scene3D::DirectionalLight"',
    ],
    [{ changed_layer_effects: [{ layer_name: '', effect_name: 'A', asset_id: 'x' }] }, 'online services'],
    [
      { changed_layer_effects: [{ layer_name: 'Sky', effect_name: 'Sun', ...set('intensity', 'abc') }] },
      'Use a number',
    ],
    [{ changed_groups: [{ group_name: 'Bat' }] }, 'was NOT created'],
    [{ changed_groups: [{ group_name: 'Bad guys' }] }, 'Try "Bad_guys"'],
    [{ move_instances: { to_scope: scope } }, 'same container'],
    [
      { move_instances: { to_scope: { type: 'scene', scene_name: 'Menu' } }, ...set('gameName', 'X') },
      'no object named "Bat"',
    ],
    [
      { scope: caveScope, ...set('name', 'X'), changed_layers: [{ layer_name: 'A' }] },
      'belong to the associated scene',
    ],
  ])('refuse %j', (args, text) => expectRefusal(project, changeScene, { scope, ...args }, text));

  // "Cave" already belongs to "Level", so asking for it under "Menu" must not quietly move it
  // there. A color part has to stay within 0 to 255, which 300 exceeds.
  it.each([
    [{ scene_name: '' }, 'cannot be empty'],
    [{ scene_name: 'Menu', include_ui_layer: true }, 'already exists.'],
    [{ scene_name: 'New', background_color: '300;0;0' }, 'Invalid background color'],
    [{ scene_name: 'Cave', as_external_layout_of_scene: 'Menu' }, 'is associated with scene "Level"'],
  ])('are not created with %j', (args, text) => expectRefusal(project, 'create_scene', args, text));
});

describe('The project', () => {
  const getNames = () => project.getResourcesManager().getAllResourceNames().toJSArray();
  // Stands in for the attachments of a chat: each id yields an empty file of the same name, and
  // the caller decides how storing ends.
  const attach = (
    args: object,
    storeResourceFiles: () => Promise<'stored' | 'stored-when-project-is-saved'>,
  ) => {
    const getFiles = async (ids: string[]) => new Map(ids.map((id) => [id, new File([''], id)]));
    return callTool(project, changeProject, args, {
      attachmentsForResources: { getFiles, storeResourceFiles },
    });
  };
  // Adds files that count as kept until the project is saved, the case in which resources stay in
  // the project without an immediate upload.
  const addFiles = (...ids: string[]) =>
    attach(
      { added_resources: ids.map((attachment_id) => ({ attachment_id })) },
      async () => 'stored-when-project-is-saved',
    );

  // Wrong values are skipped one by one while the rest is applied. "640px" is read as 640 and
  // "1e2" as 100, but "1,080" is refused, so the height stays at 600. An empty name and an unusual
  // package name are stored all the same, with a remark in the message and not in the warnings.
  it('sets properties by their aliases, and skips the wrong ones', async () => {
    const changed_properties = [
      set('game resolution width', '640px'),
      set('windowHeight', '1,080'),
      set('maxFPS', '1e2'),
      set('orientation', 'Landscape'),
      set('name', ''),
      set('packageName', 'My Game'),
    ].flatMap((each) => each.changed_properties);
    const { message, warnings } = await callTool(project, changeProject, { changed_properties });
    expect(warnings).toMatch(/Invalid windowHeight.*Invalid orientation/s);
    expect(message).toMatch(/without a name.*such as "com.example.mygame"/s);
    // Read back through the inspection tool. "Cave" is missing from the scene names because it is
    // an external layout.
    expect(await callTool(project, 'inspect_project_properties_resources')).toMatchObject({
      properties: { name: '', packageName: 'My Game', windowWidth: 640, windowHeight: 600, maxFPS: 100 },
      sceneNames: ['Level', 'Menu'],
    });
  });

  // The second "music.MP3" becomes "music2.MP3", with the number before the extension and the case
  // of the extension kept. "notes.txt" adds no resource.
  it('names attached files uniquely, and only deletes unused resources', async () => {
    await addFiles('music.MP3', 'music.MP3', 'sky.png', 'notes.txt');
    expect(getNames()).toEqual(['music.MP3', 'music2.MP3', 'sky.png']);
    const wall = getLevel()
      .getObjects()
      .insertNewObject(project, 'TiledSpriteObject::TiledSprite', 'Wall', 0);
    // Makes the texture a used resource, so that the deletion below has something to protect.
    vn.asTiledSpriteConfiguration(wall.getConfiguration()).setTexture('sky.png');
    // The rename comes first and must reach the wall's texture too: the deletion of "air.png" is
    // then refused because Wall uses it, while the unused "music.MP3" goes.
    const { warnings } = await callTool(project, changeProject, {
      changed_resources: [
        { resource_name: 'sky.png', new_resource_name: 'air.png' },
        ...['air.png', 'music.MP3'].map((resource_name) => ({ resource_name, delete_this_resource: true })),
      ],
    });
    expect([warnings, getNames()]).toEqual([
      expect.stringContaining('still used by: Wall'),
      ['music2.MP3', 'air.png'],
    ]);
  });

  // The download fails before any file exists, yet the new project name must stay, with the
  // failure given as a warning.
  it('keeps its other changes when attached files cannot be downloaded', async () => {
    const getFiles = () => Promise.reject(new Error('Offline'));
    const { message, warnings } = await callTool(
      project,
      changeProject,
      { ...set('name', 'Caves'), added_resources: [{ attachment_id: 'sky.png' }] },
      { attachmentsForResources: { getFiles, storeResourceFiles: async () => 'stored' } },
    );
    expect([message, warnings]).toEqual([
      expect.stringContaining('Caves'),
      expect.stringContaining('Offline'),
    ]);
  });

  // In the first case the store reports success without having touched a resource, in the second
  // it rejects. Either way neither the added file nor the replacement may leave a trace, as a
  // resource without its file would be broken in the project.
  it.each([async () => 'stored' as const, () => Promise.reject(new Error('Disk full'))])(
    'takes back the files that could not be stored',
    async (store) => {
      await addFiles('sky.png');
      // Gives the resource an origin, so that the comparison also notices when a replacement is
      // taken back but its origin is lost.
      project.getResourcesManager().getResource('sky.png').setOrigin('store', '/sky.png');
      const before = JSON.stringify(project.save());
      const changed_resources = [{ resource_name: 'sky.png', replace_file_with_attachment_id: 'b.png' }];
      await attach({ added_resources: [{ attachment_id: 'a.png' }], changed_resources }, store);
      expect(JSON.stringify(project.save())).toBe(before);
    },
  );
});

describe('Variables', () => {
  // The short form of a change, without a `variables` list; tests spread it next to a scope.
  const life = { variable_name_or_path: 'Life', value: '3' };
  const ofInstance = { scope, variable_scope: 'instance', instance_id: 'bat' };
  const ofObject = { scope, variable_scope: 'object', object_name: 'Bat' };
  /** Of the instance, and of its object. */
  const read = (name: string) =>
    [getLevel().getInitialInstances().instances[0]!, getLevel().getObjects().getObject('Bat')].map((owner) =>
      getVariableJsonValue(owner.getVariables().get(name)),
    );

  // The changes run in order. Deleting `Bag[0]` removes the 1 and moves the structure from index 1
  // to 0, which is why `Bag[0].a` then finds the boolean. A value given as the number 3 is
  // accepted like the text "3", and the malformed path `a[x]` counts as not found and doesn't fail
  // the call.
  it('are set, deleted and read by path', async () => {
    const variables = [
      { variable_name_or_path: 'Bag', value: '[1, {"a": true}]' },
      { variable_name_or_path: 'Bag[0]', delete_this_variable: true },
      { variable_name_or_path: 'Lives', value: 3 },
    ];
    await callTool(project, 'add_or_edit_variable', { variable_scope: 'global', variables });
    const variable_names_or_paths = ['Bag[0].a', 'Lives', 'a[x]'];
    expect(
      await callTool(project, 'inspect_variables', { variable_scope: 'global', variable_names_or_paths }),
    ).toMatchObject({
      message: 'Variables of global. Not found: a[x].',
      variables: [
        { type: 'Boolean', value: 'True' },
        { type: 'Number', value: '3' },
      ],
    });
  });

  // Events use different instructions for numbers and text. Once "Life" holds "full", an action
  // that still sets a number would no longer fit, so the action's type has to change with the
  // variable.
  it('take their events along when they get another type', async () => {
    const ofScene = { scope, variable_scope: 'scene', variable_name_or_path: 'Life' };
    await callTool(project, 'add_or_edit_variable', { ...ofScene, value: '3' });
    const action = { type: { value: 'SetNumberVariable' }, parameters: ['Life', '=', '3'] };
    getLevel()
      .getEvents()
      .load([{ type: 'BuiltinCommonInstructions::Standard', conditions: [], actions: [action] }]);
    await callTool(project, 'add_or_edit_variable', { ...ofScene, value: 'full' });
    expect(JSON.stringify(getLevel().getEvents().save())).toContain('SetStringVariable');
  });

  // A variable of the same name in two scenes is two variables. "Level" is the first to declare
  // "Life", so nothing is said; "Menu" is the second and gets the hint. A later global "Life" is
  // reported as hidden by both scenes until they drop theirs.
  it('that scenes declare for themselves are pointed out to who may mean a shared one', async () => {
    const declareIn = (scene_name: string) =>
      callTool(project, 'generate_events', {
        scope: { type: 'scene', scene_name },
        extension_names_list: '',
        event_batches: [{ event_script: 'always:\n  SetNumberVariable(Life, =, 3)' }],
      });
    expect((await declareIn('Level')).message).not.toContain('not shared');
    expect((await declareIn('Menu')).message).toContain('not shared with the Life of scene "Level"');
    const { message } = await callTool(project, 'add_or_edit_variable', {
      variable_scope: 'global',
      ...life,
    });
    expect(message).toContain('until it is deleted: "Level", "Menu"');
  });

  it('of an instance are declared on its object too, and keep the parts that they inherit', async () => {
    await callTool(project, 'add_or_edit_variable', { ...ofInstance, ...life });
    // Declared on the object with the neutral value 0, not with 3: otherwise the change meant for
    // one instance would alter the other instances as well.
    expect(read('Life')).toEqual(['3', '0']);

    const stats = { variable_name_or_path: 'Stats', value: '{"Life": 10, "Gifts": [1, 2]}' };
    await callTool(project, 'add_or_edit_variable', { ...ofObject, ...stats });
    // Changing one nested part gives the instance the whole structure, with the other parts taken
    // from the object: `Gifts` becomes [1, 5] and `Life` stays 10, while the object keeps [1, 2].
    const gift = { variable_name_or_path: 'Stats.Gifts[1]', value: '5' };
    await callTool(project, 'add_or_edit_variable', { ...ofInstance, ...gift });
    expect(read('Stats')).toEqual(['{"Life":10,"Gifts":[1,5]}', '{"Life":10,"Gifts":[1,2]}']);
  });

  // The instance has its own `Life` of 99 when the object gets a new structure. `Life` keeps 99,
  // `Speed` keeps its 5 but turns into the text "5" to match the new type, and `Rank` disappears
  // because the new structure lacks it.
  it('of an object leave its instances the parts that a new structure keeps, by their new types', async () => {
    const setStats = (value: string) =>
      callTool(project, 'add_or_edit_variable', { ...ofObject, variable_name_or_path: 'Stats', value });
    await setStats('{"Life": 10, "Speed": 5, "Rank": 1}');
    await callTool(project, 'add_or_edit_variable', {
      ...{ ...ofInstance, variable_name_or_path: 'Stats.Life' },
      value: '99',
    });
    // As the panels and dialogs do.
    getLevel().getObjects().getObject('Bat').getVariables().ensurePersistentUuids();
    await setStats('{"Speed": "fast", "Life": 20}');
    expect(read('Stats')).toEqual(['{"Life":99,"Speed":"5"}', '{"Speed":"fast","Life":20}']);
  });

  // The instance is given by its full id here. Scene variables can't be reached through an
  // external layout, and the refusal names the scope to use instead.
  it('of instances are set in external layouts too', async () => {
    const layout = project.insertNewExternalLayout('Cave', 0);
    layout.setAssociatedLayout('Level');
    const bat = layout.getInitialInstances().insertNewInitialInstance();
    bat.setObjectName('Bat');
    const args = { scope: caveScope, ...life, instance_id: bat.getPersistentUuid() };
    await callTool(project, 'add_or_edit_variable', { ...args, variable_scope: 'instance' });
    expect(getVariableJsonValue(bat.getVariables().get('Life'))).toBe('3');
    const scene = 'use scope { type: "scene", scene_name: "Level" }';
    await expectRefusal(project, 'add_or_edit_variable', { ...args, variable_scope: 'scene' }, scene);
  });

  // Deleting a variable of an object must also clear the values its instances hold, or they would
  // keep a variable that nothing declares. For a global object the scope is the project, yet the
  // instances to clean up are inside a scene.
  it.each(['scene', 'global'])('of a %s object take the values of its instances with them', async (place) => {
    const bat = { scope, object_name: 'Bat' };
    await callTool(project, 'create_or_replace_object', { ...bat, target_object_scope: place });
    await callTool(project, 'add_or_edit_variable', {
      ...{ scope, variable_scope: 'instance', instance_id: 'bat' },
      ...life,
    });
    await callTool(project, 'add_or_edit_variable', {
      ...{ ...bat, scope: place === 'scene' ? scope : { type: 'project' }, variable_scope: 'object' },
      variables: [{ variable_name_or_path: 'Life', delete_this_variable: true }],
    });
    expect(getLevel().getInitialInstances().instances[0]?.getVariables().count()).toBe(0);
  });

  // The cases are laid over a valid call that sets "Life" in the scene, so each one spoils a
  // single aspect. The 25 deletions of a missing variable give 25 warnings, of which 20 are listed
  // and the other 5 are summed up in one line.
  it.each<[object, string]>([
    [{ variable_name_or_path: 'a[999999999]' }, 'out of range'],
    [{ value: 'many', variable_type: 'number' }, 'not a valid number'],
    [{ value: ['a'] }, 'pass a value of type string'],
    [
      { variables: Array(25).fill({ variable_name_or_path: 'A', delete_this_variable: true }) },
      'and 5 more warnings',
    ],
    [{ variable_scope: 'object', object_name: 'Cat' }, 'not in scene "Level"'],
    [{ variable_scope: 'instance', instance_id: 'bat', object_name: 'Rat' }, 'instance of "Bat"'],
  ])('refuse %#: %s', (args, text) =>
    expectRefusal(
      project,
      'add_or_edit_variable',
      { scope, variable_scope: 'scene', ...life, ...args },
      text,
    ),
  );
});
