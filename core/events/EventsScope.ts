/*
 * Finds the containers that apply at a position in a walk over events. A walk starts from the
 * scope of a place and calls `within` for what it enters, which links scopes from the inside out.
 * Reading `containers` follows these links to the outermost scope, builds from there inwards, and
 * keeps the result in each scope on the way.
 */
import { ObjectsContainer } from '../model/objects/ObjectsContainer';
import { ResourcesContainer } from '../model/resources/ResourcesContainer';
import { VariablesContainer } from '../model/variables/VariablesContainer';
import type { EventsPlace, FunctionPlace } from '../scopes/EventsPlace';
import { ProjectScopedContainers } from '../scopes/ProjectScopedContainers';
import type { BaseEvent } from './BaseEvent';

/** The current position of a walk over events. Its scoped containers are built lazily. */
export class EventsScope {
  private known?: ProjectScopedContainers;

  constructor(
    readonly place: EventsPlace,
    private readonly outer?: EventsScope,
    private readonly event?: BaseEvent,
  ) {}

  /** For detached events, such as copies. */
  static fromContainers(containers: ProjectScopedContainers): EventsScope {
    // With `known` set up front, the getter never builds anything from the place.
    const scope = new EventsScope(containers.place);
    scope.known = containers;
    return scope;
  }

  /** The scope of what is in an event. */
  within(event: BaseEvent): EventsScope {
    // An event without local variables adds nothing, so its content shares this scope: of three
    // nested events where only the middle one has variables, just one new scope results.
    return event.hasVariables() ? new EventsScope(this.place, this, event) : this;
  }

  get containers(): ProjectScopedContainers {
    this.known ??=
      this.outer && this.event
        ? ProjectScopedContainers.makeNewProjectScopedContainersWithLocalVariables(
            this.outer.containers,
            this.event,
          )
        : containersOf(this.place);
    return this.known;
  }
}

function containersOf(place: EventsPlace): ProjectScopedContainers {
  const { project, layout } = place;
  // This comes before the look at the layout, so a function's place gets function containers even
  // if it has a layout too. The containers passed along are new for each call.
  if (isFunctionPlace(place))
    return ProjectScopedContainers.makeForFunction(place, {
      parameterObjects: new ObjectsContainer(ObjectsContainer.Function),
      parameterVariables: new VariablesContainer(VariablesContainer.Parameters),
      parameterResources: new ResourcesContainer(ResourcesContainer.Parameters),
      propertyVariables: new VariablesContainer(VariablesContainer.Properties),
      propertyResources: new ResourcesContainer(ResourcesContainer.Properties),
    });
  const { objects, variables } = layout
    ? ProjectScopedContainers.makeNewProjectScopedContainersForProjectAndLayout(project, layout)
    : ProjectScopedContainers.makeNewProjectScopedContainersForProject(project);
  return new ProjectScopedContainers(place, objects, variables);
}

const isFunctionPlace = (place: EventsPlace): place is FunctionPlace =>
  place.extension !== undefined && place.eventsFunction !== undefined;
