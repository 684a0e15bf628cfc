// @vitest-environment happy-dom
import type { Layout, vnObject } from '@core/library';
import { edit, openHistory, subscribeToEdits, undoEdit } from '@editor/project/edits/edit';
import { renameObjectOrGroup } from '@editor/project/objects/objectEdits';
import { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { ResourceManagementContext } from '@editor/resources/ResourceManagementContext';
import type { ResourceManagementProps } from '@editor/resources/ResourceManagementProps';
import {
  type HotReloadPreviewButtonProps,
  type PreviewsState,
  PreviewsStateContext,
} from '@editor/workbench/usePreviews';
import { type Workbench, WorkbenchContext } from '@editor/workbench/Workbench';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { vn } from '@runtime/testing/loadExtensions';
import { act, screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, onTestFinished, test, vi } from 'vitest';

// Static imports are evaluated before the first statement of a module, so the dialog is loaded
// with a dynamic import, after the global `vn` is in place. Imported statically, it would be
// evaluated before the stub exists.
vi.stubGlobal('vn', vn);
const { ObjectEditorDialog } = await import('./ObjectEditorDialog');

const resourceManagement = {
  resourceSources: [],
  resourceExternalEditors: [],
  getStorageProvider: () => ({}),
} as unknown as ResourceManagementProps;

/**
 * Mounts the dialog inside three contexts that hold only bare stubs, with `previews` as the props
 * of the preview button. `onClose` does nothing, so the dialog stays mounted after Apply.
 * `project` is declared further down, which works because it is read only when a test calls this.
 */
function openDialog(layout: Layout, object: vnObject, previews: Partial<HotReloadPreviewButtonProps> = {}) {
  const place = { project, layout };
  return renderWidget(
    <WorkbenchContext value={{} as Workbench}>
      <PreviewsStateContext value={{ hotReloadPreviewButtonProps: previews } as PreviewsState}>
        <ResourceManagementContext value={resourceManagement}>
          <ObjectEditorDialog
            object={object}
            place={place}
            layersContainer={layout.getLayers()}
            projectScopedContainersAccessor={new ProjectScopedContainersAccessor(place)}
            onClose={() => {}}
          />
        </ResourceManagementContext>
      </PreviewsStateContext>
    </WorkbenchContext>,
  );
}
/**
 * The tests share this one project, so each inserts a layout under a name of its own. That keeps
 * the objects called Gull apart, since each belongs to a different layout.
 */
const project = vn.ProjectHelper.createNewVNRTProject();

/** Running games get the code of new types when an edit says that there are some. */
async function applyAndReadIsNewTypeUsed(user: ReturnType<typeof openDialog>['user']) {
  // Subscribing right before the click keeps edits that the test made earlier out of the record,
  // so the last call comes from Apply.
  const listener = vi.fn<Parameters<typeof subscribeToEdits>[0]>();
  onTestFinished(subscribeToEdits(listener));
  await user.click(screen.getByRole('button', { name: 'Apply' }));
  const target = listener.mock.lastCall?.[0].target;
  // The kind is checked first because only the target of an object edit is asked for the flag. If
  // no edit arrived, the result is false.
  return target?.kind === 'objects' && target.isNewTypeUsed;
}

test('running games get the code of a behavior that was added in the dialog', async () => {
  const layout = project.insertNewLayout('Cliff', 0);
  const object = layout.getObjects().insertNewObject(project, 'Sprite', 'Gull', 0);
  const launchHotReloadPreview = vi.fn();
  const { user } = openDialog(layout, object, { launchHotReloadPreview });
  await user.click(await screen.findByRole('button', { name: 'Run a preview' }));
  expect(launchHotReloadPreview).toHaveBeenCalledOnce();
  // The draft listens to project edits and remembers `isNewTypeUsed` if the target names its own
  // object, then passes it on in the edit that Apply makes. With a different object in the target
  // the flag would be ignored.
  const target = { kind: 'objects', place: { project, layout }, object, isNewTypeUsed: true } as const;
  act(() => edit(target, () => object.addNewBehavior(project, 'Tween::TweenBehavior', 'Tween')));
  expect(await applyAndReadIsNewTypeUsed(user)).toBe(true);
});

test('running games get new code when the object has lost a behavior in the dialog', async () => {
  const layout = project.insertNewLayout('Marsh', 0);
  const object = layout.getObjects().insertNewObject(project, 'Sprite', 'Gull', 0);
  // Added before the dialog opens, so the behavior belongs to the content that the draft starts
  // from, and its removal is a change against that.
  object.addNewBehavior(project, 'Tween::TweenBehavior', 'Tween');
  // Answers the confirmation with yes, so that Delete goes through without a person.
  vi.spyOn(EditorWindow, 'showConfirmDialog').mockReturnValue(true);
  const { user } = openDialog(layout, object);
  await user.click(await screen.findByRole('tab', { name: 'Behaviors' }));
  await user.click(await screen.findByRole('button', { name: 'More actions' }));
  await user.click(await screen.findByText('Delete'));
  // The object is edited in place, so the behavior is already gone before Apply is clicked.
  expect(object.hasBehaviorNamed('Tween')).toBe(false);
  expect(await applyAndReadIsNewTypeUsed(user)).toBe(true);
});

// Sit, Walk and Fly start at 0, 1 and 2. Moving Fly to the top gives Fly, Sit, Walk, and moving
// Sit from 1 to the bottom gives Fly, Walk, Sit. An instance that showed 0 goes to 1 and then 2,
// one that showed 1 goes to 2 and back to 1, and one that showed 2 goes to 0.
test('instances keep the animation that they were given when it moves, also one that undo brings back', async () => {
  const layout = project.insertNewLayout('Shore', 0);
  const object = layout.getObjects().insertNewObject(project, 'Sprite', 'Gull', 0);
  object.getConfiguration().load({ animations: ['Sit', 'Walk', 'Fly'].map((name) => ({ name })) });
  const instances = layout.getInitialInstances();
  // The first instance gets no animation property, to check that moving animations does not give
  // it one.
  for (const animation of [undefined, 0, 1, 2]) {
    const instance = instances.insertNewInitialInstance();
    instance.setObjectName('Gull');
    if (animation !== undefined) instance.setRawDoubleProperty('animation', animation);
  }
  const target = { kind: 'instances', place: { project, layout }, instances } as const;
  // The history has to be open before the removal below, or there would be nothing for `undoEdit`
  // to bring back.
  onTestFinished(openHistory(target, 10));
  // Takes away the instance that shows Fly, so it is absent from the layout while the animations
  // are moved and applied.
  edit(target, () => instances.removeInstance(instances.instances[3]!));
  const { user } = openDialog(layout, object);
  // The buttons are looked up anew for each move, so `index` counts in the order that the previous
  // move left behind.
  const move = async (index: number, place: string) => {
    await user.click((await screen.findAllByRole('button', { name: 'Move' }))[index]!);
    await user.click(await screen.findByText(place));
  };
  await move(2, 'Move to top');
  await move(1, 'Move to bottom');
  await user.click(screen.getByRole('button', { name: 'Apply' }));
  // The returning instance was stored with animation 2 and must come back with 0, the new place of
  // Fly.
  undoEdit(target);
  const shown = instances.instances.map(({ numberProperties }) => numberProperties?.get('animation'));
  expect(shown).toEqual([undefined, 2, 1, 0]);
});

test('Apply keeps the name that the object was given elsewhere', async () => {
  const layout = project.insertNewLayout('Harbor', 0);
  const object = layout.getObjects().insertNewObject(project, 'Sprite', 'Gull', 0);
  const place = { project, layout };
  const { user } = openDialog(layout, object);
  const apply = await screen.findByRole('button', { name: 'Apply' });
  // The rename happens while the dialog is open and its name field is untouched. The draft then
  // has no chosen name, so Apply must not write back Gull, the name from when the dialog opened.
  act(() => renameObjectOrGroup(place, new ProjectScopedContainersAccessor(place), object, 'Tern'));
  await user.click(apply);
  expect(object.getName()).toBe('Tern');
});

// The last column is the expected `refactors` flag. The draft compares variables and behaviors
// before and after, leaving out variable values: Life going from 1 to 2 counts as no difference,
// while the added Speed does. Animations are not part of the comparison.
test.each([
  ['nothing', () => {}, false],
  [
    'how the object looks',
    (object: vnObject) => object.getConfiguration().load({ animations: [{ name: 'Fly' }] }),
    false,
  ],
  ['the value of a variable', (object: vnObject) => object.getVariables().get('Life').setValue(2), false],
  ['a variable', (object: vnObject) => object.getVariables().insertNew('Speed', 0), true],
])(
  'Apply searches all events only if they can mention what has changed: %s',
  async (what, change, isSearched) => {
    const layout = project.insertNewLayout(`Cave with ${what}`, 0);
    const object = layout.getObjects().insertNewObject(project, 'Sprite', 'Bat', 0);
    // Life exists before the dialog opens, so changing its value later does not look like a new
    // variable.
    object.getVariables().insertNew('Life', 0).setValue(1);
    const { user } = openDialog(layout, object);
    const apply = await screen.findByRole('button', { name: 'Apply' });
    act(() => edit({ kind: 'objects', place: { project, layout }, object }, () => void change(object)));
    // Subscribed after the change was made, so the listener does not record the test's own edit.
    const listener = vi.fn();
    onTestFinished(subscribeToEdits(listener));
    await user.click(apply);
    expect(listener.mock.lastCall?.[0].refactors).toBe(isSearched);
  },
);
