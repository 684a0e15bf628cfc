/*
 * Shows a variable's type as an icon with its name and, where the type may be changed, lays an
 * invisible native select over both. The numeric type is looked up in the table of variable types,
 * and a number that is not there takes its label and icon from the entry for mixed types. A choice
 * goes back to the parent as a type name together with the node id, so one callback can serve many
 * rows.
 */
import type { VariableTypeName } from '@editor/project/variables';
import { i18n, t } from '@foundation/i18n';
import { styled } from '@mui/material/styles';
import { ChevronDown, TriangleAlert } from 'lucide-react';
import { mixedTypes, variableTypes } from './variableTypes';

interface VariableTypeSelectorProps {
  /** One of the constants of the core library's `Variable`. */
  variableType: number;
  onChange: (typeName: VariableTypeName, nodeId: string) => void;
  /** Passed back to the change callback. */
  nodeId: string;
  id?: string;
  disabled?: boolean;
  errorMessage?: string;
  /** Shows only the icon, for narrow lists. */
  hideTypeName?: boolean;
  /** Shows the type without a choice. */
  readOnlyWithIcon?: boolean;
}

const Box = styled('span')({
  display: 'inline-flex',
  alignItems: 'center',
  gap: 6,
  position: 'relative',
  height: 24,
  padding: '0 5px',
  borderRadius: 5,
  fontSize: 13,
  '& > span': { flex: 1, whiteSpace: 'nowrap' },
  '&:has(> select:disabled)': { opacity: 0.6 },
  '&:has(> select:enabled):hover': {
    boxShadow: 'inset 0 0 0 1px var(--theme-text-field-hover-border-color)',
  },
  '&:has(> select:enabled):focus-within': {
    boxShadow: 'inset 0 0 0 1px var(--theme-text-field-active-border-color)',
  },
  // Invisible on top of the box: it opens from anywhere on it.
  '& > select': {
    position: 'absolute',
    inset: 0,
    width: '100%',
    opacity: 0,
    font: 'inherit',
    color: 'var(--theme-text-default-color)',
    backgroundColor: 'var(--theme-text-field-default-background-color)',
  },
});

/** Made of plain elements: a list creates dozens of them in each frame while it scrolls. */
export function VariableTypeSelector(props: VariableTypeSelectorProps) {
  const { variableType, disabled, errorMessage, hideTypeName, readOnlyWithIcon } = props;
  // Stays undefined for mixed or unknown types. The select then has the value '' and gets an extra
  // disabled option, so that it does not show the first real type as if it were chosen.
  const known = variableTypes.find(({ type }) => type === variableType);
  const label = i18n._((known ?? mixedTypes).label);
  const Icon = errorMessage ? TriangleAlert : (known ?? mixedTypes).icon;
  // A message wins over an unknown type: it gives the warning color, an unknown type alone the
  // error color. For a known type without a message this is false, and the icon keeps its
  // inherited color.
  const problem = errorMessage ? 'warning' : !known && 'error';
  // A disabled selector without its name is drawn as a bare icon, with no select at all. The id
  // sits on the select if there is one, otherwise on the box, so it is not in the page twice.
  const hasChoice = !readOnlyWithIcon && !(disabled && hideTypeName);

  return (
    <Box id={hasChoice ? undefined : props.id} title={errorMessage || label}>
      <Icon
        size={16}
        strokeWidth={1.75}
        style={problem ? { color: `var(--theme-message-${problem}-color)` } : undefined}
      />
      {!hideTypeName && <span aria-hidden={hasChoice}>{label}</span>}
      {hasChoice && !hideTypeName && <ChevronDown size={14} strokeWidth={1.75} />}
      {hasChoice && (
        <select
          id={props.id}
          aria-label={t('Variable type')}
          aria-invalid={!!errorMessage}
          disabled={disabled}
          value={known?.name ?? ''}
          onChange={({ target }) => props.onChange(target.value as VariableTypeName, props.nodeId)}
        >
          {!known && (
            <option value="" disabled>
              {label}
            </option>
          )}
          {variableTypes.map((option) => (
            <option key={option.name} value={option.name}>
              {i18n._(option.label)}
            </option>
          ))}
        </select>
      )}
    </Box>
  );
}
