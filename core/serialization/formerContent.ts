/**
 * What a refactoring took out of an object, to give it back when the change is undone. It is never stored. Records have it
 * too, so that it isn't lost when undo steps create the object anew: whoever saves or loads the object passes it on.
 */
const formerContents = new WeakMap<object, unknown>();

export const findFormerContent = <Content>(owner: object): Content | undefined =>
  formerContents.get(owner) as Content | undefined;

/** It may be shared with copies: give a new one in place of changing it. */
export const keepFormerContent = (owner: object, content: unknown): void =>
  void formerContents.set(owner, content);

export function passFormerContentOn(from: object, to: object): void {
  const content = formerContents.get(from);
  if (content !== undefined) formerContents.set(to, content);
  else formerContents.delete(to);
}

/** Whether undoing a refactoring may change what the record holds, although it uses none of the names. */
export const hasFormerContent = (record: object): boolean => formerContents.has(record);
