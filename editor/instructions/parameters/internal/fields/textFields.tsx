/** The fields in which the value is typed. */
import { makeTextFinder } from '@core/tables/textSearch';
import { toStringLiteral } from '@editor/project/stringLiterals';
import { rgbColorToRgbString, rgbStringToRgbColor } from '@foundation/colors';
import { ColorPicker } from '@ui/fields/ColorPicker';
import {
  SemiControlledTextField,
  type SemiControlledTextFieldHandle,
} from '@ui/fields/SemiControlledTextField';
import { isValidateKey } from '@ui/keyboard/keys';
import { useMemo } from 'react';
import type { ExpressionAutocompletion } from '../../../expressions/ExpressionAutocompletion';
import { ExpressionField } from '../../../expressions/ExpressionField';
import { getExpressionPlace, validateExpression } from '../../../expressions/internal/analyzeExpression';
import type { ParameterFieldProps } from '../../ParameterFieldProps';
import { getObjectParameterValueFor } from '../../parameterLookups';
import { getFunctionParameterNames, getPointNames } from '../elementNames';
import { getFieldId, getInputProps, useFocusTarget } from './fieldHelpers';

export function DefaultParameterField(props: ParameterFieldProps) {
  const input = useFocusTarget<SemiControlledTextFieldHandle>(props);
  return (
    <SemiControlledTextField
      {...getInputProps(props)}
      ref={input}
      commitOnBlur
      value={props.value}
      onChange={props.onChange}
      onKeyDown={(event) => isValidateKey(event) && props.onChange(event.currentTarget.value)}
    />
  );
}

export const NumberField = (props: ParameterFieldProps) => (
  <ExpressionField {...props} expressionType="number" id={getFieldId(props, 'expression-field')} />
);

export const StringField = (props: ParameterFieldProps) => (
  <ExpressionField {...props} expressionType="string" id={getFieldId(props, 'string-field')} />
);

export const ColorExpressionField = (props: ParameterFieldProps) => (
  <ExpressionField
    {...props}
    expressionType="string"
    id={getFieldId(props, 'color-field')}
    renderExtraButton={() => (
      <ColorPicker
        disableAlpha
        color={rgbStringToRgbColor(props.value)}
        onChange={({ rgb }) => props.onChange(toStringLiteral(rgbColorToRgbString(rgb)))}
      />
    )}
  />
);

/** A text expression, with the names that are known offered as completions. */
function NameExpressionField({ field, names }: { field: ParameterFieldProps; names: readonly string[] }) {
  const getCompletions = (text: string): ExpressionAutocompletion[] => {
    const matching = names.map(toStringLiteral).filter(makeTextFinder(text));
    if (matching.length === 0) return [];
    // A name may be typed without its quotes, but Enter must not replace a variable by a name that contains it.
    const isOtherExpression =
      /^[^"]/.test(text) && !validateExpression(text, getExpressionPlace(field, 'string')).errorText;
    return isOtherExpression ? [] : matching.map((completion) => ({ kind: 'Text', completion }));
  };
  return (
    <ExpressionField {...field} expressionType="string" onGetAdditionalAutocompletions={getCompletions} />
  );
}

export const ObjectPointNameField = (props: ParameterFieldProps) => (
  <NameExpressionField
    field={props}
    names={getPointNames(props.projectScopedContainersAccessor, getObjectParameterValueFor(props))}
  />
);

export const FunctionParameterNameField = (props: ParameterFieldProps) => (
  <NameExpressionField
    field={props}
    names={getFunctionParameterNames(
      props.projectScopedContainersAccessor.getScope(),
      props.parameterMetadata?.getExtraInfo() ?? '',
    )}
  />
);

/** Offers the names that other events give to things of the same kind, such as timers. */
export function IdentifierField(props: ParameterFieldProps) {
  const { projectScopedContainersAccessor: accessor } = props;
  const kind = props.parameterMetadata?.getExtraInfo() ?? '';
  const names = useMemo(
    () => vn.EventsIdentifiersFinder.findAllIdentifiers(accessor.get(), kind).toJSArray(),
    [accessor, kind],
  );
  return <NameExpressionField field={props} names={names} />;
}
