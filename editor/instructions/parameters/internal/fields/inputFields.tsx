/** The fields for mouse buttons and keyboard keys. */
import { keys } from '@core/tables/keys';
import type { MouseButton } from '@core/tables/mouseButtons';
import { toStringLiteral } from '@editor/project/stringLiterals';
import { type MessageDescriptor, msg, t } from '@foundation/i18n';
import { AutocompleteField, type AutocompleteFieldHandle } from '@ui/fields/AutocompleteField';
import { findMeantName } from '@ui/fields/suggestions';
import { type ReactNode, useState } from 'react';
import type { InlineParameterRenderingProps } from '../../InlineParameterRenderingProps';
import type { ParameterFieldProps } from '../../ParameterFieldProps';
import { renderHighlightedValue } from '../inline/renderInlineValue';
import { ExpressionSwitch } from './ExpressionSwitch';
import { getFieldId, getInputProps, useFocusTarget } from './fieldHelpers';
import { ParameterSelect, SelectOrExpression } from './ParameterSelect';

/**
 * The record type demands a label for each mouse button, so a button added to the type doesn't
 * compile until it has one here. The order of the entries is the order of the options.
 */
const mouseButtonLabels: Record<MouseButton, MessageDescriptor> = {
  Left: msg('Left (primary)'),
  Right: msg('Right (secondary)'),
  Middle: msg('Middle (Auxiliary button, usually the wheel button)'),
  Back: msg('Back (Additional button, typically the Browser Back button)'),
  Forward: msg('Forward (Additional button, typically the Browser Forward button)'),
};
const bareMouseButtons = Object.entries(mouseButtonLabels).map(([value, label]) => ({ value, label }));
/**
 * The same choices as string literals, for parameters that hold expressions: Left is stored with
 * quotes here and without them in the list above.
 */
const mouseButtons = bareMouseButtons.map(({ value, label }) => ({ value: toStringLiteral(value), label }));
const mouseButtonHint = msg('Choose a mouse button');

/** For the older parameter type, whose values have no quotes. */
export const MouseField = (props: ParameterFieldProps) => (
  <ParameterSelect field={props} options={bareMouseButtons} hint={mouseButtonHint} />
);

/**
 * Starts as a select when the value is empty or one of the quoted names, and as an expression
 * otherwise.
 */
export const MouseButtonField = (props: ParameterFieldProps) => (
  <SelectOrExpression
    field={props}
    idSuffix="mouse-button-field"
    options={mouseButtons}
    hint={mouseButtonHint}
  />
);

const keyNames = keys.map(({ name }) => name);
const keySuggestions = keyNames.map((name) => ({ text: name, value: name }));
/**
 * Holds the names with their quotes, as they are stored. A bare name is therefore not a member.
 */
const keyValues = new Set(keyNames.map(toStringLiteral));

/**
 * One word of letters, digits or underscores becomes a literal: the known name it stands for, or
 * else the word itself, which is then reported as an invalid key. Other text, such as a
 * concatenation, is returned exactly as typed, spaces included.
 */
function toKeyValue(typedText: string): string {
  const text = typedText.trim();
  return /^\w+$/.test(text) ? toStringLiteral(findMeantName(keyNames, text) ?? text) : typedText;
}

/**
 * The check is on the stored value, while the shown text only fills the message.
 */
function getKeyError(value: string, shownText: string): string | undefined {
  if (value === '') return t('You must select a key.');
  if (!keyValues.has(value)) return t('You must select a valid key. "{0}" is not valid.', { 0: shownText });
  return undefined;
}

export function KeyField(props: ParameterFieldProps) {
  const { value } = props;
  // Both modes get this one ref, so the field's focus reaches whichever control is mounted.
  const input = useFocusTarget<AutocompleteFieldHandle>(props);
  // Quotes are dropped only when the whole value is a single literal without inner quotes. "Left"
  // shows as Left, but "a" + "b" stays as it is.
  const shownText = value.replace(/^"([^"]*)"$/, '$1');
  // Never set back: after the first blur, an empty value is an error for as long as the field is
  // mounted.
  const [wasLeft, setWasLeft] = useState(false);
  // What is still to be chosen is no mistake yet.
  const errorText = value === '' && !wasLeft ? undefined : getKeyError(value, shownText);
  return (
    <ExpressionSwitch
      field={{ ...props, ref: input, expressionType: 'string', id: getFieldId(props, 'key-field') }}
      startsAsExpression={value !== '' && !keyValues.has(value)}
    >
      <AutocompleteField
        {...getInputProps(props, 'key-field')}
        {...(errorText && { errorText, helperMarkdownText: null })}
        ref={input}
        value={shownText}
        completesTypedText
        dataSource={keySuggestions}
        // Leaving the field untouched must not put quotes around a variable's name.
        onChange={(text) => text !== shownText && props.onChange(toKeyValue(text))}
        onBlur={() => setWasLeft(true)}
        onRequestClose={props.onRequestClose}
        onApply={props.onApply}
      />
    </ExpressionSwitch>
  );
}

/**
 * Emptiness is tested first, so `isValid` only matters for a value that has some text. An invalid
 * value is still shown, inside the marker.
 */
function renderChoice(props: InlineParameterRenderingProps, prompt: string, isValid: boolean): ReactNode {
  const { InvalidParameterValue } = props;
  if (props.value === '') return <InvalidParameterValue isEmpty>{prompt}</InvalidParameterValue>;
  const text = renderHighlightedValue(props);
  return isValid ? text : <InvalidParameterValue>{text}</InvalidParameterValue>;
}

/** Any valid expression will do, but a plain text must be one of the known ones. */
const isValidExpression = ({ value, expressionIsValid }: InlineParameterRenderingProps, isKnown: boolean) =>
  isKnown || (expressionIsValid && !/^\s*"[^"]*"\s*$/.test(value));

/**
 * Accepts nothing but the exact literals: even a valid expression is marked as invalid.
 */
export const renderInlineKey = (props: InlineParameterRenderingProps) =>
  renderChoice(props, t('Choose a key'), keyValues.has(props.value));

/**
 * Spaces around a known key are accepted here, and so is a valid expression that is more than one
 * plain literal.
 */
export const renderInlineKeyboardKey = (props: InlineParameterRenderingProps) =>
  renderChoice(props, t('Choose a key'), isValidExpression(props, keyValues.has(props.value.trim())));

/**
 * Any value that isn't empty is shown as valid, without a look at the known buttons.
 */
export const renderInlineMouse = (props: InlineParameterRenderingProps) =>
  renderChoice(props, t('Choose a mouse button'), true);

export function renderInlineMouseButton(props: InlineParameterRenderingProps) {
  // Compares with the quoted list, since this parameter holds an expression. A bare Left is not
  // known and has to pass as a valid expression.
  const isKnown = mouseButtons.some(({ value }) => value === props.value.trim());
  return renderChoice(props, t('Choose a mouse button'), isValidExpression(props, isKnown));
}
