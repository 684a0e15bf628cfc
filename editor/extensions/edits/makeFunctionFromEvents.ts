import type { EventsFunction, EventsList, ObjectGroup } from '@core/library';
import type { Json } from '@core/serialization/json';
import { mapFor } from '@editor/project/mapFor';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { unserializeFromJSObject } from '@editor/project/serialization/serialization';

export interface Extraction {
  /** The caller owns it. */
  eventsFunction: EventsFunction;
  /** The outer variables that the events change. Parameters are read-only, so the function can't reach them. */
  changedVariableNames: string[];
  /** What belongs to the function that had the events: its result, its end, and what it remembers for each instance. */
  boundInstructions: string[];
  /** The sheets that the events include, which only works in scenes. */
  linkedSheets: string[];
  /** Objects that the events create while the events around them have picked some: the function only goes on with the new ones. */
  createdAgain: string[];
}

/**
 * An action that runs the events. Its parameters are the objects, behaviors, variables and resources that they use.
 *
 * @param outerEvents those that the events are in, without their sub-events
 */
export function makeFunctionFromEvents(
  accessor: ProjectScopedContainersAccessor,
  serializedEvents: Json,
  outerEvents: Json = [],
): Extraction {
  const eventsFunction = new vn.EventsFunction();
  eventsFunction.setName('MyFunction');
  eventsFunction.setFunctionType(vn.EventsFunction.Action);
  unserializeFromJSObject(
    eventsFunction.getEvents(),
    serializedEvents,
    'unserializeFrom',
    accessor.getScope().project,
  );

  const containers = accessor.get();
  const objects = containers.getObjectsContainersList();
  const analyzer = new vn.EventsContextAnalyzer(vn.JsPlatform.get());
  analyzer.launch(eventsFunction.getEvents(), containers);
  const context = analyzer.getEventsContext();
  const referencedNames = [...context.getReferencedObjectOrGroupNames().items];
  const objectNames = [...context.getObjectNames().items];

  // The innermost container hides the others.
  const findGroup = (name: string): ObjectGroup | undefined =>
    mapFor(0, objects.getObjectsContainersCount(), (index) =>
      objects.getObjectsContainer(index).getObjectGroups(),
    )
      .findLast((groups) => groups.has(name))
      ?.get(name);
  const groups = referencedNames
    .filter((name) => !objectNames.includes(name))
    .flatMap((name) => findGroup(name) ?? []);
  // Groups must pick the same instances of a member that they share or that is also named: those stay groups.
  const isShared = (name: string) =>
    referencedNames.includes(name) || groups.filter((group) => group.find(name)).length > 1;
  const parameterGroups = groups.filter(
    (group) => !objectNames.some((name) => group.find(name) && isShared(name)),
  );
  const keptGroups = groups.filter((group) => !parameterGroups.includes(group));
  const parameterObjects = objectNames.filter(
    (name) =>
      keptGroups.some((group) => group.find(name)) || !parameterGroups.some((group) => group.find(name)),
  );

  const parameters = eventsFunction.getParameters();
  for (const name of [...parameterGroups.map((group) => group.getName()), ...parameterObjects]) {
    parameters.addNewParameter(name).setType('objectList').setExtraInfo(objects.getTypeOfObject(name));
    // A group of the function has the behaviors that all its members are given.
    const users = [name, ...keptGroups.filter((group) => group.find(name)).map((group) => group.getName())];
    const behaviorNames = users.flatMap((user) => [...context.getBehaviorNamesOfObjectOrGroup(user).items]);
    for (const behaviorName of new Set(behaviorNames))
      parameters
        .addNewParameter(behaviorName)
        .setType('behavior')
        .setExtraInfo(objects.getTypeOfBehaviorInObjectOrGroup(name, behaviorName, true));
  }
  // A function sees no variables of the scene or of the game.
  const outerParameters = accessor.getScope().eventsFunction?.getParameters();
  // A "variable" takes neither the parameters nor the properties of a function that calls this one.
  const variableType = outerParameters ? 'variableOrPropertyOrParameter' : 'variable';
  const changedVariableNames = [...context.getChangedOuterVariableNames().items];
  const loopValues = waits(eventsFunction.getEvents()) ? findLoopValues(accessor, outerEvents) : null;
  for (const name of context.getOuterVariableNames().items) {
    if (changedVariableNames.includes(name)) continue;
    const loopValueType = loopValues?.get(name);
    if (loopValueType) {
      parameters.addNewParameter(name).setType(loopValueType);
      continue;
    }
    const outerType = outerParameters?.hasParameterNamed(name)
      ? outerParameters.getParameter(name).getValueTypeMetadata()
      : null;
    parameters
      .addNewParameter(name)
      .setType(outerType?.isNumber() ? 'expression' : outerType?.isString() ? 'string' : variableType);
  }
  for (const [name, type] of context.outerResources) parameters.addNewParameter(name).setType(type);
  for (const group of keptGroups) eventsFunction.getObjectGroups().insert(group, 0);
  const [boundInstructions, linkedSheets] = [[...context.boundInstructions], [...context.linkedSheets]];
  const outerObjects = findObjects(accessor, outerEvents);
  const createdAgain = [...context.createdObjects].filter((name) => outerObjects.includes(name));
  analyzer.delete();
  return { eventsFunction, changedVariableNames, boundInstructions, linkedSheets, createdAgain };
}

/** Whether an action makes the events after it wait. */
const waits = ({ events }: EventsList): boolean =>
  events.some(
    (event) =>
      event.actions?.instructions.some((action) => {
        const metadata = vn.MetadataProvider.getActionMetadata(vn.JsPlatform.get(), action.type);
        return metadata.isAsync() && (!metadata.isOptionallyAsync() || action.awaited);
      }) || waits(event.subEvents),
  );

/**
 * The variables to which the loops around the events give another value in each round. A round that waits keeps its own,
 * but a function only does if it gets the value and not the variable. Returns the type of parameter for each.
 */
function findLoopValues(accessor: ProjectScopedContainersAccessor, outerEvents: Json) {
  const events = outerEvents as Partial<Record<string, Json>>[];
  const types = new Map<unknown, 'expression' | 'string'>();
  const locals = events.flatMap(({ variables = [] }) => variables as { name: string; type: string }[]);
  const getType = (name: unknown): string | undefined => {
    const variables = accessor.get().getVariablesContainersList();
    const outer = variables.findContainer(String(name))?.get(String(name));
    return (
      locals.find((local) => local.name === name)?.type ??
      (outer && vn.Variable.typeAsString(outer.getType()))
    );
  };
  for (const { loopIndexVariable, keyIteratorVariable, valueIteratorVariable } of events) {
    types.set(loopIndexVariable, 'expression');
    types.set(keyIteratorVariable, 'string');
    const type = valueIteratorVariable && getType(valueIteratorVariable);
    if (type === 'number') types.set(valueIteratorVariable, 'expression');
    if (type === 'string') types.set(valueIteratorVariable, 'string');
  }
  return types;
}

function findObjects(accessor: ProjectScopedContainersAccessor, serializedEvents: Json): string[] {
  const events = new vn.EventsList();
  unserializeFromJSObject(events, serializedEvents, 'unserializeFrom', accessor.getScope().project);
  const analyzer = new vn.EventsContextAnalyzer(vn.JsPlatform.get());
  analyzer.launch(events, accessor.get());
  const names = [...analyzer.getEventsContext().getObjectNames().items];
  analyzer.delete();
  events.delete();
  return names;
}
