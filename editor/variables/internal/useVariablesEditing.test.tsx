// @vitest-environment happy-dom
import { createCoreLibrary } from '@core/initialize';
import type { VariablesContainer } from '@core/library';
import { addActions } from '@core/testing/actions';
import { buildProjectWithUses } from '@core/testing/richUses';
import type { EditTarget, UndoableTarget } from '@editor/project/edits/EditTarget';
import { dropHistories, edit, openHistory, redoEdit, undoEdit } from '@editor/project/edits/edit';
import { useSerializableObjectCancelableEditor } from '@editor/project/edits/useCancelableEditor';
import { followVariables } from '@editor/project/followVariables';
import { followObjectVariables } from '@editor/project/objects/followObjectVariables';
import { followObjectList } from '@editor/project/objects/objectEdits';
import { makeDisposableAccessor } from '@editor/project/scope/ExtensionScopeContainers';
import { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { act, renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { useVariablesEditing } from './useVariablesEditing';
import type { VariablesListProps } from './VariablesListProps';

// The hook and these tests reach the core library as the global vn, so it must exist before a test
// runs.
globalThis.vn = createCoreLibrary();

/** An editor of one list, as its panel or tab opens it. */
interface Editor {
  change(): void;
  undo(): unknown;
  redo(): unknown;
  close(): void;
}

/**
 * Opens four editors on one project: instances, events, the variables of the layout and those of
 * an object. Every choice is drawn from random, which gives a whole number from 0 to count - 1, so
 * a seed fixes the whole run.
 */
function openEditors(random: (count: number) => number) {
  const project = buildProjectWithUses();
  const layout = project.getLayout('Shore');
  const place = { project, layout };
  const accessor = new ProjectScopedContainersAccessor(place);
  // An empty list fails the test here instead of handing undefined on to the edits.
  const pick = <Item,>(items: readonly Item[]): Item => items[random(items.length)] ?? expect.fail('Empty.');

  // Lists of instances and events need no rendered hook: they edit their target directly. The
  // history is opened right when the editor is built, and what openHistory returns closes it
  // again.
  const openList = (target: UndoableTarget, change: () => void): Editor => ({
    change: () => edit(target, change),
    undo: () => undoEdit(target),
    redo: () => redoEdit(target),
    close: openHistory(target, 100),
  });
  const openVariables = (
    variablesContainer: VariablesContainer,
    onVariablesUpdated: VariablesListProps['onVariablesUpdated'],
    editTarget?: EditTarget,
  ): Editor => {
    const props = {
      variablesContainer,
      onVariablesUpdated,
      editTarget,
      projectScopedContainersAccessor: accessor,
    };
    // No element is rendered for the list, so the ref holds null and the hook has nothing to move
    // the focus to.
    const { result, unmount } = renderHook(() =>
      useVariablesEditing(props as VariablesListProps, { current: null }),
    );
    const run = (action: (actions: typeof result.current.actions) => void) =>
      act(() => action(result.current.actions));
    // The index may equal the count, one past the last variable. The undefined this gives stands
    // for adding a variable, which also covers an empty list.
    const pickVariable = () => variablesContainer.variables[random(variablesContainer.count() + 1)];
    const changeAsTool = () => {
      const variable = pickVariable();
      // Sets a number, or else inserts a new variable at the front, so the positions of the others
      // shift too.
      const change = () =>
        variable?.type === vn.Variable.Number
          ? variable.setValue(random(100))
          : variablesContainer.insertNew(`Tool${random(1e9)}`, 0);
      // Goes past the actions of the hook, so onVariablesUpdated isn't called. The target names
      // the same variables as the list's own, and the undo of the list has to take this step back
      // as well.
      edit({ kind: 'variables', place, variables: variablesContainer }, change, { origin: 'tool' });
    };
    return {
      change: () =>
        run((actions) => {
          const { name = '', type } = pickVariable() ?? {};
          // Of the values 0 to 6, 5 and 6 act as a tool, 0 removes, 1 renames and 2 sets a number.
          // The values 3 and 4 change the type, as does 2 for a variable that isn't a number.
          // Structures aren't retyped, so such a round may change nothing.
          const operation = random(7);
          if (operation > 4) changeAsTool();
          else if (!name) actions.addVariable();
          else if (operation === 0) actions.remove(name);
          else if (operation === 1) actions.rename(name, `Name${random(1e9)}`);
          else if (operation === 2 && type === vn.Variable.Number) actions.setValue(name, `${random(100)}`);
          else if (type !== vn.Variable.Structure)
            actions.changeType(pick(['number', 'string', 'boolean']), name);
        }),
      undo: () => run((actions) => actions.undo()),
      redo: () => run((actions) => actions.redo()),
      close: unmount,
    };
  };
  const instances = layout.getInitialInstances();
  const events = layout.getEvents();
  const gull = layout.getObjects().getObject('Gull');
  // Shared by the list of this object's variables and by reloadGull, so both edit the same target.
  const gullTarget = { kind: 'objects', place, object: gull } as const;
  const openers: (() => Editor)[] = [
    () =>
      openList({ kind: 'instances', place, instances }, () => {
        // Works on the first instance of Gull, or places one. Its values hang on the object's
        // variables, which another editor may rename or remove between two steps here.
        const placed = instances.instances.find(({ objectName }) => objectName === 'Gull');
        const instance = placed ?? instances.insertNewInitialInstance();
        instance.setObjectName('Gull');
        const [variable] = gull.getVariables().variables;
        const own = instance.getVariables();
        // Only an instance that was there before is removed. One inserted by this change stays and
        // gets a value of its own.
        if (placed && random(2)) instances.removeInstance(instance);
        else if (variable)
          (own.find(variable.name) ?? own.insert(variable.name, variable, 0)).setValue(random(100));
      }),
    () =>
      openList({ kind: 'events', place, events }, () => {
        const event = pick(events.events);
        // Removing shifts the events after it, while disabling leaves the order alone.
        if (random(2)) events.removeEventAt(events.events.indexOf(event));
        else event.setDisabled(!event.isDisabled());
      }),
    () =>
      openVariables(layout.getVariables(), (former) => {
        // The hook passes the variables as they were, and the changeset compares them with the
        // present ones. This edit follows the list's own one on the same variables, yet a single
        // undo has to take back both.
        const variables = layout.getVariables();
        const changeset = vn.WholeProjectRefactorer.computeChangesetForVariablesContainer(former, variables);
        const follow = () => followVariables(project, variables, changeset, former);
        edit({ kind: 'variables', place, variables }, follow, { refactors: true });
      }),
    () =>
      openVariables(
        gull.getVariables(),
        (former) => edit(gullTarget, () => followObjectVariables(place, gull, former), { refactors: true }),
        gullTarget,
      ),
  ];
  /** As when it gets another look. */
  const reloadGull = () =>
    edit(gullTarget, () => {
      // Saves the object and reads it straight back in. The content is meant to stay equal, while
      // histories must cope with the object having been loaded again.
      const content = new vn.SerializerElement();
      gull.serializeTo(content);
      gull.unserializeFrom(project, content);
    });
  // The openers are returned along with the open editors, at the same indexes, so that each editor
  // can be closed and opened anew.
  return { project, openers, editors: openers.map((open) => open()), reloadGull };
}

test('any sequence of edits in several editors, some by tools, is undone and redone exactly, with what they changed elsewhere', () => {
  let time = Date.now();
  // Otherwise, edits of the same field would be one step.
  vi.spyOn(Date, 'now').mockImplementation(() => (time += 2000));
  // Each seed gets a project of its own. The messages of the assertions name the seed, which is
  // enough to repeat a failing run.
  for (let seed = 1; seed <= 20; seed++) {
    let state = seed * 7919;
    const random = (count: number) => {
      // The products stay far below 2 ** 53, so they are exact. Seed 1 starts at 7919, and the
      // first call makes it 382258049, so random(4) would give 1.
      state = (state * 48271) % 2147483647;
      return state % count;
    };
    const { project, openers, editors, reloadGull } = openEditors(random);
    // Identifiers are left out because the hook adds them before its recorded edit starts, so an
    // undo needn't remove them again.
    const save = () =>
      JSON.stringify(project.save(), (key, value) => (key === 'persistentUuid' ? undefined : value));
    // Before each action, one editor is closed and reopened, and about one time in four the object
    // is loaded again. The editor then used is a separate pick. Histories therefore have to
    // outlive the editors that filled them.
    const pickEditor = () => {
      const reopened = random(editors.length);
      editors[reopened]!.close();
      editors[reopened] = openers[reopened]!();
      if (random(4) === 0) act(reloadGull);
      return random(editors.length);
    };
    // There is one state more than there are steps: states[i] is the project before step i, and
    // states[i + 1] the project after it.
    const [states, steps] = [[save()], [] as number[]];
    for (let round = 0; round < 20; round++) {
      const index = pickEditor();
      editors[index]!.change();
      // A round without effect, such as giving a variable the type it has, counts as no step, as
      // the undo loop would otherwise expect a step that isn't there.
      if (save() === states.at(-1)) continue;
      steps.push(index);
      states.push(save());
    }
    // The editors have separate histories, but their steps are interleaved. Only going back in
    // exact reverse order passes through the recorded states. The undo loop ignores the editor
    // that pickEditor returns and wants just its disturbance.
    for (const [position, index] of [...steps.entries()].reverse()) {
      pickEditor();
      editors[index]!.undo();
      // Comparing here and asserting a boolean keeps two whole saved projects out of the failure
      // message.
      expect(save() === states[position], `seed ${seed}, undo of step ${position}`).toBe(true);
    }
    // All steps are undone by now, so they are redone from the first on, each leading to the state
    // after it.
    for (const [position, index] of steps.entries()) {
      pickEditor();
      editors[index]!.redo();
      expect(save() === states[position + 1], `seed ${seed}, redo of step ${position}`).toBe(true);
    }
    for (const { close } of editors) close();
    dropHistories(project);
  }
});

test('undo in a named variant takes back no change of the variables that the default one has', () => {
  const project = buildProjectWithUses();
  const eventsFunctionsExtension = project.getEventsFunctionsExtension('Harbor');
  const eventsBasedObject = project.getEventsBasedObject('Harbor::Boat');
  const place = { project, eventsFunctionsExtension, eventsBasedObject };
  const variant = eventsBasedObject.getVariants().getVariant('Old');
  // The default variant and the named one each hold their own Hull, with separate variables.
  const [hull, ofVariant] = [eventsBasedObject, variant].map((each) => each.getObjects().getObject('Hull'));
  const [variables, variablesOfVariant] = [hull!.getVariables(), ofVariant!.getVariables()];
  variables.insertNew('Load', 0).setValue(1);
  // Renames are recognized by these identifiers, so they must exist before followObjectList hands
  // the variables on to the variant.
  variables.ensurePersistentUuids();
  followObjectList(place);

  const placeOfVariant = { ...place, eventsBasedObjectVariant: variant };
  const editTarget = { kind: 'objects', place: placeOfVariant, object: ofVariant! } as const;
  // The list is locked, so at the top level only values can be changed here, which is why the test
  // uses setValue alone.
  const props: VariablesListProps = {
    variablesContainer: variablesOfVariant,
    editTarget,
    onVariablesUpdated: (former) =>
      edit(editTarget, () => followObjectVariables(placeOfVariant, ofVariant!, former), { refactors: true }),
    projectScopedContainersAccessor: makeDisposableAccessor(place).accessor,
    isListLocked: true,
  };
  const { result } = renderHook(() => useVariablesEditing(props, { current: null }));
  const read = () => variablesOfVariant.variables.map(({ name, value }) => [name, value]);
  const setValue = (text: string) => act(() => result.current.actions.setValue('Load', text));
  const undo = () => act(() => result.current.actions.undo());
  // The plain case first: 1 becomes 2, and the undo brings back 1.
  setValue('2');
  undo();
  expect(read()).toEqual([['Load', 1]]);

  // Now the default variant gains Crew between the edit and its undo, and followObjectList hands
  // it on. The undo must not remove Crew, and the 3 stays as well.
  setValue('3');
  const target = { kind: 'objects', place, object: hull! } as const;
  act(() =>
    edit(target, () => {
      variables.insertNew('Crew', 1).setValue(5);
      followObjectList(place);
    }),
  );
  undo();
  expect(read()).toEqual([
    ['Load', 3],
    ['Crew', 5],
  ]);

  // The same with a rename in between: Load becomes Cargo in both variants, and the undo must not
  // bring the old name back. The value stays 4.
  setValue('4');
  // Taken before the rename, because followObjectVariables compares the present variables with it.
  const former = new vn.SerializerElement();
  variables.serializeTo(former);
  const rename = () => {
    variables.rename('Load', 'Cargo');
    followObjectVariables(place, hull!, former);
  };
  act(() => edit(target, rename, { refactors: true }));
  undo();
  expect(read()).toEqual([
    ['Cargo', 4],
    ['Crew', 5],
  ]);
});

test('undo and redo give a variable no name that has come to mean another one in events', () => {
  const project = buildProjectWithUses();
  const layout = project.getLayout('Shore');
  const place = { project, layout };
  const variables = layout.getVariables();
  const props: VariablesListProps = {
    variablesContainer: variables,
    // Lets the events follow each change, which is what makes the names in them comparable with
    // that of the variable.
    onVariablesUpdated(former) {
      const changeset = vn.WholeProjectRefactorer.computeChangesetForVariablesContainer(former, variables);
      const follow = () => followVariables(project, variables, changeset, former);
      edit({ kind: 'variables', place, variables }, follow, { refactors: true });
    },
    projectScopedContainersAccessor: new ProjectScopedContainersAccessor(place),
  };
  const { result } = renderHook(() => useVariablesEditing(props, { current: null }));
  const run = (action: (actions: typeof result.current.actions) => void) =>
    act(() => action(result.current.actions));
  const events = layout.getEvents();
  // Gives the name of the layout's first variable, then for each event the variable that its first
  // action sets.
  const read = () => [
    variables.variables[0]?.name,
    ...events.events.map(({ actions }) => actions?.get(0).getParameter(0).getPlainString()),
  ];
  // The global variable is used by an event, so its name can't be given to a layout variable
  // without changing what that event means.
  const addUsedGlobalVariable = (name: string) => {
    project.getVariables().insertNew(name, 0);
    addActions(events, [`SetNumberVariable ${name}|=|2`]);
  };
  events.clear();
  addActions(events, ['SetNumberVariable Wind|=|1']);
  // The event follows to Storm, which leaves Wind free for the global variable added next.
  run((actions) => actions.rename('Wind', 'Storm'));
  addUsedGlobalVariable('Wind');
  // Wind is taken by now, so the variable and its event get Wind2, while the event of the global
  // variable keeps Wind.
  run((actions) => actions.undo());
  expect(read()).toEqual(['Wind2', 'Wind2', 'Wind']);
  addUsedGlobalVariable('Storm');
  // Storm has been taken in the meantime too, so the redo ends at Storm2.
  run((actions) => actions.redo());
  expect(read()).toEqual(['Storm2', 'Storm2', 'Wind', 'Storm']);
  run((actions) => actions.undo());
  expect(read()).toEqual(['Wind2', 'Wind2', 'Wind', 'Storm']);
  // Choosing another name on undo must not count as a step of its own: the single rename was all
  // there was to undo.
  expect(result.current.canUndo).toBe(false);
});

test('a panel leaves the variables alone that a dialog in another window may still put back', () => {
  const project = buildProjectWithUses();
  const layout = project.getLayout('Shore');
  const place = { project, layout };
  const variables = layout.getVariables();
  const targets = [{ kind: 'variables', place, variables }] as const;
  // Plays the open dialog. While it is mounted, the variables count as a draft that Cancel may put
  // back.
  const dialog = renderHook(() =>
    useSerializableObjectCancelableEditor({ serializableObject: variables, targets, onCancel() {} }),
  );
  const props: VariablesListProps = {
    variablesContainer: variables,
    // Does nothing, but has to be given: the hook turns changes down only for lists with this
    // callback.
    onVariablesUpdated() {},
    projectScopedContainersAccessor: new ProjectScopedContainersAccessor(place),
  };
  const { result } = renderHook(() => useVariablesEditing(props, { current: null }));
  const names = variables.variables.map(({ name }) => name);
  const renameAndAdd = () => {
    act(() => result.current.actions.rename('Wind', 'Storm'));
    act(() => result.current.actions.addVariable());
    return variables.variables.map(({ name }) => name);
  };
  // Both actions are refused while the dialog is open, so the names stay as they were.
  expect(renameAndAdd()).toEqual(names);
  dialog.unmount();
  // The same calls succeed once the dialog is gone, and the refused ones have left no trace.
  expect(renameAndAdd()).toEqual(['Storm', ...names.slice(1), 'Variable']);
});
