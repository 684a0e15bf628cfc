import { visitNames } from '../analysis/events/visitNames';
import type { EventsList } from '../events/EventsList';
import { LinkEvent } from '../events/kinds/LinkEvent';
import { type EventsVisitor, walkEvents, walkExtension } from '../events/walkEvents';
import type { Project } from '../project/Project';
import type { EventsPlace } from '../scopes/EventsPlace';

export const once = 'BuiltinCommonInstructions::Once';

/** The full name of what an expression calls, like the type of an instruction that calls the same function. */
export const calledType = (name: string, ownerType?: string): string =>
  ownerType ? `${ownerType}::${name}` : name;

const typeOf = ({ extension, behavior, object, eventsFunction }: EventsPlace): string =>
  [extension, behavior ?? object, eventsFunction].flatMap((part) => part?.name ?? []).join('::');

/** Finds what depends on the frames in which it is asked: "trigger once", and functions with one inside. */
export class Triggers {
  private readonly known = new Map<string, boolean>();

  /** @param types of conditions and functions */
  areIn(types: Iterable<string>, project: Project): boolean {
    return [...types].some((type) => {
      const answer = this.known.get(type) ?? hasTrigger(type, project);
      this.known.set(type, answer);
      return answer;
    });
  }
  /** Whether the others would give the answers that these gave. */
  areLike(others: Triggers, project: Project): boolean {
    return [...this.known].every(([type, answer]) => others.areIn([type], project) === answer);
  }
}

function hasTrigger(type: string, project: Project, seen = new Set<string | EventsList>()): boolean {
  if (type === once) return true;
  const extension = project.extensions.find(({ name }) => type.startsWith(`${name}::`));
  if (!extension || seen.has(type)) return false;
  seen.add(type);
  let isFound = false;
  const visit = (called: string) => {
    isFound ||= hasTrigger(called, project, seen);
  };
  const visitor: EventsVisitor = {
    sheet: (_, { place }) => typeOf(place) === type,
    event(event, scope) {
      if (event.disabled || isFound) return false;
      const linked = event instanceof LinkEvent && event.findEvents(project);
      if (!linked || seen.has(linked)) return true;
      seen.add(linked);
      walkEvents(linked, scope, visitor);
      return true;
    },
    instruction: (instruction) => visit(instruction.type),
    ...visitNames((use) => {
      if (use.kind === 'expression') visit(calledType(use.name, use.ownerType));
    }),
  };
  walkExtension(project, extension, visitor);
  return isFound;
}
