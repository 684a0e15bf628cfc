/** The operators that a kind of value offers in conditions and actions, the usual one first. */

const relationalOperators = {
  number: ['=', '<', '>', '<=', '>=', '!='],
  time: ['<', '>', '<=', '>='],
  string: ['=', '!=', 'startsWith', 'endsWith', 'contains'],
  color: ['=', '!='],
  unknown: ['=', '<', '>', '<=', '>=', '!=', 'startsWith', 'endsWith', 'contains'],
} as const;

const assignmentOperators = {
  number: ['=', '+', '-', '*', '/'],
  string: ['=', '+'],
  color: ['=', '+'],
  boolean: ['True', 'False', 'Toggle'],
  unknown: ['=', '+', '-', '*', '/', 'True', 'False', 'Toggle'],
} as const;

export type RelationalOperator = (typeof relationalOperators)['unknown'][number];
export type AssignmentOperator = (typeof assignmentOperators)['unknown'][number];

/** Kinds without a row of their own offer all operators. */
export const relationalOperatorsOf = (kind: string): readonly RelationalOperator[] =>
  ownRow(relationalOperators, kind);
export const assignmentOperatorsOf = (kind: string): readonly AssignmentOperator[] =>
  ownRow(assignmentOperators, kind);

function ownRow<Operators extends { unknown: readonly string[] }>(table: Operators, kind: string) {
  return (
    Object.hasOwn(table, kind) ? table[kind as keyof Operators] : table.unknown
  ) as Operators['unknown'];
}
