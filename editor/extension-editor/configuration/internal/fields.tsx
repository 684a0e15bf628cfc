/** The compact fields that the forms of functions, parameters and properties are made of. */
import { CompactPropertiesEditorRowField } from '@editor/properties/compact/CompactPropertiesEditorRowField';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { i18n, type MessageDescriptor } from '@foundation/i18n';
import { styled } from '@mui/material/styles';
import { CompactSelectField } from '@ui/compactFields/CompactSelectField';
import { CompactSemiControlledTextField } from '@ui/compactFields/CompactSemiControlledTextField';
import type { CompactTextFieldHandle } from '@ui/compactFields/CompactTextField';
import { SelectOption } from '@ui/fields/SelectOption';
import { ListIcon } from '@ui/lists/ListIcon';
import { type ComponentProps, type ComponentType, memo, useEffect, useRef } from 'react';

export const Fields = styled('div')({
  display: 'flex',
  flexDirection: 'column',
  gap: 8,
  minWidth: 0,
  '& > *': { flex: 'none' },
});

export const FieldsLine = styled('div')({ display: 'flex', alignItems: 'center', gap: 8, minWidth: 0 });

const blockBorder = '1px solid var(--theme-list-item-separator-color)';

/** A parameter or a property: its `NameLine`, then its `Fields`. */
export const Block = styled('div')({
  border: blockBorder,
  borderRadius: 8,
  scrollMargin: 8,
  '& > *': { padding: 8 },
});

export const NameLine = styled(FieldsLine)({
  borderBottom: blockBorder,
  gap: 4,
  '& > .container': { minWidth: 64 },
});

export type Icon = ComponentType<{ className?: string }>;

export interface Option {
  value: string;
  label: string | MessageDescriptor;
  disabled?: boolean;
}

interface SelectProps {
  value: string;
  options: readonly Option[];
  onChange(value: string): void;
  /** A component, or the URL of an image. */
  icon?: Icon | string;
  disabled?: boolean;
  'aria-label'?: string;
}

/** The lists of types are long, and hardly ever change. */
const MemoizedOption = memo(SelectOption);

/** A value that is none of the options is shown as it is, rather than as the first option. */
export function Select({ options, icon: Icon, ...props }: SelectProps) {
  const { value, disabled } = props;
  const shown = options.some((option) => option.value === value)
    ? options
    : [{ value, label: value }, ...options];
  const renderIcon = (className: string) =>
    typeof Icon === 'string' ? (
      <span className={className} style={{ opacity: disabled ? 0.5 : 1 }}>
        <ListIcon src={Icon} iconSize={16} />
      </span>
    ) : (
      Icon && <Icon className={className} />
    );
  return (
    <CompactSelectField {...props} renderOptionIcon={Icon ? renderIcon : undefined}>
      {shown.map(({ label, ...option }: Option, index) => (
        <MemoizedOption
          // biome-ignore lint/suspicious/noArrayIndexKey: options that users write can have the same value.
          key={index}
          {...option}
          label={typeof label === 'string' ? label : i18n._(label)}
          shouldNotTranslate
        />
      ))}
    </CompactSelectField>
  );
}

interface RowProps {
  label: string;
  description?: string;
}

export const SelectRow = ({ label, description, ...props }: RowProps & SelectProps) => (
  <CompactPropertiesEditorRowField
    label={label}
    markdownDescription={description}
    field={<Select {...props} />}
  />
);

export const TextRow = ({
  label,
  description,
  labelMaxWidth,
  ...props
}: RowProps & { labelMaxWidth?: number } & ComponentProps<typeof CompactSemiControlledTextField>) => (
  <CompactPropertiesEditorRowField
    label={label}
    markdownDescription={description}
    labelMaxWidth={labelMaxWidth}
    field={<CompactSemiControlledTextField commitOnBlur {...props} />}
  />
);

/** Each new request scrolls to its item once. */
export interface RevealRequest<Item> {
  item: Item;
  shouldFocus: boolean;
}

/** The refs for the block of an item and for its name field. */
export function useReveal<Item>(item: Item, request: RevealRequest<Item> | null) {
  const block = useRef<HTMLDivElement>(null);
  const nameField = useRef<CompactTextFieldHandle>(null);
  const reveal = useStableCallback(() => {
    if (!request || request.item !== item) return;
    block.current?.scrollIntoView({ block: 'start' });
    if (!request.shouldFocus) return;
    // Later than the menu or dialog that asked: when it closes, it restores the focus.
    const timer = setTimeout(() => {
      nameField.current?.focus();
      nameField.current?.select();
    });
    return () => clearTimeout(timer);
  });
  useEffect(() => reveal(), [request]);
  return { block, nameField };
}
