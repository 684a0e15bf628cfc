import { toStringLiteral } from '@editor/project/stringLiterals';
import type { MessageDescriptor } from '@foundation/i18n';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { ExpressionField } from '../../../expressions/ExpressionField';
import type { ParameterFieldProps } from '../../ParameterFieldProps';
import { ExpressionSwitch } from './ExpressionSwitch';
import { getFieldId, getInputProps, useDefaultValue } from './fieldHelpers';

export interface ParameterOption {
  /** As the parameter stores it. */
  value: string;
  /** A plain text is a name, and is not translated. */
  label: string | MessageDescriptor;
}

export const toNameOptions = (names: readonly string[]): ParameterOption[] =>
  names.map((name) => ({ value: toStringLiteral(name), label: name }));

/** An optional parameter keeps meaning its declared default. Others start on the first option. */
export function getDefaultOption(
  { parameterMetadata }: ParameterFieldProps,
  options: readonly { value: string }[],
): string | undefined {
  const declared = parameterMetadata?.getDefaultValue();
  return (options.find(({ value }) => value === declared) ?? options[0])?.value;
}

interface ParameterSelectProps {
  field: ParameterFieldProps;
  idSuffix?: string;
  options: readonly ParameterOption[];
  hint: MessageDescriptor;
  /** Written at once when the value is empty. */
  defaultValue?: string;
  hasTypedValues?: boolean;
}

export function ParameterSelect(props: ParameterSelectProps) {
  const { field, idSuffix, options, hint, defaultValue, hasTypedValues } = props;
  useDefaultValue(field, defaultValue);
  return (
    <SelectField
      {...getInputProps(field, idSuffix)}
      ref={field.ref}
      value={field.value}
      translatableHintText={hint}
      hasTypedValues={hasTypedValues}
      onChange={(_event, _index, value) => field.onChange(value)}
    >
      {options.map(({ value, label }) =>
        typeof label === 'string' ? (
          <SelectOption key={value} value={value} label={label} shouldNotTranslate />
        ) : (
          <SelectOption key={value} value={value} label={label} />
        ),
      )}
    </SelectField>
  );
}

interface SelectOrExpressionProps extends ParameterSelectProps {
  expressionType?: 'string' | 'number';
  /** By default, when the value is something else than an option. */
  startsAsExpression?: boolean;
  /** The options can't be known here: only the expression field is shown. */
  isExpressionOnly?: boolean;
}

/** A select that the user can swap for an expression field. */
export function SelectOrExpression(props: SelectOrExpressionProps) {
  const { field, options, expressionType = 'string' } = props;
  const expressionField = { ...field, expressionType, id: getFieldId(field, props.idSuffix) };
  if (props.isExpressionOnly) return <ExpressionField {...expressionField} />;
  const isKnown = field.value === '' || options.some(({ value }) => value === field.value);
  return (
    <ExpressionSwitch field={expressionField} startsAsExpression={props.startsAsExpression ?? !isKnown}>
      <ParameterSelect {...props} />
    </ExpressionSwitch>
  );
}
