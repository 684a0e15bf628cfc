import type { Instruction } from '../events/Instruction';
import type { InstructionMetadata } from '../metadata/InstructionMetadata';
import { familyOf } from '../tables/valueTypes';
import type { CodePlace } from './CodePlace';
import type { Picking } from './objects';
import { argumentCode, argumentOf, argumentsCode, type CallArguments, variableArgument } from './parameters';
import type { NamedValue } from './Surroundings';
import type { ValueType } from './values';

/** The accessors of primitive values. They are inlined, not called: the name can also be a property or a parameter. */
const valueFunctions = new Map<string, ValueType>([
  ['vnrt.evtTools.variables.getNumber', 'number'],
  ['vnrt.evtTools.variables.setNumber', 'number'],
  ['vnrt.evtTools.variables.getString', 'string'],
  ['vnrt.evtTools.variables.setString', 'string'],
  ['vnrt.evtTools.variables.isBoolean', 'boolean'],
  ['vnrt.evtTools.variables.setBoolean', 'boolean'],
]);

/** The value that an instruction reads or changes, when it is one that has a name. */
export function findNamedValue(
  { parameters }: Instruction,
  metadata: InstructionMetadata,
  place: CodePlace,
): { value: NamedValue; type: ValueType } | undefined {
  const type = valueFunctions.get(metadata.functionName);
  if (!type) return undefined;
  const index = metadata.ownParametersCount;
  const parameter = metadata.getParameter(index);
  const value = argumentOf(parameters[index] ?? '');
  return { value: variableArgument(value, parameter.getType(), place, parameters[0] ?? ''), type };
}

export interface Operation {
  readonly operator: string;
  /** The value after the operator, as code. */
  readonly operand: string;
  readonly type: ValueType;
}

/** The operand of an instruction with an operator. */
export function findOperation(
  { parameters }: Instruction,
  metadata: InstructionMetadata,
  place: CodePlace,
): Operation | undefined {
  const declared = metadata.parameters.parameters;
  const index = declared.findIndex(({ valueType: { type } }) => /^(relationalO|o)perator$/.test(type));
  if (index < 0) return undefined;
  const operator = parameters[index] ?? '';
  if (declared[index]!.valueType.extraInfo === 'boolean') return { operator, operand: '', type: 'boolean' };
  const parameter = declared[index + 1]!;
  const type = familyOf(parameter.getType()) === 'number' ? 'number' : 'string';
  const value = argumentOf(parameters[index + 1] ?? '');
  return { operator, operand: argumentCode(parameter, value, 'look', parameters[0] ?? '', place), type };
}

/** The arguments with which an instruction calls a function of the runtime. */
export const argumentsOf = (
  { parameters, inverted }: Instruction,
  metadata: InstructionMetadata,
  picking: Picking,
  place: CodePlace,
  options: Pick<CallArguments, 'newValue' | 'keep'> = {},
): string =>
  argumentsCode(
    {
      parameters: metadata.parameters.parameters,
      values: parameters.map(argumentOf),
      ownParametersCount: metadata.ownParametersCount,
      isInverted: inverted,
      picking,
      ...options,
    },
    place,
  );
