/** Variables written as plain values: `{ Score: 3, Bag: { Keys: [1, 2] } }`. */
import type { Variable, VariablesContainer } from '@core/library';
import type { JsonRecord } from '@core/serialization/json';

/**
 * Recurses into objects and arrays; elements get an empty name. `{ Keys: [1] }` named `Bag`
 * becomes a structure with an array child `Keys`, whose one child is a number with the value 1.
 */
function toRecord(name: string, value: unknown): JsonRecord {
  if (typeof value !== 'object' || !value) return { name, type: typeof value, value: value as string };
  const isArray = Array.isArray(value);
  const children = Object.entries(value).map(([key, child]) => toRecord(isArray ? '' : key, child));
  return { name, type: isArray ? 'array' : 'structure', children };
}

export function makeVariables(values: object, container = new vn.VariablesContainer()): VariablesContainer {
  // The values are wrapped in a nameless record only to take its children, which are the top-level
  // variables.
  container.load(toRecord('', values)['children']);
  return container;
}

const toObject = (variables: Variable[]) =>
  Object.fromEntries(variables.map((variable) => [variable.name, toValue(variable)]));

/**
 * The reverse of `toRecord`: the names of array elements are dropped, and primitives give their
 * value.
 */
function toValue({ type, value, children }: Variable): unknown {
  if (type === vn.Variable.Array) return children.map(toValue);
  return type === vn.Variable.Structure ? toObject(children) : value;
}

export const readVariables = (container: VariablesContainer): object => toObject(container.variables);
