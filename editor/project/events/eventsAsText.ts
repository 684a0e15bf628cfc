/**
 * Renders events as plain text for AI agents. Agents rely on the exact lines, tags and indentation, so none of it is
 * translated. Rendering never throws: what fails becomes a placeholder line and an entry in `renderingErrors`.
 */
import type { BaseEvent, EventsList, InstructionsList, Variable } from '@core/library';
import { eventTypes } from '@core/tables/eventTypes';
import { mapFor, mapVector } from '../mapFor';
import { getPreviousExecutableEventIndex, isValidElseEvent } from './elseEvents';
import { getInstructionMetadata } from './getInstructionMetadata';
import { getInstructionSentenceText } from './getInstructionSentenceText';
import { inEnglish } from './inEnglish';

export interface EventsTextRenderingError {
  /** An event path ("0.2"), an instruction in it ("0.2 > action 1 (Delete)"), or "(events sheet)". */
  path: string;
  message: string;
}

/** The whole text when nothing could be rendered. */
export const eventsTextRenderingFailedMessage = 'Error while rendering events as text.';

/**
 * A comment of exactly this length is left whole.
 */
const maxCommentLength = 400;

export function renderEventsAsTextWithErrors({ eventsList }: { eventsList: EventsList }): {
  text: string;
  renderingErrors: EventsTextRenderingError[];
} {
  // One array is passed down through the whole recursion, so errors are listed in the order in
  // which they were met, and those found before a total failure are kept.
  const renderingErrors: EventsTextRenderingError[] = [];
  try {
    // `inEnglish` has to surround the whole recursion, since sentences are fetched from the core
    // library while it runs. Its `finally` restores the translation before the `catch` below is
    // reached.
    return {
      text: inEnglish(() => renderEventsListAsText(eventsList, '', false, renderingErrors)).join('\n'),
      renderingErrors,
    };
  } catch (error) {
    console.error('Error while rendering events as text:', error);
    renderingErrors.push({ path: '(events sheet)', message: getMessage(error) });
    return { text: eventsTextRenderingFailedMessage, renderingErrors };
  }
}

export const renderEventsAsText = (options: { eventsList: EventsList }): string =>
  renderEventsAsTextWithErrors(options).text;

/**
 * Accepts whatever was thrown: `?.` covers null and undefined, and a value without a text
 * `message` is turned into a string, so `throw 'x'` gives `x`.
 */
function getMessage(error: unknown): string {
  const message = (error as { message?: unknown } | null)?.message;
  return typeof message === 'string' ? message : String(error);
}

/** Empty lines stay empty. */
const indent = (lines: string[], spaces = ' ') => lines.map((line) => line && spaces + line);

interface EventContext {
  path: string;
  errors: EventsTextRenderingError[];
}

interface EventFormat {
  /**
   * Left out for standard and else events, whose tags then carry no `type`.
   */
  typeAttribute?: string;
  renderContent(event: BaseEvent, context: EventContext): string[];
}

type ActingEvent = { getConditions(): InstructionsList; getActions(): InstructionsList };

/**
 * `spaces` is empty for standard and else events, and one space for loops, where the lists stand
 * one level deeper than their headings.
 */
const renderConditionsAndActions = (event: ActingEvent, context: EventContext, spaces: string) => [
  'Conditions:',
  ...indent(renderInstructionsListAsText(event.getConditions(), true, context), spaces),
  'Actions:',
  ...indent(renderInstructionsListAsText(event.getActions(), false, context), spaces),
];

/**
 * An empty name gives an empty string, so the result can go straight into a sentence.
 */
function renderLoopIndex(event: { getLoopIndexVariableName(): string }): string {
  const name = event.getLoopIndexVariableName();
  return name && ` (loop index variable: \`${name}\`)`;
}

/**
 * Maps an event type to its rendering. A type without an entry is shown as unknown and its
 * sub-events are left out. The functions read `vn` only when called, because this module can be
 * loaded before that global is set, as its test does.
 */
const eventFormats: Record<string, EventFormat> = {
  [eventTypes.standard]: {
    renderContent: (event, context) => renderConditionsAndActions(vn.asStandardEvent(event), context, ''),
  },
  [eventTypes.else]: {
    renderContent: (event, context) => renderConditionsAndActions(vn.asElseEvent(event), context, ''),
  },
  [eventTypes.comment]: {
    typeAttribute: 'comment',
    renderContent(event) {
      const comment = vn.asCommentEvent(event).getComment();
      const excess = comment.length - maxCommentLength;
      // A single array entry even when the comment has line breaks, so `indent` only moves its
      // first line.
      return [
        excess > 0 ? `${comment.slice(0, maxCommentLength)}[cut - ${excess} more characters]` : comment,
      ];
    },
  },
  [eventTypes.while]: {
    typeAttribute: 'while',
    renderContent(baseEvent, context) {
      const event = vn.asWhileEvent(baseEvent);
      // The loop's own conditions come first; those from `renderConditionsAndActions` belong to
      // what is repeated.
      return [
        `While these conditions are true${renderLoopIndex(event)}:`,
        ...indent(renderInstructionsListAsText(event.getWhileConditions(), true, context)),
        'Then do:',
        ...renderConditionsAndActions(event, context, ' '),
      ];
    },
  },
  [eventTypes.repeat]: {
    typeAttribute: 'repeat',
    renderContent(baseEvent, context) {
      const event = vn.asRepeatEvent(baseEvent);
      return [
        `Repeat \`${event.getRepeatExpression().getPlainString()}\`${renderLoopIndex(event)} times these:`,
        ...renderConditionsAndActions(event, context, ' '),
      ];
    },
  },
  [eventTypes.forEach]: {
    typeAttribute: 'for-each',
    renderContent(baseEvent, context) {
      const event = vn.asForEachEvent(baseEvent);
      // Any order other than `desc` reads as ascending.
      const direction = event.getOrder() === 'desc' ? 'descending' : 'ascending';
      const limit = event.getLimit() && ` limit: \`${event.getLimit()}\``;
      // Direction and limit are part of the ordering text, so neither shows without an expression
      // to order by. `Coin.X()`, `desc` and `3` give: ordered by `Coin.X()` (descending) limit:
      // `3`.
      const order = event.getOrderBy() && ` ordered by \`${event.getOrderBy()}\` (${direction})${limit}`;
      return [
        `Repeat these separately for each instance of ${event.getObjectToPick()}${order}${renderLoopIndex(event)}:`,
        ...renderConditionsAndActions(event, context, ' '),
      ];
    },
  },
  [eventTypes.forEachChildVariable]: {
    typeAttribute: 'for-each-child-variable',
    renderContent(baseEvent, context) {
      const event = vn.asForEachChildVariableEvent(baseEvent);
      const iterable = event.getIterableVariableName() || '(no variable chosen yet)';
      const value = event.getValueIteratorVariableName() || '(ignored)';
      const key = event.getKeyIteratorVariableName() || '(ignored)';
      return [
        `For each child in \`${iterable}\`, store the child in variable \`${value}\`, the child name in \`${key}\` and do${renderLoopIndex(event)}:`,
        ...renderConditionsAndActions(event, context, ' '),
      ];
    },
  },
  [eventTypes.group]: {
    typeAttribute: 'group',
    renderContent: (event) => [`Group called "${vn.asGroupEvent(event).getName()}":`],
  },
  [eventTypes.link]: {
    typeAttribute: 'link',
    renderContent: (event) => [
      `(link to events in events sheet called "${vn.asLinkEvent(event).getTarget()}")`,
    ],
  },
};

/**
 * A plain index would also find inherited members, so a type called `toString` would pass for a
 * known one.
 */
const getFormat = (type: string) => (Object.hasOwn(eventFormats, type) ? eventFormats[type] : undefined);

/**
 * Renders a list and, by recursion, what is nested in it. `pathPrefix` is empty at the top and
 * ends with a dot below, so the first sub-event of event 1 gets `1.` + `0` = `1.0`. Only the body
 * of an event has its own error handling: a failure elsewhere in here, such as in reading a type,
 * ends the whole rendering.
 */
function renderEventsListAsText(
  eventsList: EventsList,
  pathPrefix: string,
  isAncestorDisabled: boolean,
  errors: EventsTextRenderingError[],
): string[] {
  return mapFor(0, eventsList.getEventsCount(), (index) => {
    const event = eventsList.getEventAt(index);
    const path = `${pathPrefix}${index}`;
    const format = getFormat(event.getType());
    const isValidElse = event.getType() === eventTypes.else && isValidElseEvent(eventsList, index);

    let attributes = '';
    // Siblings share the prefix, so the reference has the same form as the tag of an event in this
    // list.
    if (isValidElse)
      attributes += ` else-of="event-${pathPrefix}${getPreviousExecutableEventIndex(eventsList, index)}"`;
    if (format?.typeAttribute) attributes += ` type="${format.typeAttribute}"`;
    // The event's own flag wins, so at most one of the two attributes is written.
    if (event.isDisabled()) attributes += ' disabled="true"';
    else if (isAncestorDisabled) attributes += ' disabled-because-of-ancestor="true"';

    const body = format
      ? renderEventAsText(event, format, isValidElse, { path, errors })
      : ['(This event is unknown/unsupported - ignored)'];
    // Rendered apart from the body, so an event whose body failed still shows its sub-events. Once
    // a level is disabled, the flag stays true for everything below it.
    const subEvents =
      format && event.canHaveSubEvents()
        ? renderEventsListAsText(
            event.getSubEvents(),
            `${path}.`,
            isAncestorDisabled || event.isDisabled(),
            errors,
          )
        : [];
    return [
      `<event-${path}${attributes}>`,
      ...indent(body),
      ...(subEvents.length > 0 ? [' Sub-events:', ...indent(subEvents, '  ')] : []),
      `</event-${path}>`,
    ];
  }).flat();
}

function renderEventAsText(
  event: BaseEvent,
  format: EventFormat,
  isValidElse: boolean,
  context: EventContext,
): string[] {
  // Head and content fail together: the placeholder replaces both. A sentence that fails doesn't
  // get here, as `renderInstructionsListAsText` catches it. Errors already recorded for this event
  // stay in the list.
  try {
    const head = [...renderElsePrefix(event, isValidElse), ...renderLocalVariables(event)];
    // The blank line is only added after a head that exists, and `indent` keeps it free of spaces.
    return [...head, ...(head.length > 0 ? [''] : []), ...format.renderContent(event, context)];
  } catch (error) {
    const message = getMessage(error);
    context.errors.push({ path: context.path, message });
    return [`(This event could not be rendered: ${message})`];
  }
}

/**
 * With conditions the word is `Else if`, without them `Else`. It is struck through when
 * `isValidElse` is false, so the reader still sees the event but knows that it has no effect.
 */
function renderElsePrefix(event: BaseEvent, isValidElse: boolean): string[] {
  if (event.getType() !== eventTypes.else) return [];
  const word = vn.asElseEvent(event).getConditions().size() > 0 ? 'Else if' : 'Else';
  return [isValidElse ? word : `~~${word}~~ (Else is ignored because not following a standard event)`];
}

function renderLocalVariables(event: BaseEvent): string[] {
  if (!event.canHaveVariables() || !event.hasVariables()) return [];
  const variables = event.getVariables();
  return mapFor(0, variables.count(), (index) => {
    const variable = variables.getAt(index);
    const type = vn.Variable.typeAsString(variable.getType());
    // JSON keeps types apart: the number 2 gives `2`, the text 2 gives `"2"`.
    const value = JSON.stringify(getVariableJsonValue(variable));
    return `- Declare local variable "${variables.getNameAt(index)}" of type "${type}" with value \`${value}\``;
  });
}

/**
 * Turns a variable into a plain value that `JSON.stringify` can write, going down through
 * structures and arrays. Types without a case, numbers among them, go through `getValue`.
 */
function getVariableJsonValue(variable: Variable): unknown {
  switch (variable.getType()) {
    case vn.Variable.String:
      return variable.getString();
    case vn.Variable.Boolean:
      return variable.getBool();
    case vn.Variable.Structure:
      return Object.fromEntries(
        mapVector(variable.getAllChildrenNames(), (name) => [
          name,
          getVariableJsonValue(variable.getChild(name)),
        ]),
      );
    case vn.Variable.Array:
      return mapVector(variable.getAllChildrenArray(), getVariableJsonValue);
    default:
      return variable.getValue();
  }
}

/**
 * Renders conditions or actions, with their sub-instructions two spaces deeper. `areConditions` is
 * handed down unchanged because it selects the metadata lookup as well as the wording.
 */
function renderInstructionsListAsText(
  instructions: InstructionsList,
  areConditions: boolean,
  context: EventContext,
): string[] {
  const kind = areConditions ? 'condition' : 'action';
  // Also reached for sub-instructions, so an empty Or shows `(no conditions)` beneath its
  // sentence.
  if (instructions.size() === 0) return [`(no ${kind}s)`];
  return mapFor(0, instructions.size(), (index) => {
    const instruction = instructions.get(index);
    // An unknown type still yields metadata, so `canHaveSubInstructions` can be called below. This
    // lookup is outside the `try`: if it throws, the whole event becomes a placeholder.
    const metadata = getInstructionMetadata(instruction.getType(), areConditions);
    let sentence: string;
    try {
      sentence = getInstructionSentenceText(instruction, metadata);
    } catch (error) {
      // The index counts within the list being rendered.
      const path = `${context.path} > ${kind} ${index} (${instruction.getType()})`;
      context.errors.push({ path, message: getMessage(error) });
      sentence = `(this ${kind} could not be rendered)`;
    }
    // Outside the `try`, so sub-instructions are listed even under a parent that could not be
    // rendered.
    const subInstructions = metadata.canHaveSubInstructions()
      ? renderInstructionsListAsText(instruction.getSubInstructions(), areConditions, context)
      : [];
    return [
      `- ${instruction.isInverted() ? '(inverted) ' : ''}${sentence}`,
      ...indent(subInstructions, '  '),
    ];
  }).flat();
}
