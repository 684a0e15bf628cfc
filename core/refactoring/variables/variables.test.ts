/*
 * Checks that events, objects, placed instances and variants follow when variables are renamed,
 * moved, cast, added or removed, and that undoing a group's change gives its objects their own
 * values back. Tests pass their changes through `edit`, which takes a snapshot of a container,
 * changes it and compares the two; the resulting changeset then goes to a refactoring call. For
 * groups, `editGroup` works on one merged container and writes its changes to the objects and
 * instances. Undo has no call of its own: it is another change, which loads the earlier snapshot
 * into the merged container.
 */
import { expect, test } from 'vitest';
import type { Variable } from '../../model/variables/Variable';
import type { VariablesContainer } from '../../model/variables/VariablesContainer';
import type { Layout } from '../../project/Layout';
import type { Project } from '../../project/Project';
import { ObjectsContainersList } from '../../scopes/ObjectsContainersList';
import type { Json } from '../../serialization/json';
import { SerializerElement } from '../../serialization/SerializerElement';
import { addActions, instructionsIn } from '../../testing/actions';
import { buildProjectWithUses } from '../../testing/richUses';
import { ObjectRefactorer, WholeProjectRefactorer } from '..';

/** Changes variables as their dialog does, and returns the changeset. */
function edit(container: VariablesContainer, change: () => void) {
  // The ids must be there before the snapshot, so that a variable can be recognised afterwards
  // whatever its name is. Without them, two swapped names would look like two changed values.
  container.ensurePersistentUuids();
  const original = new SerializerElement();
  container.serializeTo(original);
  change();
  // Variables that `change` added have no id yet, and get theirs before the comparison.
  container.ensurePersistentUuids();
  const changeset = WholeProjectRefactorer.computeChangesetForVariablesContainer(original, container);
  return { changeset, original };
}

/** `{ Hunger: 5, Bag: { Keys: 1 } }`. */
const valuesOf = (variables: readonly Variable[]): Json =>
  Object.fromEntries(
    variables.map(({ name, value, children }) => [name, children.length > 0 ? valuesOf(children) : value]),
  );

/**
 * The scene's events are emptied, so that the instructions a test reads back are only those it
 * added itself.
 */
function build() {
  const project = buildProjectWithUses();
  const shore = project.getLayout('Shore');
  const [gull, crab] = ['Gull', 'Crab'].map((name) => shore.objects.getObject(name));
  if (!gull || !crab) throw new Error('The fixture lacks them.');
  shore.events.clear();
  return { project, shore, gull, crab };
}

/** The variables that the objects of the group "Animals" share, and the function that changes them. */
function editGroup(project: Project, { objects, instances }: Layout) {
  const group = objects.groups.get('Animals');
  const list = ObjectsContainersList.makeNewObjectsContainersListForContainers(project.objects, objects);
  const merged = ObjectRefactorer.mergeVariableContainers(list, group);
  // All calls work on the same `merged` container, so that changes build on each other. The
  // returned snapshot shows it as it was before `apply`, which is what a test loads again to undo
  // that step.
  const change = (apply: () => void) => {
    const { changeset, original } = edit(merged, apply);
    WholeProjectRefactorer.applyRefactoringForGroupVariablesContainer(
      project,
      project.objects,
      objects,
      instances,
      merged,
      group,
      changeset,
      original,
    );
    return original;
  };
  return { merged, change };
}

test('two variables that swap their names also do in events, and in long lists', () => {
  const { project, shore } = build();
  const { variables } = shore;
  for (let index = 0; index < 20; index++) variables.insertNew(`Other${index}`, 0);
  variables.insertNew('Rain', 0).setValue(1);
  // Enough to build the index of names.
  const actions = (text: string) => Array.from({ length: 20 }, () => text);
  addActions(shore.events, actions('SetNumberVariable Wind|=|Rain - Wind'));
  // The changeset compares only the start and the end, so the detour over "Storm" leaves no trace:
  // Wind became Rain, and Rain became Wind.
  const { changeset, original } = edit(variables, () => {
    variables.rename('Wind', 'Storm');
    variables.rename('Rain', 'Wind');
    variables.rename('Storm', 'Rain');
  });
  WholeProjectRefactorer.applyRefactoringForVariablesContainer(project, variables, changeset, original);
  // Both names must be replaced in one pass. One after the other, `Rain - Wind` would become `Rain
  // - Rain` and then `Wind - Wind`.
  expect(instructionsIn(project, shore.events)).toEqual(actions('SetNumberVariable Rain|=|Wind - Rain'));
  // The value moves with the variable: the 1 was set on what was then called Rain.
  expect(variables.get('Wind').value).toBe(1);
});

test('events know a child by its last name: in brackets if it has other characters, and also while it has none', () => {
  const { project, shore } = build();
  const { variables } = project;
  variables.get('Settings').getChild('Music').setValue(1);
  addActions(shore.events, [
    'SetNumberVariable Settings.Music|=|Settings . Music + 1',
    'RemoveChildFromVariable Settings|"Music"',
  ]);
  // Only the first call passes "Settings", and so renames parent and child in one changeset. Later
  // calls find the variable under "Options" and leave that name as it is.
  const change = (apply: (variable: Variable) => void, name = 'Options') => {
    const { changeset, original } = edit(variables, () => {
      apply(variables.get(name));
      variables.rename(name, 'Options');
    });
    WholeProjectRefactorer.applyRefactoringForVariablesContainer(project, variables, changeset, original);
    return instructionsIn(project, shore.events);
  };
  // After a dot, `Max-2` would read as a subtraction, hence the brackets. The space before the
  // former dot stays, as does the quoting in the action that takes the child's name as text.
  expect(change((settings) => settings.renameChild('Music', 'Max-2'), 'Settings')).toEqual([
    'SetNumberVariable Options["Max-2"]|=|Options ["Max-2"] + 1',
    'RemoveChildFromVariable Options|"Max-2"',
  ]);
  const actions = [
    'SetNumberVariable Options["Sound"]|=|Options ["Sound"] + 1',
    'RemoveChildFromVariable Options|"Sound"',
  ];
  // "Sound" could follow a dot, but an access that already has brackets keeps them.
  expect(change((options) => options.renameChild('Max-2', 'Sound'))).toEqual(actions);
  // Elements of an array have no names that events could follow, so these keep the last one they
  // knew.
  expect(change((options) => options.castTo('array'))).toEqual(actions);
});

test('what the elements of an array have is renamed in events and in instances', () => {
  const { project, shore, gull } = build();
  const { variables } = gull;
  const placed = shore.instances.insertNewInitialInstance();
  placed.setObjectName('Gull');
  // The object and its placed instance get the same nested shape, as the instance has variables of
  // its own that must follow the object's.
  for (const container of [variables, placed.getVariables()]) {
    const chick = container.insertNew('Chicks', 0).pushNew();
    chick.getChild('Wings').pushNew().getChild('Span').setValue(3);
  }
  // `Wings[1]` doesn't exist, as only one element was added. The names below it are still to be
  // renamed, whatever the index.
  addActions(shore.events, ['SetX Gull|=|Gull.Chicks[0].Wings[1].Span']);
  const { changeset, original } = edit(variables, () => {
    const chick = variables.get('Chicks').getAtIndex(0);
    // The inner child goes first, because it is reached through "Wings", a name that the next line
    // takes away.
    chick.getChild('Wings').getAtIndex(0).renameChild('Span', 'Width');
    chick.renameChild('Wings', 'Sides');
  });
  WholeProjectRefactorer.applyRefactoringForObjectVariablesContainer(
    project,
    variables,
    shore.instances,
    'Gull',
    changeset,
    original,
  );
  expect(instructionsIn(project, shore.events)).toEqual(['SetX Gull|=|Gull.Chicks[0].Sides[1].Width']);
  const inPlaced = placed.getVariables().get('Chicks').getAtIndex(0);
  expect(valuesOf(inPlaced.children)).toEqual({ Sides: { '': { Width: 3 } } });
});

test('a variable that becomes a string is changed by the string actions, until it is a number again', () => {
  const { project, shore } = build();
  const { variables } = shore;
  const actions = ['SetNumberVariable Wind|=|1', 'SetNumberVariable Wind|-|1', 'SetNumberVariable Score|=|1'];
  addActions(shore.events, actions);
  const castTo = (type: 'number' | 'string') => {
    const { changeset, original } = edit(variables, () => variables.get('Wind').castTo(type));
    WholeProjectRefactorer.applyRefactoringForVariablesContainer(project, variables, changeset, original);
    return instructionsIn(project, shore.events);
  };
  // Subtraction has no counterpart for strings, so that operator becomes empty. Score wasn't cast,
  // and its action stays.
  expect(castTo('string')).toEqual([
    'SetStringVariable Wind|=|1',
    'SetStringVariable Wind||1',
    'SetNumberVariable Score|=|1',
  ]);
  // The minus sign is back, although the string action no longer showed it: the cast must not lose
  // what it can't express.
  expect(castTo('number')).toEqual(actions);
});

test('variables of a group are merged, changed in one place, and handed back to its objects', () => {
  const { project, shore, gull, crab } = build();
  gull.variables.insertNew('Mood', 1).setString('Calm');
  crab.variables.insertNew('Mood', 1).setString('Calm');
  gull.variables.insertNew('Wings', 2).setValue(2);
  addActions(shore.events, ['SetNumberObjectVariable Animals|Hunger|=|Gull.Hunger + Animals.Hunger']);

  const { merged, change } = editGroup(project, shore);
  // Wings is left out because only one of the objects has it. Hunger is mixed, with 5 in one and 2
  // in the other, while Mood is the same in both.
  expect(merged.variables.map(({ name, isMixed }) => [name, isMixed])).toEqual([
    ['Hunger', true],
    ['Mood', false],
  ]);

  change(() => {
    merged.rename('Hunger', 'Appetite');
    merged.get('Mood').setString('Wild');
    merged.insertNew('Age', 2).setValue(1);
  });
  // Hunger was only renamed, so the objects keep their 5 and 2 under the new name. Mood was given
  // a value and gets it in both, and Wings, unknown to the merged container, is left alone.
  expect(valuesOf(gull.variables.variables)).toEqual({ Appetite: 5, Mood: 'Wild', Wings: 2, Age: 1 });
  expect(valuesOf(crab.variables.variables)).toEqual({ Appetite: 2, Mood: 'Wild', Age: 1 });
  expect(instructionsIn(project, shore.events)).toEqual([
    'SetNumberObjectVariable Animals|Appetite|=|Gull.Appetite + Animals.Appetite',
  ]);
  const ofInstances = shore.instances.instances.map(({ variables }) => valuesOf(variables.variables));
  // Instances follow the rename where they have a value of their own, here 9, but aren't given the
  // new variable or the new Mood.
  expect(ofInstances).toEqual([{}, { Appetite: 9 }]);
  change(() => merged.insert('Copy', merged.get('Appetite'), 0));
  // Being mixed describes several objects together, so the mark must not end up in the variable of
  // a single one.
  expect(gull.variables.get('Copy').isMixed).toBe(false);
});

test('objects and instances get their own values back when a change of their group is undone', () => {
  const { project, shore, gull, crab } = build();
  const { merged, change } = editGroup(project, shore);
  const read = () =>
    [gull, crab, ...shore.instances.instances].map(({ variables }) => valuesOf(variables.variables));
  const initial = read();
  for (const apply of [
    () => merged.get('Hunger').setValue(1),
    () => merged.get('Hunger').castTo('boolean'),
    () => merged.remove('Hunger'),
  ]) {
    const original = change(apply);
    // Without this, a change that did nothing would make the check of the undo below pass.
    expect(read()).not.toEqual(initial);
    change(() => merged.unserializeFrom(original));
    // The snapshot can't hold both 5 and 2 for a mixed variable, so this shows that the objects'
    // own values are recovered from elsewhere.
    expect(read()).toEqual(initial);
  }
  // Between the change and its undo, the object is edited directly. A new Wings doesn't prevent
  // Hunger from returning from 1 to 5, but a Hunger that was itself set to 7 since then stays 7.
  for (const [name, expected] of [
    ['Wings', 5],
    ['Hunger', 7],
  ] as const) {
    const original = change(() => merged.get('Hunger').setValue(1));
    (gull.variables.find(name) ?? gull.variables.insertNew(name, 0)).setValue(7);
    change(() => merged.unserializeFrom(original));
    expect(gull.variables.get('Hunger').value, `after another change of ${name}`).toBe(expected);
  }
});

test('variables of a group that move to another structure keep what each object has in them', () => {
  const { project, shore, gull, crab } = build();
  for (const [index, { variables }] of [gull, crab].entries()) {
    variables.insertNew('Bag', 1).getChild('Keys').setValue(index);
    variables.insertNew('Nest', 2).getChild('Size').setValue(3);
  }
  gull.variables.get('Bag').getChild('Coins').setValue(7);
  const { merged, change } = editGroup(project, shore);
  const read = () => [gull, crab].map(({ variables }) => valuesOf(variables.variables));
  const initial = read();
  // Hunger moves twice in one changeset: into Bag, then with Bag into Nest, where Bag is called
  // Sack. Each is inserted in its new place before the old one is removed.
  const original = change(() => {
    merged.get('Bag').insertChild('Hunger', merged.get('Hunger'));
    merged.remove('Hunger');
    merged.get('Nest').insertChild('Sack', merged.get('Bag'));
    merged.remove('Bag');
  });
  // The mixed Hunger and Keys keep their values per object, and Coins, which only one of them has,
  // moves along.
  expect(read()).toEqual([
    { Nest: { Size: 3, Sack: { Keys: 0, Coins: 7, Hunger: 5 } } },
    { Nest: { Size: 3, Sack: { Keys: 1, Hunger: 2 } } },
  ]);
  change(() => merged.unserializeFrom(original));
  expect(read()).toEqual(initial);
});

test("a new order of a group's variables is that of its objects, too", () => {
  const { project, shore, gull, crab } = build();
  for (const { variables } of [gull, crab])
    for (const name of ['Age', 'Mood']) variables.insertNew(name, variables.count());
  crab.variables.insertNew('Claws', 1);
  const { merged, change } = editGroup(project, shore);
  // The merged order goes from Hunger, Age, Mood to Mood, Hunger, Age, and then Size comes second.
  change(() => {
    merged.move(2, 0);
    merged.insertNew('Size', 1);
  });
  const names = [merged, gull.variables, crab.variables].map((each) =>
    each.variables.map(({ name }) => name),
  );
  // Claws isn't in the merged container, and keeps its second place while the shared variables are
  // ordered around it.
  expect(names).toEqual([
    ['Mood', 'Size', 'Hunger', 'Age'],
    ['Mood', 'Size', 'Hunger', 'Age'],
    ['Mood', 'Claws', 'Size', 'Hunger', 'Age'],
  ]);
});

test('variables of a group that get another type keep the values that differ', () => {
  const { project, shore, gull, crab } = build();
  for (const [index, { variables }] of [gull, crab].entries())
    variables.insertNew('Bag', 1).getChild('Keys').setValue(index);
  gull.variables.insertNew('Age', 2).setString('3');
  crab.variables.insertNew('Age', 2).setValue(4);
  const { merged, change } = editGroup(project, shore);
  change(() => {
    merged.get('Bag').castTo('array');
    merged.get('Age').castTo('number');
  });
  // The text "3" is converted to 3, while the other object's 4 was a number already.
  expect([gull, crab].map(({ variables }) => variables.get('Age').value)).toEqual([3, 4]);
  expect([gull, crab].map(({ variables }) => variables.get('Bag').children[0]?.save())).toMatchObject([
    { type: 'number', value: 0 },
    { type: 'number', value: 1 },
  ]);
  expect(merged.get('Bag').hasMixedValues()).toBe(true);
});

test('an object keeps its variable when the others of its group get one of that name, and when that is undone', () => {
  const { project, shore, gull, crab } = build();
  gull.variables.insertNew('Wings', 0).setValue(2);
  const action = 'SetX Gull|=|Gull.Wings';
  addActions(shore.events, [action]);
  const { merged, change } = editGroup(project, shore);
  const read = () =>
    [gull, crab].map(({ variables }) => variables.variables.map(({ name, value }) => [name, value]));
  const initial = read();
  // One object has its own Wings of 2 already. Undoing the addition must remove only the one that
  // the other object was given.
  const unchanged = change(() => merged.insertNew('Wings', 1).setValue(0));
  change(() => merged.unserializeFrom(unchanged));
  expect(read()).toEqual(initial);
  // The same clash in two steps: the name is free when the variable is added, and is taken only
  // once it is renamed.
  const originals = [
    change(() => merged.insertNew('Variable', 1).setValue(0)),
    change(() => merged.rename('Variable', 'Wings')),
  ];
  expect(read()).toEqual([
    initial[0],
    [
      ['Hunger', 2],
      ['Wings', 0],
    ],
  ]);
  // The last change is undone first, as each snapshot fits only the state that its own change left
  // behind.
  for (const original of originals.reverse()) change(() => merged.unserializeFrom(original));
  expect(read()).toEqual(initial);
  expect(instructionsIn(project, shore.events)).toEqual([action]);
});

test('variants follow how the variables of a child change, and keep their own values', () => {
  const { project } = build();
  const boat = project.getEventsFunctionsExtension('Harbor').objects.get('Boat');
  const [variables, ofVariant] = [boat.defaultVariant, ...boat.variants.variants].map(
    ({ objects }) => objects.getObject('Hull').variables,
  );
  if (!variables || !ofVariant) throw new Error('The fixture lacks them.');
  for (const container of [variables, ofVariant]) {
    container.insertNew('Load', 0).setValue(1);
    container.insertNew('Paint', 1).setString('Red');
    container.insertNew('Old', 2);
  }
  ofVariant.get('Paint').setString('Grey');
  const { changeset } = edit(variables, () => {
    variables.rename('Paint', 'Colour');
    variables.get('Colour').setString('Blue');
    variables.get('Load').setValue(7);
    variables.remove('Old');
    variables.insertNew('Crew', 2).setValue(3);
  });
  ObjectRefactorer.applyChangesToVariants(boat, 'Hull', changeset);
  // The variant takes over the new name, the removal and the added Crew with its 3. Its own values
  // stay: Load is still 1 rather than 7, and Colour is Grey rather than Blue.
  expect(valuesOf(ofVariant.variables)).toEqual({ Load: 1, Colour: 'Grey', Crew: 3 });
});

test('objects of a group give each other the variables and the behavior that they lack', () => {
  const { project, shore, gull, crab } = build();
  const group = shore.objects.groups.groups[0];
  if (!group) throw new Error('The fixture lacks it.');
  gull.variables.insertNew('Wings', 1).setValue(2);
  crab.variables.insertNew('Claws', 1).setValue(10);
  ObjectRefactorer.fillAnyVariableBetweenObjects(project.objects, shore.objects, group);
  // Each object gains what only the other had, while the Hunger that both have keeps its own
  // value.
  expect(valuesOf(gull.variables.variables)).toMatchObject({ Hunger: 5, Wings: 2, Claws: 10 });
  expect(valuesOf(crab.variables.variables)).toMatchObject({ Hunger: 2, Wings: 2, Claws: 10 });

  const drag = gull.addNewBehavior(project, 'DraggableBehavior::Draggable', 'Drag');
  drag.updateProperty('checkCollisionMask', '0');
  const give = () =>
    ObjectRefactorer.fillMissingGroupBehaviorToObject(
      project.getCurrentPlatform(),
      project.objects,
      shore.objects,
      crab,
      group,
      'Drag',
    );
  give();
  expect(crab.getBehavior('Drag').save()).toEqual(drag.save());
  crab.getBehavior('Drag').updateProperty('checkCollisionMask', '1');
  // By now the object has the behavior, with another property value, so a second call must not
  // copy over it.
  give();
  expect(crab.getBehavior('Drag').save(), 'what it has stays').not.toEqual(drag.save());
});
