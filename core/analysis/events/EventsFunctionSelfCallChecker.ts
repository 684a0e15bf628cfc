/*
 * Decides, from one walk over a function's events, whether the function calls itself and does
 * nothing else. The three static methods only wrap their arguments into a place, whose owner is a
 * behavior, an object or neither, and hand it to one shared check. There the walk sets two flags,
 * one for a call to itself and one for other work, and the answer combines them at the end.
 */
import { EventsScope } from '../../events/EventsScope';
import type { EventsBasedBehavior } from '../../events/extensions/EventsBasedBehavior';
import type { EventsBasedObject } from '../../events/extensions/EventsBasedObject';
import type { EventsFunction } from '../../events/extensions/EventsFunction';
import type { EventsFunctionsExtension } from '../../events/extensions/EventsFunctionsExtension';
import { walkEvents } from '../../events/walkEvents';
import type { Project } from '../../project/Project';
import type { FunctionPlace } from '../../scopes/EventsPlace';
import { eventTypes } from '../../tables/eventTypes';
import { visitNames } from './visitNames';

/**
 * Finds functions that do nothing but call themselves, so that they never end. Users write them by confusing the new
 * instruction with the one it was meant to wrap.
 */
export class EventsFunctionSelfCallChecker {
  static isFreeFunctionOnlyCallingItself(
    project: Project,
    extension: EventsFunctionsExtension,
    eventsFunction: EventsFunction,
  ): boolean {
    return isOnlyCallingItself({ project, extension, eventsFunction });
  }
  static isBehaviorFunctionOnlyCallingItself(
    project: Project,
    extension: EventsFunctionsExtension,
    behavior: EventsBasedBehavior,
    eventsFunction: EventsFunction,
  ): boolean {
    return isOnlyCallingItself({ project, extension, behavior, eventsFunction });
  }
  static isObjectFunctionOnlyCallingItself(
    project: Project,
    extension: EventsFunctionsExtension,
    object: EventsBasedObject,
    eventsFunction: EventsFunction,
  ): boolean {
    return isOnlyCallingItself({ project, extension, object, eventsFunction });
  }
}

const codeEvents: readonly string[] = [eventTypes.jsCode, eventTypes.link];

function isOnlyCallingItself(place: FunctionPlace): boolean {
  const { extension, behavior, object, eventsFunction } = place;
  const owner = behavior ?? object;
  // Stays undefined for a free function, whose own type is then like `Harbor::Ring`; with an owner
  // it is like `Harbor::Floating::doStepPreEvents`.
  const ownerType = owner && `${extension.name}::${owner.name}`;
  const ownType = `${ownerType ?? extension.name}::${eventsFunction.name}`;
  let callsItself = false;
  let doesMore = false;
  walkEvents(eventsFunction.events, new EventsScope(place), {
    event: ({ type, disabled }) => {
      // Code and links count as more work without a look at their content. Returning false keeps
      // the walk out of disabled events.
      doesMore ||= !disabled && codeEvents.includes(type);
      return !disabled && !doesMore;
    },
    instruction: ({ type }) => {
      // Conditions come here too, so even `Once` counts as more. Setting the result doesn't, since
      // its expression may hold the call.
      if (type === ownType) callsItself = true;
      else doesMore ||= !type.startsWith('SetReturn');
    },
    ...visitNames((use) => {
      if (use.kind !== 'expression') return;
      callsItself ||= ownerType
        ? use.ownerType === ownerType && use.name === eventsFunction.name
        : use.name === ownType;
    }),
  });
  // An empty function gives false, because it has no call to itself.
  return callsItself && !doesMore;
}
