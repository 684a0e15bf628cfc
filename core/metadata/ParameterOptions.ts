/*
 * Carries a description and an extra type information, both empty unless set, to the methods that
 * add an operator and a value.
 */
import { BoundObject } from '../binding/BoundObject';

/** How the value of the standard parameters is presented. */
export class ParameterOptions extends BoundObject {
  description = '';
  typeExtraInfo = '';

  static makeNewOptions(): ParameterOptions {
    return new ParameterOptions();
  }
  setDescription(description: string): this {
    this.description = description;
    return this;
  }
  setTypeExtraInfo(extraInfo: string): this {
    this.typeExtraInfo = extraInfo;
    return this;
  }
}
