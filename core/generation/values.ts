import type { ValueKind } from '../expressions/resolve';
import { grouped } from './javaScript';
import type { NamedValue } from './Surroundings';

export type ValueType = ValueKind | 'boolean';

/** What a value is read as. A key is a text or a number, as it is in the running game. */
export type ReadType = ValueType | 'key';

const readers = {
  number: 'getAsNumber',
  string: 'getAsString',
  boolean: 'getAsBoolean',
  key: 'getAsKey',
} as const;
const writers = { number: 'setNumber', string: 'setString', boolean: 'setBoolean' } as const;

export const readCode = (value: NamedValue, type: ReadType): string =>
  value.kind === 'variable' ? `${value.code}.${readers[type]}()` : convertCode(value.read, value.kind, type);

export const writeCode = (target: NamedValue, type: ValueType, value: string): string =>
  target.kind === 'variable'
    ? `${target.code}.${writers[type]}(${value})`
    : (target.write?.(convertCode(value, type, target.kind)) ?? '');

export function convertCode(value: string, from: ValueType, to: ReadType): string {
  if (from === to || (to === 'key' && from !== 'boolean')) return value;
  if (to === 'string') return from === 'number' ? `evtTools.text.numberToText(${value})` : `String(${value})`;
  if (to === 'boolean') return `Boolean(${value})`;
  return from === 'boolean' ? `Number(${value})` : `evtTools.text.textToNumber(${value})`;
}

/** A comparison with the operators that events have. */
export function comparisonCode(left: string, operator: string, right: string): string {
  const [one, other] = [grouped(left), grouped(right)];
  switch (operator) {
    case '<':
    case '>':
    case '<=':
    case '>=':
      return `${one} ${operator} ${other}`;
    case '!=':
      return `${one} !== ${other}`;
    case 'startsWith':
    case 'endsWith':
      return `${one}.${operator}(${right})`;
    case 'contains':
      return `${one}.includes(${right})`;
    default:
      return `${one} === ${other}`;
  }
}

/** Calculated numbers are made finite where they leave the events: the runtime never gets those of a division by 0. */
export const finiteCode = (number: string): string =>
  /^-?\d[\d.e+-]*$/.test(number) ? number : `toFinite(${number})`;

/** The new value that an operator of events makes from the old one. */
export function changedValueCode(
  type: ValueType,
  operator: string,
  operand: string,
  readOld: () => string,
): string {
  if (type === 'boolean') return operator === 'Toggle' ? `!${readOld()}` : String(operator === 'True');
  const isCalculation = type === 'string' ? operator === '+' : ['+', '-', '*', '/'].includes(operator);
  const value = isCalculation ? `${grouped(readOld())} ${operator} ${grouped(operand)}` : operand;
  return type === 'number' ? finiteCode(value) : value;
}
