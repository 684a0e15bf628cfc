/**
 * What refactorings took out of an object, each under a key of its own, to give it back when the change is undone. It is
 * never stored. Records have it too, so that it isn't lost when undo steps create the object anew: whoever saves or loads
 * the object passes it on.
 */
const formerContents = new WeakMap<object, ReadonlyMap<unknown, unknown>>();

export const findFormerContent = <Content>(owner: object, key: unknown): Content | undefined =>
  formerContents.get(owner)?.get(key) as Content | undefined;

/** It may be shared with copies: give a new one in place of changing it. Without content, forgets the former one. */
export function keepFormerContent(owner: object, key: unknown, content: unknown): void {
  const others = formerContents.get(owner);
  if (content !== undefined || others?.has(key)) formerContents.set(owner, new Map(others).set(key, content));
}

export function passFormerContentOn(from: object, to: object): void {
  const contents = formerContents.get(from);
  if (contents) formerContents.set(to, contents);
  else formerContents.delete(to);
}

/** Whether undoing a refactoring may change what the record holds, although it uses none of the names. */
export const hasFormerContent = (record: object): boolean => formerContents.has(record);
