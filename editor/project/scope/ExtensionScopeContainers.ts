import type { EventsScope } from './EventsScope';
import { ProjectScopedContainersAccessor } from './ProjectScopedContainersAccessor';

/**
 * The containers that stand for a function's parameters and for a behavior's or object's properties. An editor of
 * an extension keeps one set for its whole life and deletes it when it closes.
 */
export class ExtensionScopeContainers {
  readonly parameterObjects = new vn.ObjectsContainer(vn.ObjectsContainer.Function);
  readonly parameterVariables = new vn.VariablesContainer(vn.VariablesContainer.Parameters);
  readonly propertyVariables = new vn.VariablesContainer(vn.VariablesContainer.Properties);
  readonly parameterResources = new vn.ResourcesContainer(vn.ResourcesContainer.Parameters);
  readonly propertyResources = new vn.ResourcesContainer(vn.ResourcesContainer.Properties);

  makeAccessor(scope: EventsScope): ProjectScopedContainersAccessor {
    return new ProjectScopedContainersAccessor(
      scope,
      this.parameterObjects,
      this.parameterVariables,
      this.propertyVariables,
      this.parameterResources,
      this.propertyResources,
    );
  }

  delete(): void {
    this.parameterObjects.delete();
    this.parameterVariables.delete();
    this.propertyVariables.delete();
    this.parameterResources.delete();
    this.propertyResources.delete();
  }
}

/** An accessor for any scope, for one-off work. Call `dispose` when done with it. */
export function makeDisposableAccessor(scope: EventsScope): {
  accessor: ProjectScopedContainersAccessor;
  dispose: () => void;
} {
  if (scope.layout || !scope.eventsFunctionsExtension)
    return { accessor: new ProjectScopedContainersAccessor(scope), dispose: () => {} };
  const containers = new ExtensionScopeContainers();
  return { accessor: containers.makeAccessor(scope), dispose: () => containers.delete() };
}
