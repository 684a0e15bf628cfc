/**
 * Writes events as EventScript, the indented text that agents read and write. `parseEventScript` is the inverse. A
 * failure becomes a comment line and an entry in `renderingErrors`; all else is still written.
 */
import type { BaseEvent, EventsList, Instruction, InstructionMetadata, Variable } from '@core/library';
import { eventTypes } from '@core/tables/eventTypes';
import { getInstructionMetadata } from '@editor/project/events/getInstructionMetadata';
import { logicConditionTypes } from '../docs/signatures';
import { getErrorMessage } from '../model/results';
import { joinEventPath, toEventId } from './eventPaths';
import { closesCode, codeDelimiter, splitLines } from './syntax';

export interface EventScriptRenderingError {
  /** An event id, or an action in the event ("event-2.1 > action 0"). */
  path: string;
  message: string;
}

/** What the first line of an event is made of. */
type EventParts =
  | { kind: 'block'; header: string }
  | { kind: 'line'; header: string }
  | { kind: 'code'; header: string; codeLines: string[] };

/** In the line that stands for an event of an unknown type. */
export const noEventScriptFormMarker = 'cannot be shown as EventScript';

/**
 * The depth drops by one per level, so a large finite number is enough to reach the deepest
 * sub-events.
 */
export const unlimitedDepth = Number.MAX_SAFE_INTEGER;

/**
 * A header or an instruction must stay on one line, so a line break becomes the two characters
 * `\n`.
 */
const escapeLineBreaks = (text: string) => text.replace(/\r?\n/g, '\\n');
/**
 * Backslashes and quotes are escaped first. In the other order, the backslash of a new `\n` would
 * be doubled and the line break would turn into plain text.
 */
const quote = (text: string) => `"${escapeLineBreaks(text.replace(/[\\"]/g, '\\$&'))}"`;

/** Without the code-only parameters, and without the empty ones at the end. */
function getInstructionEventScriptArguments(
  { parameters: texts }: Instruction,
  metadata: InstructionMetadata,
): string[] {
  // Matched to the texts by index. A text beyond the known parameters has no metadata: it is
  // written, and counts as optional.
  const { parameters } = metadata.parameters;
  const written: string[] = [];
  let count = 0;
  for (let index = 0; index < texts.length; index++) {
    const parameter = parameters[index];
    if (parameter?.codeOnly) continue;
    const text = texts[index]!;
    written.push(escapeLineBreaks(text));
    // `count` ends at the last argument worth writing, so empty ones in the middle keep their
    // place: `Hero`, an empty text, `5` and an empty text give `Hero, , 5`. A literal `""` is
    // dropped from the end only if the parameter is optional, since a required one has to stay
    // visible.
    const isDropped = text.trim() === '' || (text.trim() === '""' && (parameter?.valueType.optional ?? true));
    if (!isDropped) count = written.length;
  }
  return written.slice(0, count);
}

/**
 * Actions and conditions are looked up separately, so `isCondition` has to match the list that the
 * instruction comes from.
 */
function renderCall(instruction: Instruction, isCondition: boolean): string {
  const metadata = getInstructionMetadata(instruction.type, isCondition);
  return `${instruction.type}(${getInstructionEventScriptArguments(instruction, metadata).join(', ')})`;
}

export const renderActionAsEventScript = (action: Instruction): string =>
  (action.awaited ? 'await ' : '') + renderCall(action, false);

/**
 * Calls itself for the sub-conditions, so nested logic is written from the inside out. `inverted`
 * adds its own `not ` to any form, also to a `Not` condition: an inverted one around `A()` gives
 * `not not A()`.
 */
export function renderConditionAsEventScript(condition: Instruction): string {
  const prefix = condition.inverted ? 'not ' : '';
  const parts = condition.subInstructions?.instructions.map(renderConditionAsEventScript) ?? [];
  switch (condition.type) {
    case logicConditionTypes.once:
      return `${prefix}once`;
    case logicConditionTypes.or:
      return `${prefix}Or(${parts.join(', ')})`;
    case logicConditionTypes.and:
      // The parentheses keep the group together inside an `Or` or a longer `and` list. An empty
      // group needs the call form, as there is nothing to put between them.
      return prefix + (parts.length > 0 ? `(${parts.join(' and ')})` : 'And()');
    case logicConditionTypes.not:
      if (parts.length === 0) return `${prefix}Not()`;
      // Several sub-conditions are negated as one: A and B give `not (A and B)`, where `not A and
      // B` would negate only the first.
      return `${prefix}not ${parts.length === 1 ? parts[0] : `(${parts.join(' and ')})`}`;
    default:
      return prefix + renderCall(condition, true);
  }
}

/**
 * A missing or empty list gives an empty text, which `clause` and the standard event take as "no
 * conditions".
 */
const renderConditions = (list: BaseEvent['conditions']): string =>
  list?.instructions.map(renderConditionAsEventScript).join(' and ') ?? '';

/**
 * Brings its own leading space and vanishes with an empty text, so optional parts can be chained
 * without stray spaces or keywords.
 */
const clause = (keyword: string, text: string) => (text ? ` ${keyword} ${text}` : '');

/**
 * Event types without this method give an empty name, the same as a loop without an index
 * variable.
 */
export function getLoopIndexName(event: BaseEvent): string {
  return (event as { getLoopIndexVariableName?(): string }).getLoopIndexVariableName?.() ?? '';
}

/** Null for a type of event that EventScript has no form for. */
export function getEventScriptEventParts(event: BaseEvent): EventParts | null {
  const conditions = renderConditions(event.conditions);
  const block = (header: string): EventParts => ({ kind: 'block', header });
  // Puts the shared endings of loops in a fixed order, index before conditions: `repeat 3 times
  // index i if once`.
  const loop = (head: string) =>
    block(head + clause('index', getLoopIndexName(event)) + clause('if', conditions));
  switch (event.type) {
    case eventTypes.standard:
      return block(conditions ? `if ${conditions}` : 'always');
    case eventTypes.else:
      return block(`else${clause('if', conditions)}`);
    case eventTypes.while:
      // The conditions that keep the loop going stand in the head. The event's ordinary conditions
      // follow after `if`, so the two lists stay apart.
      return loop(`while ${renderConditions(event.whileConditions)}`);
    case eventTypes.repeat:
      // An empty expression is written as 0, because the header would otherwise have a hole where
      // the count belongs.
      return loop(`repeat ${escapeLineBreaks(vn.asRepeatEvent(event).repeatExpression.text) || '0'} times`);
    case eventTypes.forEach: {
      const { objectToPick, orderBy, order, limit } = vn.asForEachEvent(event);
      // The direction is written only together with an expression to order by; alone it would mean
      // nothing.
      const ordering = clause('order by', orderBy.text && `${orderBy.text} ${order}`);
      return loop(escapeLineBreaks(`for each ${objectToPick.text}${ordering}${clause('limit', limit.text)}`));
    }
    case eventTypes.forEachChildVariable: {
      const each = vn.asForEachChildVariableEvent(event);
      const iterators =
        clause('value', each.valueIteratorVariable.text) + clause('key', each.keyIteratorVariable.text);
      return loop(`for each child in ${escapeLineBreaks(each.iterableVariable.text)}${iterators}`);
    }
    case eventTypes.group:
      return block(`group ${quote(vn.asGroupEvent(event).name)}`);
    case eventTypes.comment:
      return { kind: 'line', header: `comment ${quote(vn.asCommentEvent(event).comment)}` };
    case eventTypes.link:
      return { kind: 'line', header: `link ${quote(vn.asLinkEvent(event).target)}` };
    case eventTypes.jsCode: {
      const { parameterObjects, inlineCode } = vn.asJsCodeEvent(event);
      const objects = parameterObjects.text.trim();
      const header = `js${objects && `(${objects})`} ${codeDelimiter}`;
      // Splitting an empty text would give one empty line, so code without content needs its own
      // case to have no lines.
      return { kind: 'code', header, codeLines: inlineCode ? splitLines(inlineCode) : [] };
    }
    default:
      return null;
  }
}

/** Returns undefined, and records the error, when `render` fails. */
export function attempt<Result>(
  path: string,
  renderingErrors: EventScriptRenderingError[],
  render: () => Result,
): Result | undefined {
  // The callers share one error array and choose their own fallback for undefined. A failure costs
  // only what `render` covers, so the smaller the callback, the more of the event is still
  // written.
  try {
    return render();
  } catch (error) {
    renderingErrors.push({ path, message: getErrorMessage(error) });
    return undefined;
  }
}

export function renderEventScriptHeaderLine({
  event,
  parts,
  eventPath,
  indent,
}: {
  event: BaseEvent;
  parts: EventParts | null | undefined;
  eventPath: string;
  indent: string;
}): string {
  // Null (a type without a form) and undefined (a failed rendering) both end in the comment line.
  // Only blocks get a colon, as only they have a body.
  const text = parts
    ? `${event.disabled ? 'disabled ' : ''}${parts.header}${parts.kind === 'block' ? ':' : ''}`
    : `# (event of type "${event.type}" ${noEventScriptFormMarker})`;
  // The id follows as a comment, for example `always:  # event-2.1`, so that a reader can target
  // this event later.
  return `${indent}${text}  # ${toEventId(eventPath)}`;
}

/** Written by hand, because JSON.stringify would move the children with numeric names to the front. */
export function getVariableJsonValue(variable: Variable): string {
  const { children } = variable;
  switch (variable.type) {
    case vn.Variable.Structure:
      // Children keep their own order: "b" and then "1" give `{"b":...,"1":...}`, while a plain
      // object would list "1" first.
      return `{${children.map((child) => `${JSON.stringify(child.name)}:${getVariableJsonValue(child)}`).join(',')}}`;
    case vn.Variable.Array:
      return `[${children.map(getVariableJsonValue).join(',')}]`;
    default:
      return JSON.stringify(vn.Variable.isPrimitive(variable.type) ? variable.value : variable.getValue());
  }
}

function renderLocalVariables(event: BaseEvent): string[] {
  if (!event.hasVariables()) return [];
  return event
    .getVariables()
    .variables.filter(({ name }) => name !== getLoopIndexName(event))
    .map(
      (variable) =>
        `local ${vn.Variable.typeAsString(variable.type)} ${variable.name} = ${getVariableJsonValue(variable)}`,
    );
}

/**
 * The recursion passes the same `counts` object down, so the totals cover all levels. The default
 * creates a new one for each outer call.
 */
function countEventsAndActions({ events }: EventsList, counts = { events: 0, actions: 0 }) {
  for (const event of events) {
    counts.events++;
    counts.actions += event.actions?.instructions.length ?? 0;
    countEventsAndActions(event.subEvents, counts);
  }
  return counts;
}

export const describeHowToRead = (path: string): string =>
  `read event_ids: ["${toEventId(path)}"] to see them.`;

interface RenderingOptions {
  /**
   * The indentation of the event's first line. Its content is written two spaces deeper.
   */
  indent: string;
  /** How many levels of sub-events to write. */
  subEventsDepth: number;
  renderingErrors: EventScriptRenderingError[];
}

export function renderEventAsEventScript({
  event,
  eventPath,
  indent,
  subEventsDepth,
  showCollapsedSubEventsMarker = true,
  renderingErrors,
}: RenderingOptions & {
  event: BaseEvent;
  eventPath: string;
  showCollapsedSubEventsMarker?: boolean;
}): string[] {
  const id = toEventId(eventPath);
  const parts = attempt(id, renderingErrors, () => getEventScriptEventParts(event));
  const header = renderEventScriptHeaderLine({ event, parts, eventPath, indent });
  if (parts?.kind === 'code') {
    // Leading spaces don't hide the delimiter, so indenting such a line wouldn't help. The problem
    // is only recorded: the code is still written below, and callers have to look at
    // `renderingErrors`.
    if (parts.codeLines.some(closesCode))
      renderingErrors.push({
        path: id,
        message: `The JavaScript code of ${id} has a line starting with the ${codeDelimiter} delimiter: it cannot be written as EventScript (the delimiter would close the code block early).`,
      });
    // Code lines get the indentation of the header and no more, and blank lines get none.
    return [header, ...parts.codeLines.map((line) => line && indent + line), indent + codeDelimiter];
  }

  const child = `${indent}  `;
  // The local variables are rendered as one step, so one failure drops them all. Each action below
  // has its own step and leaves a comment at its place.
  const locals = attempt(id, renderingErrors, () => renderLocalVariables(event)) ?? [];
  // An event whose header became a comment writes no actions, as they would have no event to
  // belong to. Its sub-events are still written.
  const actions = ((parts && event.actions?.instructions) ?? []).map(
    (action, index) =>
      attempt(`${id} > action ${index}`, renderingErrors, () => renderActionAsEventScript(action)) ??
      '# (this action could not be rendered)',
  );
  let lines = [header, ...[...locals, ...actions].map((line) => child + line)];

  if (event.subEvents.events.length > 0) {
    // A depth of 1 writes the direct sub-events and collapses those below them; 0 collapses right
    // here.
    if (subEventsDepth > 0)
      lines = lines.concat(
        renderEventsListAsEventScript({
          eventsList: event.subEvents,
          parentPath: eventPath,
          indent: child,
          subEventsDepth: subEventsDepth - 1,
          renderingErrors,
        }),
      );
    else if (showCollapsedSubEventsMarker) {
      const counts = countEventsAndActions(event.subEvents);
      lines.push(
        `${child}# ... ${counts.events} sub-event(s) (${counts.actions} action(s)) not shown: ${describeHowToRead(eventPath)}`,
      );
      // The marker has already made `lines` longer than the header, so the check below no longer
      // adds `pass` for a collapsed group.
      if (event.type === eventTypes.group) lines.push(`${child}pass`);
    }
  }
  // A block needs a body. This also covers an event that has only sub-events when they are left
  // out without a marker.
  if (parts?.kind === 'block' && lines.length === 1) lines.push(`${child}pass`);
  return lines;
}

export function renderEventsListAsEventScript({
  eventsList,
  parentPath,
  ...options
}: RenderingOptions & { eventsList: EventsList; parentPath: string }): string[] {
  const { indent, renderingErrors } = options;
  return eventsList.events.flatMap((event, index) => {
    const eventPath = joinEventPath(parentPath, index);
    const id = toEventId(eventPath);
    // The second safety net, around the whole event: if rendering it throws, it becomes one line
    // and its siblings go on. The last entry in `renderingErrors` is then the one that `attempt`
    // has just added.
    return (
      attempt(id, renderingErrors, () => renderEventAsEventScript({ ...options, event, eventPath })) ??
      `${indent}# (event ${id} could not be rendered: ${renderingErrors.at(-1)?.message})`
    );
  });
}

/** The event's own text, without its sub-events. */
export const renderSingleEventAsEventScript = (event: BaseEvent, eventPath: string): string =>
  renderEventAsEventScript({
    event,
    eventPath,
    indent: '',
    subEventsDepth: 0,
    showCollapsedSubEventsMarker: false,
    renderingErrors: [],
  }).join('\n');
