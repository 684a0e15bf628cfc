import { MapString } from '../binding/collections';
import { Declaration } from './Declaration';
import { ExpressionMetadata } from './ExpressionMetadata';
import { InstructionMetadata } from './InstructionMetadata';
import { MultipleInstructionMetadata } from './MultipleInstructionMetadata';

type ValueType = 'number' | 'string' | 'boolean';

/**
 * What instructions and expressions can belong to: an extension, an object type or a behavior type. Names are
 * unique by kind, so that an action, a condition and an expression can share one; declaring a name again
 * replaces the former declaration.
 */
export abstract class InstructionsOwner extends Declaration {
  readonly actions = new MapString<InstructionMetadata>();
  readonly conditions = new MapString<InstructionMetadata>();
  readonly expressions = new MapString<ExpressionMetadata>();
  readonly strExpressions = new MapString<ExpressionMetadata>();

  /** The prefix of the extension's types: its name and "::", or empty for most built-in ones. */
  abstract readonly namespace: string;
  /** The prefix of the types of scoped instructions. */
  protected abstract readonly scope: string;
  protected abstract expressionName(name: string): string;
  /** The parameters with which its instructions start: the object, or the object and the behavior. */
  protected abstract readonly ownParametersCount: 0 | 1 | 2;

  /** By type, in the order of declaration. */
  getAllActions(): MapString<InstructionMetadata> {
    return this.actions;
  }
  getAllConditions(): MapString<InstructionMetadata> {
    return this.conditions;
  }
  /** The expressions that return a number, by the name that is in events. */
  getAllExpressions(): MapString<ExpressionMetadata> {
    return this.expressions;
  }
  /** The expressions that return a text. */
  getAllStrExpressions(): MapString<ExpressionMetadata> {
    return this.strExpressions;
  }

  addAction(name: string, ...texts: InstructionTexts): InstructionMetadata {
    return this.addInstruction(this.actions, this.namespace + name, texts);
  }
  addCondition(name: string, ...texts: InstructionTexts): InstructionMetadata {
    return this.addInstruction(this.conditions, this.namespace + name, texts);
  }
  /** Scoped instructions carry the type of their object or behavior in their own, and so can't clash. */
  addScopedAction(name: string, ...texts: InstructionTexts): InstructionMetadata {
    return this.addInstruction(this.actions, this.scope + name, texts);
  }
  addScopedCondition(name: string, ...texts: InstructionTexts): InstructionMetadata {
    return this.addInstruction(this.conditions, this.scope + name, texts);
  }
  private addInstruction(
    instructions: MapString<InstructionMetadata>,
    type: string,
    [fullName, description, sentence, group, icon, smallIcon]: InstructionTexts,
  ): InstructionMetadata {
    const instruction = new InstructionMetadata(this.namespace);
    instructions.set(type, instruction);
    const { ownParametersCount } = this;
    const texts = { fullName, description, sentence, group, icon, smallIcon: smallIcon ?? icon };
    return this.describe(instruction, type, { ...texts, ownParametersCount });
  }

  addExpression(name: string, ...texts: ExpressionTexts): ExpressionMetadata {
    return this.addExpressionOf('number', name, texts);
  }
  addStrExpression(name: string, ...texts: ExpressionTexts): ExpressionMetadata {
    return this.addExpressionOf('string', name, texts);
  }
  private addExpressionOf(
    returnType: 'number' | 'string',
    name: string,
    [fullName, description, group, icon]: ExpressionTexts,
  ): ExpressionMetadata {
    const type = this.expressionName(name);
    const expression = new ExpressionMetadata(this.namespace);
    (returnType === 'number' ? this.expressions : this.strExpressions).set(type, expression);
    return this.describe(expression, type, {
      returnType,
      fullName,
      description,
      group,
      icon,
      smallIcon: icon,
    });
  }

  protected describe<Metadata extends Declaration>(
    metadata: Metadata,
    type: string,
    texts: Partial<Metadata>,
  ): Metadata {
    return Object.assign(metadata, { isBuiltIn: this.isBuiltIn, name: type }, texts);
  }

  /**
   * Declares a value both as an expression and as a condition that compares it. The texts only name the value ("the
   * width"), and get completed. A boolean has no expression.
   */
  addExpressionAndCondition(
    valueType: ValueType,
    name: string,
    fullName: string,
    subject: string,
    sentence: string,
    group: string,
    icon: string,
  ): MultipleInstructionMetadata {
    const expression =
      valueType === 'boolean'
        ? undefined
        : this.addExpressionOf(valueType, name, [fullName, subject, group, icon]);
    const condition = this.addScopedCondition(name, fullName, subject, sentence, group, icon);
    expression?.setDescriptionFrame('Return <value>.');
    condition.setDescriptionFrame(valueType === 'boolean' ? 'Check if <value>.' : 'Compare <value>.');
    return new MultipleInstructionMetadata(expression, condition, undefined);
  }
  /** The same, with an action that changes the value. */
  addExpressionAndConditionAndAction(
    valueType: ValueType,
    name: string,
    fullName: string,
    subject: string,
    sentence: string,
    group: string,
    icon: string,
    actionName = `Set${name}`,
  ): MultipleInstructionMetadata {
    const { expression, condition } = this.addExpressionAndCondition(
      valueType,
      name,
      fullName,
      subject,
      sentence,
      group,
      icon,
    );
    const action = this.addScopedAction(actionName, fullName, subject, sentence, group, icon);
    action.setDescriptionFrame(valueType === 'boolean' ? 'Change if <value>.' : 'Change <value>.');
    return new MultipleInstructionMetadata(expression, condition, action);
  }
}

type InstructionTexts = [
  fullName: string,
  description: string,
  sentence: string,
  group: string,
  icon: string,
  smallIcon?: string,
];
type ExpressionTexts = [fullName: string, description: string, group: string, icon: string];
