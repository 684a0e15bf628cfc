/** Turns parsed EventScript into serialized events. */
import type { BaseEvent, Instruction } from '@core/library';
import { familyOf } from '@core/tables/valueTypes';
import { getInstructionMetadata } from '@editor/project/events/getInstructionMetadata';
import {
  getEventScriptEventParts,
  getLoopIndexName,
  renderActionAsEventScript,
  renderConditionAsEventScript,
} from '../writeEventScript';
import type { EventNode } from './parseEventScript';
import { type InstructionNode, restoreLineBreaks } from './parseStatements';

/** Puts the arguments where the metadata has its written parameters. Surplus ones go to the end. */
function placeArguments({ type, args }: InstructionNode, isCondition: boolean): string[] {
  const rest = [...args];
  const placed = getInstructionMetadata(type, isCondition).parameters.parameters.map((parameter) => {
    const text = parameter.codeOnly ? '' : (rest.shift() ?? '');
    // The `\n` in `images\new.png` is no line break.
    return familyOf(parameter.getType()) === 'resource' ? text : restoreLineBreaks(text);
  });
  return [...placed, ...rest.map(restoreLineBreaks)];
}

const buildInstruction = (node: InstructionNode, isCondition: boolean): object => ({
  type: { value: node.type, inverted: !!node.inverted, awaited: !!node.awaited },
  parameters: placeArguments(node, isCondition),
  ...(node.subInstructions && { subInstructions: buildConditions(node.subInstructions) }),
});

const buildConditions = (nodes: InstructionNode[] = []) => nodes.map((node) => buildInstruction(node, true));

export const buildEvents = (nodes: readonly EventNode[]): object[] =>
  nodes.map(({ type, fields, disabled, variables, ...node }) => {
    const indexName = fields.loopIndexVariable;
    return {
      type,
      disabled,
      ...fields,
      variables: [...(indexName ? [{ name: indexName, type: 'number', value: 0 }] : []), ...variables],
      whileConditions: buildConditions(node.whileConditions),
      conditions: buildConditions(node.conditions),
      actions: node.actions.map((action) => buildInstruction(action, false)),
      events: buildEvents(node.events),
    };
  });

const flatten = (events: readonly BaseEvent[]): BaseEvent[] =>
  events.flatMap((event) => [event, ...flatten(event.subEvents.events)]);

function getInstructionTexts({ whileConditions, conditions, actions }: BaseEvent): [string, Instruction][] {
  const allConditions = [...(whileConditions?.instructions ?? []), ...(conditions?.instructions ?? [])];
  return [
    ...allConditions.map((each): [string, Instruction] => [`if ${renderConditionAsEventScript(each)}`, each]),
    ...(actions?.instructions ?? []).map((each): [string, Instruction] => [
      renderActionAsEventScript(each),
      each,
    ]),
  ];
}

const getHeader = (event: BaseEvent) => getEventScriptEventParts(event)?.header ?? '';

/** The settings of events that EventScript doesn't show. */
const unwrittenSettings = ['folded', 'backgroundColor', 'textColor', 'useStrict', 'eventsSheetExpanded'];

/** Returns a lookup that hands out the values of a key in order, and then repeats the last. */
function makeQueues<Value>(entries: [string, Value][]): (key: string) => Value | undefined {
  const queues = new Map<string, Value[]>();
  for (const [key, value] of entries) if (!queues.get(key)?.push(value)) queues.set(key, [value]);
  return (key) => {
    const queue = queues.get(key) ?? [];
    return queue.length > 1 ? queue.shift() : queue[0];
  };
}

/**
 * EventScript doesn't show everything: colors, or whether `not A()` is an inverted condition or a Not around one. What
 * reads the same as in the events being replaced is therefore taken from there, so that an edit only changes what it
 * names. Returns the instructions that were kept.
 */
export function restoreUnwrittenDetails(
  events: readonly BaseEvent[],
  replaced: BaseEvent,
  includeSubEvents: boolean,
): Set<Instruction> {
  const formerEvents = includeSubEvents ? flatten([replaced]) : [replaced];
  const takeEvent = makeQueues(formerEvents.map((event) => [getHeader(event), event]));
  const takeInstruction = makeQueues(formerEvents.flatMap(getInstructionTexts));
  const kept = new Set<Instruction>();
  for (const event of flatten(events)) {
    const former = takeEvent(getHeader(event)) ?? (event === events[0] ? replaced : undefined);
    if (former?.type === event.type)
      for (const key of unwrittenSettings)
        if (key in former) Reflect.set(event, key, Reflect.get(former, key));
    // `index Name` declares a local variable, but the former loop may count in one that is declared elsewhere.
    const indexName = getLoopIndexName(event);
    if (former && indexName && getLoopIndexName(former) === indexName && !former.variables?.has(indexName))
      event.variables?.remove(indexName);
    for (const [text, instruction] of getInstructionTexts(event)) {
      const same = takeInstruction(text);
      if (!same) continue;
      instruction.load(same.save());
      kept.add(instruction);
    }
  }
  return kept;
}
