/** Changes to the properties of a custom behavior or object, with all that has to follow them in the project. */
import type {
  EventsBasedBehavior,
  EventsBasedObject,
  EventsFunctionsExtension,
  NamedPropertyDescriptor,
  PropertiesContainer,
  PropertyFolderOrProperty,
} from '@core/library';
import { type EditOptions, refactorWithSteps } from '@editor/project/edits/edit';
import { deleteFolderWithSubfolders, moveNodes } from '@editor/project/folders';
import { type CopiedItem, NamedItemsClipboard, pasteNamedItems } from '@editor/project/lists/pasteNamedItems';
import type { EventsScope } from '@editor/project/scope/EventsScope';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { serializeToJSObject, unserializeFromJSObject } from '@editor/project/serialization/serialization';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { SafeExtractor } from '@foundation/SafeExtractor';
import { editExtension } from './ExtensionScope';

export const propertiesClipboard = new NamedItemsClipboard(
  'Properties',
  'serializedProperty',
  () => new vn.NamedPropertyDescriptor(),
);
export const reservedPropertyNames: readonly string[] = ['name', 'type'];

/** The own properties of a behavior or object, or those that a behavior shares in a scene. */
export interface PropertyList {
  accessor: ProjectScopedContainersAccessor;
  scope: EventsScope;
  extension: EventsFunctionsExtension;
  entity: EventsBasedBehavior | EventsBasedObject;
  properties: PropertiesContainer;
  isShared: boolean;
}

/** The lists of the scope's behavior or object. The own properties come first. */
export function getPropertyLists(
  accessor: ProjectScopedContainersAccessor,
): [PropertyList, ...PropertyList[]] {
  const scope = accessor.getScope();
  const { eventsFunctionsExtension: extension, eventsBasedBehavior: behavior } = scope;
  const entity = behavior ?? scope.eventsBasedObject;
  if (!extension || !entity) throw new Error('The scope has no behavior or object.');
  const own = {
    accessor,
    scope,
    extension,
    entity,
    properties: entity.getPropertyDescriptors(),
    isShared: false,
  };
  return behavior
    ? [own, { ...own, properties: behavior.getSharedPropertyDescriptors(), isShared: true }]
    : [own];
}

export const getPropertyNode = (
  { properties }: PropertyList,
  property: NamedPropertyDescriptor,
): PropertyFolderOrProperty => properties.getRootFolder().getPropertyNamed(property.getName());

/** Whether events that use a property would take its new name for that of something else there. */
const isTakenInEvents = (
  { accessor, scope, extension, entity, properties }: PropertyList,
  ...names: [name: string, newName: string]
): boolean =>
  getPropertyLists(accessor).some((list) => list.properties.has(names[1])) ||
  vn.WholeProjectRefactorer.isPropertyNameTaken(scope.project, extension, entity, properties, ...names);

/** A safe name that no other property, variable or object of the scope has. */
function getUniquePropertyName(list: PropertyList, wantedName: string, currentName?: string): string {
  const { accessor, properties } = list;
  const containers = accessor.get();
  return generateUniqueName(
    vn.Project.getSafeName(wantedName),
    (name) =>
      name !== currentName &&
      (properties.has(name) ||
        reservedPropertyNames.includes(name) ||
        containers.getVariablesContainersList().has(name) ||
        containers.getObjectsContainersList().hasObjectNamed(name) ||
        (currentName !== undefined && isTakenInEvents(list, currentName, name))),
  );
}

interface NewProperty {
  name?: string;
  type?: string;
  /** By default, it goes to the end of the root folder. */
  folder?: PropertyFolderOrProperty;
  position?: number;
}

export function addProperty(
  list: PropertyList,
  wanted: NewProperty = {},
  options?: EditOptions,
): NamedPropertyDescriptor {
  const {
    folder = list.properties.getRootFolder(),
    position = folder.getChildrenCount(),
    type = 'Number',
  } = wanted;
  const name = getUniquePropertyName(list, wanted.name || 'Property');
  return editExtension(
    list.scope,
    () => list.properties.insertNewPropertyInFolder(name, folder, position).setType(type),
    options,
  );
}

/** Keeps the name and the folder that the property has. */
const loadProperty = (property: NamedPropertyDescriptor, content: object): void =>
  unserializeFromJSObject(property, { ...content, name: property.getName(), group: property.getGroup() });

export function duplicateProperty(
  list: PropertyList,
  source: NamedPropertyDescriptor,
): NamedPropertyDescriptor {
  const node = getPropertyNode(list, source);
  const folder = node.getParent();
  const name = getUniquePropertyName(list, source.getName());
  return editExtension(list.scope, () => {
    const copy = list.properties.insertNewPropertyInFolder(name, folder, folder.getChildPosition(node) + 1);
    loadProperty(copy, serializeToJSObject(source) as object);
    return copy;
  });
}

/** A property, or a folder with all that is in it. Events that use them stay as they are, and show the error. */
export const removePropertyNode = (
  { scope, properties }: PropertyList,
  node: PropertyFolderOrProperty,
  options?: EditOptions,
): void =>
  editExtension(
    scope,
    () => {
      const isFolder = node.isFolder();
      for (const property of [...node.items()]) properties.remove(property.getName());
      if (isFolder) deleteFolderWithSubfolders(node);
    },
    options,
  );

/** Gives it the closest name that is valid, also in events and where objects keep a value for it. */
export function renameProperty(
  list: PropertyList,
  property: NamedPropertyDescriptor,
  wantedName: string,
  options?: EditOptions,
): void {
  const { scope, extension, entity } = list;
  const names = [property.getName(), getUniquePropertyName(list, wantedName, property.getName())] as const;
  if (!wantedName || names[0] === names[1]) return;
  const refactorer = vn.WholeProjectRefactorer;
  const change = () => {
    if (entity instanceof vn.EventsBasedObject)
      refactorer.renameEventsBasedObjectProperty(scope.project, extension, entity, ...names);
    else if (list.isShared)
      refactorer.renameEventsBasedBehaviorSharedProperty(scope.project, extension, entity, ...names);
    else refactorer.renameEventsBasedBehaviorProperty(scope.project, extension, entity, ...names);
    property.setName(names[1]);
  };
  editExtension(scope, () => refactorWithSteps([names[0]], change), { ...options, refactors: true });
}

/** Carries the property's new type over to events, also to those of the undo steps, and to its values. */
function followPropertyType({ scope, extension, entity, isShared }: PropertyList, name: string): void {
  const refactorer = vn.WholeProjectRefactorer;
  refactorWithSteps([name], () => {
    if (entity instanceof vn.EventsBasedObject)
      refactorer.changeEventsBasedObjectPropertyType(scope.project, extension, entity, name);
    // The refactoring only takes a name, and would convert the own property that has the same.
    else if (!isShared || !entity.getPropertyDescriptors().has(name))
      refactorer.changeEventsBasedBehaviorPropertyType(scope.project, extension, entity, name);
  });
}

export function setResourceKind(property: NamedPropertyDescriptor, kind: string): void {
  const extraInfo = new vn.VectorString();
  extraInfo.push_back(kind);
  property.setExtraInfo(extraInfo);
  extraInfo.delete();
}

export function setPropertyType(
  list: PropertyList,
  property: NamedPropertyDescriptor,
  type: string,
  options?: EditOptions,
): void {
  const change = () => {
    property.setType(type);
    if (type === 'Behavior') property.setHidden(false);
    if (type === 'Resource') setResourceKind(property, 'json');
    followPropertyType(list, property.getName());
  };
  editExtension(list.scope, change, { ...options, refactors: true });
}

/** A default value that is no longer an option is emptied. */
export function setPropertyChoices(
  property: NamedPropertyDescriptor,
  choices: readonly { value: string; label: string }[],
): void {
  property.clearChoices();
  for (const { value, label } of choices) property.addChoice(value, label);
  if (!choices.some(({ value }) => value === property.getValue())) property.setValue('');
}

export function generateGetterAndSetter(
  list: PropertyList,
  property: NamedPropertyDescriptor,
  options?: EditOptions,
): void {
  const { scope, extension, entity, isShared } = list;
  const generator = vn.PropertyFunctionGenerator;
  const change = () =>
    entity instanceof vn.EventsBasedObject
      ? generator.generateObjectGetterAndSetter(scope.project, extension, entity, property)
      : generator.generateBehaviorGetterAndSetter(scope.project, extension, entity, property, isShared);
  editExtension(scope, change, options);
}

export const copyProperties = (node: PropertyFolderOrProperty): void =>
  propertiesClipboard.write(
    [...node.items()].map((property) => ({
      name: property.getName(),
      type: property.getType(),
      content: serializeToJSObject(property) as object,
    })),
  );

/** Several properties that are pasted into the root folder get their folders back. */
export async function pastePropertiesFromClipboard(
  list: PropertyList,
  folder: PropertyFolderOrProperty,
  position: number,
  confirmReplacement: (names: string[]) => Promise<boolean>,
): Promise<void> {
  const { scope, properties } = list;
  const copied = propertiesClipboard.readLoadable();
  const has = ({ name }: CopiedItem) => properties.has(name);
  let next = Math.min(position, folder.getChildrenCount());
  const insert = ({ name, content }: CopiedItem) => {
    const property = properties.insertNewPropertyInFolder(name, folder, next);
    loadProperty(property, content);
    const group = SafeExtractor.extractStringProperty(content, 'group');
    if (group && copied.length > 1 && folder.isRootFolder()) property.setGroup(group);
    else next++;
  };
  const replace = ({ name, content }: CopiedItem) => {
    const property = properties.get(name);
    loadProperty(property, content);
    followPropertyType(list, name);
    const node = getPropertyNode(list, property);
    moveNodes([node], { folder, position: next });
    next = folder.getChildPosition(node) + 1;
  };
  await pasteNamedItems(copied, {
    fits: ({ name }) => vn.Project.isNameSafe(name),
    has,
    insert: (items) => editExtension(scope, () => items.forEach(insert)),
    confirmReplacement: async (items) =>
      (await confirmReplacement(items.map(({ name }) => name))) && folder.isAlive,
    replace: (items) => editExtension(scope, () => items.filter(has).forEach(replace), { refactors: true }),
  });
}
