/*
 * Turns a flat list of values into nested groups and shows them as checkboxes. `makeCheckboxTree`
 * builds the groups, `getValuesInside` flattens them again, and `CheckboxTree` renders itself for
 * each inner group. The selection lives with the caller, as one set for the whole tree.
 */
import { Checkbox } from '@ui/fields/Checkbox';

export interface CheckboxGroup<Value> {
  /** By their labels. */
  groups: Map<string, CheckboxGroup<Value>>;
  /**
   * A list and not a map, so values with the same label stay separate.
   */
  leaves: { label: string; value: Value }[];
}

/** Each path names the groups around a value, and ends with its own label. */
export function makeCheckboxTree<Value>(
  values: readonly Value[],
  getPath: (value: Value) => string[],
): CheckboxGroup<Value> {
  const root: CheckboxGroup<Value> = { groups: new Map(), leaves: [] };
  for (const value of values) {
    const path = getPath(value);
    let group = root;
    // Walks down all but the last label and creates groups on the way: ["Fleet", "Ship"] puts
    // "Ship" into the group "Fleet". An empty path ends in the root with an empty label.
    for (const label of path.slice(0, -1)) {
      if (!group.groups.has(label)) group.groups.set(label, { groups: new Map(), leaves: [] });
      group = group.groups.get(label)!;
    }
    group.leaves.push({ label: path.at(-1) ?? '', value });
  }
  return root;
}

/** In the order in which they are shown. */
export const getValuesInside = <Value,>({ groups, leaves }: CheckboxGroup<Value>): Value[] => [
  ...[...groups.values()].flatMap((group) => getValuesInside(group)),
  ...leaves.map(({ value }) => value),
];

interface CheckboxTreeProps<Value> {
  tree: CheckboxGroup<Value>;
  selected: ReadonlySet<Value>;
  onChange(selected: ReadonlySet<Value>): void;
}

/** The checkbox of a group selects or clears all that it holds. */
export function CheckboxTree<Value>({ tree, selected, onChange }: CheckboxTreeProps<Value>) {
  function renderCheckbox(label: string, values: Value[]) {
    // Derived from the selection each time: with 1 of 3 values selected the box is indeterminate,
    // with 3 of 3 it is checked.
    const count = values.filter((value) => selected.has(value)).length;
    const toggle = (isChecked: boolean) => {
      // Copies the whole selection, so values outside of this group keep their state and React
      // sees a new set.
      const next = new Set(selected);
      for (const value of values) next[isChecked ? 'add' : 'delete'](value);
      onChange(next);
    };
    return (
      <Checkbox
        label={label}
        checked={count === values.length}
        indeterminate={count > 0 && count < values.length}
        onCheck={(_event, isChecked) => toggle(isChecked)}
      />
    );
  }
  return (
    <div style={{ display: 'grid', gap: 4 }}>
      {Array.from(tree.groups, ([label, group]) => (
        <div key={label} style={{ display: 'grid', gap: 4 }}>
          {renderCheckbox(label, getValuesInside(group))}
          <div style={{ paddingLeft: 24 }}>
            <CheckboxTree tree={group} selected={selected} onChange={onChange} />
          </div>
        </div>
      ))}
      {tree.leaves.map(({ label, value }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: labels can repeat, and the list never changes
        <div key={index}>{renderCheckbox(label, [value])}</div>
      ))}
    </div>
  );
}
