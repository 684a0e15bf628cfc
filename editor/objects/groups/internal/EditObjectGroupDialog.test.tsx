// @vitest-environment happy-dom
import { createCoreLibrary } from '@core/initialize';
import { buildRichProject } from '@core/testing/richProject';
import { edit, isDrafted } from '@editor/project/edits/edit';
import { editObjectBehaviors, followObjectList } from '@editor/project/objects/objectEdits';
import { makeDisposableAccessor } from '@editor/project/scope/ExtensionScopeContainers';
import { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { type PreviewsState, PreviewsStateContext } from '@editor/workbench/usePreviews';
import { act, cleanup, screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, test, vi } from 'vitest';

// Has to be set before the dialogs are loaded, which is why they are imported dynamically below.
// Static imports would be evaluated before this assignment, and a module that uses `vn` while
// loading would fail.
globalThis.vn = createCoreLibrary();
const { EditObjectGroupDialog } = await import('./EditObjectGroupDialog');
const { ObjectGroupEditorDialog } = await import('../ObjectGroupEditorDialog');
const { ObjectGroupVariablesDialog } = await import('@editor/variables/dialogs/ObjectGroupVariablesDialog');
const { ObjectVariablesDialog } = await import('@editor/variables/dialogs/ObjectVariablesDialog');

// Runs the same check for three dialogs: while one is open, the things it works on are marked as
// drafted, and closing it releases them.
test.each(['group', 'group variables', 'object variables'])(
  'tools leave what the dialog for %s needs alone until it is closed',
  (dialog) => {
    const project = vn.ProjectHelper.createNewVNRTProject();
    const layout = project.insertNewLayout('Shore', 0);
    const objectsContainer = layout.getObjects();
    const object = objectsContainer.insertNewObject(project, 'Sprite', 'Gull', 0);
    const group = objectsContainer.getObjectGroups().insertNew('Birds', 0);
    group.addObject('Gull');
    const projectScopedContainersAccessor = new ProjectScopedContainersAccessor({ project, layout });
    // The layout's objects are the local ones here and the project's are the global ones, as for a
    // scene in the editor.
    const place = { project, layout, objectsContainer, globalObjectsContainer: project.getObjects() };
    const previews = { hotReloadPreviewButtonProps: {} } as PreviewsState;
    const props = { project, projectScopedContainersAccessor, onCancel: vi.fn(), onApply: vi.fn() };
    renderWidget(
      <PreviewsStateContext value={previews}>
        {dialog === 'group' && (
          <EditObjectGroupDialog {...{ group, place, projectScopedContainersAccessor }} onClose={vi.fn()} />
        )}
        {dialog === 'group variables' && <ObjectGroupVariablesDialog {...props} objectGroup={group} />}
        {dialog === 'object variables' && <ObjectVariablesDialog {...props} object={object} />}
      </PreviewsStateContext>,
    );
    // The variables of the object are drafted in all three cases. The second subject is the object
    // itself in its own dialog and the group in the other two.
    const subjects = [object.getVariables(), dialog === 'object variables' ? object : group];
    expect(subjects.map(isDrafted)).toEqual([true, true]);
    // What is edited beside the dialog doesn't wait for it.
    editObjectBehaviors({ kind: 'objects', place, object }, () =>
      object.addNewBehavior(project, 'Physics2::Physics2Behavior', 'Physics'),
    );
    // Shared data on the layout shows that the edit took full effect at once, although the
    // variables of the same object are still drafted.
    expect(layout.hasBehaviorSharedData('Physics')).toBe(true);
    // Unmounts the dialog, which stands for closing it without applying.
    cleanup();
    expect(subjects.map(isDrafted)).toEqual([false, false]);
  },
);

test('the children of all variants get the variables of the group that they join', async () => {
  const project = buildRichProject();
  const eventsFunctionsExtension = project.getEventsFunctionsExtension('Harbor');
  const eventsBasedObject = project.getEventsBasedObject('Harbor::Boat');
  const objectsContainer = eventsBasedObject.getObjects();
  objectsContainer.insertNewObject(project, 'Sprite', 'Flag', 0);
  // Only 'Hull' has the variable at first, so finding it on another object later proves that it
  // was spread.
  objectsContainer.getObject('Hull').getVariables().insertNew('Load', 0).setValue(7);
  const scope = { project, eventsFunctionsExtension, eventsBasedObject };
  // 'Flag' and the variable were added directly and not through an edit, so the variants have to
  // be brought in line by hand before the test starts.
  followObjectList(scope);
  const place = { ...scope, objectsContainer, globalObjectsContainer: null };
  const variant = eventsBasedObject.getVariants().getVariant('Old').getObjects();
  // Looks into the variant 'Old' and not into the objects that the dialog edits, so it shows
  // whether the changes reached the variants too.
  const findOwners = () =>
    ['Hull', 'Sail', 'Flag'].filter((name) => variant.getObject(name).getVariables().has('Load'));

  const { user } = renderWidget(
    <PreviewsStateContext value={{ hotReloadPreviewButtonProps: {} } as PreviewsState}>
      <ObjectGroupEditorDialog
        group={null}
        place={place}
        projectScopedContainersAccessor={makeDisposableAccessor(scope).accessor}
        onClose={vi.fn()}
      />
    </PreviewsStateContext>,
  );
  // Waits for the field, since it may not be there yet when the dialog or the tab has just
  // changed.
  const add = async (name: string) => user.type(await screen.findByRole('combobox'), `${name}{Enter}`);
  await add('Hull');
  await add('Sail');
  await user.click(screen.getByRole('checkbox'));
  await user.click(screen.getByRole('button', { name: 'Create' }));
  // The variable has reached 'Sail' through the new group, while 'Flag' is no member yet and stays
  // without it.
  expect(findOwners()).toEqual(['Hull', 'Sail']);
  // After creation the dialog opens on the variables, so the tab with the members has to be chosen
  // first.
  await user.click(screen.getByRole('tab', { name: 'Objects' }));
  await add('Flag');
  await user.click(screen.getByRole('button', { name: 'Apply' }));
  // Joining the existing group gives 'Flag' the variable as well, once the dialog is applied.
  expect(findOwners()).toEqual(['Hull', 'Sail', 'Flag']);
});

test('a new group gets the objects that were chosen, whatever a tool has renamed or deleted since', async () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const layout = project.insertNewLayout('Shore', 0);
  const objectsContainer = layout.getObjects();
  const place = { project, layout, objectsContainer, globalObjectsContainer: project.getObjects() };
  // Each one is inserted at 0, so the container ends up in reverse order: 'Crab', 'Tern', 'Gull'.
  // The group is expected in the order of choosing instead.
  for (const name of ['Gull', 'Tern', 'Crab']) objectsContainer.insertNewObject(project, 'Sprite', name, 0);
  const { user } = renderWidget(
    <PreviewsStateContext value={{ hotReloadPreviewButtonProps: {} } as PreviewsState}>
      <ObjectGroupEditorDialog
        group={null}
        place={place}
        projectScopedContainersAccessor={new ProjectScopedContainersAccessor({ project, layout })}
        onClose={vi.fn()}
      />
    </PreviewsStateContext>,
  );
  for (const name of ['Gull', 'Tern', 'Crab'])
    await user.type(await screen.findByRole('combobox'), `${name}{Enter}`);
  // Changes the project while the dialog is open, as a tool would. `act` lets React handle the
  // resulting updates before the click.
  act(() =>
    edit({ kind: 'objects', place }, () => {
      objectsContainer.getObject('Gull').setName('Albatross');
      objectsContainer.removeObject('Crab');
    }),
  );
  await user.click(screen.getByRole('button', { name: 'Create' }));
  // No name was typed, so the group is found under the default one.
  const group = objectsContainer.getObjectGroups().get('Group');
  // The renamed object is a member under its new name, which means that the choice followed it.
  // The deleted one is left out instead of leaving a name without an object.
  expect(group.getAllObjectsNames().toJSArray()).toEqual(['Albatross', 'Tern']);
});
