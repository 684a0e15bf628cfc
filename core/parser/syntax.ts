import { isNameSafe } from '../model/names';

/** Positions in the text, counted from 0. The end is exclusive. */
export interface Span {
  readonly start: number;
  readonly end: number;
}
/** Empty where a name is expected and none is there yet. */
export interface Name extends Span {
  readonly name: string;
}

/** `1.5` */
export interface NumberSyntax extends Span {
  readonly kind: 'number';
}
/** `"Hello"`. The value is the unescaped content. */
export interface TextSyntax extends Span {
  readonly kind: 'text';
  readonly value: string;
}
/** `-5` */
export interface SignedSyntax extends Span {
  readonly kind: 'signed';
  readonly value: Syntax;
}
/** `(1 + 2)` */
export interface GroupSyntax extends Span {
  readonly kind: 'group';
  readonly value: Syntax;
}
/** `1 + 2 * 3`, as a flat list: precedence doesn't affect name resolution. There is one operator between two values. */
export interface CalculationSyntax extends Span {
  readonly kind: 'calculation';
  readonly values: readonly Syntax[];
  readonly operators: readonly OperatorSyntax[];
}
export interface OperatorSyntax extends Span {
  /** Empty where it is missing. */
  readonly sign: '+' | '-' | '*' | '/' | '';
}
/** `Score`, `Settings.Keys[2]`, `Player.Health`: a variable, with its accessors. */
export interface PathSyntax extends Span {
  readonly kind: 'path';
  readonly name: Name;
  readonly steps: readonly PathStep[];
}
export type PathStep = ChildStep | IndexStep;
/** `.Name` */
export interface ChildStep extends Span {
  readonly kind: 'child';
  readonly name: Name;
}
/** `[2]`, `["Name"]` */
export interface IndexStep extends Span {
  readonly kind: 'index';
  readonly value: Syntax;
}
/** `ToString(5)`, `Extension::Function()`, `Player.X()`, `Player.Physics::Speed()` */
export interface CallSyntax extends Span {
  readonly kind: 'call';
  readonly object?: Name;
  readonly behavior?: Name;
  readonly name: Name;
  /** None while there are no parentheses. */
  readonly arguments?: readonly Syntax[];
}
/** An empty node, where a value is expected or allowed. */
export interface EmptySyntax extends Span {
  readonly kind: 'empty';
}

export type Syntax =
  | NumberSyntax
  | TextSyntax
  | SignedSyntax
  | GroupSyntax
  | CalculationSyntax
  | PathSyntax
  | CallSyntax
  | EmptySyntax;

export interface SyntaxProblem extends Span {
  /** In English: it is translated on access. */
  readonly message: string;
}

export interface ParsedExpression {
  readonly text: string;
  readonly root: Syntax;
  /** The syntax errors, in text order. The rest of the text is still parsed. */
  readonly problems: readonly SyntaxProblem[];
}

/** The direct children of a node. */
export function valuesIn(syntax: Syntax): readonly Syntax[] {
  switch (syntax.kind) {
    case 'signed':
    case 'group':
      return [syntax.value];
    case 'calculation':
      return syntax.values;
    case 'path':
      return syntax.steps.flatMap((step) => (step.kind === 'index' ? [step.value] : []));
    case 'call':
      return syntax.arguments ?? [];
    default:
      return [];
  }
}

/** Quotes and escapes a string for an expression. */
export const quote = (text: string): string => `"${text.replace(/[\\"]/g, '\\$&')}"`;

/** How a child of a variable is written after it: `.Name` or, for any other text, `["My name"]`. */
export const writeChildStep = (name: string): string => (isNameSafe(name) ? `.${name}` : `[${quote(name)}]`);
