/*
 * Holds one property as text, with what editors need to show it: label, group, choices, unit and
 * flags. Setters return the descriptor, so that calls can be chained. `save` leaves out most
 * fields while they have their defaults, and `load` assigns every field again, so nothing of the
 * former content stays in a descriptor that is loaded twice. `withValue` copies a property by
 * going through both.
 */
import { Vector, VectorString } from '../binding/collections';
import { type JsonRecord, readBoolean, readList, readString, readTexts } from '../serialization/json';
import { loaded, SerializableObject } from '../serialization/SerializableObject';
import type { PropertyData } from '../tables/savedFormat';
import { MeasurementUnit } from './MeasurementUnit';
import { PropertyChoice } from './PropertyChoice';

/** A property of an object, a behavior, an effect or an extension: its value, and how editors show it. */
export class PropertyDescriptor extends SerializableObject {
  /**
   * `MapStringPropertyDescriptor` overwrites this with the key under which it stores the
   * descriptor.
   */
  name = '';
  /** Always a string: booleans are `true` or `false`, colors `R;G;B`. */
  value: string;
  type = '';
  label = '';
  description = '';
  group = '';
  /** Depends on the type: resource kinds, the type of a required behavior, the bits of a mask... */
  readonly extraInfo = new VectorString();
  readonly choices = new Vector<PropertyChoice>();
  /**
   * A shared instance, which setting a unit replaces rather than changes.
   */
  unit = MeasurementUnit.getUndefined();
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
    // Replaces the content in place, so a list obtained earlier from `getExtraInfo` shows the new
    // content too. The strings are copied out of `info`, and they are spread before anything is
    // removed, so even passing the property's own list keeps its content.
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
  getMeasurementUnit(): MeasurementUnit {
    return this.unit;
  }
  setMeasurementUnit(unit: MeasurementUnit): this {
    this.unit = unit;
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

  /** A copy of the property with another value. */
  withValue(value: string): PropertyDescriptor {
    // The copy has its own lists, so adding a choice or extra information to it leaves this
    // property alone. The unit travels by its name and is looked up again, which finds the same
    // instance for units of the default table.
    return loaded(new PropertyDescriptor(), this.save()).setValue(value);
  }

  save(): PropertyData {
    // These four are written even when they are empty; the fields below only when they differ from
    // their defaults.
    const data: PropertyData = { name: this.name, type: this.type, value: this.value, label: this.label };
    if (this.description) data.description = this.description;
    if (this.group) data.group = this.group;
    // Copied, so that later changes of the list don't reach a record that was saved before.
    if (this.extraInfo.items.length > 0) data.extraInformation = [...this.extraInfo.items];
    if (this.choices.items.length > 0)
      data.choices = this.choices.items.map(({ value, label }) => ({ value, label }));
    // An undeclared unit is left out, while `Dimensionless` is written like other units. Only the
    // name is saved, not the elements.
    if (!this.unit.isUndefined()) data.unit = this.unit.name;
    if (this.hidden) data.hidden = true;
    if (this.advanced) data.advanced = true;
    if (this.deprecated) data.deprecated = true;
    if (this.hasImpact) data.hasImpactOnOtherProperties = true;
    return data;
  }
  load(data: JsonRecord): void {
    this.name = readString(data, 'name');
    this.type = readString(data, 'type');
    this.value = readString(data, 'value');
    this.label = readString(data, 'label');
    this.description = readString(data, 'description');
    this.group = readString(data, 'group');
    // Goes through the setter to keep the list itself, which is readonly and may be held by
    // others.
    this.setExtraInfo(new VectorString(readTexts(data, 'extraInformation')));
    const choices = readList(data, 'choices', (choice) => [
      readString(choice, 'value'),
      readString(choice, 'label'),
    ]);
    // `addChoice` appends, so without this a second load of two choices would leave four.
    this.clearChoices();
    for (const [value = '', label = ''] of choices) this.addChoice(value, label);
    // A name that isn't in the default table gives the undefined unit, and the next `save` then
    // leaves the unit out.
    this.unit = MeasurementUnit.getDefaultMeasurementUnitByName(readString(data, 'unit'));
    this.hidden = readBoolean(data, 'hidden');
    this.advanced = readBoolean(data, 'advanced');
    this.deprecated = readBoolean(data, 'deprecated');
    this.hasImpact = readBoolean(data, 'hasImpactOnOtherProperties');
  }
}
