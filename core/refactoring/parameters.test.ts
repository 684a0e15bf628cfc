/*
 * Runs refactorings of function parameters and of behavior or object properties on a sample
 * project, and checks what they do to events and stored values. Every test builds a project of its
 * own, because the refactorer changes it in place. Instructions are turned into texts before and
 * after a change, and the differences are compared with the expected pairs. The order of calls
 * matters: moves, removals, insertions and renames run while the function still has its old
 * parameter list, whereas type changes run once the new type is set.
 */
import { expect, test } from 'vitest';
import { EventsScope } from '../events/EventsScope';
import type { EventsBasedBehavior } from '../events/extensions/EventsBasedBehavior';
import type { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import { ObjectsContainer } from '../model/objects/ObjectsContainer';
import type { Project } from '../project/Project';
import { addActions, instructionsIn } from '../testing/actions';
import { buildProjectWithUses } from '../testing/richUses';
import { WholeProjectRefactorer } from '.';

interface Parts {
  project: Project;
  harbor: EventsFunctionsExtension;
  floating: EventsBasedBehavior;
}

function build() {
  const project = buildProjectWithUses();
  const harbor = project.getEventsFunctionsExtension('Harbor');
  const floating = harbor.behaviors.get('Floating');
  // Reads the events anew at each call, so that a list taken earlier keeps the former texts. The
  // events come from one scene, the free functions of the extension and the functions of its
  // behavior, in a fixed order that lets lists be compared by index.
  const allInstructions = () =>
    [
      project.getLayout('Shore'),
      ...harbor.eventsFunctions.functions,
      ...floating.eventsFunctions.functions,
    ].flatMap(({ events }) => instructionsIn(project, events));
  return { project, harbor, floating, allInstructions };
}

/** What has changed in a list, as pairs. */
const changesBetween = (before: string[], after: string[]) =>
  after.flatMap((text, index) => (text === before[index] ? [] : [`${before[index]} => ${text}`]));

test.each([
  {
    what: 'an action',
    // Positions here count as in the instruction, whose first value belongs to no parameter of the
    // function. So 1 and 3 become 0 and 2 in the function's own list, and Boat lands behind "Sky"
    // and "Swell".
    move: ({ project, harbor }: Parts) =>
      WholeProjectRefactorer.moveEventsFunctionParameter(project, harbor, 'Signal', 1, 3),
    changes: [
      'Harbor::Signal |Boat|"Sky"|"Swell"|"board-1"|"Menu"|image| => Harbor::Signal |"Sky"|"Swell"|Boat|"board-1"|"Menu"|image|',
      'Harbor::Signal |Boats|Where|"Roll"|Board|Place|Picture| => Harbor::Signal |Where|"Roll"|Boats|Board|Place|Picture|',
    ],
  },
  {
    what: 'an expression that stands in itself',
    // The call passed as a value must be reordered as well as the one around it: Depth(1, 2)
    // becomes Depth(2, 1) and also changes places with 3.
    move: ({ project, harbor }: Parts) =>
      WholeProjectRefactorer.moveEventsFunctionParameter(project, harbor, 'Depth', 1, 2),
    changes: [
      'SetX Gull|=|Harbor::Depth(Harbor::Depth(1, 2), 3) => SetX Gull|=|Harbor::Depth(3, Harbor::Depth(2, 1))',
    ],
  },
  {
    what: 'an expression of a behavior, with the action that changes the same',
    // Unlike for a free function, positions are those of the function's own list, and nothing is
    // subtracted. The object and the behavior take 0 and 1, so 2 and 3 are the first two values in
    // the brackets of the expression. The move is asked for the getter, and SetSpeed follows it;
    // asked for an action with an operator, it would do nothing.
    move: ({ project, harbor, floating }: Parts) =>
      WholeProjectRefactorer.moveBehaviorEventsFunctionParameter(project, harbor, floating, 'Speed', 3, 2),
    changes: [
      'SetNumberObjectVariable Gull|Hunger|+|Gull.Hunger + Gull.Floating::Speed(Gull.Hunger, 2) => ' +
        'SetNumberObjectVariable Gull|Hunger|+|Gull.Hunger + Gull.Floating::Speed(2, Gull.Hunger)',
      'Harbor::Floating::SetSpeed Gull|Floating|1|2|=|5| => Harbor::Floating::SetSpeed Gull|Floating|2|1|=|5|',
      'SetReturnNumber |Object.Behavior::Speed(Factor, Offset) * Factor + Draught + SeaLevel => ' +
        'SetReturnNumber |Object.Behavior::Speed(Offset, Factor) * Factor + Draught + SeaLevel',
    ],
  },
])('moving a parameter of $what moves the values of all its calls', ({ move, changes }) => {
  const parts = build();
  const before = parts.allInstructions();
  move(parts);
  // The whole list of changes is compared, so an instruction that changes without being listed
  // fails the case, too.
  expect(changesBetween(before, parts.allInstructions())).toEqual(changes);
});

test('calls get back what they passed for a parameter when one of its name is added again', () => {
  const { project, harbor, floating, allInstructions } = build();
  const cases = [
    { owner: null, name: 'Signal', position: 2 },
    { owner: null, name: 'Depth', position: 1 },
    { owner: floating, name: 'Speed', position: 2 },
    // Its only one.
    { owner: harbor.getEventsBasedObjects().get('Boat'), name: 'Crew', position: 1 },
  ];
  // The cases share one project, so each must leave all instructions as it found them for the next
  // one.
  for (const { owner, name, position } of cases) {
    // Without an owner, the function is a free one of the extension.
    const called = (owner ?? harbor).eventsFunctions.getEventsFunction(name);
    const place = [project, harbor, owner, called, position] as const;
    const before = allInstructions();
    // Without values to lose, getting them back would prove nothing. Counting goes through the
    // same machinery as changing, hence the check that it leaves the events alone.
    expect(WholeProjectRefactorer.countEventsFunctionParameterValues(...place)).toBeGreaterThan(0);
    expect(allInstructions()).toEqual(before);
    const parameter = called.parameters.parameters[position]!;
    // Must come before the parameter leaves the list, as the name under which lost values are
    // remembered is read from there by position. For Depth at position 1, Depth(Depth(1, 2), 3)
    // shrinks to Depth(Depth(1)), so values at two levels have to come back.
    WholeProjectRefactorer.removeEventsFunctionParameter(...place);
    called.parameters.parameters.splice(position, 1);
    expect(changesBetween(before, allInstructions())).not.toEqual([]);
    // The name is what links the new parameter to the removed one. With another name, calls would
    // get an empty value instead.
    WholeProjectRefactorer.insertEventsFunctionParameter(...place, parameter.name);
    called.parameters.parameters.splice(position, 0, parameter);
    expect(changesBetween(before, allInstructions())).toEqual([]);
  }
});

test('a sentence names the same parameters after one was moved', () => {
  const { project, harbor } = build();
  WholeProjectRefactorer.moveEventsFunctionParameter(project, harbor, 'Signal', 1, 3);
  // The order 0, 1, 2, 3 becomes 0, 2, 3, 1: what was placeholder 1 is now 3, and what was 2 is
  // now 1.
  expect(harbor.eventsFunctions.getEventsFunction('Signal').sentence).toBe('Signal to _PARAM3_ on _PARAM1_');
});

test('an omitted value is filled in when another one is moved after it', () => {
  const { project, harbor } = build();
  const { events } = project.getLayout('Menu');
  events.clear();
  // The first call has one value, which moves to the second place and leaves an empty one before
  // it. The second call has no value at the moved positions, so it must stay without any.
  addActions(events, ['SetX Keeper|=|Harbor::Depth(4) + Harbor::Depth()']);
  WholeProjectRefactorer.moveEventsFunctionParameter(project, harbor, 'Depth', 1, 2);
  expect(instructionsIn(project, events)).toEqual(['SetX Keeper|=|Harbor::Depth(, 4) + Harbor::Depth()']);
});

test.each([
  {
    what: 'objects',
    from: 'Boats',
    to: 'Fleet',
    changes: [
      'SetX Boats|=|Boats.X() => SetX Fleet|=|Fleet.X()',
      'Harbor::Signal |Boats|Where|"Roll"|Board|Place|Picture| => Harbor::Signal |Fleet|Where|"Roll"|Board|Place|Picture|',
      'Harbor::Boat::Load Boats|Tide + BoatsCount| => Harbor::Boat::Load Fleet|Tide + BoatsCount|',
    ],
  },
  {
    what: 'a layer',
    from: 'Where',
    to: 'Depth',
    changes: [
      'ShowLayer |Where => ShowLayer |Depth',
      'Harbor::Signal |Boats|Where|"Roll"|Board|Place|Picture| => Harbor::Signal |Boats|Depth|"Roll"|Board|Place|Picture|',
    ],
  },
  {
    what: 'a picture',
    from: 'Picture',
    to: 'Flag',
    changes: [
      'Harbor::Signal |Boats|Where|"Roll"|Board|Place|Picture| => Harbor::Signal |Boats|Where|"Roll"|Board|Place|Flag|',
    ],
  },
])('a parameter for $what is renamed in the events of its function', ({ from, to, changes }) => {
  const { project, harbor, allInstructions } = build();
  const eventsFunction = harbor.eventsFunctions.getEventsFunction('Signal');
  const ships = eventsFunction.objectGroups.insertNew('Ships', 0);
  // A group of the function that has the object parameter as its member, to see whether members
  // follow the rename.
  ships.addObject('Boats');
  const { containers } = new EventsScope({ project, extension: harbor, eventsFunction });
  const before = allInstructions();
  const objects = new ObjectsContainer(ObjectsContainer.Function);
  // The parameter is looked up by its old name, so it isn't renamed beforehand. Only events of the
  // function itself are affected, and names match as a whole: BoatsCount stays.
  WholeProjectRefactorer.renameParameter(project, containers, eventsFunction, objects, from, to);
  expect(changesBetween(before, allInstructions())).toEqual(changes);
  // Only a parameter for objects can be a member of a group; renaming the layer or the picture
  // leaves the group as it was.
  expect(ships.objectNames).toEqual([from === 'Boats' ? 'Fleet' : 'Boats']);
});

test('a parameter that an action takes from its getter is renamed in both', () => {
  const { project, harbor, floating } = build();
  const [speed, setSpeed] = ['Speed', 'SetSpeed'].map((name) =>
    floating.eventsFunctions.getEventsFunction(name),
  );
  if (!speed || !setSpeed) throw new Error('The fixture lacks them.');
  // Factor comes from the getter, while Value is the action's own and must keep its name.
  addActions(setSpeed.events, ['SetNumberVariable Draught|=|Factor + Value']);
  const place = { project, extension: harbor, behavior: floating, eventsFunction: speed };
  const objects = new ObjectsContainer(ObjectsContainer.Function);
  // With the behavior in the scope, the rename can search its functions for those that read the
  // parameters of Speed.
  const { containers } = new EventsScope(place);
  WholeProjectRefactorer.renameParameter(project, containers, speed, objects, 'Factor', 'Gain');
  expect(instructionsIn(project, speed.events)[0]).toBe(
    'SetReturnNumber |Object.Behavior::Speed(Gain, Offset) * Gain + Draught + SeaLevel',
  );
  expect(instructionsIn(project, setSpeed.events)).toEqual(['SetNumberVariable Draught|=|Gain + Value']);
});

test('a property that becomes a string is changed by the string actions, and values survive a wrong type', () => {
  const { project, harbor, floating } = build();
  const speed = floating.eventsFunctions.getEventsFunction('Speed');
  const { content } = project.objects.getObject('Keeper').getBehavior('Floating');
  // The property has its new type before the refactorer is told, which then adapts the stored
  // values and the events to it.
  const setType = (type: string) => {
    floating.properties.get('Draught').setType(type);
    WholeProjectRefactorer.changeEventsBasedBehaviorPropertyType(project, harbor, floating, 'Draught');
    return content.toPlain();
  };
  expect(setType('Boolean')).toMatchObject({ Draught: false });
  // The text is made from the 12 that was there before the Boolean step, not from the false which
  // that step left.
  expect(setType('String')).toMatchObject({ Draught: '12' });
  expect(instructionsIn(project, speed.events)[1]).toBe(
    'SetStringVariable Draught|=|Object.Behavior::PropertyDraught()',
  );
});

test('a custom object whose property changes its type still has the default, unless it has a value', () => {
  const { project, harbor } = build();
  const boat = harbor.objects.get('Boat');
  const sails = boat.properties.insertNew('Sails', 0).setType('Number');
  const { configuration } = project.getLayout('Shore').objects.getObject('Boat');
  const getValue = () => configuration.getProperties().items.get('Sails')?.value;
  const setType = (type: string) => {
    sails.setType(type);
    WholeProjectRefactorer.changeEventsBasedObjectPropertyType(project, harbor, boat, 'Sails');
  };
  // The default is set after this change of type. If the change had written a value into the
  // object, the new default wouldn't show through.
  setType('Boolean');
  sails.setValue('true');
  expect(getValue()).toBe('true');
  // Now the object has a value of its own, which is converted to 0 instead of giving way to the
  // default.
  configuration.updateProperty('Sails', 'false');
  setType('Number');
  expect(getValue()).toBe('0');
});

test('what scenes keep for a shared property gets its new type', () => {
  const { project, harbor, floating } = build();
  const sharedData = project.getLayout('Shore').getBehaviorSharedData('Floating');
  // A number is stored for the scene, so the expected '300' shows that it is converted and not
  // reset.
  sharedData.load({ content: { SeaLevel: 300 } });
  floating.sharedProperties.get('SeaLevel').setType('String');
  WholeProjectRefactorer.changeEventsBasedBehaviorPropertyType(project, harbor, floating, 'SeaLevel');
  expect(sharedData.content.toPlain()).toEqual({ SeaLevel: '300' });
});

test('a needed behavior is renamed for its own object alone', () => {
  const { project, harbor, floating } = build();
  floating.properties.insertNew('Glow', 5).setType('Behavior').addExtraInfo('Workshop::Glow');
  const speed = floating.eventsFunctions.getEventsFunction('Speed');
  // The order counts: a behavior parameter belongs to the last object parameter before it, so this
  // Glow is Lamp's and not that of Object.
  speed.parameters.addNewParameter('Lamp').setType('objectList');
  speed.parameters.addNewParameter('Glow').setType('behavior').setExtraInfo('Workshop::Glow');
  addActions(speed.events, ['SetX Object|=|Object.Glow::Brightness() + Lamp.Glow::Brightness()']);
  // Both behaviors are called Glow, and only the object in front tells them apart: Object.Glow
  // means the property, Lamp.Glow the parameter.
  WholeProjectRefactorer.renameEventsBasedBehaviorProperty(project, harbor, floating, 'Glow', 'Shine');
  expect(instructionsIn(project, speed.events).at(-1)).toBe(
    'SetX Object|=|Object.Shine::Brightness() + Lamp.Glow::Brightness()',
  );
});

test('events keep using a property when the shared one of the same name is renamed', () => {
  const { project, harbor, floating, allInstructions } = build();
  // The behavior now has two properties of this name, and its events mean the one that isn't
  // shared.
  floating.sharedProperties.insertNew('Draught', 0).setType('Number');
  const before = allInstructions();
  WholeProjectRefactorer.renameEventsBasedBehaviorSharedProperty(
    project,
    harbor,
    floating,
    'Draught',
    'Tide',
  );
  expect(changesBetween(before, allInstructions())).toEqual([]);
});
