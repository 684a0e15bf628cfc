/*
 * Keeps the state of an editable text field while a game runs: its text, look and switches.
 * Setters store a value and call markChanged only when it differs from the one held. The current
 * text is kept apart from the content, whose initialValue is what the object's data starts the
 * field with; comparing the two tells whether an update may replace the text. Focus is held by the
 * renderer alone, so the object passes those calls on.
 */
import type { InstanceData, ObjectData } from '@core/tables/savedFormat';
import { BoxRuntimeObject, getChangedValues, type ObjectRenderer, registerObject } from '@runtime/engine';
import type { InstanceContainer } from '../../scene/InstanceContainer';
import { defaultSize, fallbackContent, inputTypes, type TextInputContent } from './internal/content';

export interface TextInputRenderer extends ObjectRenderer {
  focus(): void;
  isFocused(): boolean;
}

/**
 * Callers test the result with ||, so an empty text of the instance counts as none.
 */
const getOwnText = (instance: InstanceData | undefined, property: string): string | undefined =>
  instance?.stringProperties?.find(({ name }) => name === property)?.value;
/**
 * The default size is spread last and wins over a size in the content; the given data stays
 * unchanged.
 */
const withDefaultSize = (data: ObjectData) => ({ ...data, content: { ...data.content, ...defaultSize } });
const toOpacity = (value: number): number => Math.min(255, Math.max(0, value));

/** A field that the player types into. */
export class TextInputRuntimeObject extends BoxRuntimeObject {
  /**
   * Only narrows the type: declare makes no field that could overwrite what the base class has
   * set.
   */
  declare renderer: TextInputRenderer | null;
  readonly content: TextInputContent;
  private text: string;
  /** Set between two frames, for the events of the next one. */
  #wasSubmitted = false;

  constructor(container: InstanceContainer, data: ObjectData, instance?: InstanceData) {
    super(container, withDefaultSize(data), instance);
    // A new object, so setters never write into the given data. Fields that the data lacks come
    // from fallbackContent.
    this.content = { ...fallbackContent, ...data.content };
    // Custom objects also pass numbers to their texts.
    this.content.initialValue = String(this.content.initialValue);
    this.content.placeholder = getOwnText(instance, 'placeholder') || this.content.placeholder;
    this.text = getOwnText(instance, 'initialValue') || this.content.initialValue;
  }
  override updateFrom(data: ObjectData): void {
    // Has to be read before the content changes. When initialValue goes from "a" to "b", a text
    // "a" becomes "b", while "ax" stays.
    const isUntouched = this.text === this.content.initialValue;
    const { placeholder } = this.content;
    // Compares with the old this.data, so it comes before super.updateFrom, which is handed the
    // new data.
    Object.assign(this.content, getChangedValues(this.data.content, data.content));
    // An instance with its own placeholder keeps the current one, whatever the object's data now
    // says.
    if (getOwnText(this.initialInstance, 'placeholder')) this.content.placeholder = placeholder;
    this.content.initialValue = String(this.content.initialValue);
    if (isUntouched) this.text = this.content.initialValue;
    super.updateFrom(withDefaultSize(data));
  }
  override updateFromInstance(previous: InstanceData, instance: InstanceData): void {
    const getStartText = (from: InstanceData) =>
      getOwnText(from, 'initialValue') || this.content.initialValue;
    // What the player has typed stays.
    if (this.text === getStartText(previous)) this.setText(getStartText(instance));
    const placeholder = getOwnText(instance, 'placeholder');
    // Compares the two instances, not the content, so a placeholder set during the game outlasts
    // unrelated updates. A removed one gives way to that of the object's data.
    if (placeholder !== getOwnText(previous, 'placeholder'))
      this.setPlaceholder(placeholder || { ...fallbackContent, ...this.data.content }.placeholder);
  }
  /**
   * Callers limit the value first: an opacity of 300 on a field at 255 arrives as 255 and counts
   * as no change.
   */
  private setField<Field extends keyof TextInputContent>(field: Field, value: TextInputContent[Field]): void {
    if (value === this.content[field]) return;
    this.content[field] = value;
    this.markChanged();
  }

  getText(): string {
    return this.text;
  }
  /**
   * Leaves content.initialValue alone, which is how updateFrom notices that the text was changed.
   */
  setText(text: string): void {
    if (text === this.text) return;
    this.text = text;
    this.markChanged();
  }
  submit(): void {
    this.#wasSubmitted = true;
    // The events of custom objects see it, too.
    this.getScene().runAtEndOfStep(() => {
      this.#wasSubmitted = false;
    });
  }
  isSubmitted(): boolean {
    return this.#wasSubmitted;
  }
  /**
   * Without a renderer the request is dropped, not kept for later.
   */
  focus(): void {
    this.renderer?.focus();
  }
  isFocused(): boolean {
    return this.renderer?.isFocused() ?? false;
  }

  getPlaceholder(): string {
    return this.content.placeholder;
  }
  setPlaceholder(text: string): void {
    this.setField('placeholder', text);
  }
  getInputType(): string {
    return this.content.inputType;
  }
  setInputType(type: string): void {
    // Only the argument is put in lower case. An unknown type leaves the current one in place.
    const known = inputTypes.find(([value]) => value === type.toLowerCase());
    if (known) this.setField('inputType', known[0]);
  }
  isReadOnly(): boolean {
    return this.content.readOnly;
  }
  setReadOnly(isReadOnly: boolean): void {
    this.setField('readOnly', isReadOnly);
  }
  isDisabled(): boolean {
    return this.content.disabled;
  }
  setDisabled(isDisabled: boolean): void {
    this.setField('disabled', isDisabled);
  }
  isSpellCheckEnabled(): boolean {
    return this.content.spellCheck;
  }
  setSpellCheck(isEnabled: boolean): void {
    this.setField('spellCheck', isEnabled);
  }

  // --- Look

  getFontSize(): number {
    return this.content.fontSize;
  }
  setFontSize(size: number): void {
    // Sizes of 0 or -5 become 1; there is no upper limit.
    this.setField('fontSize', Math.max(1, size));
  }
  // Tweens call it the character size.
  getCharacterSize(): number {
    return this.getFontSize();
  }
  setCharacterSize(size: number): void {
    this.setFontSize(size);
  }
  getFontResourceName(): string {
    return this.content.fontResourceName;
  }
  setFontResourceName(name: string): void {
    this.setField('fontResourceName', name);
  }
  setTextColor(color: string): void {
    this.setField('textColor', color);
  }
  setFillColor(color: string): void {
    this.setField('fillColor', color);
  }
  getFillOpacity(): number {
    return this.content.fillOpacity;
  }
  setFillOpacity(opacity: number): void {
    this.setField('fillOpacity', toOpacity(opacity));
  }
  setBorderColor(color: string): void {
    this.setField('borderColor', color);
  }
  getBorderOpacity(): number {
    return this.content.borderOpacity;
  }
  setBorderOpacity(opacity: number): void {
    this.setField('borderOpacity', toOpacity(opacity));
  }
  getBorderWidth(): number {
    return this.content.borderWidth;
  }
  setBorderWidth(width: number): void {
    // Unlike the font size, 0 is allowed; -3 becomes 0.
    this.setField('borderWidth', Math.max(0, width));
  }
}

// Runs on loading, so it has to stay below the class.
registerObject('TextInput::TextInputObject', TextInputRuntimeObject);
