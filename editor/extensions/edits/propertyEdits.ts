/** Changes to the properties of a custom behavior or object that the project has to follow. */
import type { NamedPropertyDescriptor } from '@core/library';
import { type ExtensionScope, editExtension } from './ExtensionScope';

/** The new name must be safe and unique. */
export function renameProperty(
  scope: ExtensionScope,
  property: NamedPropertyDescriptor,
  isShared: boolean,
  newName: string,
): void {
  const { project, eventsFunctionsExtension: extension } = scope;
  const { eventsBasedBehavior: behavior, eventsBasedObject: object } = scope;
  const refactorer = vn.WholeProjectRefactorer;
  const names = [property.getName(), newName] as const;
  const change = () => {
    if (object) refactorer.renameEventsBasedObjectProperty(project, extension, object, ...names);
    else if (behavior && isShared)
      refactorer.renameEventsBasedBehaviorSharedProperty(project, extension, behavior, ...names);
    else if (behavior) refactorer.renameEventsBasedBehaviorProperty(project, extension, behavior, ...names);
    property.setName(newName);
  };
  editExtension(scope, change, { refactors: true });
}

/** Converts the instructions that use the property, which has its new type already. */
export function onPropertyTypeChanged(scope: ExtensionScope, name: string, isShared: boolean): void {
  const { project, eventsFunctionsExtension: extension } = scope;
  const { eventsBasedBehavior: behavior, eventsBasedObject: object } = scope;
  const refactorer = vn.WholeProjectRefactorer;
  const change = () => {
    if (object) refactorer.changeEventsBasedObjectPropertyType(project, extension, object, name);
    // In events, a name that both kinds of properties have stands for the behavior's own.
    else if (behavior && !(isShared && behavior.getPropertyDescriptors().has(name)))
      refactorer.changeEventsBasedBehaviorPropertyType(project, extension, behavior, name);
  };
  editExtension(scope, change, { refactors: true });
}
