/*
 * Turns a scope, which is a type and some names, into the project elements that it designates.
 * resolveScope starts from a record full of nulls and overlays what findPlace returns, so a reader
 * can test each field without caring about the type of scope. A name that does not exist is
 * refused with the list of those that do. Being read-only is recorded and not refused here: tools
 * that only read call resolveScope, and those that write go through resolveWritableScope.
 */
import type {
  EventsBasedBehavior,
  EventsBasedObject,
  EventsBasedObjectVariant,
  EventsFunctionsExtension,
  EventsList,
  ExternalEvents,
  ExternalLayout,
  InitialInstancesContainer,
  LayersContainer,
  Layout,
  ObjectsContainer,
  Project,
} from '@core/library';
import type { EditPlace } from '@editor/project/edits/EditTarget';
import { getExtensions, isExtensionFromStore } from '@editor/project/extensions';
import { mapFor } from '@editor/project/mapFor';
import { quoteNames, refuse } from '../model/results';
import { type EditorFunctionScope, getScopeLabel } from '../model/scopeArguments';

/** What a scope stands for in the project, which owns all of it. It is also the `place` of a tool's edits. */
export interface ResolvedScope extends EditPlace {
  scope: EditorFunctionScope;
  label: string;
  /** For an external layout or external events, the scene that they are for. */
  layout: Layout | null;
  /**
   * When this is set, the layout is the associated scene, so code that tells the two apart must
   * test this field first.
   */
  externalLayout: ExternalLayout | null;
  externalEvents: ExternalEvents | null;
  eventsFunctionsExtension: EventsFunctionsExtension | null;
  eventsBasedBehavior: EventsBasedBehavior | null;
  eventsBasedObject: EventsBasedObject | null;
  eventsBasedObjectVariant: EventsBasedObjectVariant | null;
  /**
   * Tells the default variant from a named one, since both fill the variant field. It is false
   * when the scope is not a variant.
   */
  isDefaultVariant: boolean;
  objectsContainer: ObjectsContainer | null;
  /** Only with a scene. */
  globalObjectsContainer: ObjectsContainer | null;
  initialInstances: InitialInstancesContainer | null;
  layersContainer: LayersContainer | null;
  /**
   * The full message to refuse with, or null when tools may change the place.
   */
  readOnlyReason: string | null;
}

/**
 * Holds just the fields that a kind of place fills; resolveScope supplies the others.
 */
type Found = Partial<ResolvedScope>;

/**
 * The containers of the project are read through a count and an index, so this one helper serves
 * scenes, layouts, events, behaviors, objects and variants.
 */
const listNames = (count: number, getAt: (index: number) => { getName(): string }): string[] =>
  mapFor(0, count, (index) => getAt(index).getName());

export const getSceneNames = (project: Project): string[] =>
  listNames(project.getLayoutsCount(), (index) => project.getLayoutAt(index));

const getEventsFunctionsExtensionNames = (project: Project): string[] =>
  getExtensions(project).map((extension) => extension.getName());

/**
 * Reads only the container of variants. The default variant is reached separately, through
 * getDefaultVariant.
 */
export function getVariantNames(eventsBasedObject: EventsBasedObject): string[] {
  const variants = eventsBasedObject.getVariants();
  return listNames(variants.getVariantsCount(), (index) => variants.getVariantAt(index));
}

export function getSceneNotFoundMessage(project: Project, sceneName: string): string {
  const names = getSceneNames(project);
  const others =
    names.length > 0 ? `Scenes in this project: ${quoteNames(names)}.` : 'The project has no scenes.';
  return `Scene not found: "${sceneName}". ${others}`;
}

/** Throws, with the names that exist, if the project has no such place. */
export function resolveScope(project: Project, scope: EditorFunctionScope): ResolvedScope {
  // The result of findPlace must be spread last: placed earlier, its values would be overwritten
  // by the nulls. It also throws from here, so no partly filled scope is returned.
  return {
    project,
    scope,
    label: getScopeLabel(scope),
    layout: null,
    externalLayout: null,
    externalEvents: null,
    eventsFunctionsExtension: null,
    eventsBasedBehavior: null,
    eventsBasedObject: null,
    eventsBasedObjectVariant: null,
    isDefaultVariant: false,
    objectsContainer: null,
    globalObjectsContainer: null,
    initialInstances: null,
    layersContainer: null,
    readOnlyReason: null,
    ...findPlace(project, scope),
  };
}

/** For tools that change the place: also throws if it belongs to an extension from the store. */
export function resolveWritableScope(project: Project, scope: EditorFunctionScope): ResolvedScope {
  // Resolving comes first, so a wrong name is reported as not found even in a read-only extension.
  const resolved = resolveScope(project, scope);
  return resolved.readOnlyReason ? refuse(resolved.readOnlyReason) : resolved;
}

function findPlace(project: Project, scope: EditorFunctionScope): Found {
  switch (scope.type) {
    case 'project':
      // The global objects are the main container here, and the separate field for global objects
      // stays null.
      return { objectsContainer: project.getObjects() };
    case 'scene': {
      if (!project.hasLayoutNamed(scope.scene_name))
        refuse(getSceneNotFoundMessage(project, scope.scene_name));
      const layout = project.getLayout(scope.scene_name);
      // The instances are added here and not in inScene, because external layouts share that
      // helper but bring their own.
      return { ...inScene(project, layout), initialInstances: layout.getInitialInstances() };
    }
    case 'external_layout':
      return findExternalLayout(project, scope.external_layout_name);
    case 'external_events':
      return findExternalEvents(project, scope.external_events_name);
    // The remaining types all carry an extension name, which findInExtension relies on. A new type
    // without one needs its own case above.
    default:
      return findInExtension(project, scope);
  }
}

const inScene = (project: Project, layout: Layout): Found => ({
  layout,
  objectsContainer: layout.getObjects(),
  globalObjectsContainer: project.getObjects(),
  layersContainer: layout.getLayers(),
});

function findExternalLayout(project: Project, name: string): Found {
  if (!project.hasExternalLayoutNamed(name)) {
    const names = listNames(project.getExternalLayoutsCount(), (index) => project.getExternalLayoutAt(index));
    refuse(`External layout not found: "${name}". External layouts in this project: ${quoteNames(names)}.`);
  }
  const externalLayout = project.getExternalLayout(name);
  const sceneName = externalLayout.getAssociatedLayout();
  // Objects and layers come from the scene, so an external layout is unusable without one. This
  // covers both an association never made and one that names a deleted scene.
  if (!project.hasLayoutNamed(sceneName))
    refuse(`External layout "${name}" has no associated scene: set it in the editor first`);
  // The objects and layers are those of the scene, while the instances belong to the external
  // layout.
  return {
    ...inScene(project, project.getLayout(sceneName)),
    externalLayout,
    initialInstances: externalLayout.getInitialInstances(),
  };
}

function findExternalEvents(project: Project, name: string): Found {
  if (!project.hasExternalEventsNamed(name)) {
    const names = listNames(project.getExternalEventsCount(), (index) => project.getExternalEventsAt(index));
    refuse(`External events not found: "${name}". External events in this project: ${quoteNames(names)}.`);
  }
  const externalEvents = project.getExternalEvents(name);
  // An association with an existing scene wins. Failing that, the scenes are searched in project
  // order and the first whose events link here is taken, so if "Level" and "Second" both link,
  // "Level" is used when it comes first.
  const sceneName = project.hasLayoutNamed(externalEvents.getAssociatedLayout())
    ? externalEvents.getAssociatedLayout()
    : getSceneNames(project).find((each) => linksTo(project.getLayout(each).getEvents(), name));
  // Without a scene the condition is false, and spreading false adds nothing, so the layout and
  // the containers stay null. Unlike an external layout, external events are not refused for this.
  return { externalEvents, ...(sceneName !== undefined && inScene(project, project.getLayout(sceneName))) };
}

/**
 * Searches depth first through sub-events. A link is compared by its target name only: the events
 * it points to are not opened, so a chain of links through other external events is not followed.
 */
const linksTo = (events: EventsList, name: string): boolean =>
  mapFor(0, events.getEventsCount(), (index) => events.getEventAt(index)).some((event) =>
    event.getType() === 'BuiltinCommonInstructions::Link'
      ? vn.asLinkEvent(event).getTarget() === name
      : event.canHaveSubEvents() && linksTo(event.getSubEvents(), name),
  );

function findInExtension(
  project: Project,
  scope: Extract<EditorFunctionScope, { extension_name: string }>,
): Found {
  const extensionName = scope.extension_name;
  if (!project.hasEventsFunctionsExtensionNamed(extensionName))
    refuse(
      `Extension "${extensionName}" not found. Existing extensions: ${quoteNames(getEventsFunctionsExtensionNames(project))}.`,
    );
  const extension = project.getEventsFunctionsExtension(extensionName);
  // Shared by every result below, so that the read-only reason reaches behaviors, objects and
  // variants as well as the extension itself.
  const found: Found = {
    eventsFunctionsExtension: extension,
    readOnlyReason: isExtensionFromStore(extension) ? getReadOnlyReason(extensionName) : null,
  };
  // An extension, a custom behavior and a custom object get no object, instance or layer
  // containers. Only a variant has them.
  if (scope.type === 'extension') return found;

  if (scope.type === 'custom_behavior') {
    const behaviors = extension.getEventsBasedBehaviors();
    const name = scope.custom_behavior_name;
    if (!behaviors.has(name))
      refuse(
        `Custom behavior "${name}" not found in extension "${extensionName}". Existing custom behaviors: ${quoteNames(listNames(behaviors.getCount(), (index) => behaviors.getAt(index)))}.`,
      );
    return { ...found, eventsBasedBehavior: behaviors.get(name) };
  }

  const objects = extension.getEventsBasedObjects();
  const name = scope.custom_object_name;
  if (!objects.has(name))
    refuse(
      `Custom object "${name}" not found in extension "${extensionName}". Existing custom objects: ${quoteNames(listNames(objects.getCount(), (index) => objects.getAt(index)))}.`,
    );
  const eventsBasedObject = objects.get(name);
  // Stops at the custom object without choosing a variant, so its contents have to be asked for
  // with a variant scope.
  if (scope.type === 'custom_object') return { ...found, eventsBasedObject };

  const variantName = scope.variant_name;
  const variants = eventsBasedObject.getVariants();
  // The empty name skips this check because it stands for the default variant, which is fetched by
  // its own method below.
  if (variantName && !variants.hasVariantNamed(variantName))
    refuse(
      `Variant "${variantName}" not found on custom object "${extensionName}::${name}" ("" is the default variant). Existing variants: ${quoteNames(getVariantNames(eventsBasedObject))}.`,
    );
  const variant = variantName ? variants.getVariant(variantName) : eventsBasedObject.getDefaultVariant();
  // A variant fills the same three containers as a scene does, which lets asInstancesScope accept
  // it. The layout stays null, and so do the global objects.
  return {
    ...found,
    eventsBasedObject,
    eventsBasedObjectVariant: variant,
    isDefaultVariant: !variantName,
    objectsContainer: variant.getObjects(),
    initialInstances: variant.getInitialInstances(),
    layersContainer: variant.getLayers(),
  };
}

/**
 * The line breaks are part of the message. Only the extension name is filled in; the words in
 * angle brackets are literal and left for the reader to replace.
 */
const getReadOnlyReason = (name: string): string =>
  `"${name}" is installed from the Kelvaro extension store and updated from there: it is read-only for the AI tools (the editor can edit it, but the changes would be lost at the next update). To customize:
- a custom object: create your own custom object with an instance of "${name}::<Obj>" as a child, and forward the functions you need with \`forward_child_object_functions\` of \`change_custom_object\`;
- a behavior: create your own behavior with a \`Behavior\` property requiring "${name}::<Behavior>", and call it from your functions;
- a function: call "${name}::<Fn>" from a function of your own extension.
As a last resort, \`create_extension\` with \`duplicated_extension_name\` "${name}" gives an editable copy, which no longer receives store updates.`;
