/** The fields whose value is picked with one of two buttons. */
import type { ParameterMetadata } from '@core/library';
import { t } from '@foundation/i18n';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { RowStack } from '@ui/layout/RowStack';
import { MarkdownText } from '@ui/text/MarkdownText';
import { Text } from '@ui/text/Text';
import { useImperativeHandle, useRef } from 'react';
import { ExpressionField } from '../../../expressions/ExpressionField';
import type { ShownParameter } from '../../InlineParameterRenderingProps';
import type { ParameterFieldProps } from '../../ParameterFieldProps';
import { getParameterValueOrDefault } from '../../parameterLookups';

/** Returns the ref for the button that takes the focus. */
function useFocusedButton({ ref }: ParameterFieldProps) {
  // The handle reads the ref at the moment of the focus call. It therefore follows the ref when a
  // new choice moves it from one button to the other.
  const button = useRef<HTMLButtonElement>(null);
  useImperativeHandle(ref, () => ({ focus: () => button.current?.focus() }));
  return button;
}

/** Extensions write their defaults as "yes" or as "true". */
const isOn = (value: string, metadata?: ParameterMetadata) =>
  ['yes', 'true', 'True'].includes(metadata ? getParameterValueOrDefault(value, metadata) : value);

/**
 * The value is what gets stored, and also the React key of the button. The label is already
 * translated.
 */
type BooleanChoice = [value: string, label: string];

/**
 * Shared by the yes/no and true/false fields, which differ in the texts they store and show.
 * Displaying a value never rewrites it: a stored "true" in a yes/no field highlights Yes, and
 * becomes "yes" only when that button is pressed.
 */
function BooleanField({
  field,
  on,
  off,
}: {
  field: ParameterFieldProps;
  on: BooleanChoice;
  off: BooleanChoice;
}) {
  const { parameterMetadata } = field;
  // The ref goes to the chosen button, so the field's focus lands on the current answer.
  const chosenButton = useFocusedButton(field);
  // Whatever `isOn` doesn't recognise counts as off. The result is one of the two arrays
  // themselves, and the buttons compare by identity, so `on` and `off` must not be copied between
  // here and there.
  const chosen = isOn(field.value, parameterMetadata) ? on : off;
  const description = parameterMetadata?.getDescription();
  const help = parameterMetadata?.getLongDescription();
  return (
    <div style={{ margin: field.isInline ? 0 : '8px 0 4px' }}>
      <div role="group" aria-label={description} style={{ display: 'flex', alignItems: 'center', gap: 8 }}>
        <Text noMargin style={{ flex: 1 }}>
          {description}
        </Text>
        {[on, off].map((choice) => (
          <RaisedButton
            key={choice[0]}
            ref={choice === chosen ? chosenButton : undefined}
            label={choice[1]}
            primary={choice === chosen}
            aria-pressed={choice === chosen}
            onClick={() => field.onChange(choice[0])}
          />
        ))}
      </div>
      {help && (
        <Text size="body-small" color="secondary" displayAsBlockContainer noMargin>
          <MarkdownText source={help} />
        </Text>
      )}
    </div>
  );
}

export const YesNoField = (props: ParameterFieldProps) => (
  <BooleanField field={props} on={['yes', t('Yes')]} off={['no', t('No')]} />
);

/**
 * Stores a capitalised text, which is why `isOn` has to accept "True" next to "true".
 */
export const TrueFalseField = (props: ParameterFieldProps) => (
  <BooleanField field={props} on={['True', t('True')]} off={['False', t('False')]} />
);

/**
 * Goes through the same test as the field, so that the sentence and the highlighted button agree,
 * also when the default applies.
 */
export const getYesNoText = ({ value, parameterMetadata }: ShownParameter) =>
  isOn(value, parameterMetadata) ? t('yes') : t('no');

export const getTrueFalseText = ({ value, parameterMetadata }: ShownParameter) =>
  isOn(value, parameterMetadata) ? t('true') : t('false');

/**
 * An empty value reads as instant, but pressing the button writes "0". The comparison is on the
 * text and not on the number, so "0.0" is not instant here.
 */
const isInstantForce = (value: string) => value === '' || value === '0';
const isPermanentForce = (value: string) => value === '1';

/**
 * The two buttons cover "0" and "1". Any other value, such as "0.5", leaves both unpressed and
 * brings up an expression field below them, so that an existing multiplier stays visible and
 * editable. That field goes away once the value becomes one of the two.
 */
export function ForceMultiplierField(props: ParameterFieldProps) {
  const { value, onChange } = props;
  // The field's focus goes to this button even when the force is permanent. The expression field
  // below gets an undefined ref, because the spread props would otherwise attach the same ref
  // twice.
  const instantButton = useFocusedButton(props);
  const style = { flexShrink: 0, minWidth: 100 };
  return (
    <ColumnStack noMargin>
      <RowStack noMargin alignItems="center" useLargeSpacer>
        <RaisedButton
          ref={instantButton}
          style={style}
          label={t('Instant')}
          primary={isInstantForce(value)}
          aria-pressed={isInstantForce(value)}
          onClick={() => onChange('0')}
        />
        <Text size="body2">
          {t(
            'The force will only push the object during the time of one frame. Typically used in an event with no conditions or with conditions that stay valid for a certain amount of time.',
          )}
        </Text>
      </RowStack>
      <RowStack noMargin alignItems="center" useLargeSpacer>
        <RaisedButton
          style={style}
          label={t('Permanent')}
          primary={isPermanentForce(value)}
          aria-pressed={isPermanentForce(value)}
          onClick={() => onChange('1')}
        />
        <Text size="body2">
          {t(
            'The force will push the object forever, unless you use the action "Stop the object". Typically used in an event with conditions that are only true once, or with a "Trigger Once" condition.',
          )}
        </Text>
      </RowStack>
      {!isInstantForce(value) && !isPermanentForce(value) && (
        <div>
          <Text color="secondary">{t('or')}</Text>
          <ExpressionField {...props} ref={undefined} expressionType="number" />
          <Text color="secondary">
            {t(
              'The usage of a number or expression is deprecated. Please now use only "Permanent" or "Instant" for configuring forces.',
            )}
          </Text>
        </div>
      )}
    </ColumnStack>
  );
}

/**
 * The texts carry their own article, to fit inside a sentence. A value of "0.5" gives "a
 * (multiplier: 0.5)".
 */
export function getForceMultiplierText({ value }: ShownParameter): string {
  if (isPermanentForce(value)) return t('a permanent');
  return isInstantForce(value) ? t('an instant') : `a (multiplier: ${value})`;
}
