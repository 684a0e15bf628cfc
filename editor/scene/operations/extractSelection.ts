/*
 * Turns the instances selected in a scene into a reusable item: an external layout, or a custom
 * object whose default variant holds copies of them. Both ways serialize the instances, add the
 * copies to a new container and only then delete the selection, because the copies are read from
 * it. The custom object way first measures the selection, as the box gives the size of the variant
 * and the place of the one instance that replaces the selected ones. Both end by closing their
 * dialog and passing the name of the new item to the project items.
 */
import type { EventsBasedObject, EventsFunctionsExtension, InitialInstance, Project } from '@core/library';
import { hasEntity } from '@editor/extensions/edits/entityEdits';
import { Rectangle } from '@editor/geometry/Rectangle';
import { edit } from '@editor/project/edits/edit';
import { insertNewExtension } from '@editor/project/items/extensions';
import { followObjectList, getValidatedObjectOrGroupName } from '@editor/project/objects/objectEdits';
import { serializeToJSObject, unserializeFromJSObject } from '@editor/project/serialization/serialization';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { t } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import type { SceneEditor } from '../model/SceneEditor';
import { findObject, is3DObject, type SceneTarget } from '../model/SceneTarget';
import { addSerializedInstancesToContainer } from './addInstances';
import { deleteSelection, inSceneOrder, serializeSelection } from './editSelection';
import { UnusedObjectsRemoval } from './UnusedObjectsRemoval';

export const getUniqueExternalLayoutName = (project: Project, name: string): string =>
  generateUniqueName(name, (each) => project.hasExternalLayoutNamed(each));

/** Locked instances are copied too, but stay in the scene. */
export function extractAsExternalLayout(editor: SceneEditor, wantedName: string): void {
  const { project, layout } = editor.target;
  // Without a layout there is nothing to associate the external layout with, so nothing is
  // extracted and the dialog stays open.
  if (!layout) return;
  const name = getUniqueExternalLayoutName(project, wantedName);
  edit({ kind: 'projectItems', place: { project } }, () => {
    // The count before the insertion is the index after the last one, so the new external layout
    // goes to the end.
    const externalLayout = project.insertNewExternalLayout(name, project.getExternalLayoutsCount());
    externalLayout.setAssociatedLayout(layout.getName());
    addSerializedInstancesToContainer({
      project,
      instancesContainer: externalLayout.getInitialInstances(),
      copyReferential: { x: 0, y: 0 },
      serializedInstances: serializeSelection(editor),
    });
  });
  deleteSelection(editor);
  editor.closeDialog('extractAsExternalLayout');
  editor.workbench.projectItems.onExtractAsExternalLayout(name);
}

export interface CustomObjectExtraction {
  extensionName: string;
  isNewExtension: boolean;
  objectName: string;
  shouldRemoveSceneObjectsWhenNoMoreInstance: boolean;
}

/**
 * Gives null when nothing can be measured, or when the 3D editor failed and the user was told; the
 * caller stops in both cases. The 2D box grows to whole numbers: a span from 10.3 to 20.2 becomes
 * 10 to 21, which still covers the selection. Its Z range is kept as measured.
 */
async function getSelectionAABB(editor: SceneEditor): Promise<Rectangle | null> {
  if (!editor.shownInGameEditor) {
    const box = editor.measurer.getAABBOf(editor.instancesSelection.getSelectedInstances());
    // The box of a turned instance has fractions, which all children would get.
    return (
      box &&
      new Rectangle(
        Math.floor(box.left),
        Math.floor(box.top),
        Math.ceil(box.right),
        Math.ceil(box.bottom),
        box.zMin,
        box.zMax,
      )
    );
  }
  try {
    // Without this await, a rejected promise would leave the try block and reach the caller
    // instead of the error box.
    return await editor.shownInGameEditor.getSelectionAABB();
  } catch (error) {
    console.error("Can't get the selection AABB.", error);
    showErrorBox({
      message: t(
        "The 3D editor didn't tell the size of the selection, so nothing was extracted. Please try again.",
      ),
      rawError: error,
      errorId: 'extract-custom-object-selection-bounds',
    });
    return null;
  }
}

export async function extractAsCustomObject(
  editor: SceneEditor,
  extraction: CustomObjectExtraction,
): Promise<void> {
  // Compared by identity after the wait below, which relies on getSelectedInstances giving the
  // same array as long as the selection stays the same.
  const selected = editor.instancesSelection.getSelectedInstances();
  const box = await getSelectionAABB(editor);
  if (!box || selected.length === 0) return;
  // The user may have selected something else meanwhile.
  if (editor.instancesSelection.getSelectedInstances() !== selected) return;
  const { target } = editor;
  const { project, objectsContainer, initialInstances } = target;

  const extension = findOrInsertExtension(project, extraction);
  const customObject = edit(
    {
      kind: 'extensions',
      place: { project },
      extensionNames: [extension.getName()],
      needsCodeRegeneration: true,
    },
    () => insertCustomObject(target, extension, extraction.objectName, selected, box),
  );
  // Both names are read back from the created items, as they may differ from the wanted ones:
  // getSafeName and generateUniqueName can change them.
  const type = vn.PlatformExtension.getObjectFullType(extension.getName(), customObject.getName());
  // The scene has names of its own, so the object may be called differently here than the custom
  // object in its extension.
  const name = getValidatedObjectOrGroupName(editor.projectScopedContainersAccessor, customObject.getName());

  const removal = extraction.shouldRemoveSceneObjectsWhenNoMoreInstance
    ? new UnusedObjectsRemoval(
        target,
        customObject.getObjects().objects.map((child) => child.getName()),
      )
    : null;
  edit({ kind: 'objects', place: target, isNewTypeUsed: true }, () => {
    objectsContainer.insertNewObject(project, type, name, 0);
    followObjectList(target);
    editor.editInstances(
      () => {
        const instance = initialInstances.insertNewInitialInstance();
        instance.setObjectName(name);
        instance.setX(box.left);
        instance.setY(box.top);
        instance.setZ(box.zMin);
        // The check for an empty selection above makes at(-1) certain to find an instance.
        instance.setLayer(selected.at(-1)!.layer);
        // Starting from 0 makes that the lowest result: Z orders 2 and 5 give 5, but -3 and -1
        // give 0.
        instance.setZOrder(selected.reduce((highest, { zOrder }) => Math.max(highest, zOrder), 0));
        // Comes after the lines that still read the layer and Z orders of the selected instances.
        deleteSelection(editor);
      },
      { type: 'DELETE', changed: [], companions: removal ? [removal] : [] },
    );
  });

  // Runs once the edit above has deleted the selected instances, since scene objects are to go
  // only when they have no instance left.
  removal?.redo();

  editor.closeDialog('extractAsCustomObject');
  editor.workbench.projectItems.onExtractAsEventBasedObject(extension.getName(), customObject.getName());
}

function findOrInsertExtension(project: Project, { extensionName, isNewExtension }: CustomObjectExtraction) {
  // If the chosen extension doesn't exist, a new one is inserted under the safe form of its name.
  if (!isNewExtension && project.hasEventsFunctionsExtensionNamed(extensionName))
    return project.getEventsFunctionsExtension(extensionName);
  return insertNewExtension(project, vn.Project.getSafeName(extensionName), 0);
}

function insertCustomObject(
  target: SceneTarget,
  extension: EventsFunctionsExtension,
  wantedName: string,
  instances: readonly InitialInstance[],
  box: Rectangle,
): EventsBasedObject {
  const { project } = target;
  const customObjects = extension.getEventsBasedObjects();
  const name = generateUniqueName(vn.Project.getSafeName(wantedName), (each) => hasEntity(extension, each));
  const customObject = customObjects.insertNew(name, customObjects.getCount());
  // The area starts at 0 on each axis and is as large as the box, so a selection from X 10 to 110
  // gives an area from 0 to 100.
  const variant = customObject.getDefaultVariant();
  variant.setAreaMinX(0);
  variant.setAreaMinY(0);
  variant.setAreaMinZ(0);
  variant.setAreaMaxX(box.width());
  variant.setAreaMaxY(box.height());
  variant.setAreaMaxZ(box.depth());

  // One child object per name, in the order of first use: instances of Tree, Crate and Tree give
  // Tree and Crate. A name without an object is dropped.
  const objects = [...new Set(instances.map(({ objectName }) => objectName))].flatMap(
    (objectName) => findObject(target, objectName) ?? [],
  );
  // The first object alone decides; without one, the custom object is rendered in 2D.
  customObject.markAsRenderedIn3D(!!objects[0] && is3DObject(target, objects[0].getName()));
  for (const object of objects) {
    const child = variant.getObjects().insertNewObject(project, object.getType(), object.getName(), 0);
    unserializeFromJSObject(child, serializeToJSObject(object), 'unserializeFrom', project);
    // The serialized data comes from the original object, so the copy needs an identifier of its
    // own.
    child.resetPersistentUuid();
  }

  const rankLayer = ({ layer }: InitialInstance) => target.layersContainer.getLayerPosition(layer);
  // Sorted from back to front: by layer, then by Z order, and ties keep the scene order as sorting
  // is stable. When several layers are merged, the index in this order becomes the new Z order. A
  // tree with Z order 9 on the lowest layer and a crate with 1 on a higher one become 0 and 1, so
  // the crate stays in front.
  const drawn = inSceneOrder(target, instances).sort(
    (a, b) => rankLayer(a) - rankLayer(b) || a.zOrder - b.zOrder,
  );
  const children = addSerializedInstancesToContainer({
    project,
    instancesContainer: variant.getInitialInstances(),
    copyReferential: { x: box.left, y: box.top },
    serializedInstances: drawn.map((instance) => instance.save()),
    // The layers of the scene don't exist in the variant, so no name is accepted and the children
    // end up on one layer.
    doesLayerExistInContext: () => false,
  });
  // The referential above has no Z, so it is shifted here: with zMin 10, a child at 30 is stored
  // at 20, and the new instance at Z 10 makes up for it.
  for (const child of children) child.setZ(child.getZ() - box.zMin);
  // All are on one layer now.
  if (new Set(instances.map(({ layer }) => layer)).size > 1)
    for (const [zOrder, child] of children.entries()) child.setZOrder(zOrder);
  return customObject;
}
