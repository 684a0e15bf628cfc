import type { ExpressionMetadata } from '../metadata/ExpressionMetadata';
import type { ParameterMetadata } from '../metadata/ParameterMetadata';
import type { VariablesContainer } from '../model/variables/VariablesContainer';
import type { CallSyntax, Name } from '../parser/syntax';

/** The context of an expression: a parameter of an instruction, of an event or of a function. */
export interface ValuePlace {
  /** As parameters declare it: `number`, `objectvar`, `layer`... */
  readonly type: string;
  readonly extraInfo: string;
  /** The object that it belongs to, for variables, behaviors, points and the like. */
  readonly objectName: string;
  /** The values of all parameters, and its index among them: an effect belongs to the layer before it. */
  readonly siblings: readonly string[];
  readonly index: number;
  /** Only known in the parentheses of a function. */
  readonly parameter?: ParameterMetadata;
  readonly isLast?: boolean;
}
/** The context of a text without sibling parameters. */
export const lonePlace = (type: string, extraInfo = '', objectName = ''): ValuePlace => ({
  type,
  extraInfo,
  objectName,
  siblings: [],
  index: 0,
});

/** A name in an expression, by its meaning. */
export type NameUse = NamedSpan & (ObjectUse | BehaviorUse | VariableUse | ExpressionUse | ValueUse);

interface NamedSpan extends Name {
  /** The span starts and ends with quotes. */
  readonly isQuoted?: boolean;
}
/** An object or a group. */
interface ObjectUse {
  readonly kind: 'object';
}
interface BehaviorUse {
  readonly kind: 'behavior';
  readonly objectName: string;
  /** The function of it that is called, unless the behavior itself is chosen. */
  readonly call?: CallSyntax;
}
interface VariableUse {
  readonly kind: 'variable';
  /**
   * Where it is declared, or where the game creates it. Properties and parameters are variables of containers of their
   * own; the variables of a group are in those of all its objects.
   */
  readonly containers: readonly VariablesContainer[];
  /** The names of the variables that it is in; empty ones for what is only known when the game runs. */
  readonly parents: readonly string[];
  /** Whose variable it is, if any. */
  readonly objectName: string;
  /** The type of the parameter that takes the variable itself. None where its value is read. */
  readonly parameterType?: string;
}
/** A function. */
interface ExpressionUse {
  readonly kind: 'expression';
  /** None when no extension declares it. */
  readonly metadata?: ExpressionMetadata;
  /** The type of the object or behavior that it belongs to; none for free functions. */
  readonly ownerType?: string;
  readonly call: CallSyntax;
}
/** Anything else that is chosen by its name, such as a layer or a resource. The context says which. */
interface ValueUse {
  readonly kind: 'value';
  readonly place: ValuePlace;
}
