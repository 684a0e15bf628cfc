import { BoundObject } from '../../binding/BoundObject';
import { Vector, VectorString } from '../../binding/collections';
import { PropertyChoice } from './PropertyChoice';

/** A property of an object, a behavior, an effect or an extension: its value, and how editors show it. */
export class PropertyDescriptor extends BoundObject {
  name = '';
  /** Always a text: booleans are `true` or `false`, colors `R;G;B`. */
  value: string;
  type = '';
  label = '';
  description = '';
  group = '';
  /** Depends on the type: resource kinds, the type of a required behavior, the bits of a mask... */
  readonly extraInfo = new VectorString();
  readonly choices = new Vector<PropertyChoice>();
  hidden = false;
  advanced = false;
  deprecated = false;
  hasImpact = false;

  constructor(value = '') {
    super();
    this.value = value;
  }

  getName(): string {
    return this.name;
  }
  getValue(): string {
    return this.value;
  }
  setValue(value: string): this {
    this.value = value;
    return this;
  }
  getType(): string {
    return this.type;
  }
  setType(type: string): this {
    this.type = type;
    return this;
  }
  getLabel(): string {
    return this.label;
  }
  setLabel(label: string): this {
    this.label = label;
    return this;
  }
  getDescription(): string {
    return this.description;
  }
  setDescription(description: string): this {
    this.description = description;
    return this;
  }
  getGroup(): string {
    return this.group;
  }
  setGroup(group: string): this {
    this.group = group;
    return this;
  }
  getExtraInfo(): VectorString {
    return this.extraInfo;
  }
  addExtraInfo(info: string): this {
    this.extraInfo.push_back(info);
    return this;
  }
  setExtraInfo(info: VectorString): this {
    this.extraInfo.items.splice(0, Number.POSITIVE_INFINITY, ...info.items);
    return this;
  }
  getChoices(): Vector<PropertyChoice> {
    return this.choices;
  }
  addChoice(value: string, label: string): this {
    this.choices.push_back(new PropertyChoice(value, label));
    return this;
  }
  clearChoices(): this {
    this.choices.clear();
    return this;
  }
  isHidden(): boolean {
    return this.hidden;
  }
  setHidden(isHidden = true): this {
    this.hidden = isHidden;
    return this;
  }
  isAdvanced(): boolean {
    return this.advanced;
  }
  setAdvanced(isAdvanced = true): this {
    this.advanced = isAdvanced;
    return this;
  }
  isDeprecated(): boolean {
    return this.deprecated;
  }
  setDeprecated(isDeprecated = true): this {
    this.deprecated = isDeprecated;
    return this;
  }
  /** Editors read all properties again after this one has changed. */
  hasImpactOnOtherProperties(): boolean {
    return this.hasImpact;
  }
  setHasImpactOnOtherProperties(hasImpact = true): this {
    this.hasImpact = hasImpact;
    return this;
  }
}
