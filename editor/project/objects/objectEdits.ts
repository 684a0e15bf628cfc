/** Changes to objects and groups, with all that has to follow them in the rest of the project. */
import type { Layout, ObjectGroup, ObjectsContainer, Project, vnObject } from '@core/library';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { t } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import type { EditPlace, EditTarget } from '../edits/EditTarget';
import {
  type EditOptions,
  edit,
  isDraft,
  isDrafted,
  refactorWithSteps,
  withEditedAndFormerContent,
} from '../edits/edit';
import type { ProjectScopedContainersAccessor } from '../scope/ProjectScopedContainersAccessor';
import { followDefaultVariant } from './variants';

/** A scene, a custom object or a function, with its objects. */
export interface ObjectsPlace extends EditPlace {
  globalObjectsContainer: ObjectsContainer | null;
  objectsContainer: ObjectsContainer;
}

/** Tools must leave it alone: Cancel in its dialog would take their changes back. */
export const isObjectBeingEdited: (object: vnObject) => boolean = isDrafted;

export const isGlobalObject = (project: Project, object: vnObject): boolean =>
  project.getObjects().findObject(object.getName()) === object;

export const isGlobalGroup = (project: Project, group: ObjectGroup): boolean => {
  const groups = project.getObjects().getObjectGroups();
  return groups.has(group.getName()) && groups.get(group.getName()) === group;
};

/** Scenes keep settings for the behaviors in use, and variants have the same children as their custom object. */
export function followObjectList({ project, layout, eventsBasedObject }: EditPlace): void {
  if (layout) vn.WholeProjectRefactorer.updateBehaviorsSharedData(project);
  else if (eventsBasedObject) followDefaultVariant(project, eventsBasedObject);
}

/**
 * Games show 3D objects only in custom objects that are rendered in 3D. One whose first child is a 3D object becomes so.
 * Returns whether it did.
 */
export function renderIn3DForFirstChild(place: EditPlace, options?: EditOptions): boolean {
  const { project, eventsFunctionsExtension: extension, eventsBasedObject } = place;
  if (!extension || !eventsBasedObject || eventsBasedObject.isRenderedIn3D()) return false;
  const [child, ...others] = eventsBasedObject.getObjects().objects;
  if (!child || others.length > 0) return false;
  const platform = project.getCurrentPlatform();
  if (!vn.MetadataProvider.getObjectMetadata(platform, child.getType()).isRenderedIn3D()) return false;
  edit(
    { kind: 'extensions', place, extensionNames: [extension.getName()], needsCodeRegeneration: true },
    () => eventsBasedObject.markAsRenderedIn3D(true),
    options,
  );
  return true;
}

/** Follows a change of the behaviors, as a part of its edit, and completes the instructions that were missing one. */
export function followObjectBehaviors(place: EditPlace, object: vnObject): void {
  const { project, layout } = place;
  const refactorer = vn.WholeProjectRefactorer;
  const name = object.getName();
  const follow = () => {
    refactorWithSteps([name], () => {
      if (isGlobalObject(project, object)) refactorer.behaviorsAddedToGlobalObject(project, name);
      else if (layout) refactorer.behaviorsAddedToObjectInScene(project, layout, name);
    });
    followObjectList(place);
  };
  edit({ kind: 'objects', place, object }, follow, { refactors: true });
}

/** An edit that adds or removes behaviors. In a dialog, the rest of the project only follows on Apply. */
export function editObjectBehaviors<Result>(
  target: EditTarget<'objects'> & { object: vnObject },
  change: () => Result,
): Result {
  return edit(target, () => {
    const result = change();
    if (!isDraft(target.object)) followObjectBehaviors(target.place, target.object);
    return result;
  });
}

/** For when custom behaviors may need others than before. What Cancel and undo restore gets them too. */
export function addMissingRequiredBehaviors(project: Project, options?: EditOptions): void {
  const refactorer = vn.WholeProjectRefactorer;
  if (refactorer.findInvalidRequiredBehaviorProperties(project).size() === 0) return;
  const add = () => {
    withEditedAndFormerContent(() => refactorer.fixInvalidRequiredBehaviorProperties(project));
    refactorer.updateBehaviorsSharedData(project);
  };
  edit({ kind: 'objects', place: { project }, isNewTypeUsed: true }, add, options);
}

/** The other scenes, in which a global object or group of this name would be hidden by their own. */
export const getScenesUsingName = ({ project, layout }: EditPlace, name: string): Layout[] =>
  project.layouts.filter(
    (other) =>
      other !== layout &&
      (other.getObjects().hasObjectNamed(name) || other.getObjects().getObjectGroups().has(name)),
  );

/** Asks the user when other scenes use the name. Only the objects and groups of a scene can become global. */
export function canObjectOrGroupBeGlobal(place: EditPlace, objectOrGroupName: string): boolean {
  if (!place.layout) return false;
  const scenes = getScenesUsingName(place, objectOrGroupName);
  if (scenes.length === 0) return true;
  const question = t(
    'Making "{objectOrGroupName}" global would conflict with the following scenes that have a group or an object with the same name:{0}Continue only if you know what you\'re doing.',
    { objectOrGroupName, 0: `${scenes.map((scene) => `\n\n - ${scene.getName()}`).join('')}\n\n` },
  );
  return EditorWindow.showConfirmDialog(question, 'warning');
}

/** In the events of a custom object, it stands for the custom object itself. */
export const reservedChildName = 'Object';

/** Whether events of a custom object would take the name of a child for that of an object they are given. */
function isParameterObject({ eventsBasedObject, eventsFunction }: EditPlace, name: string): boolean {
  if (!eventsBasedObject || eventsFunction) return false;
  const container = eventsBasedObject.getEventsFunctions();
  return (
    name === reservedChildName ||
    container.functions.some((each) =>
      each
        .getParametersForEvents(container)
        .parameters.some((parameter) => parameter.name === name && parameter.valueType.isObject()),
    )
  );
}

/** A safe name that no object, group or variable of the scope has. */
export function getValidatedObjectOrGroupName(
  accessor: ProjectScopedContainersAccessor,
  wantedName: string,
  { global = false, currentName }: { global?: boolean; currentName?: string } = {},
): string {
  const containers = accessor.get();
  const objects = containers.getObjectsContainersList();
  const variables = containers.getVariablesContainersList();
  return generateUniqueName(
    vn.Project.getSafeName(wantedName),
    (name) =>
      name !== currentName &&
      (objects.hasObjectOrGroupNamed(name) ||
        variables.has(name) ||
        isParameterObject(accessor.getScope(), name) ||
        (currentName !== undefined &&
          vn.WholeProjectRefactorer.isVariableWhereObjectIsKnown(
            accessor.getScope().project,
            currentName,
            name,
          )) ||
        (global && getScenesUsingName(accessor.getScope(), name).length > 0)),
  );
}

function refactorName(
  accessor: ProjectScopedContainersAccessor,
  global: boolean,
  ...renaming: [oldName: string, newName: string, isGroup: boolean]
): void {
  const { project, layout, eventsFunction, eventsBasedObject } = accessor.getScope();
  const refactorer = vn.WholeProjectRefactorer;
  const containers = accessor.get();
  if (global) refactorer.globalObjectOrGroupRenamed(project, ...renaming);
  else if (layout) refactorer.objectOrGroupRenamedInScene(project, layout, ...renaming);
  else if (eventsFunction) {
    const objects = accessor.getInnermostObjectsContainer();
    refactorer.objectOrGroupRenamedInEventsFunction(
      project,
      containers,
      eventsFunction,
      objects,
      ...renaming,
    );
  } else if (eventsBasedObject)
    refactorer.objectOrGroupRenamedInEventsBasedObject(project, containers, eventsBasedObject, ...renaming);
}

/** Gives it the closest name that is valid, also in events, groups and instances. */
export function renameObjectOrGroup(
  place: EditPlace,
  accessor: ProjectScopedContainersAccessor,
  item: vnObject | ObjectGroup,
  wantedName: string,
  options?: EditOptions,
): void {
  const isObject = item instanceof vn.vnObject;
  const global = isObject ? isGlobalObject(place.project, item) : isGlobalGroup(place.project, item);
  const currentName = item.getName();
  const newName = getValidatedObjectOrGroupName(accessor, wantedName, { global, currentName });
  if (newName === currentName) return;
  edit(
    isObject ? { kind: 'objects', place, object: item } : { kind: 'objectGroups', place, group: item },
    () => {
      refactorWithSteps([currentName], () => refactorName(accessor, global, currentName, newName, !isObject));
      item.setName(newName);
    },
    {
      ...options,
      refactors: true,
      renamedObject: isObject ? { oldName: currentName, newName, global } : undefined,
    },
  );
}

/** With their instances, and their places in groups. The caller reports the edit, which `refactors`. */
export const removeObjects = (place: ObjectsPlace, objects: readonly vnObject[]): void =>
  withEditedAndFormerContent(() => {
    for (const object of objects) removeObject(place, object);
  });

function removeObject(place: ObjectsPlace, object: vnObject): void {
  const { project, layout, eventsBasedObject } = place;
  const refactorer = vn.WholeProjectRefactorer;
  const name = object.getName();
  const global = isGlobalObject(project, object);
  if (global) refactorer.globalObjectRemoved(project, name);
  else if (layout) refactorer.objectRemovedInScene(project, layout, name);
  else if (eventsBasedObject) refactorer.objectRemovedInEventsBasedObject(project, eventsBasedObject, name);
  (global ? project.getObjects() : place.objectsContainer).removeObject(name);
}
