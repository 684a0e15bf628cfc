/*
 * Builds the scope in which events look up names: lists of containers that run from the outermost
 * to the innermost, with the place they belong to. The static methods choose the containers for
 * each kind of place, and an instance only holds on to them. Those for functions go through one
 * shared method, which first fills the caller's containers from the function's parameters and from
 * the properties of its behavior or object. A scope with local variables is made from an existing
 * scope, one event at a time, from the outside in.
 */
import { BoundObject } from '../binding/BoundObject';
import type { BaseEvent } from '../events/BaseEvent';
import type { EventsBasedBehavior } from '../events/extensions/EventsBasedBehavior';
import type { EventsBasedObject } from '../events/extensions/EventsBasedObject';
import type { EventsFunction } from '../events/extensions/EventsFunction';
import type { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import type { NamedEasingsContainer } from '../model/easings/NamedEasingsContainer';
import { ObjectsContainer } from '../model/objects/ObjectsContainer';
import type { ResourcesContainer } from '../model/resources/ResourcesContainer';
import type { VariablesContainer } from '../model/variables/VariablesContainer';
import type { Layout } from '../project/Layout';
import type { Project } from '../project/Project';
import type { EventsPlace, FunctionPlace } from './EventsPlace';
import { ObjectsContainersList } from './ObjectsContainersList';
import { ResourcesContainersList } from './ResourcesContainersList';
import { fillStandIns, type StandInContainers } from './standIns';
import { VariablesContainersList } from './VariablesContainersList';

/**
 * The scope of some events: objects, variables, resources and easings. It references the containers of the project and
 * of the caller, is valid as long as they are, and needs no freeing.
 */
export class ProjectScopedContainers extends BoundObject {
  /**
   * Without a resources list, the scope has those of the project alone. Function scopes pass a
   * longer list, and scopes with local variables pass on the one they extend.
   */
  constructor(
    readonly place: EventsPlace,
    readonly objects: ObjectsContainersList,
    readonly variables: VariablesContainersList,
    readonly resources = new ResourcesContainersList([place.project.resources]),
  ) {
    super();
  }

  getObjectsContainersList(): ObjectsContainersList {
    return this.objects;
  }
  getVariablesContainersList(): VariablesContainersList {
    return this.variables;
  }
  getResourcesContainersList(): ResourcesContainersList {
    return this.resources;
  }
  getNamedEasings(): NamedEasingsContainer {
    const { extension, project } = this.place;
    // The easings of an extension replace those of the project and are not merged with them:
    // inside an extension, an easing that only the project declares is not in this container.
    return (extension ?? project).namedEasings;
  }

  // --- The location of the events. A name is empty where there is no such item.

  getLayoutName(): string {
    return this.place.layout?.name ?? '';
  }
  getExternalEventsName(): string {
    return this.place.externalEvents?.name ?? '';
  }
  getEventsFunctionsExtensionName(): string {
    return this.place.extension?.name ?? '';
  }
  getEventsBasedBehaviorName(): string {
    return this.place.behavior?.name ?? '';
  }
  getEventsBasedObjectName(): string {
    return this.place.object?.name ?? '';
  }
  getEventsFunctionName(): string {
    return this.place.eventsFunction?.name ?? '';
  }

  // --- A new set for each kind of place

  static makeNewProjectScopedContainersForProject(project: Project): ProjectScopedContainers {
    // Global containers only: the objects and variables of scenes are out of reach here.
    return new ProjectScopedContainers(
      { project },
      new ObjectsContainersList([project.objects]),
      new VariablesContainersList([project.variables]),
    );
  }
  static makeNewProjectScopedContainersForProjectAndLayout(
    project: Project,
    layout: Layout,
  ): ProjectScopedContainers {
    // The scene comes after the project because variables are searched from the end of the list.
    // If both declare Wind, the scene's is found.
    return new ProjectScopedContainers(
      { project, layout },
      new ObjectsContainersList([project.objects, layout.objects]),
      new VariablesContainersList([project.variables, layout.variables]),
    );
  }
  static makeNewProjectScopedContainersForEventsFunctionsExtension(
    project: Project,
    extension: EventsFunctionsExtension,
  ): ProjectScopedContainers {
    // There is no function here, hence no parameters to name as objects, so a new empty container
    // fills the objects list. The variables are the extension's own; those of the project are not
    // in scope, though its resources still are.
    return new ProjectScopedContainers(
      { project, extension },
      new ObjectsContainersList([new ObjectsContainer()]),
      new VariablesContainersList([extension.globalVariables, extension.sceneVariables]),
    );
  }
  static makeNewProjectScopedContainersForEventsBasedObject(
    project: Project,
    extension: EventsFunctionsExtension,
    object: EventsBasedObject,
    parameterObjects: ObjectsContainer,
  ): ProjectScopedContainers {
    // Unlike the methods for functions, this one uses parameterObjects as it is given and fills
    // nothing, so the caller decides what it contains.
    return new ProjectScopedContainers(
      { project, extension, object },
      new ObjectsContainersList([object.defaultVariant.objects, parameterObjects]),
      new VariablesContainersList([extension.globalVariables, extension.sceneVariables]),
    );
  }

  // Functions name their parameters and properties like objects, variables and resources: the caller provides the
  // containers for them.

  static makeNewProjectScopedContainersForFreeEventsFunction(
    project: Project,
    extension: EventsFunctionsExtension,
    eventsFunction: EventsFunction,
    parameterObjects: ObjectsContainer,
    parameterVariables: VariablesContainer,
    parameterResources: ResourcesContainer,
  ): ProjectScopedContainers {
    // A free function has no behavior or object, so there are no property containers; the shared
    // method then leaves them out of its lists.
    return ProjectScopedContainers.makeForFunction(
      { project, extension, eventsFunction },
      { parameterObjects, parameterVariables, parameterResources },
    );
  }
  static makeNewProjectScopedContainersForBehaviorEventsFunction(
    project: Project,
    extension: EventsFunctionsExtension,
    behavior: EventsBasedBehavior,
    eventsFunction: EventsFunction,
    parameterObjects: ObjectsContainer,
    parameterVariables: VariablesContainer,
    propertyVariables: VariablesContainer,
    parameterResources: ResourcesContainer,
    propertyResources: ResourcesContainer,
  ): ProjectScopedContainers {
    // Naming the behavior in the place has two effects: its properties, shared ones included, fill
    // the property containers, and the behaviors it requires are put on the first object
    // parameter.
    return ProjectScopedContainers.makeForFunction(
      { project, extension, behavior, eventsFunction },
      { parameterObjects, parameterVariables, propertyVariables, parameterResources, propertyResources },
    );
  }
  static makeNewProjectScopedContainersForObjectEventsFunction(
    project: Project,
    extension: EventsFunctionsExtension,
    object: EventsBasedObject,
    eventsFunction: EventsFunction,
    parameterObjects: ObjectsContainer,
    parameterVariables: VariablesContainer,
    propertyVariables: VariablesContainer,
    parameterResources: ResourcesContainer,
    propertyResources: ResourcesContainer,
  ): ProjectScopedContainers {
    // Naming the object in the place also puts the objects of its default variant in scope, ahead
    // of the parameter objects.
    return ProjectScopedContainers.makeForFunction(
      { project, extension, object, eventsFunction },
      { parameterObjects, parameterVariables, propertyVariables, parameterResources, propertyResources },
    );
  }
  /** For any function; the containers are filled again. */
  static makeForFunction(place: FunctionPlace, standIns: StandInContainers): ProjectScopedContainers {
    // This changes the caller's containers on each call. An earlier scope over the same containers
    // shows the new content too, so one set of containers can serve only one function at a time.
    fillStandIns(place, standIns);
    const { project, extension, object } = place;
    const { parameterObjects, parameterVariables, propertyVariables } = standIns;
    const { parameterResources, propertyResources } = standIns;
    // The order sets what hides what, as the last container that has a variable wins. If the
    // extension, a property and a parameter all declare Speed, the plain lookup finds the
    // parameter. A lookup that leaves out parameters and properties skips their containers and
    // finds the extension's Speed.
    return new ProjectScopedContainers(
      place,
      new ObjectsContainersList([...(object ? [object.defaultVariant.objects] : []), parameterObjects]),
      new VariablesContainersList([
        extension.globalVariables,
        extension.sceneVariables,
        ...(propertyVariables ? [propertyVariables] : []),
        parameterVariables,
      ]),
      new ResourcesContainersList([
        project.resources,
        ...(propertyResources ? [propertyResources] : []),
        parameterResources,
      ]),
    );
  }

  /** The same place, inside an event that declares variables of its own. */
  static makeNewProjectScopedContainersWithLocalVariables(
    outer: ProjectScopedContainers,
    event: BaseEvent,
  ): ProjectScopedContainers {
    // The outer list is copied, so the outer scope stays usable for the events beside this one. An
    // event without variables adds no container. For nested events, call this for the outer event
    // first and pass the result on for the inner one; otherwise the outer event's variables would
    // hide the inner ones.
    const variables = [...outer.variables.containers, ...(event.variables ? [event.variables] : [])];
    return new ProjectScopedContainers(
      outer.place,
      outer.objects,
      new VariablesContainersList(variables),
      outer.resources,
    );
  }
}
