import { translate } from '../binding/translation';
import { CodeExtraInformation } from './CodeExtraInformation';
import type { ParameterOptions } from './ParameterOptions';
import { ValueTypeMetadata } from './ValueTypeMetadata';

type UsageLevel = 'simple' | 'usual' | 'advanced' | 'complex';

/** A condition or an action. */
export class InstructionMetadata extends CodeExtraInformation {
  /** Shows the parameters as `_PARAM0_`, `_PARAM1_`..., counted from 0, code-only ones included. */
  sentence = '';
  /** The template wrapped around the sentence of an instruction with standard parameters. */
  private frame?: { text: string; firstParameter: number };
  hint = '';
  usageLevel: UsageLevel = 'usual';
  private subInstructions = false;
  /** The number of leading owner parameters: the object, or the object and the behavior. */
  ownParametersCount: 0 | 1 | 2 = 0;

  getSentence(): string {
    const sentence = this.localize(this.sentence);
    if (!this.frame) return sentence;
    const { text, firstParameter } = this.frame;
    const whole = translate(text)
      .replace('<value>', () => sentence)
      .replace('_OPERATOR_', `_PARAM${firstParameter}_`)
      .replace('_OPERAND_', `_PARAM${firstParameter + 1}_`);
    return whole.charAt(0).toUpperCase() + whole.slice(1);
  }
  setSentence(sentence: string): this {
    this.sentence = sentence;
    return this;
  }

  getHint(): string {
    return this.localize(this.hint);
  }
  setHint(hint: string): this {
    this.hint = hint;
    return this;
  }
  markAsSimple(): this {
    this.usageLevel = 'simple';
    return this;
  }
  markAsAdvanced(): this {
    this.usageLevel = 'advanced';
    return this;
  }
  markAsComplex(): this {
    this.usageLevel = 'complex';
    return this;
  }

  canHaveSubInstructions(): boolean {
    return this.subInstructions;
  }
  setCanHaveSubInstructions(): this {
    this.subInstructions = true;
    return this;
  }

  /** Events can await it. */
  isAsync(): boolean {
    return this.asyncFunctionName !== '';
  }
  /** Awaiting it is optional. */
  isOptionallyAsync(): boolean {
    return this.isAsync() && this.functionName !== '';
  }

  /**
   * Adds the operator and the value with which an action changes something. The declared sentence only names
   * what is changed ("the width"), and gets completed.
   */
  useStandardOperatorParameters(valueType: string, options?: ParameterOptions): this {
    if (valueType === 'boolean') {
      this.frame = this.frameAround('Set _PARAM0_ as <value>: _OPERATOR_', 'Set <value>: _OPERATOR_');
      return this.addStandardParameter('yesorno', 'New value', options?.description);
    }
    this.frame = this.frameAround(
      'Change <value> of _PARAM0_: _OPERATOR_ _OPERAND_',
      'Change <value>: _OPERATOR_ _OPERAND_',
    );
    return this.addOperatorAndValue('operator', valueType, options);
  }

  /** The same for a condition that compares something. */
  useStandardRelationalOperatorParameters(valueType: string, options?: ParameterOptions): this {
    if (valueType === 'boolean') {
      this.frame = this.frameAround('_PARAM0_ is <value>', '<value>');
      return this;
    }
    this.frame = this.frameAround('<value> of _PARAM0_ _OPERATOR_ _OPERAND_', '<value> _OPERATOR_ _OPERAND_');
    return this.addOperatorAndValue('relationalOperator', valueType, options);
  }

  private addOperatorAndValue(operatorType: string, valueType: string, options?: ParameterOptions): this {
    const family = ValueTypeMetadata.getPrimitiveValueType(valueType);
    const operators = valueType === 'color' || valueType === 'time' ? valueType : family;
    return this.addStandardParameter(operatorType, 'Sign', '', operators).addStandardParameter(
      valueType === 'time' ? 'number' : valueType,
      family === 'string' ? 'Text' : 'Value',
      options?.description,
      options?.typeExtraInfo,
    );
  }

  /** The label is the declared one, or else the library's own. */
  private addStandardParameter(type: string, ownLabel: string, label = '', extraInfo = ''): this {
    this.addParameter(type, label || ownLabel, extraInfo);
    if (!label) this.lastParameter.isBuiltIn = true;
    return this;
  }

  /** A sentence that doesn't mention its object gets it from the template. */
  private frameAround(withObject: string, plain: string) {
    const [first] = this.parameters.parameters;
    const lacksObject = first?.getType() === 'object' && !this.sentence.includes('_PARAM0_');
    return { text: lacksObject ? withObject : plain, firstParameter: this.getParametersCount() };
  }
}
