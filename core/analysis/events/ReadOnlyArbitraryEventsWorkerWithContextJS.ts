/*
 * Turns callbacks assigned to an object into a visitor for walks over events. Both visit callbacks
 * must be assigned before `makeVisitor`, which captures them, while `doOnLaunch` is optional and
 * looked up at each sheet. Callbacks run through `callPage`, with the worker as `this`.
 */
import { BoundObject } from '../../binding/BoundObject';
import { callPage } from '../../binding/memory';
import type { BaseEvent } from '../../events/BaseEvent';
import type { EventsList } from '../../events/EventsList';
import type { Instruction } from '../../events/Instruction';
import type { EventsVisitor } from '../../events/walkEvents';
import type { ProjectScopedContainers } from '../../scopes/ProjectScopedContainers';

/** Calls callbacks that the page assigns to the object, for every event visited. */
export class ReadOnlyArbitraryEventsWorkerWithContextJS extends BoundObject {
  /**
   * `declare` emits no field, so construction doesn't put an undefined property over a callback
   * that a prototype provides.
   */
  declare doOnLaunch?: (events: EventsList) => void;
  declare doVisitEvent?: (event: BaseEvent) => void;
  declare doVisitInstruction?: (
    instruction: Instruction,
    isCondition: boolean,
    containers: ProjectScopedContainers,
  ) => void;
  private skipsDisabledEvents = false;

  setSkipDisabledEvents(isSkipping: boolean): void {
    this.skipsDisabledEvents = isSkipping;
  }

  makeVisitor(): EventsVisitor {
    const { doVisitEvent, doVisitInstruction } = this;
    // Checked before the walk starts, so that a missing callback fails even if there are no events
    // to visit.
    if (!doVisitEvent) throw missing('doVisitEvent');
    if (!doVisitInstruction) throw missing('doVisitInstruction');
    return {
      sheet: (events) => {
        callPage(() => this.doOnLaunch?.(events));
      },
      event: (event) => {
        // The flag is read at each event, so it also affects visitors made earlier. False keeps
        // the walk out of the event's content too.
        if (this.skipsDisabledEvents && event.disabled) return false;
        callPage(() => doVisitEvent.call(this, event));
        return true;
      },
      instruction: (instruction, isCondition, scope) => {
        const { containers } = scope;
        callPage(() => doVisitInstruction.call(this, instruction, isCondition, containers));
      },
    };
  }
}

/** Thrown as a plain string, like all errors about missing callbacks. */
const missing = (member: string) =>
  `a JSImplementation must implement all functions, you forgot ReadOnlyArbitraryEventsWorkerWithContextJS::${member}.`;
