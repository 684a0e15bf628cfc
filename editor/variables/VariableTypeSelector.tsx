import type { VariableTypeName } from '@editor/project/variables';
import { i18n, t } from '@foundation/i18n';
import Tooltip from '@mui/material/Tooltip';
import { CompactSelectField } from '@ui/compactFields/CompactSelectField';
import { tooltipEnterDelay } from '@ui/constants';
import { SelectOption } from '@ui/fields/SelectOption';
import { WarningIcon } from '@ui/icons/icons';
import { Text } from '@ui/text/Text';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { type CSSProperties, type ReactElement, useContext } from 'react';
import { mixedTypesLabel, variableTypeIcons, variableTypes } from './variableTypes';

interface VariableTypeSelectorProps {
  /** One of the constants of the core library's `Variable`. */
  variableType: number;
  onChange: (typeName: VariableTypeName, nodeId: string) => void;
  /** Passed back to the change callback. */
  nodeId: string;
  id?: string;
  disabled?: boolean;
  errorMessage?: string;
  /** Leaves the icon alone, for narrow lists. */
  hideTypeName?: boolean;
  /** Shows the type without a choice. */
  readOnlyWithIcon?: boolean;
}

const row: CSSProperties = { display: 'inline-flex', alignItems: 'center', gap: 4, position: 'relative' };
/** The native select opens from anywhere on the icon. */
const invisible: CSSProperties = { position: 'absolute', inset: 0, width: '100%', opacity: 0 };

export function VariableTypeSelector(props: VariableTypeSelectorProps) {
  const { variableType, disabled, errorMessage, hideTypeName, readOnlyWithIcon } = props;
  const { message } = useContext(UiThemeContext);
  const isMixed = variableType === vn.Variable.MixedTypes;
  const label = i18n._(variableTypes.find(({ type }) => type === variableType)?.label ?? mixedTypesLabel);

  const renderIcon = (className?: string) => {
    const Icon = errorMessage ? WarningIcon : variableTypeIcons[variableType]!;
    const color = errorMessage ? message.warning : isMixed ? message.error : undefined;
    // The select field sizes its icon through its class.
    return <Icon className={className} style={{ color, fontSize: className ? undefined : 16 }} />;
  };
  const withTooltip = (children: ReactElement) => (
    <Tooltip title={errorMessage || label} placement="bottom" enterDelay={tooltipEnterDelay}>
      {children}
    </Tooltip>
  );
  const choose = (chosen: string) => {
    const option = variableTypes.find(({ type }) => type === Number(chosen));
    if (option) props.onChange(option.name, props.nodeId);
  };
  const options = [
    isMixed && <SelectOption key="mixed" value={variableType} label={mixedTypesLabel} disabled />,
    ...variableTypes.map(({ type, label }) => <SelectOption key={type} value={type} label={label} />),
  ];

  if (readOnlyWithIcon || (disabled && hideTypeName))
    return withTooltip(
      <span id={props.id} style={row}>
        {renderIcon()}
        {!hideTypeName && <Text noMargin>{label}</Text>}
      </span>,
    );
  if (hideTypeName)
    return withTooltip(
      <span style={row}>
        {renderIcon()}
        <select
          id={props.id}
          aria-label={t('Variable type')}
          value={variableType}
          onChange={(event) => choose(event.target.value)}
          style={invisible}
        >
          {options}
        </select>
      </span>,
    );
  return withTooltip(
    <span style={{ display: 'flex' }}>
      <CompactSelectField
        id={props.id}
        aria-label={t('Variable type')}
        value={variableType}
        onChange={choose}
        disabled={disabled}
        errored={!!errorMessage}
        renderOptionIcon={renderIcon}
      >
        {options}
      </CompactSelectField>
    </span>,
  );
}
