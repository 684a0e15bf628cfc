/*
 * Checks that references follow when functions, behaviors, objects or whole extensions are moved,
 * pasted or renamed. Several tests compare saved text with the same text after a plain
 * replacement, which also shows that nothing else changed. Pasting is done by loading the saved
 * original into a new item and naming it, after which the refactorer is told the former name. The
 * last tests are about custom objects that contain other custom objects, and what they keep for
 * these children.
 */
import { expect, test } from 'vitest';
import type { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import { CustomObjectConfiguration } from '../model/objects/CustomObjectConfiguration';
import type { Project } from '../project/Project';
import { addActions, instructionsIn } from '../testing/actions';
import { contentOf } from '../testing/mentions';
import { buildProjectWithUses } from '../testing/richUses';
import { WholeProjectRefactorer } from '.';

function build() {
  const project = buildProjectWithUses();
  const harbor = project.getEventsFunctionsExtension('Harbor');
  // Exists before a test takes its first copy of the project's content, so that inserting it
  // doesn't count as a difference.
  const pier = project.insertNewEventsFunctionsExtension('Pier', 1);
  return { project, harbor, pier };
}

type Move = (
  project: Project,
  source: EventsFunctionsExtension,
  sourceName: string,
  targetName: string,
  oldName: string,
  newName: string,
) => void;

// The methods are passed without their object, so they must work without `this`.
test.each<[string, string, Move]>([
  ['a function', 'Signal', WholeProjectRefactorer.moveEventsFunction],
  ['a free expression', 'Depth', WholeProjectRefactorer.moveEventsFunction],
  ['a behavior', 'Floating', WholeProjectRefactorer.moveEventsBasedBehavior],
  ['a custom object', 'Boat', WholeProjectRefactorer.moveEventsBasedObject],
])('%s that was moved to another extension is used there', (_what, name, move) => {
  const { project, harbor } = build();
  const before = contentOf(project);
  // Only the references move: `Harbor` still declares the item afterwards, as the expected text
  // shows.
  move(project, harbor, 'Harbor', 'Pier', name, 'Moved');
  // `Harbor::Floating::SetSpeed` becomes `Pier::Moved::SetSpeed`, for instance. The word boundary
  // keeps longer names that merely start with the same letters out of it.
  const expected = before.replace(new RegExp(`Harbor::${name}\\b`, 'g'), 'Pier::Moved');
  expect(contentOf(project)).toBe(expected);
  // Without this, the test would pass for a name that the project doesn't use.
  expect(expected).not.toBe(before);
});

/**
 * As text, so that the order of keys and items counts in comparisons.
 */
const save = (item: { save(): unknown }) => JSON.stringify(item.save());

test('a pasted extension names itself, and leaves the one that it was copied from alone', () => {
  const { project, harbor, pier } = build();
  const original = save(harbor);
  pier.load(harbor.save());
  pier.setName('Pier');
  WholeProjectRefactorer.updateExtensionNameInExtension(project, pier, 'Harbor');
  // `replaceAll` covers the references, while `replace` with a string changes just the first
  // match, meant for the name of the extension itself.
  expect(save(pier)).toBe(
    original.replaceAll('Harbor::', 'Pier::').replace('"name":"Harbor"', '"name":"Pier"'),
  );
  // The original mentions the same names as its copy, so an update that went through the whole
  // project would show here.
  expect(save(harbor)).toBe(original);
});

test('a behavior pasted into another extension names itself, and what else it used', () => {
  const { project, harbor, pier } = build();
  const { events } = harbor.behaviors.get('Floating').eventsFunctions.getEventsFunction('Speed');
  // Added before the behavior is copied, so the copy has both: a use of something else in
  // `Harbor`, which must stay, and a use of the behavior itself, which must follow.
  addActions(events, ['Harbor::Signal |Object||||||', 'Harbor::Floating::SetSpeed Object|Behavior|1|2|=|5|']);
  const copy = pier.behaviors.insertNew('Drifting', 0);
  copy.load(harbor.behaviors.get('Floating').save());
  copy.setName('Drifting');
  // The extension and the behavior have both changed their names, and each of the two calls is
  // told one former name.
  WholeProjectRefactorer.updateExtensionNameInEventsBasedBehavior(project, pier, copy, 'Harbor');
  WholeProjectRefactorer.updateBehaviorNameInEventsBasedBehavior(project, pier, copy, 'Floating');
  const speed = copy.eventsFunctions.getEventsFunction('Speed');
  // The events of `Speed` may have other instructions before the two that were added.
  expect(instructionsIn(project, speed.events).slice(-2)).toEqual([
    'Harbor::Signal |Object||||||',
    'Pier::Drifting::SetSpeed Object|Behavior|1|2|=|5|',
  ]);
  // A parameter keeps the type of its behavior as extra information, outside the events.
  expect(speed.parameters.getParameter('Behavior').getExtraInfo()).toBe('Pier::Drifting');
});

test('a custom object pasted under another name names itself', () => {
  const { project, harbor } = build();
  const copy = harbor.objects.insertNew('Raft', 1);
  copy.load(harbor.objects.get('Boat').save());
  copy.setName('Raft');
  WholeProjectRefactorer.updateObjectNameInEventsBasedObject(project, harbor, copy, 'Boat');
  // Only the call of the object's own function gets the new name; children, layers and parameters
  // stay.
  expect(instructionsIn(project, copy.eventsFunctions.getEventsFunction('Load').events)).toEqual([
    'SetX Hull|=|Hull.X() + Amount + Object.Crew(Cargo)',
    'ShowLayer |""',
    'Harbor::Raft::Load Object|Amount|',
  ]);
});

test('a child that looks different in one object follows what is renamed in its type', () => {
  const { project, harbor } = build();
  const fleet = harbor.objects.insertNew('Fleet', 1);
  fleet.getObjects().insertNewObject(project, 'Harbor::Boat', 'Flagship', 0);
  const { objects } = project.getLayout('Shore');
  const { configuration } = objects.insertNewObject(project, 'Harbor::Fleet', 'Armada', 0);
  // Narrows the type for what follows, and stops the test if the new object isn't a custom one.
  if (!(configuration instanceof CustomObjectConfiguration)) throw new Error('It is made of events.');
  const flagship = configuration.getChildObjectConfiguration('Flagship');
  // Gives the child in `Armada` a value of its own, apart from what `Fleet` declares for it.
  flagship.updateProperty('Cargo', 'Silver');

  const boat = harbor.objects.get('Boat');
  // For renames, the refactorer runs before the item gets its new name, the other way round than
  // for pasted items above.
  WholeProjectRefactorer.renameEventsBasedObjectProperty(project, harbor, boat, 'Cargo', 'Freight');
  boat.properties.get('Cargo').setName('Freight');
  WholeProjectRefactorer.renameEventsBasedObject(project, harbor, 'Boat', 'Ship');
  boat.setName('Ship');
  // `flagship` was obtained before the renames, so the same configuration must have been updated
  // in place.
  expect(flagship.getType()).toBe('Harbor::Ship');
  expect(flagship.getProperties().items.get('Freight')?.value).toBe('Silver');
});

test('a child that looks as in its type still does when it is renamed', () => {
  const { project, harbor } = build();
  const fleet = harbor.objects.insertNew('Fleet', 1);
  fleet.getObjects().insertNewObject(project, 'Harbor::Boat', 'Flagship', 0);
  const { configuration } = project.getObjects().insertNewObject(project, 'Harbor::Fleet', 'Armada', 0);
  if (!(configuration instanceof CustomObjectConfiguration)) throw new Error('It is made of events.');
  // No child has a configuration under this name, but every plain object inherits a `constructor`.
  // A lookup that took the inherited one for a configuration would turn the child into a changed
  // one.
  configuration.renameChild('constructor', 'Flagship');
  expect(configuration.getChangedChildren()).toEqual([]);
});

test('a game has the children of an older custom object as the editor shows them', () => {
  const { project, harbor } = build();
  const fleet = harbor.objects.insertNew('Fleet', 1);
  fleet.getObjects().insertNewObject(project, 'Harbor::Boat', 'Flagship', 0);
  const { configuration } = project.getObjects().insertNewObject(project, 'Harbor::Fleet', 'Armada', 0);
  expect(configuration.saveForGame()).toMatchObject({ overridesChildren: false });
  // Set after the object was created, so `saveForGame` has to look at the current state of `Fleet`
  // at each call.
  fleet.makAsUsingLegacyInstancesRenderer(true);
  expect(configuration.saveForGame()).toMatchObject({ overridesChildren: true });
});
