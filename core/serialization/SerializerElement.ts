import { BoundObject } from '../binding/BoundObject';
import type { Json, JsonRecord } from './json';

interface Member {
  readonly name: string;
  readonly element: SerializerElement;
  readonly isAttribute: boolean;
}

const none: readonly Member[] = [];

/**
 * A piece of serialized data that callers fill and read piece by piece. It holds plain data, and expands it lazily, one
 * level at a time, when a child is requested: a whole project passes through as it is.
 */
export class SerializerElement extends BoundObject {
  /** The plain data, while `members` is not set. Never changed in place: it may be shared. */
  private content: Json;
  private members?: Member[];
  private isList = false;
  /** The parent that it is attached to on the first write. */
  private home?: { readonly parent: SerializerElement; readonly name: string };

  /** @param content not copied, so it must stay as it is while the element lives. It is the fast way to load a project. */
  constructor(content?: Json) {
    super();
    this.content = content;
  }

  /** The plain data in this element. Callers inside the library copy what they keep. */
  toPlain(): Json {
    const { members } = this;
    if (!members) return this.content;
    if (this.isList) return members.map(({ element }) => element.toPlain() ?? {});
    const record: JsonRecord = {};
    for (const { name, element, isAttribute } of members) if (isAttribute) record[name] = element.toPlain();
    for (const { name, element, isAttribute } of members)
      if (!isAttribute) record[name] = element.toPlain() ?? {};
    return record;
  }

  setPlain(content: Json): void {
    this.moveIn();
    this.dropMembers();
    this.content = content;
  }

  // --- A single value

  getValue(): Json {
    return this.members || typeof this.content === 'object' ? undefined : this.content;
  }
  hasValue(): boolean {
    return this.getValue() !== undefined;
  }
  setValue(value: string | number | boolean): void {
    this.setPlain(value);
  }
  getBoolValue(): boolean {
    const value = this.getValue();
    return value === true || value === 'true' || (typeof value === 'number' && value !== 0);
  }
  getStringValue(): string {
    return String(this.getValue() ?? '');
  }
  getDoubleValue(): number {
    const value = this.getValue();
    return typeof value === 'string' ? Number.parseFloat(value) || 0 : Number(value ?? 0);
  }
  getIntValue(): number {
    return Math.trunc(this.getDoubleValue());
  }
  setBoolValue(value: boolean): void {
    this.setPlain(value);
  }
  setStringValue(value: string): void {
    this.setPlain(value);
  }
  setDoubleValue(value: number): void {
    this.setPlain(value);
  }
  setIntValue(value: number): void {
    this.setPlain(Math.trunc(value));
  }

  // --- Attributes: named values. Read from a file, they are children like any other.

  hasAttribute(name: string): boolean {
    return this.find(name)?.element.hasValue() ?? false;
  }
  getStringAttribute(name: string, fallback = ''): string {
    return this.hasAttribute(name) ? this.getChild(name).getStringValue() : fallback;
  }
  getBoolAttribute(name: string, fallback = false): boolean {
    return this.hasAttribute(name) ? this.getChild(name).getBoolValue() : fallback;
  }
  setStringAttribute(name: string, value: string): this {
    return this.setAttribute(name, value);
  }
  setBoolAttribute(name: string, value: boolean): this {
    return this.setAttribute(name, value);
  }
  setIntAttribute(name: string, value: number): this {
    return this.setAttribute(name, Math.trunc(value));
  }
  private setAttribute(name: string, value: string | number | boolean): this {
    const member = this.find(name) ?? this.append(name, true);
    member.element.setPlain(value);
    return this;
  }

  // --- Children

  hasChild(name: string): boolean {
    return this.find(name) !== undefined;
  }
  /** The child of that name. Old content can lack it: then it is empty, and only there once it is filled. */
  getChild(name: string, index = 0): SerializerElement {
    const same = this.open().filter((member) => member.name === name);
    return same[index]?.element ?? this.makeMissing(name);
  }
  getOrCreateChild(name: string): SerializerElement {
    return (this.find(name) ?? this.append(name, false)).element;
  }
  addChild(name: string): SerializerElement {
    return this.append(name, false).element;
  }
  removeChild(name: string): void {
    if (!this.hasChild(name)) return;
    const removed = this.open().filter((member) => member.name === name);
    this.members = this.open().filter((member) => member.name !== name);
    for (const { element } of removed) element.destroy();
  }
  renameChild(oldName: string, newName: string): void {
    if (!this.hasChild(oldName)) return;
    this.members = this.open().map((member) =>
      member.name === oldName ? { ...member, name: newName } : member,
    );
  }
  getChildrenCount(): number {
    return this.open().length;
  }
  getChildAt(index: number): SerializerElement {
    return this.open()[index]?.element ?? this.makeMissing('');
  }
  getChildrenNames(): string[] {
    return this.open().map(({ name }) => name);
  }

  /** Its children are the items of a list, in order, and have no names. */
  considerAsArray(): void {
    this.openToChange();
    this.isList = true;
  }

  private find(name: string): Member | undefined {
    return this.open().find((member) => member.name === name);
  }
  private append(name: string, isAttribute: boolean): Member {
    const member = { name, element: new SerializerElement(), isAttribute };
    this.openToChange().push(member);
    return member;
  }
  private makeMissing(name: string): SerializerElement {
    const element = new SerializerElement();
    element.home = { parent: this, name };
    return element;
  }
  private moveIn(): void {
    const { home } = this;
    this.home = undefined;
    home?.parent.openToChange().push({ name: home.name, element: this, isAttribute: false });
  }

  /** A primitive value has no children, and is kept when children are looked up. */
  private open(): readonly Member[] {
    const { members, content } = this;
    if (members || typeof content !== 'object' || content === null) return members ?? none;
    const member = (name: string, value: Json) => ({
      name,
      element: new SerializerElement(value),
      isAttribute: false,
    });
    this.isList = Array.isArray(content);
    this.members = Array.isArray(content)
      ? content.map((value) => member('', value))
      : Object.entries(content).map(([name, value]) => member(name, value));
    this.content = undefined;
    return this.members;
  }
  private openToChange(): Member[] {
    this.moveIn();
    this.open();
    this.content = undefined;
    this.members ??= [];
    return this.members;
  }
  private dropMembers(): void {
    for (const { element } of this.members ?? []) element.destroy();
    this.members = undefined;
    this.isList = false;
  }

  protected override destroyChildren(): void {
    this.dropMembers();
  }
}
