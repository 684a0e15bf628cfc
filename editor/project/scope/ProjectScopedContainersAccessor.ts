import type {
  BaseEvent,
  ObjectsContainer,
  ProjectScopedContainers,
  ResourcesContainer,
  VariablesContainer,
  vnObject,
} from '@core/library';
import type { EventsScope } from './EventsScope';

/**
 * Tells which objects, groups, variables and resources can be named in a scope. Immutable: another scope or a
 * deeper event gets another accessor.
 *
 * In an extension, parameters and properties are named like objects, variables and resources. The caller lends
 * empty containers for them (see `ExtensionScopeContainers`), which are refilled by every `get`.
 */
export class ProjectScopedContainersAccessor {
  constructor(
    private readonly _scope: EventsScope,
    private readonly _parameterObjectsContainer: ObjectsContainer | null = null,
    private readonly _parameterVariablesContainer: VariablesContainer | null = null,
    private readonly _propertyVariablesContainer: VariablesContainer | null = null,
    private readonly _parameterResourcesContainer: ResourcesContainer | null = null,
    private readonly _propertyResourcesContainer: ResourcesContainer | null = null,
    /** The enclosing events whose local variables are visible, outermost first. */
    private readonly _eventPath: readonly BaseEvent[] = [],
  ) {
    // Fails early when a container is missing, and fills the containers for callers who read them directly.
    if (_eventPath.length === 0) this.get();
  }

  /** Never cached, so it always reflects the project as it is now. The result needs no deleting. */
  get(): ProjectScopedContainers {
    return this._eventPath.reduce(
      (outer, event) =>
        vn.ProjectScopedContainers.makeNewProjectScopedContainersWithLocalVariables(outer, event),
      this.getOutsideEvents(),
    );
  }

  getScope(): EventsScope {
    return this._scope;
  }

  /** The accessor for the instructions and sub-events of an event that can have local variables. */
  makeNewProjectScopedContainersWithLocalVariables(event: BaseEvent): ProjectScopedContainersAccessor {
    return new ProjectScopedContainersAccessor(
      this._scope,
      this._parameterObjectsContainer,
      this._parameterVariablesContainer,
      this._propertyVariablesContainer,
      this._parameterResourcesContainer,
      this._propertyResourcesContainer,
      [...this._eventPath, event],
    );
  }

  /** In a function, these are the objects that stand for its parameters. */
  getInnermostObjectsContainer(): ObjectsContainer {
    const list = this.get().getObjectsContainersList();
    return list.getObjectsContainer(list.getObjectsContainersCount() - 1);
  }

  /** Visits the objects of the outer scope (the global ones) first. Groups are not visited. */
  forEachObject(callback: (object: vnObject) => void): void {
    const list = this.get().getObjectsContainersList();
    for (let index = 0; index < list.getObjectsContainersCount(); index++) {
      const container = list.getObjectsContainer(index);
      for (let at = 0; at < container.getObjectsCount(); at++) callback(container.getObjectAt(at));
    }
  }

  private getOutsideEvents(): ProjectScopedContainers {
    const factories = vn.ProjectScopedContainers;
    const { project, layout, eventsBasedBehavior, eventsBasedObject, eventsFunction } = this._scope;
    const extension = this._scope.eventsFunctionsExtension;
    if (layout) return factories.makeNewProjectScopedContainersForProjectAndLayout(project, layout);
    if (!extension) return factories.makeNewProjectScopedContainersForProject(project);
    if (!eventsFunction && !eventsBasedObject)
      return factories.makeNewProjectScopedContainersForEventsFunctionsExtension(project, extension);

    const objects = required(this._parameterObjectsContainer, 'any ObjectsContainer');
    if (!eventsFunction)
      return factories.makeNewProjectScopedContainersForEventsBasedObject(
        project,
        extension,
        eventsBasedObject!,
        objects,
      );

    const variables = required(this._parameterVariablesContainer, 'a VariablesContainer for parameters');
    const resources = required(this._parameterResourcesContainer, 'a ResourcesContainer for parameters');
    const withProperties = () =>
      [
        eventsFunction,
        objects,
        variables,
        required(this._propertyVariablesContainer, 'a VariablesContainer for properties'),
        resources,
        required(this._propertyResourcesContainer, 'a ResourcesContainer for properties'),
      ] as const;
    if (eventsBasedBehavior)
      return factories.makeNewProjectScopedContainersForBehaviorEventsFunction(
        project,
        extension,
        eventsBasedBehavior,
        ...withProperties(),
      );
    if (eventsBasedObject)
      return factories.makeNewProjectScopedContainersForObjectEventsFunction(
        project,
        extension,
        eventsBasedObject,
        ...withProperties(),
      );
    return factories.makeNewProjectScopedContainersForFreeEventsFunction(
      project,
      extension,
      eventsFunction,
      objects,
      variables,
      resources,
    );
  }
}

function required<Container>(container: Container | null, description: string): Container {
  if (!container) throw new Error(`Extension scope used without ${description}`);
  return container;
}
