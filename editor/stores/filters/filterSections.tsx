/** What the filters panels of the store are made of. */
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { TagChips } from '@ui/chips/TagChips';
import { CompactSelectField } from '@ui/compactFields/CompactSelectField';
import { InlineCheckbox } from '@ui/fields/InlineCheckbox';
import { SelectOption } from '@ui/fields/SelectOption';
import { Slider } from '@ui/fields/Slider';
import { FilterIcon } from '@ui/icons/icons';
import { FoldingSection, FoldingSectionBody, FoldingSectionHeader } from '@ui/layout/FoldingSection';
import { Text } from '@ui/text/Text';
import type { ComponentProps, ReactNode } from 'react';

/**
 * The panel only lays out its sections; the filter values live with the caller, which passes them
 * to the sections inside.
 */
interface FiltersPanelProps {
  title: string;
  /**
   * Has to reset the values behind all the children, since the panel doesn't know which sections
   * it holds.
   */
  onClearAll(): void;
  children: ReactNode;
}

/** All filters of a list. */
export const FiltersPanel = ({ title, onClearAll, children }: FiltersPanelProps) => (
  <div style={{ flex: 1, minWidth: 0, overflowY: 'auto', scrollbarGutter: 'stable' }}>
    <div style={{ display: 'flex', alignItems: 'center', gap: 8, padding: '8px 16px' }}>
      <FilterIcon fontSize="small" />
      <Text noMargin size="sub-title">
        {title}
      </Text>
    </div>
    {children}
    <div style={{ display: 'flex', justifyContent: 'center', padding: 16 }}>
      <FlatButton label={t('Clear all filters')} onClick={onClearAll} />
    </div>
  </div>
);

/**
 * The frame that the other sections here share. It starts unfolded, and its title is also what
 * they pass on as the accessible label where they hold a single field.
 */
export const FilterSection = ({ title, children }: { title: string; children: ReactNode }) => (
  <FoldingSection defaultExpanded noMargin>
    <FoldingSectionHeader>
      <Text noMargin size="sub-title">
        {title}
      </Text>
    </FoldingSectionHeader>
    <FoldingSectionBody style={{ padding: '0 16px 12px' }}>{children}</FoldingSectionBody>
  </FoldingSection>
);

interface CheckboxFilterSectionProps<Value extends string> {
  title: string;
  /**
   * Labels by value. They appear in the order of Object.entries: keys that look like integers come
   * first, ascending, then the others as they were written, so { b, 10, 2 } is shown as 2, 10, b.
   */
  choices: Readonly<Record<Value, string>>;
  /**
   * Called for each choice on every render, so it has to be cheap and answer from the current
   * state.
   */
  isChecked(value: Value): boolean;
  onCheck(value: Value, isChecked: boolean): void;
}

/**
 * Keeps no state: a click only reports the value and its new state, and the box changes once
 * isChecked answers differently. Object.entries gives keys as plain strings, hence the casts back
 * to Value; they hold as long as choices has no keys beyond that type.
 */
export const CheckboxFilterSection = <Value extends string>(props: CheckboxFilterSectionProps<Value>) => (
  <FilterSection title={props.title}>
    {/* In line with the title above. */}
    <div style={{ paddingLeft: 12 }}>
      {Object.entries<string>(props.choices).map(([value, label]) => (
        <InlineCheckbox
          key={value}
          paddingSize="small"
          label={label}
          checked={props.isChecked(value as Value)}
          onCheck={(_event, isChecked) => props.onCheck(value as Value, isChecked)}
        />
      ))}
    </div>
  </FilterSection>
);

interface SetFilterSectionProps<Value extends string>
  extends Pick<CheckboxFilterSectionProps<Value>, 'title' | 'choices'> {
  /**
   * May hold strings that aren't among the choices. They have no checkbox, but stay in the set
   * when another box is clicked.
   */
  values: ReadonlySet<string>;
  /**
   * Gets a new set each time; the one in values is left as it is, so a changed identity tells
   * React of the change.
   */
  onChange(values: Set<string>): void;
}

/**
 * Turns single clicks into whole sets. With the values a and b, checking c reports a, b, c, and
 * unchecking a reports only b. Unchecking the last one reports an empty set, not null.
 */
export const SetFilterSection = <Value extends string>({
  values,
  onChange,
  ...sectionProps
}: SetFilterSectionProps<Value>) => (
  <CheckboxFilterSection
    {...sectionProps}
    isChecked={(value) => values.has(value)}
    onCheck={(value, isChecked) =>
      onChange(new Set(isChecked ? [...values, value] : [...values].filter((other) => other !== value)))
    }
  />
);

interface RangeFilterSectionProps
  extends Pick<
    ComponentProps<typeof Slider>,
    'min' | 'max' | 'step' | 'marks' | 'scale' | 'valueLabelFormat'
  > {
  title: string;
  /** The positions of the two handles. */
  range: readonly [number, number];
  /**
   * Gets both ends each time, even if only one handle was moved.
   */
  setRange(range: readonly [number, number]): void;
}

/**
 * Marks are on unless the caller passes its own, as the spread comes after the default. The range
 * is copied because the slider takes a mutable array. An end missing from what the slider reports
 * keeps its former value: with the range [2, 8], a report of [3] gives [3, 8].
 */
export const RangeFilterSection = ({ title, range, setRange, ...sliderProps }: RangeFilterSectionProps) => (
  <FilterSection title={title}>
    <div style={{ padding: '0 10px' }}>
      <Slider<number[]>
        marks
        {...sliderProps}
        aria-label={title}
        valueLabelDisplay="auto"
        value={[...range]}
        onChange={([low = range[0], high = range[1]]) => setRange([low, high])}
      />
    </div>
  </FilterSection>
);

interface ChoiceFilterSectionProps {
  title: string;
  /**
   * A key of choices, not a label.
   */
  value: string;
  choices: Readonly<Record<string, string>>;
  onChange(value: string): void;
}

/**
 * For exactly one value at a time. Labels are passed on with shouldNotTranslate, so they must come
 * in the language in which they are to be shown.
 */
export const ChoiceFilterSection = ({ title, value, choices, onChange }: ChoiceFilterSectionProps) => (
  <FilterSection title={title}>
    <CompactSelectField aria-label={title} value={value} onChange={onChange}>
      {Object.entries(choices).map(([choice, label]) => (
        <SelectOption key={choice} value={choice} label={label} shouldNotTranslate />
      ))}
    </CompactSelectField>
  </FilterSection>
);

interface MultipleChoiceFilterSectionProps {
  title: string;
  /**
   * In the order in which they were chosen, which is also the order of the chips.
   */
  values: readonly string[];
  choices: Readonly<Record<string, string>>;
  onChange(values: string[]): void;
}

/** For more choices than anybody wants to see at once. */
export const MultipleChoiceFilterSection = (props: MultipleChoiceFilterSectionProps) => {
  // The select field is bound to the empty value, so it works as a menu for adding and never shows
  // a choice as its own. With a chosen, picking b reports a, b. Chosen entries are disabled, which
  // keeps duplicates out; they are removed by their chips. A value that choices doesn't know still
  // gets a chip, labelled with the value itself, so that it can be removed.
  const { title, values, choices, onChange } = props;
  return (
    <FilterSection title={title}>
      <CompactSelectField
        aria-label={title}
        value=""
        onChange={(value) => value && onChange([...values, value])}
      >
        <SelectOption value="" label="" shouldNotTranslate disabled />
        {Object.entries(choices).map(([value, label]) => (
          <SelectOption
            key={value}
            value={value}
            label={values.includes(value) ? `${label} ✓` : label}
            shouldNotTranslate
            disabled={values.includes(value)}
          />
        ))}
      </CompactSelectField>
      <TagChips
        tagsWithLabel={values.map((value) => ({ value, label: choices[value] ?? value }))}
        onRemove={(removed) => onChange(values.filter((value) => value !== removed))}
      />
    </FilterSection>
  );
};
