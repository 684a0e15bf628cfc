import type { CodeExtraInformation } from '../metadata/CodeExtraInformation';
import type { InstructionsOwner } from '../metadata/InstructionsOwner';
import type { MultipleInstructionMetadata } from '../metadata/MultipleInstructionMetadata';
import type { ParameterOptions } from '../metadata/ParameterOptions';

export interface ParameterRow {
  readonly type: string;
  /** Parameters without one are code-only, and hidden from users. */
  readonly label?: string;
  readonly extraInfo?: string;
  /** The default value, as an expression. Parameters without one are required. */
  readonly default?: string;
  /** By default, parameters are optional exactly when they have a default. */
  readonly isOptional?: boolean;
  readonly longDescription?: string;
}

/** A row that fully describes an instruction or expression. */
export interface InstructionRow {
  /**
   * A value is at once an expression, a condition that compares it and an action that changes it. A read-only value
   * has no action.
   */
  readonly kind:
    | 'value'
    | 'readOnlyValue'
    | 'action'
    | 'condition'
    | 'scopedAction'
    | 'scopedCondition'
    | 'number'
    | 'text';
  readonly name: string;
  readonly fullName: string;
  readonly description: string;
  /** Shows parameters as `_PARAM0_`, `_PARAM1_`..., counted over all of them. */
  readonly sentence?: string;
  readonly group?: string;
  readonly icon: string;
  readonly smallIcon?: string;
  readonly parameters?: readonly ParameterRow[];
  /** The type of the value after an operator. Some strings are chosen from a list: that is another parameter type. */
  readonly operand?: {
    readonly type: 'number' | 'string' | 'boolean';
    readonly label?: string;
    readonly parameterType?: string;
    readonly choices?: readonly string[];
  };
  readonly parametersAfterOperand?: readonly ParameterRow[];
  /** The function or method that implements it; the setter for what changes a value. */
  readonly call: string;
  readonly getter?: string;
  readonly level?: 'simple' | 'advanced';
  /** Of an action whose function returns a task: events may wait for it, or not. */
  readonly isAsync?: boolean;
  readonly isHidden?: boolean;
  /** Advice on when to use an action or a condition. */
  readonly hint?: string;
}

/** What all rows of a table have in common. */
export interface InstructionTable {
  /** Mostly the object, or the object and the behavior, whose instructions these are. */
  readonly before?: readonly ParameterRow[];
  readonly after?: readonly ParameterRow[];
  /** The script of the game that has the functions. */
  readonly includeFile?: string | readonly string[];
  readonly rows: readonly InstructionRow[];
}

type Declared = CodeExtraInformation | MultipleInstructionMetadata;

/** Declares an extension module's instructions. `vn` is the core library, or the part of it that this needs. */
export function declareInstructions(
  owner: InstructionsOwner,
  vn: { readonly ParameterOptions: { makeNewOptions(): ParameterOptions } },
  translate: (text: string) => string,
  { before = [], after = [], includeFile, rows }: InstructionTable,
): void {
  for (const row of rows)
    if (row.kind === 'value' || row.kind === 'readOnlyValue') declareValue(row);
    else if (row.kind === 'number' || row.kind === 'text') declareExpression(row);
    else declareInstruction(row, row.kind);

  function declareValue(row: InstructionRow): void {
    const [name, fullName, description, sentence, group] = textsOf(row);
    const { type = 'number', parameterType = type } = row.operand ?? {};
    const add =
      row.kind === 'value' ? owner.addExpressionAndConditionAndAction : owner.addExpressionAndCondition;
    const value = add.call(owner, type, name, fullName, description, sentence, group, row.icon);
    complete(value, row, () => value.useStandardParameters(parameterType, optionsOf(row)));
    if (row.level === 'simple') value.markAsSimple();
    if (row.level === 'advanced') value.markAsAdvanced();
  }
  function declareExpression(row: InstructionRow): void {
    const [name, fullName, description, , group] = textsOf(row);
    const add = row.kind === 'number' ? owner.addExpression : owner.addStrExpression;
    complete(add.call(owner, name, fullName, description, group, row.icon), row);
  }
  function declareInstruction(row: InstructionRow, kind: keyof typeof instructionKinds): void {
    const { add, addOperand } = instructionKinds[kind];
    const instruction = owner[add](...textsOf(row), row.icon, row.smallIcon ?? row.icon);
    complete(instruction, row, () => {
      if (row.operand) instruction[addOperand](row.operand.parameterType ?? row.operand.type, optionsOf(row));
    });
    if (row.hint) instruction.setHint(translate(row.hint));
    if (row.isAsync) instruction.setAsyncFunctionName(row.call);
    if (row.level === 'simple') instruction.markAsSimple();
    if (row.level === 'advanced') instruction.markAsAdvanced();
  }

  function textsOf({ name, fullName, description, sentence = '', group = '' }: InstructionRow) {
    const texts = [fullName, description, sentence, group].map((text) => text && translate(text));
    return [name, ...texts] as [string, string, string, string, string];
  }
  function optionsOf({ operand }: InstructionRow): ParameterOptions {
    const options = vn.ParameterOptions.makeNewOptions();
    if (operand?.choices) options.setTypeExtraInfo(JSON.stringify(operand.choices));
    return operand?.label ? options.setDescription(translate(operand.label)) : options;
  }

  function complete(metadata: Declared, row: InstructionRow, addOperand = () => {}): void {
    addParameters(metadata, [...before, ...(row.parameters ?? [])]);
    addOperand();
    addParameters(metadata, [...(row.parametersAfterOperand ?? []), ...after]);
    metadata.setFunctionName(row.call);
    if (row.getter) metadata.setGetter(row.getter);
    for (const file of [includeFile ?? []].flat()) metadata.addIncludeFile(file);
    if (row.isHidden) metadata.setHidden();
  }
  function addParameters(metadata: Declared, parameters: readonly ParameterRow[]): void {
    for (const { type, label, extraInfo, default: value, isOptional, longDescription } of parameters) {
      if (label === undefined) metadata.addCodeOnlyParameter(type, extraInfo);
      else metadata.addParameter(type, translate(label), extraInfo, isOptional ?? value !== undefined);
      if (value !== undefined) metadata.setDefaultValue(value);
      if (longDescription) metadata.setParameterLongDescription(longDescription);
    }
  }
}

const instructionKinds = {
  action: { add: 'addAction', addOperand: 'useStandardOperatorParameters' },
  scopedAction: { add: 'addScopedAction', addOperand: 'useStandardOperatorParameters' },
  condition: { add: 'addCondition', addOperand: 'useStandardRelationalOperatorParameters' },
  scopedCondition: { add: 'addScopedCondition', addOperand: 'useStandardRelationalOperatorParameters' },
} as const;
