/** Keeps events and instances in sync with the animations, points and effects of an object. */
import type {
  EventsBasedObject,
  EventsFunctionsExtension,
  InitialInstance,
  InitialInstancesContainer,
  Layout,
  Project,
  vnObject,
} from '@core/library';
import { refactorWithSteps } from '../edits/edit';
import { mapFor } from '../mapFor';
import { getInstancesOfObject } from './instances';

/** An object and where it is edited: in a scene, or in a custom object. */
export interface ObjectContext {
  project: Project;
  object: vnObject;
  layout?: Layout | null;
  eventsFunctionsExtension?: EventsFunctionsExtension | null;
  eventsBasedObject?: EventsBasedObject | null;
}

function isGlobalObject({ project, object }: ObjectContext): boolean {
  const globalObjects = project.getObjects();
  const name = object.getName();
  return globalObjects.hasObjectNamed(name) && vn.compare(globalObjects.getObject(name), object);
}

/** The scenes whose events and instances can mean this object. */
function getConcernedLayouts(context: ObjectContext): Layout[] {
  const { project, object, layout } = context;
  if (!isGlobalObject(context)) return layout ? [layout] : [];
  const layouts = mapFor(0, project.getLayoutsCount(), (index) => project.getLayoutAt(index));
  // A scene's own object hides the global one of the same name.
  return layouts.filter((each) => !each.getObjects().hasObjectNamed(object.getName()));
}

/** Renames in the events and instances of each scene concerned, or else of the custom object. */
const renamePart =
  (part: 'Animation' | 'Point' | 'Effect') =>
  (context: ObjectContext, oldName: string, newName: string): void => {
    const { project, object, eventsFunctionsExtension: extension, eventsBasedObject: owner } = context;
    const refactorer = vn.WholeProjectRefactorer;
    const inScene = refactorer[`renameObject${part}InScene`];
    const inCustomObject = refactorer[`renameObject${part}InEventsBasedObject`];
    const layouts = getConcernedLayouts(context);
    refactorWithSteps([oldName], () => {
      for (const layout of layouts) inScene(project, layout, object, oldName, newName);
      if (layouts.length === 0 && extension && owner)
        inCustomObject(project, extension, owner, object, oldName, newName);
    });
  };

export const renameObjectAnimation = renamePart('Animation');
export const renameObjectPoint = renamePart('Point');
export const renameObjectEffect = renamePart('Effect');

/** Everywhere that instances of the object can be placed. */
function getInstancesContainers(
  context: ObjectContext,
  holder: { getInitialInstances(): InitialInstancesContainer } | null,
): InitialInstancesContainer[] {
  const { project } = context;
  const layouts = getConcernedLayouts(context);
  if (layouts.length === 0) return holder ? [holder.getInitialInstances()] : [];
  const sceneNames = layouts.map((layout) => layout.getName());
  // External layouts without a scene can be created in any.
  if (isGlobalObject(context)) sceneNames.push('');
  const externalLayouts = mapFor(0, project.getExternalLayoutsCount(), (index) =>
    project.getExternalLayoutAt(index),
  ).filter((externalLayout) => sceneNames.includes(externalLayout.getAssociatedLayout()));
  return [...layouts, ...externalLayouts].map((each) => each.getInitialInstances());
}

/**
 * The instances of an object that show one of its animations; none for objects without. For the child of a custom
 * object, `holder` is the custom object, or the variant, whose instances are meant.
 */
export function getInstancesWithAnimation(
  context: ObjectContext,
  holder: { getInitialInstances(): InitialInstancesContainer } | null = null,
): InitialInstance[] {
  const { object } = context;
  const instances = getInstancesContainers(context, holder).flatMap((container) =>
    getInstancesOfObject(container, object.getName()),
  );
  const hasAnimation =
    instances[0] && object.getConfiguration().getInitialInstanceProperties(instances[0]).has('animation');
  return hasAnimation ? instances : [];
}

/** Lets instances show the same animation after the list of animations changed. They store its place in the list. */
export function remapInstanceAnimations(
  instances: readonly InitialInstance[],
  oldNames: readonly string[],
  newNames: readonly string[],
): { remappedInstancesCount: number; resetInstancesCount: number } {
  const counts = { remappedInstancesCount: 0, resetInstancesCount: 0 };
  for (const instance of instances) {
    const oldIndex = Math.trunc(instance.getRawDoubleProperty('animation'));
    if (oldNames[oldIndex] === undefined) continue;
    const newIndex = findSameAnimation(oldIndex, oldNames, newNames);
    if (newIndex === oldIndex) continue;
    if (newIndex === undefined) counts.resetInstancesCount++;
    else counts.remappedInstancesCount++;
    instance.setRawDoubleProperty('animation', newIndex ?? 0);
  }
  return counts;
}

/** The same after one animation was removed. The instances that showed it now start with the first one. */
export function removeAnimationFromInstances(
  instances: readonly InitialInstance[],
  removedIndex: number,
): void {
  for (const instance of instances) {
    const index = Math.trunc(instance.getRawDoubleProperty('animation'));
    if (index > 0 && index >= removedIndex)
      instance.setRawDoubleProperty('animation', index === removedIndex ? 0 : index - 1);
  }
}

/** The same after one animation was moved. Instances that were never given one show the first, whichever it is. */
export function moveAnimationOfInstances(
  instances: readonly InitialInstance[],
  from: number,
  to: number,
): void {
  for (const instance of instances) {
    if (!instance.numberProperties?.has('animation')) continue;
    const index = Math.trunc(instance.getRawDoubleProperty('animation'));
    if (index === from) instance.setRawDoubleProperty('animation', to);
    else if (index >= Math.min(from, to) && index <= Math.max(from, to))
      instance.setRawDoubleProperty('animation', index + Math.sign(from - to));
  }
}

/** Names may be the same, or empty: the second "Idle" of the old list is the second one of the new list. */
function findSameAnimation(
  oldIndex: number,
  oldNames: readonly string[],
  newNames: readonly string[],
): number | undefined {
  const name = oldNames[oldIndex];
  const rank = oldNames.slice(0, oldIndex).filter((each) => each === name).length;
  return newNames.flatMap((each, index) => (each === name ? [index] : []))[rank];
}
