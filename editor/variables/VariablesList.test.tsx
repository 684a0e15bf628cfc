// @vitest-environment happy-dom
import { createCoreLibrary } from '@core/initialize';
import type { SerializerElement, VariablesContainer, vnObject } from '@core/library';
import { eventTypes } from '@core/tables/eventTypes';
import { edit, openHistory, subscribeToEdits, undoEdit } from '@editor/project/edits/edit';
import { followVariables } from '@editor/project/followVariables';
import { followObjectVariables } from '@editor/project/objects/followObjectVariables';
import { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { type PreviewsState, PreviewsStateContext } from '@editor/workbench/usePreviews';
import { Clipboard } from '@foundation/Clipboard';
import { reportDamagedClipboard } from '@foundation/messageBoxes';
import { cleanup, fireEvent, screen, within } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { type ReactNode, Suspense, use } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { makeVariables, readVariables } from './testing/plainVariables';
import type { VariablesListProps } from './VariablesList';

// Replaces the module's functions with spies, so that the test of damaged clipboard content can
// count the reports and no message box opens.
vi.mock('@foundation/messageBoxes');
// Static imports are evaluated before this assignment. The components are therefore imported
// dynamically below it, so that `vn` is already set while their modules load.
globalThis.vn = createCoreLibrary();
const { VariablesList } = await import('./VariablesList');
const { SceneVariablesDialog } = await import('./dialogs/SceneVariablesDialog');
const { VariablesEditorDialog } = await import('./dialogs/VariablesEditorDialog');
const { makeSceneVariablesTab } = await import('./dialogs/variablesTabs');
const { makeGroupVariablesPanel, makeGroupVariablesTab } = await import(
  './dialogs/ObjectGroupVariablesDialog'
);

/**
 * Each scene has an object named Gull, which the first rename case collides with. The given values
 * become the scene's own variables.
 */
function makeScene(values: object) {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const layout = project.insertNewLayout('Shore', 0);
  layout.getObjects().insertNewObject(project, 'Sprite', 'Gull', 0);
  return { project, layout, container: makeVariables(values, layout.getVariables()) };
}

/**
 * Paths are written with slashes and turned into node ids: 'Bag/Keys' looks for 'Bag$.$Keys'. An
 * id without a slash, such as '$!Life', is used as it stands.
 */
const getRow = (path: string) =>
  screen.getAllByRole('listitem').find((row) => row.dataset['nodeId'] === path.replaceAll('/', '$.$')) ??
  expect.fail(`No row ${path}.`);

/**
 * Renders the content and returns the gestures of a user. Each gesture looks up its row or button
 * when it is called, so the same object still works after a rename has changed a row's id.
 */
function show(content: ReactNode) {
  // Without a layout, everything else would count as scrolled out of view.
  const box = vi
    .spyOn(Element.prototype, 'getBoundingClientRect')
    .mockReturnValue(new DOMRect(0, 0, 800, 700));
  // The spy sits on the prototype that the whole test file shares, so it has to go when the test
  // ends, even if it fails.
  onTestFinished(() => box.mockRestore());
  const previews = { hotReloadPreviewButtonProps: {} } as PreviewsState;
  const { user } = renderWidget(<PreviewsStateContext value={previews}>{content}</PreviewsStateContext>);
  return {
    // Clearing the field also focuses it, so the keys that follow land there and Enter commits
    // them. With an empty text only Enter is pressed. Braces and square brackets in the text would
    // be read as key names.
    async type(path: string, field: 'name' | 'value', text: string) {
      await user.clear(within(getRow(path)).getByLabelText(`Variable ${field}`));
      await user.keyboard(`${text}{Enter}`);
    },
    // The first row is clicked plainly and the others with Ctrl held, which adds them to the
    // selection instead of replacing it.
    select(...paths: string[]) {
      for (const [index, path] of paths.entries())
        fireEvent.pointerUp(within(getRow(path)).getByLabelText('Variable name'), { ctrlKey: index > 0 });
    },
    // A name given as a string has to match in full, and the lookup throws if two accessible
    // buttons share it. Tests that show a second list must therefore unmount the first.
    press: (name: string) => user.click(screen.getByRole('button', { name })),
  };
}

/**
 * The props are spread last, so they can put another container in place of the scene's. `read`
 * still reads the scene's container then, which is why such tests read their variables themselves.
 */
function showList(values: object, props: Partial<VariablesListProps> = {}) {
  const { project, layout, container } = makeScene(values);
  const accessor = new ProjectScopedContainersAccessor({ project, layout });
  return {
    ...show(
      <VariablesList variablesContainer={container} projectScopedContainersAccessor={accessor} {...props} />,
    ),
    read: () => readVariables(container),
  };
}

// In turn: a name held by an object and one held by a sibling get a number, a space becomes an
// underscore, the separators of node ids are dropped, and an empty name becomes Unnamed.
test.each([
  ['Wind', 'Gull', { Gull2: 1, Bag: { Keys: 2 } }],
  ['Wind', 'Bag', { Bag2: 1, Bag: { Keys: 2 } }],
  ['Wind', 'north wind', { north_wind: 1, Bag: { Keys: 2 } }],
  ['Bag/Keys', 'a$$.$.$b', { Wind: 1, Bag: { ab: 2 } }],
  ['Bag/Keys', '', { Wind: 1, Bag: { Unnamed: 2 } }],
])('renaming %s to "%s"', async (path, text, expected) => {
  const { type, read } = showList({ Wind: 1, Bag: { Keys: 2 } });
  await type(path, 'name', text);
  expect(read()).toEqual(expected);
});

test('a number takes a sum, and keeps its value when the text is none', async () => {
  const { type, read } = showList({ Wind: 4 });
  // JavaScript reads '1e999' as Infinity, which is refused just like the empty text, so Wind stays
  // at 4.
  for (const text of ['', '1e999']) await type('Wind', 'value', text);
  expect(read()).toEqual({ Wind: 4 });
  await type('Wind', 'value', '10*5');
  expect(read()).toEqual({ Wind: 50 });
});

test('deletes, pastes and undoes', async () => {
  // Each element equals its index, so the result shows which ones were removed.
  const values = { Items: [0, 1, 2, 3], Bag: { Keys: 2 } };
  const { select, press, read } = showList(values);
  // Two traps are in this selection. Removing Items/1 moves the later elements down, yet it is the
  // element 3 that must go too. Bag/Keys is selected along with its own parent, so it is already
  // gone if Bag is removed first.
  select('Items/1', 'Items/3', 'Bag/Keys', 'Bag');
  await press('Copy');
  await press('Delete');
  expect(read()).toEqual({ Items: [0, 2] });
  await press('Paste');
  // Keys lands at the top level and also comes back inside Bag, since both were copied. Items
  // keeps its two elements: the copied ones are not added to it.
  expect(read()).toEqual({ Items: [0, 2], Keys: 2, Bag: { Keys: 2 } });
  // Two steps are taken back, first the paste and then the deletion.
  await press('Undo');
  await press('Undo');
  expect(read()).toEqual(values);
});

test("a deleted variable of an object comes back with its instances' values, also after the panel was closed", async () => {
  const { project, layout } = makeScene({});
  const object = layout.getObjects().getObject('Gull');
  makeVariables({ Life: 3, Wind: 4 }, object.getVariables());
  const instance = layout.getInitialInstances().insertNewInitialInstance();
  instance.setObjectName('Gull');
  // The instance overrides Life with 7 and leaves Wind to the object. After the undo it must have
  // its 7 again, not the object's 3, and still no Wind of its own.
  makeVariables({ Life: 7 }, instance.getVariables());
  // Both lists below are given these same props. They take the place of the container of the empty
  // scene that `showList` makes.
  const list = {
    variablesContainer: object.getVariables(),
    onVariablesUpdated: (former: SerializerElement) =>
      followObjectVariables({ project, layout }, object, former),
  };
  const { select, press } = showList({}, list);
  select('Life');
  await press('Delete');
  expect(readVariables(instance.getVariables())).toEqual({});
  // Unmounts the list. The next one is a new component for the same container, so its Undo works
  // only if the history is kept outside the component.
  cleanup();
  await showList({}, list).press('Undo');
  expect([object, instance].map((each) => readVariables(each.getVariables()))).toEqual([
    { Life: 3, Wind: 4 },
    { Life: 7 },
  ]);
});

/** A group of a Gull and a Crab, and the panels of its variables and of theirs. */
function makeGroup(...values: [gull: object, crab: object]) {
  const { project, layout } = makeScene({});
  const objects = layout.getObjects();
  objects.insertNewObject(project, 'Sprite', 'Crab', 1);
  const group = objects.getObjectGroups().insertNew('Animals', 0);
  // The Gull exists already from `makeScene`, and the Crab was inserted after it, so the order of
  // the names fits the order of the given values.
  const members = ['Gull', 'Crab'].map((name, index) => {
    group.addObject(name);
    makeVariables(values[index]!, objects.getObject(name).getVariables());
    return objects.getObject(name);
  });
  const place = { project, layout };
  const showVariables = (
    variablesContainer: VariablesContainer,
    follow: (former: SerializerElement) => void,
  ) => {
    // The list shown before has to go first, or rows and buttons would be found twice.
    cleanup();
    // The lists of the group and of its objects share this target, which makes their changes steps
    // among each other's.
    const editTarget = { kind: 'objects', place } as const;
    // The follow-up runs as an edit of its own, marked as a refactoring, after the container
    // itself has changed. `former` is the container's serialized state from before the change.
    const onVariablesUpdated = (former: SerializerElement) =>
      edit(editTarget, () => follow(former), { refactors: true });
    return showList({}, { variablesContainer, editTarget, onVariablesUpdated });
  };
  const accessor = new ProjectScopedContainersAccessor(place);
  return {
    layout,
    members,
    read: () => members.map((object) => readVariables(object.getVariables())),
    // The panel is made anew for each call, from what the objects hold at that time. Its container
    // is separate from theirs, and `refactor` carries a change over to them.
    showGroup() {
      const { variablesContainer, refactor } = makeGroupVariablesPanel(accessor, group, null);
      return showVariables(variablesContainer, (former) => refactor?.(former));
    },
    showMember: (object: vnObject) =>
      showVariables(object.getVariables(), (former) => followObjectVariables(place, object, former)),
  };
}

test('a deleted variable of a group comes back to its objects and their instances, in the same way', async () => {
  const { layout, members, showGroup } = makeGroup({ Life: 3 }, { Life: 4 });
  const instances = members.map((object, index) => {
    const instance = layout.getInitialInstances().insertNewInitialInstance();
    instance.setObjectName(object.getName());
    // The four owners hold 3, 4, 7 and 8. As no two are equal, the comparison at the end shows
    // that each got back its own value and not a neighbor's.
    makeVariables({ Life: 7 + index }, instance.getVariables());
    return instance;
  });
  const read = () => [...members, ...instances].map((owner) => readVariables(owner.getVariables()));
  const before = read();
  const { select, press } = showGroup();
  select('Life');
  await press('Delete');
  expect(read()).toEqual([{}, {}, {}, {}]);
  // A second panel with a new container, so the undo cannot depend on the first one still being
  // there.
  await showGroup().press('Undo');
  expect(read()).toEqual(before);
});

test('objects of a group keep the values that differ, when these are only looked at', async () => {
  // Sound differs in its text and Food in its number of elements, so the group has no single value
  // to show for either.
  const values = [
    { Sound: 'Cry', Food: ['Fish'] },
    { Sound: 'Click', Food: [] },
  ] as const;
  const { read, showGroup } = makeGroup(...values);
  const { press } = showGroup();
  // For mixed values the larger editor starts with an empty text. Closing it must not write that
  // text over 'Cry' and 'Click'.
  await press('Open in a larger editor');
  fireEvent.keyDown(screen.getByRole('dialog'), { key: 'Escape' });
  // The dialog may stay in the page for a moment after Escape, so its absence is polled for.
  await expect.poll(() => screen.queryByRole('dialog')).toBeNull();
  expect(read()).toEqual(values);
  expect(screen.queryByRole('button', { name: 'Add child' })).toBeNull();
});

test("changes of a group's variables are steps among those of its objects, unless they are undone", async () => {
  const { members, read, showGroup, showMember } = makeGroup({ Life: 3 }, { Life: 4 });
  const [gull] = members;
  const member = showMember(gull!);
  await member.press('Add variable');
  // The Gull now has two steps, the added Variable and the change of Life from 3 to 5.
  await member.type('Life', 'value', '5');
  const group = showGroup();
  group.select('Life');
  await group.press('Delete');
  // A deletion undone in the group's own list leaves no step behind. The next Undo in the Gull's
  // list therefore takes Life from 5 back to 3 and does not touch the deletion.
  await group.press('Undo');
  await showMember(gull!).press('Undo');
  expect(read()).toEqual([{ Life: 3, Variable: 0 }, { Life: 4 }]);
  await showMember(gull!).press('Redo');
  // After the Redo the Gull's Life is 5 again. The group then renames Life and sets it to 9, for
  // both objects.
  await showGroup().type('Life', 'name', 'Energy');
  await showGroup().type('Energy', 'value', '9');
  const { press } = showMember(gull!);
  // One Undo in the Gull's list takes back the group's rename and its new value together: Energy 9
  // becomes Life 5 again. The Crab keeps its Energy of 9, because only the Gull's variables are
  // undone here.
  await press('Undo');
  expect(read()).toEqual([{ Life: 5, Variable: 0 }, { Energy: 9 }]);
  await press('Undo');
  expect(read()).toEqual([{ Life: 3, Variable: 0 }, { Energy: 9 }]);
});

test('pastes the variables that can be read, and says that others are damaged', async () => {
  const { select, press, read } = showList({ Wind: 4, Bag: { Keys: 2 } });
  select('Wind', 'Bag');
  await press('Copy');
  const [wind, bag] = Clipboard.get('Variables') as { serializedVariable: object }[];
  // The damaged entry has a number where its list of children belongs. It is put first, so the
  // test fails if reading stops there and Wind is not pasted.
  Clipboard.set('Variables', [{ ...bag, serializedVariable: { type: 'structure', children: 5 } }, wind]);
  await press('Paste');
  // The name Wind is taken, so the pasted variable is called CopyOfWind. The order counts too: it
  // stands directly after Wind, not at the end.
  expect(Object.keys(read())).toEqual(['Wind', 'CopyOfWind', 'Bag']);
  expect(reportDamagedClipboard).toHaveBeenCalledOnce();
});

test("an instance overrides its object's variable, as a step of the scene's history", async () => {
  const { project, layout } = makeScene({});
  const editTarget = {
    kind: 'instances',
    place: { project, layout },
    instances: layout.getInitialInstances(),
  } as const;
  const own = editTarget.instances.insertNewInitialInstance().getVariables();
  // Opens a history of up to 50 steps for the instances and hands its closing function to the end
  // of the test.
  onTestFinished(openHistory(editTarget, 50));
  const { type, press } = showList(
    {},
    { variablesContainer: own, inheritedVariablesContainer: makeVariables({ Life: 3 }), editTarget },
  );
  // The prefix '$!' marks the row of an inherited variable. Typing 3, the value it inherits
  // already, must not create an override.
  await type('$!Life', 'value', '3');
  expect(own.count()).toBe(0);
  await type('$!Life', 'value', '5');
  await press('Reset');
  expect(own.count()).toBe(0);
  // The pressed button is gone, and the focus still in the list.
  fireEvent.keyDown(document.activeElement!, { keyCode: 90, ctrlKey: true });
  // The undo brings the override of 5 back. Its row has the plain id Life, without the prefix,
  // because the variable is the instance's own again.
  expect(within(getRow('Life')).getByDisplayValue('5')).toBeTruthy();
});

test('the counter of a loop is followed through a rename and its undo', async () => {
  const onRenameLoopIndexVariable = vi.fn();
  const { type, press } = showList(
    { LoopIndex: 0 },
    { loopIndexVariableName: 'LoopIndex', onRenameLoopIndexVariable },
  );
  await type('LoopIndex', 'name', 'Round');
  await press('Undo');
  // The callback gets the new name each time, and the undo counts as a rename back to LoopIndex.
  expect(onRenameLoopIndexVariable.mock.calls).toEqual([['Round'], ['LoopIndex']]);
});

function makeSceneUsingWind() {
  const { project, layout } = makeScene({ Wind: 1 });
  const actions = layout
    .getEvents()
    .insertNewEvent(project, eventTypes.standard, 0)
    .getInstructionList('actions');
  // Wind occurs twice, as the variable to change and in the expression, so a rename has to reach
  // both parameters.
  actions.load([{ type: { value: 'SetNumberVariable' }, parameters: ['Wind', '+', 'Wind'] }]);
  return { project, layout, actions };
}

async function renameInDialog() {
  const { project, layout, actions } = makeSceneUsingWind();
  // Saved before the dialog opens, as the state that Cancel has to restore.
  const [original, onFinalEdit, onCancel, onApply] = [project.save(), vi.fn(), vi.fn(), vi.fn()];
  // Counts only edits that are not drafts. What is typed in the dialog stays a draft until it is
  // applied.
  onTestFinished(subscribeToEdits(({ isDraft }) => isDraft || onFinalEdit()));
  // The path names a child, but it is the top-level variable Player that the tests below find
  // created and passed to `onApply`.
  const initiallySelectedVariable = { variableName: 'Player.Life', shouldCreate: true };
  const dialog = show(
    <SceneVariablesDialog {...{ project, layout, initiallySelectedVariable, onCancel, onApply }} />,
  );
  await dialog.type('Wind', 'name', 'Breeze');
  expect(onFinalEdit).not.toHaveBeenCalled();
  return { ...dialog, project, layout, actions, original, onFinalEdit, onCancel, onApply };
}

test('Apply is one edit, after which the events use the new name', async () => {
  const { press, layout, actions, onFinalEdit, onApply } = await renameInDialog();
  await press('Apply');
  expect(actions.get(0).parameters).toEqual(['Breeze', '+', 'Breeze']);
  expect(layout.getVariables().has('Player')).toBe(true);
  expect(onFinalEdit).toHaveBeenCalledOnce();
  expect(onApply).toHaveBeenCalledWith('Player', 'Player');
});

test('no new name means another variable where events use it, even if these have yet to follow a former one', async () => {
  const { type, press, layout, actions } = await renameInDialog();
  // A local variable of the event would hide a scene variable of the same name from the action. At
  // this point the action still says Wind, although the list says Breeze, so the check for
  // conflicts has to look for uses of the former name. The result is Storm2.
  layout.getEvents().getEventAt(0).getVariables().insertNew('Storm', 0);
  await type('Breeze', 'name', 'Storm');
  await press('Apply');
  expect(actions.get(0).parameters).toEqual(['Storm2', '+', 'Storm2']);
});

test('events that have followed a rename use no undeclared variable', async () => {
  const { project, layout, actions } = makeSceneUsingWind();
  const { variablesContainer, onComputeAllVariableNames } = makeSceneVariablesTab(project, layout);
  const editTarget = {
    kind: 'variables',
    place: { project, layout },
    variables: variablesContainer,
  } as const;
  // Compares the container with its former state and lets the events follow the difference. The
  // edit is marked as a refactoring because the notice about undeclared variables computes its
  // names again after such edits.
  const onVariablesUpdated = (former: SerializerElement) => {
    const changeset = vn.WholeProjectRefactorer.computeChangesetForVariablesContainer(
      former,
      variablesContainer,
    );
    edit(editTarget, () => followVariables(project, variablesContainer, changeset, former), {
      refactors: true,
    });
  };
  const { type, select, press } = showList(
    {},
    { variablesContainer, onComputeAllVariableNames, onVariablesUpdated },
  );
  await type('Wind', 'name', 'Breeze');
  expect(actions.get(0).parameters).toContain('Breeze');
  // Had the names been computed before the events followed, the notice would still list Wind here.
  expect(screen.queryByText(/not declared in this list/)).toBeNull();
  select('Breeze');
  // A deletion leaves the action as it is, so Breeze is now used without being declared.
  await press('Delete');
  expect(screen.getByText(/not declared in this list/).textContent).toContain('Breeze');
});

test('Cancel asks, and leaves the project exactly as it was', async () => {
  const { press, project, original, onFinalEdit, onCancel } = await renameInDialog();
  await press('Cancel');
  await screen.findByText('Cancel your changes?');
  // The second press answers the question that the first one opened.
  await press('Cancel');
  expect(onCancel).toHaveBeenCalledOnce();
  // Both the rename and the created Player must be gone.
  expect(project.save()).toEqual(original);
  expect(onFinalEdit).not.toHaveBeenCalled();
});

test('undo steps of events follow a variable of a group that is renamed', () => {
  const { project, layout } = makeScene({});
  makeVariables({ Life: 1 }, layout.getObjects().getObject('Gull').getVariables());
  const group = layout.getObjects().getObjectGroups().insertNew('Birds', 0);
  group.addObject('Gull');
  const events = { kind: 'events', place: { project, layout }, events: layout.getEvents() } as const;
  // The history has to be open before the edits below, or they would not be recorded as steps.
  onTestFinished(openHistory(events, 10));
  const actions = [{ type: { value: 'SetNumberObjectVariable' }, parameters: ['Gull', 'Life', '=', '1'] }];
  edit(events, () => events.events.load([{ type: eventTypes.standard, actions }]));
  // From here on the action exists only in the undo history, where the rename has to find it.
  edit(events, () => events.events.clear());

  const accessor = new ProjectScopedContainersAccessor({ project, layout });
  const { variablesContainer, editTarget, refactor } = makeGroupVariablesTab(accessor, group);
  // The identifiers must be there before the snapshot is taken. They let the variable in it be
  // matched with the renamed one, which would otherwise look like a deletion and an addition.
  variablesContainer.ensurePersistentUuids();
  const snapshot = new vn.SerializerElement();
  variablesContainer.serializeTo(snapshot);
  variablesContainer.rename('Life', 'Energy');
  edit(editTarget!, () => refactor?.(snapshot), { refactors: true });
  // Takes back the clearing, so the action returns from the history, by now with the name Energy.
  undoEdit(events);
  expect(JSON.stringify(events.events.save())).toContain('["Gull","Energy","=","1"]');
});

/**
 * Made once, outside the component, so that `use` meets the same pending promise in each render
 * and keeps suspending.
 */
const neverLoaded = new Promise<never>(() => {});
const Loading = () => use(neverLoaded);

test('a render of the dialog that React discards leaves no identifiers in the project', () => {
  const { project, layout } = makeScene({ Score: 1 });
  const original = project.save();
  // The dialog renders first, then its sibling suspends and React drops them both without running
  // their effects. Anything the dialog wrote to the project while rendering would stay there, with
  // no cleanup to remove it.
  show(
    <Suspense>
      <SceneVariablesDialog project={project} layout={layout} onCancel={vi.fn()} onApply={vi.fn()} />
      <Loading />
    </Suspense>,
  );
  expect(project.save()).toEqual(original);
});

test('Cancel takes back the variable that the dialog was opened to create, whatever an agent did meanwhile', async () => {
  const { project, layout } = makeScene({ Score: 1 });
  const original = project.save();
  const initiallySelectedVariable = { variableName: 'Lives', shouldCreate: true };
  const { press } = show(
    <SceneVariablesDialog
      {...{ project, layout, initiallySelectedVariable }}
      onCancel={vi.fn()}
      onApply={vi.fn()}
    />,
  );
  // The variable is in the project as soon as the dialog is open, before anything is applied.
  expect(readVariables(layout.getVariables())).toEqual({ Score: 1, Lives: 0 });
  // An edit of another origin that changes nothing itself. It must not make the dialog take the
  // new variable for something to keep.
  edit({ kind: 'properties', place: { project } }, undefined, { origin: 'tool' });
  await press('Cancel');
  expect(project.save()).toEqual(original);
});

test('what was typed is kept when the dialog leads to the variables of the object', async () => {
  const { project, layout, container } = makeScene({ Life: 1 });
  const { type, press } = show(
    <VariablesEditorDialog
      title=""
      project={project}
      projectScopedContainersAccessor={new ProjectScopedContainersAccessor({ project, layout })}
      tabs={[{ id: 'variables', label: '', variablesContainer: container }]}
      onCancel={vi.fn()}
      onApply={vi.fn()}
      onEditObjectVariables={vi.fn()}
    />,
  );
  await type('Life', 'value', '5');
  await press('Edit Object Variables');
  // Unmounts the dialog with neither Apply nor Cancel pressed. The typed 5 must not be rolled back
  // on that path.
  cleanup();
  expect(readVariables(container)).toEqual({ Life: 5 });
});
