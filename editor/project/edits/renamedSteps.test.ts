/*
 * Checks that content held outside the project, in undo steps and on the clipboard, follows a
 * rename that happens while it is held there. The tests build a fresh project, change the events
 * or instances of the scene 'Shore' through `edit`, rename something, and then undo or read the
 * clipboard. The result is compared with saved content, which shows whether the names in it were
 * rewritten. Renames that leave the report to their caller go through `reported`, which passes
 * `refactors: true` to `edit`.
 */
import { createCoreLibrary } from '@core/initialize';
import type { Project, VariablesContainer } from '@core/library';
import { eventTypes } from '@core/tables/eventTypes';
import { addActions } from '@core/testing/actions';
import { buildProjectWithUses } from '@core/testing/richUses';
import { Clipboard } from '@foundation/Clipboard';
import { expect, onTestFinished, test } from 'vitest';
import { followVariables } from '../followVariables';
import { setExtensionName } from '../items/extensions';
import { renameItem } from '../items/itemEdits';
import type { ProjectItemType } from '../items/ProjectItemChange';
import { renameLayerEffect, setLayerName } from '../layerEdits';
import { updateNamedEasing } from '../namedEasings';
import { followObjectVariables } from '../objects/followObjectVariables';
import { editObjectBehaviors, renameObjectOrGroup } from '../objects/objectEdits';
import { renameObjectAnimation, renameObjectEffect, renameObjectPoint } from '../objects/objectRenaming';
import { ProjectScopedContainersAccessor } from '../scope/ProjectScopedContainersAccessor';
import { copyItems } from './copyItems';
import { canUndoEdit, edit, openHistory, undoEdit } from './edit';

// The helpers below read `vn` from the global scope when they are called, so it has to be set
// before the first test body runs.
globalThis.vn = createCoreLibrary();

type Rename = (project: Project, oldName: string, newName: string) => void;

const getShore = (project: Project) => ({ project, layout: project.getLayout('Shore') });

/**
 * Takes the kind first, so that a row of the table below can name it and get a `Rename` back. It
 * does without `reported`, which is for functions that leave the report to their caller.
 */
const item =
  (kind: ProjectItemType): Rename =>
  (project, name, newName) =>
    renameItem(project, { kind, name }, newName);

/** What only rewrites the project, and leaves it to its caller to report the edit. */
const reported =
  (rename: Rename): Rename =>
  (...renaming) =>
    edit({ kind: 'properties', place: getShore(renaming[0]) }, () => rename(...renaming), {
      refactors: true,
    });

const part = (objectName: string, rename: typeof renameObjectPoint): Rename =>
  reported((project, ...names) => {
    const place = getShore(project);
    const objects = [place.layout, project].map((owner) => owner.getObjects());
    // The scene is searched before the project, so this finds 'Gull', an object of the scene, as
    // well as 'Keeper', a global one. A name that neither has ends the test with an exception.
    const object = objects.find((each) => each.hasObjectNamed(objectName))!.getObject(objectName);
    rename({ ...place, object }, ...names);
  });

/**
 * Returns the content from before the rename, which the callers need to work out what changed.
 */
function renameVariable(variables: VariablesContainer, oldName: string, newName: string) {
  // The ids have to exist before the old content is written. The changeset matches old and present
  // variables by id; without common ids, a rename would look like one variable removed and another
  // added.
  variables.ensurePersistentUuids();
  const old = new vn.SerializerElement();
  variables.serializeTo(old);
  variables.rename(oldName, newName);
  return old;
}

const renameSceneVariable = reported((project, ...names) => {
  const variables = getShore(project).layout.getVariables();
  const old = renameVariable(variables, ...names);
  // Compares the old content with the container as it is now, so this has to come after the
  // rename.
  const changeset = vn.WholeProjectRefactorer.computeChangesetForVariablesContainer(old, variables);
  followVariables(project, variables, changeset, old);
});

/**
 * Nothing here says that this is a rename: one behavior goes and another of the same type comes
 * within a single edit, and the undo steps have to follow from that alone.
 */
const replaceBehavior: Rename = (project, name, newName) => {
  const place = getShore(project);
  const object = place.layout.getObjects().getObject('Gull');
  // Read before the removal, after which the object has no behavior of that name to ask.
  const type = object.getBehavior(name).getTypeName();
  editObjectBehaviors({ kind: 'objects', place, object }, () => {
    object.removeBehavior(name);
    object.addNewBehavior(project, type, newName);
  });
};

// Where the new name is 'The "end"', its quotes and space test more than a plain word would. The
// extension, the easing, the variables and the behaviors get plain words.
test.each<[what: string, name: string, newName: string, rename: Rename]>([
  ['a scene', 'Menu', 'The "end"', item('scene')],
  ['an external layout', 'Storm', 'The "end"', item('external-layout')],
  ['external events', 'Weather', 'The "end"', item('external-events')],
  [
    'an extension',
    'Harbor',
    'Port',
    reported((project, name, newName) =>
      setExtensionName(project, project.getEventsFunctionsExtension(name), newName),
    ),
  ],
  [
    'an easing',
    'Swell',
    'Wave',
    (project, oldName, newName) =>
      updateNamedEasing({
        projectScopedContainersAccessor: new ProjectScopedContainersAccessor(getShore(project)),
        ...{ oldName, newName, points: [0, 0, 1, 1], currentValue: '', onChange: () => {} },
      }),
  ],
  ['an animation', 'Fly', 'The "end"', part('Gull', renameObjectAnimation)],
  ['a point', 'Hand', 'The "end"', part('Gull', renameObjectPoint)],
  ['an effect of an object', 'Outline', 'The "end"', part('Keeper', renameObjectEffect)],
  [
    'an effect of a layer',
    'Fog',
    'The "end"',
    reported((project, ...names) => {
      const place = getShore(project);
      renameLayerEffect(place, place.layout.getLayers().getLayer('Sky'), ...names);
    }),
  ],
  ['a variable', 'Wind', 'Storm', renameSceneVariable],
  [
    'a variable of an object, which instances have, too',
    'Hunger',
    'Thirst',
    reported((project, ...names) => {
      const place = getShore(project);
      const gull = place.layout.getObjects().getObject('Gull');
      // The argument is evaluated first, so the variable has its new name by the time
      // `followObjectVariables` runs with the old content.
      followObjectVariables(place, gull, renameVariable(gull.getVariables(), ...names));
    }),
  ],
  ['a behavior, replaced by one of the same type,', 'Floating', 'Swimming', replaceBehavior],
  ['a behavior with values in instances, replaced in the same way,', 'Glow', 'Shine', replaceBehavior],
])('undo steps follow %s that is renamed', (_what, name, newName, rename) => {
  const project = buildProjectWithUses();
  const place = getShore(project);
  const events = { kind: 'events', place, events: place.layout.getEvents() } as const;
  const instances = { kind: 'instances', place, instances: place.layout.getInitialInstances() } as const;
  // What `openHistory` returns is run when the test ends, whether it passes or fails, so no
  // history stays open for the next row.
  for (const target of [events, instances]) onTestFinished(openHistory(target, 10));
  const save = () => JSON.stringify([events.events.save(), instances.instances.save()]);
  // Both lists are emptied before the rename, so their former content is then in the undo steps
  // alone. If they kept it, rewriting the live project would be enough to pass.
  const renameBetweenSteps = (...names: [string, string]) => {
    edit(events, () => events.events.clear());
    edit(instances, () => instances.instances.removeInstances(() => true));
    rename(project, ...names);
    undoEdit(events);
    undoEdit(instances);
  };

  // Goes there and back, for example 'Wind' to 'Storm' to 'Wind'. The first check proves that the
  // events or instances use the name at all; the second, that the steps lost nothing on either
  // way.
  const original = save();
  renameBetweenSteps(name, newName);
  expect(save()).not.toBe(original);
  renameBetweenSteps(newName, name);
  expect(save()).toBe(original);
});

test.each(['events', 'instances'] as const)(
  'copied %s follow objects and layers that are renamed',
  (kind) => {
    const project = buildProjectWithUses();
    const place = getShore(project);
    const accessor = new ProjectScopedContainersAccessor(place);
    const events = { kind: 'events', place, events: place.layout.getEvents() } as const;
    const instances = { kind: 'instances', place, instances: place.layout.getInitialInstances() } as const;
    const save = () => (kind === 'events' ? events.events : instances.instances).save();
    const original = save();
    // Copies the complete list, as the clipboard is compared with the whole saved list below.
    if (kind === 'events') copyItems(kind, events, events.events.events, (records) => records);
    else copyItems(kind, instances, instances.instances.instances, (records) => records);

    renameObjectOrGroup(place, accessor, place.layout.getObjects().getObject('Gull'), 'Tern');
    const renamedLayer = { oldName: 'Sky', newName: 'Air' };
    const layer = place.layout.getLayers().getLayer('Sky');
    edit({ kind: 'layers', place }, () => setLayerName(place, layer, 'Air'), {
      refactors: true,
      renamedLayer,
    });
    // The live list is rewritten by the same renames, so it serves as the expected content. The
    // check after it rules out that both are equal because nothing was renamed.
    expect(Clipboard.get(kind)).toEqual(save());
    expect(save()).not.toEqual(original);
    // Content that replaces the copy has to come back as it was set, without being taken for the
    // copied records.
    Clipboard.set(kind, 'from elsewhere');
    expect(Clipboard.get(kind)).toBe('from elsewhere');
  },
);

test('undo steps keep using a local variable when one of the scene with its name is renamed', () => {
  const project = buildProjectWithUses();
  const place = getShore(project);
  const events = place.layout.getEvents();
  events.clear();
  const outer = events.insertNewEvent(project, eventTypes.standard, 0);
  // Within the sub-events, this local 'Wind' hides the scene variable of the same name, so the
  // action there must keep its 'Wind' whatever happens to the other.
  outer.getVariables().insertNew('Wind', 0);
  const inner = outer.getSubEvents();
  addActions(inner, ['SetNumberVariable Wind|=|Wind + 1']);
  const original = events.save();
  const target = { kind: 'events', place, events } as const;
  onTestFinished(openHistory(target, 10));

  edit(target, () => void events.insertNewEvent(project, eventTypes.comment, 1));
  renameSceneVariable(project, 'Wind', 'Storm');
  expect(canUndoEdit(target)).toBe(true);
  renameSceneVariable(project, 'Storm', 'Wind');
  // Now the action is in the undo step alone, and the next rename has to find out there that its
  // 'Wind' is the local one. The earlier renames met it while it was still in the sheet.
  edit(target, () => inner.clear());
  renameSceneVariable(project, 'Wind', 'Storm');
  undoEdit(target);
  undoEdit(target);
  expect(events.save()).toEqual(original);
});

test('what is being typed becomes a step when a rename interrupts it', () => {
  const project = buildProjectWithUses();
  const place = getShore(project);
  const events = place.layout.getEvents();
  events.clear();
  addActions(events, ['SetNumberVariable Wind|=|1', 'SetNumberVariable Wind|=|2']);
  const target = { kind: 'events', place, events } as const;
  onTestFinished(openHistory(target, 10));
  const [event] = events.events;
  const read = () => event?.actions?.instructions.map(({ parameters }) => parameters.join(' '));
  // Index 2 is the value: 'SetNumberVariable Wind|=|1' has the parameters 'Wind', '=' and '1'.
  const type = (text: string, inProgress: boolean) =>
    edit(target, () => event?.actions?.get(0).setParameter(2, text), { changed: [event!], inProgress });

  type('3', false);
  type('4', true);
  renameSceneVariable(project, 'Wind', 'Storm');
  const seen = [read()];
  // Undoes until no step is left, so a missing or surplus step shows as a different number of
  // entries. Two steps are expected: 4 back to 3, which the rename had to close, and 3 back to 1.
  // The texts say 'Storm', although 3 and 1 were entered before the rename.
  while (canUndoEdit(target)) {
    undoEdit(target);
    seen.push(read());
  }
  expect(seen.map((each) => each?.[0])).toEqual(['Storm = 4', 'Storm = 3', 'Storm = 1']);
});
