/*
 * Fans the calls of one declaration chain out to the metadata it holds, so that a value is
 * described once. One private helper reaches the expression, the condition and the action, while
 * another leaves the expression out. A missing expression or action is skipped, and the methods
 * return the same object so that the chain goes on. The order of calls matters for the parameters,
 * which follow one another as declared, and for the function names, where a later call replaces an
 * earlier one.
 */
import { BoundObject } from '../binding/BoundObject';
import type { CodeExtraInformation } from './CodeExtraInformation';
import type { ExpressionMetadata } from './ExpressionMetadata';
import type { InstructionMetadata } from './InstructionMetadata';
import type { ParameterOptions } from './ParameterOptions';

/** One value, declared as an expression, a condition that compares it and perhaps an action that changes it. */
export class MultipleInstructionMetadata extends BoundObject {
  constructor(
    /** Booleans have none. */
    readonly expression: ExpressionMetadata | undefined,
    readonly condition: InstructionMetadata,
    readonly action: InstructionMetadata | undefined,
  ) {
    super();
  }

  private all(change: (metadata: CodeExtraInformation) => void): this {
    if (this.expression) change(this.expression);
    change(this.condition);
    if (this.action) change(this.action);
    return this;
  }

  addParameter(type: string, label: string, extraInfo?: string, isOptional?: boolean): this {
    return this.all((metadata) => metadata.addParameter(type, label, extraInfo, isOptional));
  }
  addCodeOnlyParameter(type: string, extraInfo?: string): this {
    return this.all((metadata) => metadata.addCodeOnlyParameter(type, extraInfo));
  }
  setDefaultValue(value: string): this {
    return this.all((metadata) => metadata.setDefaultValue(value));
  }
  setParameterLongDescription(description: string): this {
    return this.all((metadata) => metadata.setParameterLongDescription(description));
  }
  /** Operator and value, for the condition and the action; the expression has none. */
  useStandardParameters(valueType: string, options?: ParameterOptions): this {
    // Operator and value land where the chain has got to. With an object declared before this call
    // and a layer after it, the action has four parameters and the expression two, so the same
    // layer is at index 3 in one and 1 in the other.
    this.condition.useStandardRelationalOperatorParameters(valueType, options);
    this.action?.useStandardOperatorParameters(valueType, options);
    return this;
  }

  /** The function that reads the value, or with an action the one that sets it. */
  setFunctionName(name: string): this {
    return this.all((metadata) => metadata.setFunctionName(name));
  }
  /**
   * Has to come after setFunctionName, which writes the same name to all three. With setPitch and
   * then getPitch, the expression and the condition end up calling getPitch, while the action
   * still calls setPitch and has getPitch as its getter. In the reverse order, all three would
   * call setPitch.
   */
  setGetter(name: string): this {
    this.expression?.setFunctionName(name);
    this.condition.setFunctionName(name);
    this.action?.setGetter(name);
    return this;
  }
  setIncludeFile(path: string): this {
    return this.all((metadata) => metadata.setIncludeFile(path));
  }
  addIncludeFile(path: string): this {
    return this.addIncludeFiles([path]);
  }
  addIncludeFiles(paths: readonly string[]): this {
    return this.all((metadata) => metadata.addIncludeFiles(paths));
  }
  getCodeExtraInformation(): this {
    return this;
  }

  setHidden(isHidden = true): this {
    return this.all((metadata) => metadata.setHidden(isHidden));
  }
  setPrivate(isPrivate = true): this {
    return this.all((metadata) => metadata.setPrivate(isPrivate));
  }
  setHelpPath(path: string): this {
    return this.all((metadata) => metadata.setHelpPath(path));
  }
  markAsSimple(): this {
    return this.instructions((metadata) => metadata.markAsSimple());
  }
  markAsAdvanced(): this {
    return this.instructions((metadata) => metadata.markAsAdvanced());
  }
  markAsComplex(): this {
    return this.instructions((metadata) => metadata.markAsComplex());
  }
  /**
   * For the settings that are made on instructions and not on the expression.
   */
  private instructions(change: (metadata: InstructionMetadata) => void): this {
    change(this.condition);
    if (this.action) change(this.action);
    return this;
  }
}
