import { translate } from '../binding/translation';
import { type JsonRecord, readBoolean, readString } from '../serialization/json';
import { SerializableObject } from '../serialization/SerializableObject';
import { familyOf } from '../tables/valueTypes';
import { ValueTypeMetadata } from './ValueTypeMetadata';

/** A parameter of an instruction, of an expression or of a function made of events. */
export class ParameterMetadata extends SerializableObject {
  /** Only parameters of functions made of events have one: it is how their events refer to the value. */
  name = '';
  readonly valueType = new ValueTypeMetadata();
  description = '';
  longDescription = '';
  /** Filled in by the code generation, and hidden from users. */
  codeOnly = false;
  /** Whether the descriptions are the library's own texts, which are translated when they are read. */
  isBuiltIn = false;

  getName(): string {
    return this.name;
  }
  setName(name: string): this {
    this.name = name;
    return this;
  }
  getValueTypeMetadata(): ValueTypeMetadata {
    return this.valueType;
  }
  getType(): string {
    return this.valueType.type;
  }
  setType(type: string): this {
    this.valueType.type = type;
    return this;
  }
  getExtraInfo(): string {
    return this.valueType.extraInfo;
  }
  setExtraInfo(extraInfo: string): this {
    this.valueType.extraInfo = extraInfo;
    return this;
  }
  isOptional(): boolean {
    return this.valueType.optional;
  }
  setOptional(isOptional = true): this {
    this.valueType.optional = isOptional;
    return this;
  }
  getDefaultValue(): string {
    return this.valueType.defaultValue;
  }
  setDefaultValue(value: string): this {
    this.valueType.defaultValue = value;
    return this;
  }
  getDescription(): string {
    return this.isBuiltIn ? translate(this.description) : this.description;
  }
  setDescription(description: string): this {
    this.description = description;
    return this;
  }
  getLongDescription(): string {
    return this.isBuiltIn ? translate(this.longDescription) : this.longDescription;
  }
  setLongDescription(description: string): this {
    this.longDescription = description;
    return this;
  }
  isCodeOnly(): boolean {
    return this.codeOnly;
  }
  setCodeOnly(isCodeOnly = true): this {
    this.codeOnly = isCodeOnly;
    return this;
  }

  static isObject(type: string): boolean {
    return familyOf(type) === 'object';
  }
  static isBehavior(type: string): boolean {
    return type === 'behavior';
  }

  save(): JsonRecord {
    return {
      name: this.name,
      ...this.valueType.save(),
      description: this.description,
      ...(this.longDescription && { longDescription: this.longDescription }),
      ...(this.codeOnly && { codeOnly: true }),
    };
  }
  load(data: JsonRecord): void {
    const name = readString(data, 'name');
    const description = readString(data, 'description');
    const longDescription = readString(data, 'longDescription');
    const codeOnly = readBoolean(data, 'codeOnly');
    this.valueType.load(data);
    Object.assign(this, { name, description, longDescription, codeOnly });
  }

  protected override destroyChildren(): void {
    this.valueType.destroy();
  }
}
