/*
 * Walks a list of events and records in a context which names they take from their surroundings:
 * objects, behaviors, variables, resources, included sheets and instructions tied to the enclosing
 * function. Names reported by visitNames and the handlers for events and instructions feed the
 * same context during one walk. Call launch first and then read the context; it is destroyed
 * together with the analyzer.
 */
import { BoundObject } from '../../binding/BoundObject';
import type { EventsList } from '../../events/EventsList';
import { EventsScope } from '../../events/EventsScope';
import { LinkEvent } from '../../events/kinds/LinkEvent';
import { walkEvents } from '../../events/walkEvents';
import { findInstructionMetadata } from '../../expressions/instructions/findInstructionMetadata';
import { canMeanParameter } from '../../expressions/resolve';
import type { Platform } from '../../metadata/Platform';
import { ResourcesContainer } from '../../model/resources/ResourcesContainer';
import { VariablesContainer } from '../../model/variables/VariablesContainer';
import type { ProjectScopedContainers } from '../../scopes/ProjectScopedContainers';
import { familyOf, resourceKindOf } from '../../tables/valueTypes';
import { EventsContext } from './EventsContext';
import { visitNames } from './visitNames';

/**
 * Instructions that make new instances. Both name the object in their second parameter.
 */
const creations: readonly string[] = ['Create', 'CreateByName'];

/** Finds out which objects, behaviors and variables events use. */
export class EventsContextAnalyzer extends BoundObject {
  /**
   * Shared by all launches, so a second one adds to the findings of the first.
   */
  private readonly context = new EventsContext();

  constructor(_platform: Platform) {
    super();
  }

  launch(events: EventsList, containers: ProjectScopedContainers): void {
    const { objects, resources, place } = containers;
    // True where the events belong to a behavior or an object.
    const isOfInstance = !!(place.behavior ?? place.object);
    // Only names from a container that is not the global one count, such as parameters and
    // properties. Resources of the project itself are the same wherever the events stand.
    const isOuterResource = (name: string) =>
      resources.containers.some(
        (container) => container.sourceType !== ResourcesContainer.Global && container.hasResource(name),
      );
    // A local container that the surroundings don't know was declared within the events
    // themselves, so its variables are not outer ones.
    const isInner = (container: VariablesContainer) =>
      container.sourceType === VariablesContainer.Local &&
      !containers.variables.containers.includes(container);
    // Each use falls into one case at most. A behavior is kept only if its object or group was
    // recorded before it. Variables count when they belong to no object, are not children of
    // another variable and are not declared inside the events; they are also marked as changed
    // where no parameter could stand in their place.
    const visitor = visitNames((use) => {
      if (use.kind === 'object')
        this.context.addObjectOrGroup(
          use.name,
          objects.findObjects(use.name).map(({ name }) => name),
        );
      else if (use.kind === 'behavior') this.context.addBehavior(use.objectName, use.name);
      else if (use.kind === 'value' && familyOf(use.place.type) === 'resource' && isOuterResource(use.name))
        this.context.outerResources.set(use.name, `${resourceKindOf(use.place.type)}Resource`);
      else if (
        use.kind === 'variable' &&
        !use.objectName &&
        use.parents.length === 0 &&
        !use.containers.some(isInner)
      )
        this.context.addVariable(use.name, !canMeanParameter(use.parameterType));
    });
    walkEvents(events, EventsScope.fromContainers(containers), {
      ...visitor,
      event: (event) => {
        if (event instanceof LinkEvent) this.context.linkedSheets.add(event.target);
      },
      instruction: ({ type, parameters }) => {
        const metadata = findInstructionMetadata(type);
        // "Trigger once" is bound to the function only where each instance has its own; elsewhere
        // it is judged like other instructions.
        const isOwnTrigger = isOfInstance && type === 'BuiltinCommonInstructions::Once';
        // Instructions without metadata are passed over. The others are bound when layout events
        // have no use for them.
        if (metadata && (isOwnTrigger || !metadata.isRelevantForLayoutEvents()))
          this.context.boundInstructions.add(metadata.getFullName());
        // A group stands for all of its objects, so creating from a group of three records three
        // names.
        if (creations.includes(type))
          for (const { name } of objects.findObjects(parameters[1] ?? ''))
            this.context.createdObjects.add(name);
      },
    });
  }

  /**
   * Hands out the live context, not a copy: a later launch still adds to it.
   */
  getEventsContext(): EventsContext {
    return this.context;
  }

  protected override destroyChildren(): void {
    this.context.destroy();
  }
}
