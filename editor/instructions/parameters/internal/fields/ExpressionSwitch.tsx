import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { type FieldElement, focusField } from '@ui/fields/TextField';
import { TextFieldWithButtonRow } from '@ui/fields/TextFieldWithButtonRow';
import { type ReactNode, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { ExpressionField, type ExpressionFieldProps } from '../../../expressions/ExpressionField';
import { ExpressionIcon, SelectionIcon } from '../../../internal/icons';

interface ExpressionSwitchProps {
  /** For the expression mode. */
  field: ExpressionFieldProps;
  /** Only read on mount: afterwards only the button changes the mode. */
  startsAsExpression: boolean;
  /** The select mode. */
  children: ReactNode;
}

/** Shows a chooser or an expression field, with a button to go from one to the other. */
export function ExpressionSwitch({ field, startsAsExpression, children }: ExpressionSwitchProps) {
  const [isExpression, setIsExpression] = useState(startsAsExpression);
  const row = useRef<HTMLDivElement>(null);
  const button = {
    id: 'switch-expression-select',
    primary: true,
    onClick() {
      flushSync(() => setIsExpression(!isExpression));
      // The pressed button is gone, and the focus with it: keys would act on what is behind the popover.
      const input = row.current?.querySelector<FieldElement | HTMLSelectElement>('input, textarea, select');
      if (input && 'options' in input) input.focus();
      else focusField(input ?? null, { selectAll: true });
    },
  };
  return (
    <div ref={row} style={{ display: 'contents' }}>
      <TextFieldWithButtonRow
        margin={field.isInline ? 'none' : 'dense'}
        noFloatingLabelText={!field.parameterMetadata?.getDescription()}
        renderTextField={() => (isExpression ? <ExpressionField {...field} /> : children)}
        renderButton={(style) =>
          isExpression ? (
            <FlatButton {...button} style={style} leftIcon={<SelectionIcon />} label={t('Select')} />
          ) : (
            <RaisedButton
              {...button}
              style={style}
              icon={<ExpressionIcon />}
              label={t('Use an expression')}
            />
          )
        }
      />
    </div>
  );
}
