import { sentenceOf } from '../analysis/events/sentenceOf';
import { runAtOnce } from '../binding/steps';
import type { BaseEvent } from '../events/BaseEvent';
import type { EventsList } from '../events/EventsList';
import { EventsScope } from '../events/EventsScope';
import type { ActingEvent } from '../events/kinds/ActingEvent';
import { ElseEvent } from '../events/kinds/ElseEvent';
import { ForEachChildVariableEvent } from '../events/kinds/ForEachChildVariableEvent';
import { ForEachEvent } from '../events/kinds/ForEachEvent';
import { GroupEvent } from '../events/kinds/GroupEvent';
import { JsCodeEvent } from '../events/kinds/JsCodeEvent';
import { LinkEvent } from '../events/kinds/LinkEvent';
import { RepeatEvent } from '../events/kinds/RepeatEvent';
import { StandardEvent } from '../events/kinds/StandardEvent';
import { WhileEvent } from '../events/kinds/WhileEvent';
import { VariablesContainer } from '../model/variables/VariablesContainer';
import { ProjectScopedContainers } from '../scopes/ProjectScopedContainers';
import { VariablesContainersList } from '../scopes/VariablesContainersList';
import { JsPlatform } from '../vocabulary/JsPlatform';
import { writeActions } from './actions';
import type { CodePlace } from './CodePlace';
import { writeConditions } from './conditions';
import { FunctionCode } from './FunctionCode';
import { hashEvent } from './hashEvent';
import { textCode } from './javaScript';
import { writeJsCode } from './jsCode';
import { writeForEach, writeForEachChildVariable, writeRepeat, writeWhile } from './loops';

/** Where an event is in its sheet: its position in the list, after those of the events around it. */
export type EventPath = readonly number[];

interface Placed<Event> {
  readonly event: Event;
  readonly path: EventPath;
}

/**
 * Writes the events of a list into the function that runs them. Each event becomes a function of its own, named after
 * its path: `event2_0` is the first one inside the third.
 */
export const writeEvents = (events: EventsList, place: CodePlace, outerPath: EventPath): void =>
  runAtOnce(writeEventsInSteps(events, place, outerPath));

export function* writeEventsInSteps(
  { events }: EventsList,
  place: CodePlace,
  outerPath: EventPath,
): Generator<undefined, void> {
  const running = events
    .map((event, index) => ({ event, path: [...outerPath, index] }))
    .filter(({ event }) => !event.disabled && event.isExecutable());
  place.code.beginInner();
  let chain: Placed<ActingEvent>[] = [];
  for (const { event, path } of running) {
    // An "else" that follows nothing runs like any other event, and the ones after it belong to it.
    if (event instanceof ElseEvent) {
      chain.push({ event, path });
      continue;
    }
    writeChain(chain, place);
    chain = event instanceof StandardEvent ? [{ event, path }] : [];
    if (chain.length === 0) writeOther(event, place, path);
    yield;
  }
  writeChain(chain, place);
}

/** A standard event with the "else" events after it: they run sequentially until one does something. */
function writeChain(chain: readonly Placed<ActingEvent>[], place: CodePlace): void {
  const [{ event: first } = {}, ...others] = chain;
  if (!first || (others.length === 0 && isBlank(first))) return;
  const calls = chain.map(({ event, path }, index) => {
    const isAsked = index < chain.length - 1;
    const inner = beginEvent(event, place, path);
    if (isAsked) inner.code.failure = 'return false;';
    writeActing(event, inner, path);
    if (isAsked) inner.code.add('return true;');
    return place.code.callInner(inner.code);
  });
  place.code.add(`${calls.join(' || ')};`);
}

/** Users leave empty events as placeholders. */
const isBlank = ({ conditions, actions, subEvents }: ActingEvent): boolean =>
  conditions.instructions.length + actions.instructions.length + subEvents.events.length === 0;

function writeOther(event: BaseEvent, place: CodePlace, path: EventPath): void {
  if (event instanceof GroupEvent) writeGroup(event, place, path);
  else if (event instanceof LinkEvent) writeLinked(event, place, path);
  else if (event instanceof JsCodeEvent) writeJsCode(event, place, path);
  else if (event instanceof RepeatEvent) writeRepeat(event, place, path);
  else if (event instanceof WhileEvent) writeWhile(event, place, path);
  else if (event instanceof ForEachEvent) writeForEach(event, place, path);
  else if (event instanceof ForEachChildVariableEvent) writeForEachChildVariable(event, place, path);
}

/** Each group is a section of the profiler. */
function writeGroup(group: GroupEvent, place: CodePlace, path: EventPath): void {
  const { code } = place;
  const profiler = `${code.script.surroundings.scene(code)}.getGame().profiler`;
  code.add(`${profiler}?.begin(${textCode(group.getName() || titleOf(place, path))});`);
  writeEvents(group.subEvents, place, path);
  code.add(`${profiler}?.end();`);
}

/** Inlines the events of another sheet, unless it has a script of its own. */
function writeLinked(link: LinkEvent, place: CodePlace, path: EventPath): void {
  const events = link.findEvents(place.scope.place.project);
  const { script } = place.code;
  const { openSheets } = script;
  if (!events || openSheets.includes(events) || script.callLinked(link.target, events, place.code)) return;
  openSheets.push(events);
  writeEvents(events, { ...place, scope: scopeOfLinked(place.scope) }, path);
  openSheets.pop();
}

/** The editor shows variables of the scene in a linked sheet: the events around the link only have what these lack. */
function scopeOfLinked({ containers: { place, objects, variables, resources } }: EventsScope): EventsScope {
  const isLocal = ({ sourceType }: VariablesContainer) => sourceType === VariablesContainer.Local;
  const outermostFirst = variables.containers.toSorted(
    (one, other) => Number(isLocal(other)) - Number(isLocal(one)),
  );
  return EventsScope.fromContainers(
    new ProjectScopedContainers(place, objects, new VariablesContainersList(outermostFirst), resources),
  );
}

/** Starts the function of an event, with the event's own variables. */
export function beginEvent(event: BaseEvent, place: CodePlace, path: EventPath): CodePlace {
  const { code, scope, ...around } = place;
  const { script } = code;
  const inner = new FunctionCode(script, code, describe(event));
  inner.hashEvent = () => hashEvent(event);
  script.addFunction(inner, `${script.eventName}${path.join('_')}`);
  if (event.hasVariables())
    for (const variable of event.variables!.variables) {
      const { type, value, children } = variable.save();
      const data = children ? { type, children } : { type, value };
      inner.declare(
        script.file.names.of(event.variables, variable.name),
        `new vnrt.Variable(${JSON.stringify(data)})`,
      );
    }
  return { ...around, code: inner, scope: scope.within(event) };
}

/** The common body of events with conditions and actions, followed by their sub-events. */
export function writeActing(event: ActingEvent, place: CodePlace, path: EventPath): void {
  const { instructions } = event.conditions;
  writeConditions(instructions, place);
  const inner = { ...place, conditions: [...(place.conditions ?? []), ...instructions] };
  writeActions(event.actions.instructions, inner, (end) => writeEvents(event.subEvents, end, path));
}

/** The event's conditions as sentences. */
function describe({ conditions }: BaseEvent): string {
  const platform = JsPlatform.get();
  return (conditions?.instructions ?? [])
    .map((condition) => `${condition.inverted ? 'Not: ' : ''}${sentenceOf(platform, condition, true)}`)
    .join('; ');
}

/** How error messages refer to an event. */
export const titleOf = (place: CodePlace, path: EventPath): string =>
  `event ${path.map((index) => index + 1).join('.')} of ${textCode(place.code.script.title)}`;
