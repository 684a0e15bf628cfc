/** The parameters and properties through which functions and custom behaviors require a behavior of an object. */
import type {
  EventsBasedBehavior,
  EventsFunction,
  NamedPropertyDescriptor,
  ParameterMetadata,
} from '@core/library';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { refactorCalls } from './edits/ExtensionScope';

function describeBehavior(
  accessor: ProjectScopedContainersAccessor,
  type: string,
  isTaken: (name: string) => boolean,
) {
  const metadata = vn.MetadataProvider.getBehaviorMetadata(vn.JsPlatform.get(), type);
  const containers = accessor.get();
  const name = generateUniqueName(
    vn.Project.getSafeName(metadata.getDefaultName()),
    (candidate) =>
      isTaken(candidate) ||
      containers.getVariablesContainersList().has(candidate) ||
      containers.getObjectsContainersList().hasObjectNamed(candidate),
  );
  return { name, label: metadata.getFullName() };
}

/** Sets the type, and names and labels the property after the behavior. */
export function setPropertyRequiredBehaviorType(
  accessor: ProjectScopedContainersAccessor,
  eventsBasedBehavior: EventsBasedBehavior,
  property: NamedPropertyDescriptor,
  behaviorType: string,
): void {
  property.getExtraInfo().set(0, behaviorType);
  const isTaken = (name: string) =>
    name === 'name' || name === 'type' || eventsBasedBehavior.getPropertyDescriptors().has(name);
  const { name, label } = describeBehavior(accessor, behaviorType, isTaken);
  property.setName(name);
  property.setLabel(label);
}

/** Names and describes a behavior parameter after the behavior that it requires. */
export function initializeBehaviorParameter(
  accessor: ProjectScopedContainersAccessor,
  eventsFunction: EventsFunction,
  parameter: ParameterMetadata,
): void {
  if (!parameter.getValueTypeMetadata().isBehavior()) return;
  const isTaken = (name: string) => eventsFunction.getParameters().hasParameterNamed(name);
  const { name, label } = describeBehavior(accessor, parameter.getExtraInfo(), isTaken);
  parameter.setName(name).setDescription(label);
}

/**
 * Requires a behavior of an object parameter of the scope's function, and returns the new parameter's name. The
 * attached object of a custom behavior gets a property instead, and null is returned.
 */
export function requireBehaviorOfParameter(
  accessor: ProjectScopedContainersAccessor,
  objectName: string,
  behaviorType: string,
): string | null {
  const { project, eventsFunctionsExtension: extension, eventsFunction, ...scope } = accessor.getScope();
  const { eventsBasedBehavior: behavior, eventsBasedObject: object } = scope;
  if (!extension || !eventsFunction) return null;
  if (behavior && objectName === 'Object') {
    const property = behavior.getPropertyDescriptors().insertNew('NewBehavior', 0);
    setPropertyRequiredBehaviorType(accessor, behavior, property.setType('Behavior'), behaviorType);
    return null;
  }

  // An action with an operator has the parameters of its getter.
  const declaring =
    eventsFunction.getFunctionType() === vn.EventsFunction.ActionWithOperator
      ? (behavior ?? object ?? extension)
          .getEventsFunctions()
          .getEventsFunction(eventsFunction.getGetterName())
      : eventsFunction;
  const parameters = declaring.getParameters();
  const position = parameters.getParameterPosition(parameters.getParameter(objectName)) + 1;
  refactorCalls(accessor.getScope(), declaring, () =>
    vn.WholeProjectRefactorer.insertEventsFunctionParameter(
      project,
      extension,
      behavior ?? object ?? null,
      declaring,
      position,
      '',
      behaviorType,
    ),
  );
  const parameter = parameters
    .insertNewParameter('NewBehavior', position)
    .setType('behavior')
    .setExtraInfo(behaviorType);
  initializeBehaviorParameter(accessor, declaring, parameter);
  return parameter.getName();
}
