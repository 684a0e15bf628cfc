import { type JsonRecord, readBoolean, readString } from '../serialization/json';
import { SerializableObject } from '../serialization/SerializableObject';
import { valueTypeOfProperty } from '../tables/propertyValues';
import { familyOf, type ValueFamily } from '../tables/valueTypes';

/** The type of a parameter, or the return type of an expression. */
export class ValueTypeMetadata extends SerializableObject {
  type = '';
  /** Depends on the type: the required object or behavior type, a list of choices as JSON, a scope... */
  extraInfo = '';
  optional = false;
  /** An expression, as it appears in events: strings keep their quotes. */
  defaultValue = '';

  getName(): string {
    return this.type;
  }
  setName(type: string): this {
    this.type = type;
    return this;
  }
  getExtraInfo(): string {
    return this.extraInfo;
  }
  setExtraInfo(extraInfo: string): this {
    this.extraInfo = extraInfo;
    return this;
  }
  isOptional(): boolean {
    return this.optional;
  }
  setOptional(isOptional = true): this {
    this.optional = isOptional;
    return this;
  }
  getDefaultValue(): string {
    return this.defaultValue;
  }
  setDefaultValue(value: string): this {
    this.defaultValue = value;
    return this;
  }

  isObject(): boolean {
    return familyOf(this.type) === 'object';
  }
  isBehavior(): boolean {
    return this.type === 'behavior';
  }
  isNumber(): boolean {
    return familyOf(this.type) === 'number';
  }
  isString(): boolean {
    return familyOf(this.type) === 'string';
  }
  isBoolean(): boolean {
    return familyOf(this.type) === 'boolean';
  }
  isVariable(): boolean {
    return familyOf(this.type) === 'variable';
  }
  isResource(): boolean {
    return familyOf(this.type) === 'resource';
  }

  /** Whether a type belongs to the family that the first names: `number`, `string`, `variable`... */
  static isTypeExpression(family: ValueFamily, type: string): boolean {
    return familyOf(type) === family;
  }
  /** `number`, `string`, `boolean` or `variable` for the types of that family; any other type stays. */
  static getPrimitiveValueType(type: string): string {
    const family = familyOf(type);
    return family === undefined || family === 'object' || family === 'resource' ? type : family;
  }
  /** The type of the value that a property gives to events. */
  static convertPropertyTypeToValueType(propertyType: string): string {
    return valueTypeOfProperty(propertyType);
  }

  save(): JsonRecord {
    return {
      type: this.type,
      ...(this.extraInfo && { extraInfo: this.extraInfo }),
      ...(this.optional && { optional: true }),
      ...(this.defaultValue && { defaultValue: this.defaultValue }),
    };
  }
  load(data: JsonRecord): void {
    const type = readString(data, 'type');
    const extraInfo = readString(data, 'extraInfo');
    const optional = readBoolean(data, 'optional');
    const defaultValue = readString(data, 'defaultValue');
    Object.assign(this, { type, extraInfo, optional, defaultValue });
  }
}
