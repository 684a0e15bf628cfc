/** Shows dumped variables as types and values, and turns edits of those into calls on the game's variables. */

import { t } from '@foundation/i18n';
import { toPlainNumber } from '@foundation/numbers';
import { getAtPath, getEntriesAtPath, isObject, type Path } from './dump';
import type { JsonEdit } from './JsonTree';

/**
 * Stands in a dump for what was left out, either as the _type of a variable or in place of a
 * structure's _children.
 */
const tooDeep = '[Max depth reached]';
/**
 * Also the types that castTo may be asked for. Typed as unknown[] so that `includes` accepts an
 * edited value of whatever type.
 */
const types: unknown[] = ['string', 'number', 'boolean', 'structure', 'array'];
const itemsPath = ['_variables', 'items'];

/**
 * Works in turns with toDisplayedVariable, which comes back here for the children of a structure.
 */
const toDisplayedChildren = (parent: unknown, path: Path) =>
  Object.fromEntries(
    getEntriesAtPath(parent, path).map(([name, child]) => [name, toDisplayedVariable(child)]),
  );

function toDisplayedVariable(variable: unknown): unknown {
  if (variable === null || variable === undefined) return null;
  const getTooDeepText = () => t('[Too deeply nested to be displayed in the debugger]');
  if (!isObject(variable) || variable['_type'] === tooDeep) return getTooDeepText();
  const { _type: type, _str, _value, _bool, _children, _childrenArray } = variable;
  switch (type) {
    case 'string':
      return { type, value: _str };
    case 'number':
      return { type, value: _value };
    case 'boolean':
      return { type, value: _bool };
    case 'structure':
      return {
        type,
        value: _children === tooDeep ? getTooDeepText() : toDisplayedChildren(variable, ['_children']),
      };
    case 'array':
      return {
        type,
        value: Array.isArray(_childrenArray) ? _childrenArray.map(toDisplayedVariable) : getTooDeepText(),
      };
    default:
      return null;
  }
}

export const toDisplayedVariables = (container: unknown) => toDisplayedChildren(container, itemsPath);

/**
 * Logs the reason and returns false, so that a check can refuse the edit in a single return.
 */
function refuse(...reason: unknown[]): false {
  console.error(...reason);
  return false;
}

/** Returns whether the edit is accepted. */
export function applyVariableEdit(
  container: unknown,
  edit: JsonEdit,
  onCall: (path: Path, args: unknown[]) => void,
): boolean {
  // Displayed paths alternate names and value keys. For Save/value/value/value/1, `below` is
  // [value, value, value, 1], and its odd positions give the children value and 1.
  const [name = '', ...below] = edit.path;
  const path = [...itemsPath, name];
  // A function because the loop makes the path longer: each call reads the type of the variable
  // reached so far.
  const getType = () => getAtPath(container, [...path, '_type']);
  // Each child is displayed below a "value" key.
  for (const child of below.filter((_, index) => index % 2 === 1)) {
    const type = getType();
    if (type !== 'structure' && type !== 'array')
      return refuse('Invalid path passed to the debugger: ', edit);
    // The parent's type decides which field holds the child, so it has to be read before the path
    // grows.
    path.push(type === 'array' ? '_childrenArray' : '_children', child);
  }
  const type = getType();
  if (type === undefined) return refuse("Variable doesn't exist: ", edit);

  let { value } = edit;
  if (edit.key === 'type') {
    if (!types.includes(value)) return refuse(`Invalid type name: ${value}`);
    // Choosing the type that the variable already has is accepted without calling the game.
    if (value !== type) onCall([...path, 'castTo'], [value]);
  } else if (edit.key === 'value') {
    // The edited value may be text whatever the type is, so it is converted first: 12px becomes 12
    // for a number, FALSE becomes false for a boolean.
    if (type === 'string') value = String(value);
    else if (type === 'number') value = Number.parseFloat(toPlainNumber(String(value)));
    else if (type === 'boolean') value = typeof value === 'string' ? !/^(false|0)$/i.test(value) : !!value;
    else return refuse('Cannot set the value of a collection.');
    // Text without a number, such as abc, parses to NaN and stops here, as does an infinite value.
    if (type === 'number' && !Number.isFinite(value))
      return refuse('Cannot set variable of type number to NaN!');
    onCall([...path, 'setValue'], [value]);
  }
  return true;
}
