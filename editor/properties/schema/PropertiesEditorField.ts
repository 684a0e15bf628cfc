/**
 * A schema describes a form. The edited things are called instances, whatever they are: every accessor takes one, so that
 * a single schema edits several at once.
 */
import type { MenuBuilder } from '@ui/menus/MenuItemTemplate';
import type { CSSProperties, ReactNode } from 'react';

export type FieldVisibility = 'basic' | 'advanced' | 'deprecated';

export interface FieldChoice {
  value: string;
  label: string;
  /** The label is a name that the user chose, and isn't translated. */
  labelIsUserDefined?: boolean;
}

type RenderIcon = (className: string) => ReactNode;

interface BaseValueField<Instance, Value> {
  /** The element id of the input, too. */
  name: string;
  getValue(instance: Instance): Value | null;
  /** Without it, the field is read-only. */
  setValue?(instance: Instance, value: Value): void;
  /** Shown when `getValue` returns null. */
  defaultValue?: Value | null;
  getLabel?(instance: Instance): string;
  /** Markdown. */
  getDescription?(instance: Instance): string;
  /** Passed to the editor's `renderExtraDescriptionText`. */
  getExtraDescription?(instance: Instance): string;
  getChoices?(): FieldChoice[];
  isHiddenWhenOnlyOneChoice?: boolean;
  visibility?: FieldVisibility;
  disabled?(instances: readonly Instance[]): 'never' | 'always' | 'onValuesDifferent';

  // Only the compact editor uses the rest.

  isHighlighted?(instance: Instance): boolean;
  /** The owner is asked to rebuild the schema after a change. */
  hasImpactOnAllOtherFields?: boolean;
  /** Shown at the end of the input on hover. */
  getEndAdornmentIcon?(instance: Instance): RenderIcon | null | undefined;
  onClickEndAdornment?(instance: Instance): void;
  /** Replaces the label, which becomes its tooltip. */
  renderLeftIcon?: RenderIcon;
  hideLabel?: boolean;
}

export interface NumberField<Instance> extends BaseValueField<Instance, number> {
  valueType: 'number';
  canBeUnlimitedUsingMinus1?: boolean;
  /** The unit, in dialogs. */
  getEndAdornment?(instance: Instance): { label: string; tooltipContent: ReactNode } | null;
  getValueFromDisplayedValue?(text: string): string;
  getDisplayedValueFromValue?(text: string): string;
}

export interface StringField<Instance> extends BaseValueField<Instance, string> {
  valueType: 'string';
  /** The choices are suggestions of a text field. */
  isAutocompleted?: boolean;
  isAllowingAnyValue?: boolean;
  onEditButtonClick?(): void;
  onEditButtonBuildMenuTemplate?: MenuBuilder;
}

export interface BooleanField<Instance> extends BaseValueField<Instance, boolean> {
  valueType: 'boolean';
}

export interface BitmaskField<Instance> extends BaseValueField<Instance, number> {
  valueType: 'bitmask';
  firstBit?: number;
  bitCount?: number;
}

export interface SpecialTextField<Instance> extends BaseValueField<Instance, string> {
  valueType: 'color' | 'multilinestring' | 'leaderboardId';
}

export interface ResourceField<Instance> extends BaseValueField<Instance, string> {
  valueType: 'resource';
  resourceKind: string;
}

/** A button of the compact editor that cycles through values. */
export interface EnumIconField<Instance> extends Omit<BaseValueField<Instance, unknown>, 'isHighlighted'> {
  valueType: 'enumIcon';
  renderIcon(value: unknown): ReactNode;
  getNextValue(value: unknown): unknown;
  isHighlighted?(value: unknown): boolean;
}

export type ValueField<Instance> =
  | NumberField<Instance>
  | StringField<Instance>
  | BooleanField<Instance>
  | BitmaskField<Instance>
  | SpecialTextField<Instance>
  | ResourceField<Instance>
  | EnumIconField<Instance>;

export interface FieldContainer<Instance> {
  name: string;
  type: 'row' | 'column';
  children: Schema<Instance>;
  title?: string;
  isSubgroup?: boolean;
  /** A row stays a row in narrow windows. */
  preventWrap?: boolean;
  removeSpacers?: boolean;
  isHidden?(instances: readonly Instance[]): boolean;
}

export type NonField<Instance> =
  | {
      nonFieldType: 'title';
      name: string;
      title: string;
      renderLeftIcon?: RenderIcon;
      getValue?(instance: Instance): string | null;
      /** Shown when the instances differ. */
      defaultValue?: string;
    }
  | { nonFieldType: 'sectionTitle'; name: string; title: string }
  | {
      nonFieldType: 'button';
      name?: string;
      label: string;
      onClick(instance: Instance): void;
      disabled?: 'onValuesDifferent';
      /** Only used by the `disabled` rule. */
      getValue?(instance: Instance): unknown;
      getIcon?(style: CSSProperties): ReactNode;
      showRightIcon?: boolean;
    }
  | {
      nonFieldType: 'toggleButtons';
      name: string;
      buttons: {
        name: string;
        renderIcon: RenderIcon;
        tooltip: ReactNode;
        getValue(instance: Instance): boolean;
        setValue(instance: Instance, value: boolean): void;
      }[];
      hasImpactOnAllOtherFields?: boolean;
    }
  | { nonFieldType: 'verticalCenterWithBar'; name: string; child: ValueField<Instance> };

export type PropertiesEditorField<Instance> =
  ValueField<Instance> | FieldContainer<Instance> | NonField<Instance>;

/** It closes over objects of the project: rebuild it when they are replaced. */
export type Schema<Instance> = readonly PropertiesEditorField<Instance>[];

export const isValueField = <Instance>(
  entry: PropertiesEditorField<Instance>,
): entry is ValueField<Instance> => !('nonFieldType' in entry) && !('children' in entry);
