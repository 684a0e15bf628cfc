import { ForEachChildVariableEvent } from '../events/kinds/ForEachChildVariableEvent';
import type { ForEachEvent } from '../events/kinds/ForEachEvent';
import type { LoopEvent } from '../events/kinds/LoopEvent';
import type { RepeatEvent } from '../events/kinds/RepeatEvent';
import type { WhileEvent } from '../events/kinds/WhileEvent';
import { type CodePlace, sourcesOf } from './CodePlace';
import { writeConditions } from './conditions';
import { beginEvent, type EventPath, writeActing } from './events';
import { valueCode } from './expressions';
import { FunctionCode } from './FunctionCode';
import { instancesCode, type ObjectSource } from './objects';
import { argumentOf, variableArgument } from './parameters';
import type { NamedValue } from './Surroundings';
import { finiteCode, writeCode } from './values';

/*
 * A loop is two functions: the event, which counts, and its body, which has the conditions and actions. The event's own
 * variables live as long as the whole loop.
 */

export function writeRepeat(event: RepeatEvent, place: CodePlace, path: EventPath): void {
  const outer = beginEvent(event, place, path);
  const { code } = outer;
  const times = valueCode(argumentOf(event.repeatExpression.text).expression(), 'number', outer);
  code.declare('count', finiteCode(times));
  const round = code.callInner(writeRound(event, outer, path));
  code.add(`for (let i = 0; i < count; i++) ${blockOf(event, outer, `${round};`)}`);
  place.code.add(`${place.code.callInner(code)};`);
}

export function writeWhile(event: WhileEvent, place: CodePlace, path: EventPath): void {
  // Without a condition it would loop forever.
  if (event.whileConditions.instructions.every(({ type }) => type === '')) return;
  const outer = beginEvent(event, place, path);
  const { code } = outer;
  const round = writeRound(event, outer, path, (inner) => {
    inner.code.failure = 'return false;';
    writeConditions(event.whileConditions.instructions, inner);
    inner.code.failure = 'return true;';
  });
  round.add('return true;');
  code.add(`for (let i = 0; ; i++) ${blockOf(event, outer, `if (!${code.callInner(round)}) break;`)}`);
  place.code.add(`${place.code.callInner(code)};`);
}

export function writeForEach(event: ForEachEvent, place: CodePlace, path: EventPath): void {
  const objectName = event.objectToPick.text;
  const sources = sourcesOf(objectName, place);
  if (sources.length === 0) return;
  const outer = beginEvent(event, place, path);
  const { code } = outer;
  const { script } = code;
  const instance = script.getItemName(objectName);
  const picked = instancesCode(code, sources, 'act');
  const round = writeRound(event, outer, path, ({ code: inner }) => inner.ownLists(sources));
  const lists = new Map(
    sources.map((source) => [source.list, source.only(code, instance, sources.length === 1)]),
  );
  const call = code.callInner(round, lists);
  const order = orderOf(event, sources, instance, outer);
  const instances = order ? `evtTools.lists.sort(${picked}, ${order})` : picked;
  if (event.loopIndexVariable.text.trim()) code.add('let i = 0;');
  const block = blockOf(event, outer, `${call};`, 'i++');
  const isGone = `evtTools.lists.isGone(${instance}, ${code.useInnerStart()})`;
  code.add(`for (const ${instance} of ${instances}) if (!${isGone}) ${block}`);
  place.code.add(`${place.code.callInner(code)};`);
}

/** The sort order and the limit of the instances. */
function orderOf(
  { orderBy, order, limit }: ForEachEvent,
  sources: readonly ObjectSource[],
  instance: string,
  place: CodePlace,
): string {
  if (!orderBy.text.trim()) return '';
  const value = valueCode(argumentOf(orderBy.text).expression(), 'number', {
    ...place,
    current: { sources, instance },
  });
  const most = limit.text.trim()
    ? `, ${valueCode(argumentOf(limit.text).expression(), 'number', place)}`
    : '';
  return `(${instance}) => ${value}, ${order === 'desc'}${most}`;
}

export function writeForEachChildVariable(
  event: ForEachChildVariableEvent,
  place: CodePlace,
  path: EventPath,
): void {
  if (!event.iterableVariable.text.trim()) return;
  const outer = beginEvent(event, place, path);
  const { code } = outer;
  const variables = [event.iterableVariable, event.valueIteratorVariable, event.keyIteratorVariable].map(
    ({ text }) => (text.trim() ? variableCode(text, outer) : 'null'),
  );
  const round = code.callInner(writeRound(event, outer, path));
  const each =
    `(${event.loopIndexVariable.text.trim() && 'i'}) => ${blockOf(event, outer, `${round};`)}`.replace(
      /;$/,
      '',
    );
  code.add(`evtTools.variables.forEachChild(${variables.join(', ')}, ${each});`);
  place.code.add(`${place.code.callInner(code)};`);
}

const findVariable = (text: string, place: CodePlace): NamedValue =>
  variableArgument(argumentOf(text), 'variable', place, '');

function variableCode(text: string, place: CodePlace): string {
  const value = findVariable(text, place);
  return value.kind === 'variable' ? value.code : 'null';
}

/** The loop body. */
function writeRound(
  event: LoopEvent,
  { code, scope, loopVariables = [], ...around }: CodePlace,
  path: EventPath,
  begin: (place: CodePlace) => void = () => {},
): FunctionCode {
  const round = new FunctionCode(code.script, code);
  code.script.addFunction(round, `${code.name}Round`);
  const iterators =
    event instanceof ForEachChildVariableEvent
      ? [event.valueIteratorVariable, event.keyIteratorVariable]
      : [];
  const own = [event.loopIndexVariable, ...iterators]
    .filter(({ text }) => text.trim())
    .map(
      ({ text }) =>
        (inner: FunctionCode) =>
          findVariable(text, { code: inner, scope }),
    );
  const place = { ...around, code: round, scope, loopVariables: [...loopVariables, ...own] };
  begin(place);
  writeActing(event, place, path);
  return round;
}

/** One iteration: sets the counter variable, then runs the body. */
function blockOf(event: LoopEvent, place: CodePlace, round: string, count = 'i'): string {
  const name = event.loopIndexVariable.text.trim();
  if (!name) return round;
  return `{\n  ${writeCode(findVariable(name, place), 'number', count)};\n  ${round}\n}`;
}
