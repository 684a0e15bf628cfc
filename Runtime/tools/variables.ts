import type { Variable } from '../variables/Variable';

export const getNumber = (variable: Variable): number => variable.getAsNumber();
export const setNumber = (variable: Variable, value: number): void => variable.setNumber(value);
export const getString = (variable: Variable): string => variable.getAsString();
export const setString = (variable: Variable, value: string): void => variable.setString(value);
export const getBoolean = (variable: Variable): boolean => variable.getAsBoolean();
export const setBoolean = (variable: Variable, value: boolean): void => variable.setBoolean(value);
export const isBoolean = (variable: Variable, value: boolean): boolean => variable.getAsBoolean() === value;
export const toggle = (variable: Variable): void => variable.toggle();

export const hasChild = (variable: Variable, name: string): boolean => variable.hasChild(name);
export const removeChild = (variable: Variable, name: string): void => variable.removeChild(name);
export const countChildren = (variable: Variable): number => variable.getChildrenCount();
export const clearChildren = (variable: Variable): void => variable.clearChildren();

export const addNumber = (variable: Variable, value: number): void => variable.push(value);
export const addString = (variable: Variable, value: string): void => variable.push(value);
export const addBoolean = (variable: Variable, value: boolean): void => variable.push(value);
export const addCopy = (variable: Variable, value: Variable): void => variable.push(value);
export const removeIndex = (variable: Variable, index: number): void => variable.removeAt(index);

export const toJson = (variable: Variable): string => variable.toJson();
export const readJson = (variable: Variable, text: string): void => {
  variable.fromJson(text);
};

/**
 * Iterates over a structure or an array. The child and its name, or its position, are optionally stored in variables. The
 * position is the current one: the loop may remove what it has found.
 */
export function forEachChild(
  collection: Variable,
  value: Variable | null,
  key: Variable | null,
  run: (index: number) => void,
): void {
  const names = collection.getChildNames();
  let removed = 0;
  // What the loop does may change the collection.
  for (const [index, child] of [...collection.getChildren()].entries()) {
    value?.copyFrom(child);
    const name = names[index];
    if (name !== undefined) key?.setString(name);
    else if (key) {
      const children = collection.getChildren();
      const position = children[index - removed] === child ? index - removed : children.indexOf(child);
      if (position >= 0) removed = index - position;
      key.setNumber(index - removed);
    }
    run(index);
  }
}
