/** Arranges the fields of properties in rows and groups. */
import type {
  FieldContainer,
  PropertiesEditorField,
  Schema,
  ValueField,
} from '../schema/PropertiesEditorField';

/** Properties whose names differ by the parts of one of these lists stand side by side. The first list that fits wins. */
const pairedNameParts = [
  ['Top', 'Bottom'],
  ['Left', 'Right'],
  ['Front', 'Back'],
  ['Up', 'Down'],
  ['Min', 'Max'],
  ['Low', 'High'],
  ['Color', 'Opacity'],
  ['Horizontal', 'Vertical'],
  ['Acceleration', 'Deceleration'],
  ['Duration', 'Easing'],
  ['Delay', 'Duration'],
  ['EffectName', 'EffectProperty'],
  ['Gravity', 'MaxFallingSpeed'],
  ['JumpSpeed', 'JumpSustainTime'],
  ['XGrabTolerance', 'YGrabOffset'],
  ['MaxSpeed', 'SlopeMaxAngle'],
  ['Beginning', 'End'],
  ['Start', 'End'],
  ['Rear', 'Front'],
  ['1', '2'],
  ['3', '4'],
  ['5', '6'],
  ['X', 'Y', 'Z'],
  ['Width', 'Height', 'Depth'],
];

/** Inside parentheses, the sign is part of the title: "Bounds (right > left)". */
const subgroupSeparator = / > (?![^(]*\))/;

export interface GroupedField<Instance> {
  field: ValueField<Instance>;
  group: string;
}

const lowerFirst = (text: string) => text.charAt(0).toLowerCase() + text.slice(1);

function getRelatedNames(name: string, parts: string[]): string[] {
  const names = parts.flatMap((part) => {
    if (name.includes(part)) return parts.map((other) => name.replace(part, other));
    const start = lowerFirst(part);
    return name.startsWith(start) ? parts.map((other) => name.replace(start, lowerFirst(other))) : [];
  });
  return [...new Set(names)];
}

/** Returns the entries of each group, in the order in which the groups first appear. */
function pairFields<Instance>(
  fields: GroupedField<Instance>[],
): Map<string, PropertiesEditorField<Instance>[]> {
  const unplaced = new Map(fields.map((entry) => [entry.field.name, entry]));
  const groups = new Map<string, PropertiesEditorField<Instance>[]>();
  for (const [name, entry] of unplaced) {
    const members = pairedNameParts
      .map((parts) => getRelatedNames(name, parts).flatMap((other) => unplaced.get(other) ?? []))
      .find((related) => related.length > 1 && related.every(({ group }) => group === entry.group)) ?? [
      entry,
    ];
    const children = members.map(({ field }) => field);
    for (const field of children) unplaced.delete(field.name);
    // Resource selectors need the whole width.
    const isRow = children.length > 1 && children.every(({ valueType }) => valueType !== 'resource');
    const row = { name: children.map((field) => field.name).join('-'), type: 'row', children } as const;
    groups.set(entry.group, [...(groups.get(entry.group) ?? []), ...(isRow ? [row] : children)]);
  }
  return groups;
}

const makeColumn = <Instance>(name: string, children: Schema<Instance>): FieldContainer<Instance> => ({
  name,
  title: name,
  type: 'column',
  children,
});

/** Ungrouped fields come first, then the groups of `groupOrder`, then the others in alphabetical order. */
export function arrangeFields<Instance>(
  fields: GroupedField<Instance>[],
  groupOrder: string[],
): Schema<Instance> {
  const groups = [...pairFields(fields)];
  const topGroups = new Map(groups.filter(([name]) => !subgroupSeparator.test(name)));
  for (const [name, entries] of groups) {
    const [top = '', ...rest] = name.split(subgroupSeparator);
    if (rest.length === 0) continue;
    const subgroup = { ...makeColumn(rest.join(' > '), entries), isSubgroup: true };
    topGroups.set(top, [...(topGroups.get(top) ?? []), subgroup]);
  }
  const ungrouped = topGroups.get('');
  if (ungrouped && topGroups.size === 1) return ungrouped;

  const order = ['', ...groupOrder];
  const rank = (name: string) => (order.includes(name) ? order.indexOf(name) : order.length);
  return [...topGroups]
    .sort(([one], [other]) => rank(one) - rank(other) || one.localeCompare(other))
    .map(([name, entries]) => makeColumn(name, entries));
}
