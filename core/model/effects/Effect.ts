/*
 * Stores an effect's type, its switches and its parameters, which are kept in three separate maps
 * for numbers, texts and booleans. A parameter is read back through the getter of the kind it was
 * set with. Saving turns the maps into plain records, and loading replaces them as a whole.
 */
import { type JsonRecord, readBoolean, readMap, readNumber, readString } from '../../serialization/json';
import { SerializableObject } from '../../serialization/SerializableObject';
import type { EffectData } from '../../tables/savedFormat';

/** A visual effect on a layer or an object, with the parameters that its type declares. */
export class Effect extends SerializableObject {
  /** Changed through the container, which finds effects by name. */
  name = '';
  effectType = '';
  enabled = true;
  folded = false;
  private numbers = new Map<string, number>();
  private texts = new Map<string, string>();
  private booleans = new Map<string, boolean>();

  getName(): string {
    return this.name;
  }
  setName(name: string): void {
    this.name = name;
  }
  getEffectType(): string {
    return this.effectType;
  }
  /**
   * The parameters of the former type stay until clearParameters is called.
   */
  setEffectType(type: string): void {
    this.effectType = type;
  }
  isEnabled(): boolean {
    return this.enabled;
  }
  setEnabled(isEnabled: boolean): void {
    this.enabled = isEnabled;
  }
  isFolded(): boolean {
    return this.folded;
  }
  setFolded(isFolded: boolean): void {
    this.folded = isFolded;
  }

  hasDoubleParameter(name: string): boolean {
    return this.numbers.has(name);
  }
  /**
   * An unset parameter reads as 0, just like one set to 0; hasDoubleParameter tells them apart.
   * The text and boolean getters work the same way, with '' and false.
   */
  getDoubleParameter(name: string): number {
    return this.numbers.get(name) ?? 0;
  }
  /**
   * The same name can exist in each map at once: setting a number "size" leaves a text "size" as
   * it was.
   */
  setDoubleParameter(name: string, value: number): void {
    this.numbers.set(name, value);
  }
  hasStringParameter(name: string): boolean {
    return this.texts.has(name);
  }
  getStringParameter(name: string): string {
    return this.texts.get(name) ?? '';
  }
  setStringParameter(name: string, value: string): void {
    this.texts.set(name, value);
  }
  hasBooleanParameter(name: string): boolean {
    return this.booleans.has(name);
  }
  getBooleanParameter(name: string): boolean {
    return this.booleans.get(name) ?? false;
  }
  setBooleanParameter(name: string, value: boolean): void {
    this.booleans.set(name, value);
  }
  clearParameters(): void {
    this.numbers.clear();
    this.texts.clear();
    this.booleans.clear();
  }

  /**
   * The maps become plain objects because JSON.stringify would write a Map as {}.
   */
  save(): EffectData {
    return {
      effectType: this.effectType,
      name: this.name,
      enabled: this.enabled,
      folded: this.folded,
      doubleParameters: Object.fromEntries(this.numbers),
      stringParameters: Object.fromEntries(this.texts),
      booleanParameters: Object.fromEntries(this.booleans),
    };
  }

  /**
   * The parameters are read into locals first, so one of the wrong type throws before any field
   * changes.
   */
  load(data: JsonRecord): void {
    const numbers = readMap(data, 'doubleParameters', readNumber);
    const texts = readMap(data, 'stringParameters', readString);
    const booleans = readMap(data, 'booleanParameters', readBoolean);
    this.effectType = readString(data, 'effectType');
    this.name = readString(data, 'name');
    // An effect stored without this member counts as enabled.
    this.enabled = readBoolean(data, 'enabled', true);
    this.folded = readBoolean(data, 'folded');
    // New maps take the place of the old ones, so parameters that the data lacks are gone and not
    // merged.
    Object.assign(this, { numbers, texts, booleans });
  }
}
