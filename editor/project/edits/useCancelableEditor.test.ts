// @vitest-environment happy-dom

import { createCoreLibrary } from '@core/initialize';
import type { Project } from '@core/library';
import type { SerializableObject } from '@core/serialization/SerializableObject';
import { buildProjectWithUses } from '@core/testing/richUses';
import { renameEntity } from '@editor/extensions/edits/entityEdits';
import { getPropertyLists, renameProperty } from '@editor/extensions/edits/properties';
import { renameResource } from '@editor/resources/resourceEdits';
import { renderHook } from '@testing-library/react';
import { Suspense, use } from 'react';
import { expect, onTestFinished, test } from 'vitest';
import {
  addMissingRequiredBehaviors,
  followObjectList,
  removeObjects,
  renameObjectOrGroup,
} from '../objects/objectEdits';
import { ProjectScopedContainersAccessor } from '../scope/ProjectScopedContainersAccessor';
import { useFindDialogFiles } from './cancelableFiles';
import { edit, type ProjectEdit, subscribeToEdits } from './edit';
import { useSerializableObjectCancelableEditor } from './useCancelableEditor';

globalThis.vn = createCoreLibrary();

/**
 * Made once, outside the component, so that repeated renders wait for the same promise.
 */
const neverLoaded = new Promise<never>(() => {});

/**
 * Opens a dialog on a layer of a new project. The hook runs inside `Suspense`, so a test can let
 * the dialog disappear in two ways: `unmount` removes it, while `suspend` hides it as if it were
 * loading.
 */
function openLayer() {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const layer = project.insertNewLayout('Shore', 0).getLayers().getLayerAt(0);
  const target = { kind: 'layers', place: { project }, layer } as const;
  const { result, rerender, unmount } = renderHook(
    ({ isLoading }) => {
      const options = { serializableObject: layer, targets: [target], onCancel() {} };
      const dialog = useSerializableObjectCancelableEditor(options);
      // Comes after the hook of the dialog and is first reached on a rerender, when the dialog is
      // already mounted. React then hides the content and keeps its state; it cleans up layout
      // effects, but not passive ones.
      if (isLoading) use(neverLoaded);
      return dialog;
    },
    { initialProps: { isLoading: false }, wrapper: Suspense },
  );
  return { layer, target, dialog: result, suspend: () => rerender({ isLoading: true }), unmount };
}

// The edit by the tool comes before the first one of the user, so it belongs to what Cancel goes
// back to: the layer stays invisible, while the field of view returns from 80 to 45.
test('Cancel takes back what the user did in the dialog, and not what an agent did before that', async () => {
  const { layer, target, dialog } = openLayer();
  edit(target, () => layer.setVisibility(false), { origin: 'tool' });
  edit(target, () => layer.setCamera3DFieldOfView(80));
  await dialog.current.discardChanges();
  expect([layer.getVisibility(), layer.getCamera3DFieldOfView()]).toEqual([false, 45]);
});

test('Cancel says that running games may lack code for what it gives back, also if the last edit needed none', async () => {
  const { target, dialog } = openLayer();
  edit({ ...target, isNewTypeUsed: true });
  // The last edit lacks `isNewTypeUsed`, so a dialog that reported just its latest target would
  // lose the flag of the edit before.
  edit(target);
  const edits: ProjectEdit[] = [];
  // Subscribes after the two edits, so the list holds what Cancel itself reports: one edit, with
  // the flag.
  onTestFinished(subscribeToEdits((each) => edits.push(each)));
  await dialog.current.discardChanges();
  expect(edits.map((each) => each.target)).toEqual([{ ...target, isNewTypeUsed: true }]);
});

test('files that were overwritten in a dialog are put back without Apply', async () => {
  const restored: string[] = [];
  for (const end of ['apply', 'disappear'] as const) {
    const { target, dialog, unmount } = openLayer();
    // This hook is rendered in a tree of its own and still has to find the open dialog, so it
    // can't depend on being a child of it.
    const files = renderHook(useFindDialogFiles).result.current()!;
    files.restoreOnCancel(async () => void restored.push(end));
    files.notifyOfChange();
    // The layer wasn't edited, so the overwritten files alone have to count as unsaved changes.
    expect(dialog.current.hasUnsavedChanges()).toBe(true);
    if (end === 'apply') dialog.current.applyChanges(target);
    unmount();
  }
  // Both dialogs were unmounted, but the one with Apply keeps its files. There is no wait before
  // this check: an async function without `await` runs its body as soon as it is called.
  expect(restored).toEqual(['disappear']);
});

test('a dialog that disappears without an answer leaves nothing half done, and one that loads keeps its changes', () => {
  const { layer, target, unmount } = openLayer();
  edit(target, () => layer.setCamera3DFieldOfView(80));
  // The test doesn't wait after this, so the change from 80 back to 45 has to be complete when
  // `unmount` returns.
  unmount();
  expect(layer.getCamera3DFieldOfView()).toBe(45);

  const loading = openLayer();
  edit(loading.target, () => loading.layer.setCamera3DFieldOfView(80));
  // A cleanup that took this for the end of the dialog would set the field of view back to 45
  // while the user waits.
  loading.suspend();
  expect(loading.layer.getCamera3DFieldOfView()).toBe(80);
});

type Rename = (project: Project, oldName: string, newName: string) => void;

const getBehavior = (project: Project, name: string) => {
  const eventsFunctionsExtension = project.getEventsFunctionsExtension('Harbor');
  const eventsBasedBehavior = eventsFunctionsExtension.getEventsBasedBehaviors().get(name);
  return { project, eventsFunctionsExtension, eventsBasedBehavior };
};

const renameBehavior: Rename = (project, oldName, newName) =>
  void renameEntity(getBehavior(project, oldName), newName);

const renameBehaviorProperty: Rename = (project, oldName, newName) => {
  const [list] = getPropertyLists(new ProjectScopedContainersAccessor(getBehavior(project, 'Floating')));
  renameProperty(list, list.properties.get(oldName), newName);
};

const renameImage: Rename = (project, oldName, newName) =>
  renameResource(project, project.getResourcesManager().getResource(oldName), newName);

/**
 * Looks the object up by the name it has at the time of the call, so the same function serves for
 * renaming it and for renaming it back.
 */
const renameObject: Rename = (project, oldName, newName) => {
  const place = { project, layout: project.getLayout('Shore') };
  const object = place.layout.getObjects().getObject(oldName);
  renameObjectOrGroup(place, new ProjectScopedContainersAccessor(place), object, newName);
};

const getGull = (project: Project) => project.getLayout('Shore').getObjects().getObject('Gull');
const openGull = (project: Project) => {
  const gull = getGull(project);
  return { item: gull, change: () => gull.removeBehavior('Floating') };
};

// In these rows, `change` takes out of the item what refers to the renamed thing. The later rename
// then can't reach that reference in the item itself, and it has to be rewritten in the content
// that Cancel puts back.
test.each<
  [
    what: string,
    name: string,
    rename: Rename,
    open: (project: Project) => { item: SerializableObject; change: () => void },
  ]
>([
  ['the behavior of an object', 'Floating', renameBehavior, openGull],
  ['a property of the behavior of an object', 'Surface', renameBehaviorProperty, openGull],
  ['an object, also in its own behaviors', 'Gull', renameObject, openGull],
  [
    'the image of a global object',
    'image',
    renameImage,
    (project) => {
      const item = project.getObjects().getObject('Keeper');
      return {
        item,
        // The images of an animation go with it, so the object loses what it refers to there.
        change: () => vn.asSpriteConfiguration(item.getConfiguration()).getAnimations().removeAnimation(0),
      };
    },
  ],
  [
    'the image of a layer',
    'image',
    renameImage,
    (project) => {
      const item = project.getLayout('Shore').getLayers().getLayer('Sky');
      return { item, change: () => item.getEffects().removeEffect('Fog') };
    },
  ],
  [
    'the image of the loading screen',
    'image',
    renameImage,
    (project) => {
      // `lendFormerContent` has a branch of its own for the loading screen, which is in none of
      // the lists: during a refactoring, its image stands among the platform-specific assets under
      // `copyName`.
      const item = project.getLoadingScreen();
      return { item, change: () => item.setBackgroundImageResourceName('') };
    },
  ],
  [
    'a member of a group',
    'Gull',
    renameObject,
    (project) => {
      const item = project.getLayout('Shore').getObjects().getObjectGroups().get('Animals');
      return { item, change: () => item.removeObject('Gull') };
    },
  ],
])('Cancel brings back %s under its present name', async (_what, name, rename, open) => {
  const project = buildProjectWithUses();
  const { item, change } = open(project);
  const original = item.save();
  // A trial before the dialog opens: what the untouched item looks like after the rename is what
  // Cancel has to produce later. Renaming back must restore the item exactly, or the dialog would
  // start from other content. The last check makes sure that the rename affects the item.
  rename(project, name, 'Renamed');
  const renamed = item.save();
  rename(project, 'Renamed', name);
  expect(item.save()).toEqual(original);
  expect(renamed).not.toEqual(original);

  const { result } = renderHook(() =>
    useSerializableObjectCancelableEditor({
      serializableObject: item,
      targets: [{ kind: 'properties', place: { project } }],
      useProjectToUnserialize: project,
      onCancel() {},
    }),
  );
  // The order matters: the reference is removed first and the rename follows. For 'Floating', the
  // object has no such behavior when it becomes 'Renamed', and Cancel still has to bring it back
  // as 'Renamed'.
  edit({ kind: 'properties', place: { project } }, change);
  rename(project, name, 'Renamed');
  await result.current.discardChanges();
  // Compares with the result of the trial. The check after it searches for `copyName`, which
  // `JSON.stringify` writes as an escape sequence; `String.raw` keeps the backslash of that
  // sequence.
  expect(item.save()).toEqual(renamed);
  // No copy stays in the project.
  expect(JSON.stringify(project.save())).not.toContain(String.raw`\u0000`);
});

test('Cancel leaves an object the behavior that one of its own has come to need', async () => {
  const project = buildProjectWithUses();
  const gull = getGull(project);
  const target = { kind: 'objects', place: { project }, object: gull } as const;
  const { result } = renderHook(() =>
    useSerializableObjectCancelableEditor({
      serializableObject: gull,
      targets: [target],
      useProjectToUnserialize: project,
      onCancel() {},
    }),
  );
  const { properties } = getBehavior(project, 'Floating').eventsBasedBehavior;
  const behaviorType = 'PlatformBehavior::PlatformerObjectBehavior';
  // Inserted after the dialog opened, so the content that Cancel goes back to knows neither this
  // property nor the behavior it asks for.
  properties.insertNew('Needed', 0).setType('Behavior').addExtraInfo(behaviorType);
  addMissingRequiredBehaviors(project);
  await result.current.discardChanges();
  // The value of the property is the name of a behavior of the same object. Looking it up by that
  // name shows both that the property is filled in and that the behavior it names is there.
  const needed = gull.getBehavior('Floating').getProperties().items.get('Needed')!.value;
  expect(gull.getBehavior(needed).getTypeName()).toBe(behaviorType);
});

test('Cancel brings no object back into a group that was deleted meanwhile', async () => {
  const project = buildProjectWithUses();
  const layout = project.getLayout('Shore');
  const objects = layout.getObjects();
  const group = objects.getObjectGroups().get('Animals');
  const members = () => group.getAllObjectsNames().toJSArray();
  const target = { kind: 'objectGroups', place: { project, layout }, group } as const;
  const { result } = renderHook(() =>
    useSerializableObjectCancelableEditor({ serializableObject: group, targets: [target], onCancel() {} }),
  );
  // Read before 'Keeper' is added, since Cancel has to take that addition back, too.
  const original = members();
  edit(target, () => group.addObject('Keeper'));
  const place = { ...target.place, objectsContainer: objects, globalObjectsContainer: project.getObjects() };
  // Deletes the object while the dialog is open. The former content of the group still lists
  // 'Gull', so putting it back unchanged would leave a member that no longer exists.
  removeObjects(place, [objects.getObject('Gull')]);
  await result.current.discardChanges();
  // Without 'Gull' in the group from the start, the filter below would remove nothing and the test
  // would prove nothing.
  expect(original).toContain('Gull');
  expect(members()).toEqual(original.filter((name) => name !== 'Gull'));
  expect(JSON.stringify(project.save())).not.toContain(String.raw`\u0000`);
});

test.each(['the behaviors of an object', 'the behaviors of a child', 'the variables of a child'])(
  'Cancel brings %s back with all that was set for them elsewhere, whatever an agent did meanwhile',
  async (what) => {
    const project = buildProjectWithUses();
    const layout = project.getLayout('Shore');
    const eventsBasedObject = project.getEventsBasedObject('Harbor::Boat');
    const variants = [
      eventsBasedObject.getDefaultVariant(),
      eventsBasedObject.getVariants().getVariant('Old'),
    ];
    // The child gets different values in the two variants: 'Draught' and 'Load' are 0 in the
    // default variant and 1 in 'Old'. If Cancel filled 'Old' from the default variant, the 1 would
    // be lost and the comparison would fail. `hull` is the child of the default variant.
    const [hull] = variants.map((variant, index) => {
      const child = variant.getObjects().getObject('Hull');
      child.addNewBehavior(project, 'Harbor::Floating', 'Floating').updateProperty('Draught', `${index}`);
      child.getVariables().insertNew('Load', 0).setValue(index);
      return child;
    });
    const isInScene = what === 'the behaviors of an object';
    const place = isInScene ? { project, layout } : { project, eventsBasedObject };
    const object = isInScene ? getGull(project) : hull!;
    const variables = object.getVariables();
    const target = { kind: 'objects', place, object } as const;
    // Brings what depends on the list of objects up to date before `original` is read, so that a
    // difference found later comes from the dialog or from the edits made while it is open.
    followObjectList(place);
    // Reads more than the edited object: the whole events-based object with its variants, and the
    // data that the behaviors named 'Glow' share in the scene.
    const read = () => [
      eventsBasedObject.save(),
      layout.getBehaviorSharedData('Glow').getProperties().get('Brightness').getValue(),
    ];
    const original = read();

    const { result } = renderHook(() =>
      useSerializableObjectCancelableEditor({
        serializableObject: what === 'the variables of a child' ? variables : object,
        targets: [target],
        useProjectToUnserialize: project,
        onCancel() {},
      }),
    );
    // The variables are reported as an edit of their own container, while the behaviors are
    // removed as an edit of the object.
    if (what === 'the variables of a child')
      edit({ kind: 'variables', place, variables }, () => variables.clear());
    else edit(target, () => ['Glow', 'Floating'].forEach((name) => void object.removeBehavior(name)));
    // Runs while the behaviors or variables are missing, so what is set for them outside the
    // edited object may be dropped here. Cancel can't count on finding it in the project
    // afterwards.
    edit({ kind: 'objects', place }, () => followObjectList(place), { origin: 'tool' });
    await result.current.discardChanges();
    expect(read()).toEqual(original);
  },
);
