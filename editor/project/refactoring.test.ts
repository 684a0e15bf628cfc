/*
 * Checks that a change of a name reaches what refers to it, and nothing that merely has the same
 * name: events, instances, external layouts, variants and easings. Most tests put the same name in
 * several scenes or variants, rename it in one, and then look in the serialized data for the new
 * name. The rest cover behaviors shared by objects, merged variables and the validation of
 * easings. The project and its two scenes are made anew before each test.
 */
import { createCoreLibrary } from '@core/initialize';
import type { EventsBasedObjectVariant, Layout, Project } from '@core/library';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { beforeAll, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import type { EditPlace } from './edits/EditTarget';
import { subscribeToEdits } from './edits/edit';
import { renameItem } from './items/itemEdits';
import { insertLayer, renameLayerEffect } from './layerEdits';
import {
  createNamedEasing,
  deleteNamedEasing,
  getNamedEasingNames,
  mergeNameLists,
  unquoteEasingValue,
  updateNamedEasing,
  validateEasingValue,
  validateNamedEasingName,
} from './namedEasings';
import {
  addBehaviorToObject,
  listBehaviorNamesCommonToObjects,
  listBehaviorTypes,
  listBehaviorTypesCommonToObjects,
} from './objects/behaviors';
import { followObjectVariables } from './objects/followObjectVariables';
import { renameObjectOrGroup } from './objects/objectEdits';
import { getInstancesWithAnimation, renameObjectAnimation } from './objects/objectRenaming';
import { makeDisposableAccessor } from './scope/ExtensionScopeContainers';
import { serializeToJSON, unserializeFromJSObject } from './serialization/serialization';
import { mergeVariablesContainers } from './variables';

/**
 * Tests change these freely, since both are replaced before the next one. Code that runs while
 * tests are being collected can't read them yet.
 */
let project: Project;
let layouts: Layout[];

beforeAll(() => {
  globalThis.vn = createCoreLibrary();
  // The tests use objects, behaviors and actions of the built-in extensions, which have to be
  // registered before a project uses them.
  vn.initializePlatforms();
});
beforeEach(() => {
  project = vn.ProjectHelper.createNewVNRTProject();
  layouts = ['First', 'Second'].map((name, index) => project.insertNewLayout(name, index));
});

/** Adds one event with one action to a scene or a function. */
function setAction(sheet: Pick<Layout, 'getEvents'>, type: string, ...parameters: string[]): void {
  // This is the serialized form of an action, so tests can give its type and parameters as plain
  // strings.
  const actions = [{ type: { value: type }, parameters }];
  const events = [{ type: 'BuiltinCommonInstructions::Standard', actions }];
  unserializeFromJSObject(sheet.getEvents(), events, 'unserializeFrom', project);
}
/**
 * Tests search this text for a new name, so that name must not occur in the events beforehand.
 */
const eventsOf = (sheet: Pick<Layout, 'getEvents'>): string => serializeToJSON(sheet.getEvents());

/** A custom object with the variants "Dark" and "Light" besides the default one. */
function insertNest() {
  const eventsFunctionsExtension = project.insertNewEventsFunctionsExtension('Farm', 0);
  const eventsBasedObject = eventsFunctionsExtension.getEventsBasedObjects().insertNew('Nest', 0);
  // The variables follow the order of the names, wherever the variants end up in their container.
  const [dark, light] = ['Dark', 'Light'].map((name) =>
    eventsBasedObject.getVariants().insertNewVariant(name, 0),
  );
  // A place without a variant means the default one. Tests add `eventsBasedObjectVariant` to edit
  // another.
  const place = { project, eventsFunctionsExtension, eventsBasedObject };
  return { place, variants: [eventsBasedObject.getDefaultVariant(), dark!, light!] as const };
}

describe('A renamed animation', () => {
  // Both scenes get the same action on "Player", whichever container owns the object, so only the
  // scope of the rename decides which events change.
  const insertSprite = (container: ReturnType<Project['getObjects']>) => {
    const object = container.insertNewObject(project, 'Sprite', 'Player', 0);
    for (const layout of layouts)
      setAction(
        layout,
        'AnimatableCapability::AnimatableBehavior::SetName',
        'Player',
        'Animation',
        '=',
        '"Run"',
      );
    return object;
  };

  it('of a global object follows into every scene but those with an object of that name', () => {
    // This object hides the global one in the second scene, where the action therefore means
    // another "Player".
    layouts[1]!.getObjects().insertNewObject(project, 'Sprite', 'Player', 0);
    const object = insertSprite(project.getObjects());
    // The layout given is the second scene, yet the first one changes: for a global object, the
    // scenes come from the project and not from the context.
    renameObjectAnimation({ project, object, layout: layouts[1] }, 'Run', 'Sprint');
    expect(layouts.map((layout) => eventsOf(layout).includes('Sprint'))).toEqual([true, false]);
  });

  it("of a scene's object follows there", () => {
    const object = insertSprite(layouts[1]!.getObjects());
    renameObjectAnimation({ project, object, layout: layouts[1] }, 'Run', 'Sprint');
    expect(layouts.map((layout) => eventsOf(layout).includes('Sprint'))).toEqual([false, true]);
  });
});

it('a renamed variable of an object follows in its own instances, and from the default variant in the others', () => {
  const { place, variants } = insertNest();
  const [first, second] = layouts as [Layout, Layout];
  // All five have an instance of "Hero" with its own "HP", so each could be renamed by mistake.
  const holders = [first, second, ...variants];
  for (const holder of holders) {
    const instance = holder.getInitialInstances().insertNewInitialInstance();
    instance.setObjectName('Hero');
    instance.getVariables().insertNew('HP', 0);
  }
  // The second scene is left out on purpose: it has no "Hero" of its own, so its instance belongs
  // to the global object.
  const owners = [project, first, ...variants];
  for (const owner of owners)
    owner.getObjects().insertNewObject(project, 'Sprite', 'Hero', 0).getVariables().insertNew('HP', 0);

  // Renames the variable in one owner, lets the rest follow, and returns the names of the holders
  // where the new name turns up in objects or instances. Each call needs a new name that was not
  // used before, because the earlier renames stay.
  const findRenamed = (where: EditPlace, owner: (typeof owners)[number], newName: string) => {
    const hero = owner.getObjects().getObject('Hero');
    // The identifiers must exist before the old state is saved, so that the variable has the same
    // one before and after its rename.
    hero.getVariables().ensurePersistentUuids();
    const old = new vn.SerializerElement();
    hero.getVariables().serializeTo(old);
    hero.getVariables().rename('HP', newName);
    followObjectVariables(where, hero, old);
    const isRenamed = (holder: (typeof holders)[number]) =>
      [holder.getObjects(), holder.getInitialInstances()].some((list) =>
        serializeToJSON(list).includes(newName),
      );
    return holders.filter(isRenamed).map((holder) => holder.getName());
  };
  const [defaultVariant, dark] = variants;
  const scene = { project, layout: first };
  // The project itself is not among the holders, so only the scene that uses the global object is
  // reported.
  expect(findRenamed(scene, project, 'Global')).toEqual(['Second']);
  expect(findRenamed(scene, first, 'Local')).toEqual(['First']);
  expect(findRenamed({ ...place, eventsBasedObjectVariant: dark }, dark, 'Shade')).toEqual(['Dark']);
  // "Dark" already has "Shade" in place of "HP", so nothing there follows. The default variant,
  // whose name is empty, and "Light" still had "HP".
  expect(findRenamed(place, defaultVariant, 'Life')).toEqual(['', 'Light']);
});

it('a child gets no name that its custom object, or another object, has in the events', () => {
  const { place, variants } = insertNest();
  const { accessor, dispose } = makeDisposableAccessor(place);
  // Registered right away, so the accessor is disposed of even when an expectation fails.
  onTestFinished(dispose);
  const egg = variants[0].getObjects().insertNewObject(project, 'Sprite', 'Egg', 0);
  const hatch = place.eventsBasedObject.getEventsFunctions().insertNewEventsFunction('Hatch', 0);
  // A parameter of type "objectList" is an object in the function's events, so its name is taken.
  // The number "Warmth" is not an object, and the child may share its name.
  hatch.getParameters().insertNewParameter('Bird', 0).setType('objectList');
  hatch.getParameters().insertNewParameter('Warmth', 1).setType('number');
  // The same child is renamed three times, and its name is read after each.
  const names = ['Object', 'Bird', 'Warmth'].map((name) => {
    renameObjectOrGroup(place, accessor, egg, name);
    return egg.getName();
  });
  expect(names).toEqual(['Object2', 'Bird2', 'Warmth']);
});

it("events follow an effect that is renamed in the default variant's layer, not in another's", () => {
  const { place, variants } = insertNest();
  const eventsFunction = place.eventsBasedObject.getEventsFunctions().insertNewEventsFunction('Blink', 0);
  setAction(eventsFunction, 'EnableLayerEffect', '', '"Front"', '"Blur"', 'yes');
  const rename = (variant: EventsBasedObjectVariant) => {
    const layer = insertLayer(variant.getLayers(), 'Front');
    renameLayerEffect({ ...place, eventsBasedObjectVariant: variant }, layer, 'Blur', 'Glow');
    return eventsOf(eventsFunction).includes('Glow');
  };
  const [defaultVariant, dark] = variants;
  // The order matters: the default variant's rename changes the events, after which "Glow" would
  // be found for "Dark" too.
  expect([rename(dark), rename(defaultVariant)]).toEqual([false, true]);
});

it('instances with animations are found in scenes and in the external layouts that go with them', () => {
  // One belongs to no scene, and one to each of the two scenes.
  const externalLayouts = ['', 'First', 'Second'].map((scene, index) => {
    const externalLayout = project.insertNewExternalLayout(`Part of ${scene}`, index);
    externalLayout.setAssociatedLayout(scene);
    return externalLayout;
  });
  // Puts one instance in each of the five holders. Indexes 0 and 1 are the scenes, and 2 to 4 the
  // external layouts.
  const place = (name: string) =>
    [...layouts, ...externalLayouts].map((holder) => {
      const instance = holder.getInitialInstances().insertNewInitialInstance();
      instance.setObjectName(name);
      return instance;
    });
  const [first] = layouts;
  const global = project.getObjects().insertNewObject(project, 'Sprite', 'Coin', 0);
  const coins = place('Coin');
  // No scene has a "Coin" of its own, so all five instances count, also the one in the external
  // layout without a scene.
  expect(getInstancesWithAnimation({ project, object: global, layout: first })).toEqual(coins);

  const local = first!.getObjects().insertNewObject(project, 'Sprite', 'Door', 0);
  const doors = place('Door');
  // For an object of the first scene, only that scene and its external layout count. The external
  // layout without a scene, at index 2, is left out.
  expect(getInstancesWithAnimation({ project, object: local, layout: first })).toEqual([doors[0], doors[3]]);

  const text = first!.getObjects().insertNewObject(project, 'TextObject::Text', 'Title', 0);
  place('Title');
  // The instances exist, but a text has no animation property, so none are returned.
  expect(getInstancesWithAnimation({ project, object: text, layout: first })).toEqual([]);
});

it('a renamed scene stays the first one, and events find it', () => {
  project.setFirstLayout('First');
  setAction(layouts[1]!, 'Scene', '', '"First"', '');
  renameItem(project, { kind: 'scene', name: 'First' }, 'Menu');
  expect([project.getFirstLayout(), layouts[0]!.getName()]).toEqual(['Menu', 'Menu']);
  // The parameter is a quoted string within JSON, so its quotes are escaped there.
  expect(eventsOf(layouts[1]!)).toContain('\\"Menu\\"');
});

describe('Behaviors', () => {
  it('get a free name, and a second one of a type only when the user wants it', () => {
    const object = project.getObjects().insertNewObject(project, 'Sprite', 'Player', 0);
    const type = 'DestroyOutsideBehavior::DestroyOutside';
    // The user refuses the first time and agrees from then on.
    const ask = vi.spyOn(EditorWindow, 'showConfirmDialog').mockReturnValueOnce(false).mockReturnValue(true);
    const add = (silentIfPresent = false) =>
      addBehaviorToObject(project, object, type, 'DestroyOutside', silentIfPresent);
    // The first call adds without a question, as the type is new to the object. The second finds
    // it present and gives up silently. The third asks and is refused, and the fourth asks and
    // adds, which makes two dialogs.
    expect([add(), add(true), add(), add()]).toEqual([true, false, false, true]);
    expect(ask).toHaveBeenCalledTimes(2);
    expect(object.hasBehaviorNamed('DestroyOutside2')).toBe(true);
    expect(listBehaviorTypes(object).filter((each) => each === type)).toHaveLength(2);
  });

  it('are common to objects when all of them have them', () => {
    const objects = ['A', 'B'].map((name) =>
      project.getObjects().insertNewObject(project, 'Sprite', name, 0),
    );
    const add = (index: number, name: string) =>
      addBehaviorToObject(project, objects[index]!, 'DestroyOutsideBehavior::DestroyOutside', name, true);
    add(0, 'Shared');
    expect(listBehaviorNamesCommonToObjects(objects)).toEqual([]);
    add(1, 'Shared');
    expect(listBehaviorNamesCommonToObjects(objects)).toEqual(['Shared']);
    // Objects of the same type have the same capabilities.
    expect(listBehaviorTypesCommonToObjects(objects).length).toBeGreaterThan(1);
    // With no objects the answer is an empty list, not every behavior.
    expect(listBehaviorNamesCommonToObjects([])).toEqual([]);
  });
});

it("a group's variables are merged into a container that the caller owns", () => {
  const objects = layouts[0]!.getObjects();
  for (const name of ['A', 'B']) {
    const variables = objects.insertNewObject(project, 'Sprite', name, 0).getVariables();
    variables.insertNew('Health', 0).setValue(3);
    // "OnlyA" and "OnlyB" are each missing from one object, so the merged container has just
    // "Health", with the value that both share.
    variables.insertNew(`Only${name}`, 1);
  }
  const group = objects.getObjectGroups().insertNew('All', 0);
  group.addObject('A');
  group.addObject('B');
  const list = vn.ProjectScopedContainers.makeNewProjectScopedContainersForProjectAndLayout(
    project,
    layouts[0]!,
  ).getObjectsContainersList();
  const merged = mergeVariablesContainers(list, group);
  expect([merged.count(), merged.getNameAt(0), merged.get('Health').getValue()]).toEqual([1, 'Health', 3]);
  // The container was made for the caller, who has to free it once it has been read.
  merged.delete();
});

describe('Named easings', () => {
  const onChange = vi.fn();
  const onEdit = vi.fn();
  beforeEach(() => {
    vi.clearAllMocks();
    // Vitest runs a function returned from `beforeEach` after the test, so a subscription doesn't
    // go on counting the edits of later tests.
    return subscribeToEdits(onEdit);
  });

  const makeAccessor = () => ({
    get: () => vn.ProjectScopedContainers.makeNewProjectScopedContainersForProject(project),
    getScope: () => ({ project }),
  });
  // A function, because the project doesn't exist yet when the tests are declared, and is another
  // one in each test.
  const common = () => ({
    projectScopedContainersAccessor: makeAccessor(),
    onChange,
  });

  it('are created, renamed with their uses, and deleted', () => {
    createNamedEasing({ ...common(), name: 'Bounce2', points: [0.1, 0, 1, 1] });
    // The callback gets an expression, so the name comes with its quotes.
    expect(onChange).toHaveBeenLastCalledWith('"Bounce2"');
    updateNamedEasing({
      ...common(),
      oldName: 'Bounce2',
      newName: 'Jump',
      points: [0.2, 0, 1, 1],
      currentValue: '"Bounce2"',
    });
    expect(onChange).toHaveBeenLastCalledWith('"Jump"');
    expect(project.getNamedEasings().getNamedEasing('Jump').getX1()).toBe(0.2);
    // Creating and updating are one edit each.
    expect(onEdit).toHaveBeenCalledTimes(2);

    // An unknown old name changes nothing and reports no edit, and neither does deleting one. The
    // count therefore stays at two.
    updateNamedEasing({
      ...common(),
      oldName: 'Gone',
      newName: 'Jump',
      points: [0, 0, 0, 0],
      currentValue: '',
    });
    deleteNamedEasing({ ...common(), name: 'Gone' });
    expect(onEdit).toHaveBeenCalledTimes(2);
    deleteNamedEasing({ ...common(), name: 'Jump' });
    expect(getNamedEasingNames(project.getNamedEasings())).toEqual([]);
  });

  it.each([
    [' Bounce2 ', null],
    ['', 'The name cannot be empty.'],
    ['easeInQuad', 'This name is already used by a built-in easing.'],
    ['cubic-bezier(0, 0, 1, 1)', 'A named easing cannot be a cubic-bezier(...) value.'],
    ['2Bounce', 'The name can only contain letters, digits and underscores, and cannot start with a digit.'],
    ['Taken', 'A named easing with this name already exists.'],
    ['Mine', null],
  ])('the name "%s" is validated: %s', (name, message) => {
    // "Mine" is in the list but is the easing's own name, which it may keep. Spaces around a name
    // are no error.
    const error = validateNamedEasingName(name, { existingNames: ['Taken', 'Mine'], ignoredName: 'Mine' });
    expect(error?.id ?? null).toBe(message);
  });

  it.each([
    ['"linear"', null],
    ['"cubic-bezier(0, 0, 1, 1)"', null],
    ['"Jump"', null],
    ['"Gone"', 'This named easing is not defined in this scope.'],
    ['Variable', null],
  ])('the value %s is validated: %s', (value, message) => {
    // Only a quoted text can be checked for a known name. "Variable" has no quotes, so it passes
    // as an expression.
    expect(validateEasingValue(value, ['Jump'])?.id ?? null).toBe(message);
  });

  it('are quoted, and come first in lists', () => {
    // Null means that the value is not one plain quoted text: a lone quote, missing quotes, or a
    // quote inside. Two quotes alone are valid and give an empty name.
    expect(['""', '"a"', '"', 'a', '"a"b"'].map(unquoteEasingValue)).toEqual(['', 'a', null, null, null]);
    // Names of the second list go first, and "linear", which both have, is kept once.
    expect(mergeNameLists(['linear', 'easeInQuad'], ['myCurve', 'linear'])).toEqual([
      'myCurve',
      'linear',
      'easeInQuad',
    ]);
  });
});
