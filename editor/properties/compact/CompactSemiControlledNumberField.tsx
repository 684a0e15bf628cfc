/*
 * A number input that keeps its own text while it has the focus and shows the `value` prop
 * otherwise. Focus copies the value into `editedText`, each change goes through `type`, and blur
 * drops the text again. A plain number is reported at once, whereas text that isn't one is flagged
 * in `isPending` until `commit` evaluates it or the cancel key abandons it. Arrow keys and the
 * wheel also end in `type`, so every typed or stepped number takes the same path to `onChange`.
 */
import { msg, t } from '@foundation/i18n';
import { readPlainNumber, readTypedNumber, stepTypedNumber } from '@foundation/typedNumbers';
import { IconButton } from '@ui/buttons/IconButton';
import {
  type CompactChangeReason,
  CompactTextField,
  type CompactTextFieldHandle,
  type CompactTextFieldProps,
} from '@ui/compactFields/CompactTextField';
import { isCancelKey, isValidateKey } from '@ui/keyboard/keys';
import { useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { UnlimitedIcon } from '../internal/icons';

interface CompactSemiControlledNumberFieldProps
  extends Pick<
    CompactTextFieldProps,
    | 'id'
    | 'disabled'
    | 'placeholder'
    | 'renderLeftIcon'
    | 'leftIconTooltip'
    | 'useLeftIconAsNumberControl'
    | 'renderEndAdornmentOnHover'
    | 'onClickEndAdornment'
  > {
  /** Empty when the edited instances differ. */
  value: number | '';
  /** Only ever called with a finite number. */
  onChange(value: number): void;
  /**
   * Gives -1 the meaning "no limit" and adds a button that switches between -1 and 0.
   */
  canBeUnlimitedUsingMinus1?: boolean;
  getDisplayedValueFromValue?(text: string): string;
  getValueFromDisplayedValue?(text: string): string;
}

/** Reports plain numbers while they are typed, and the result of an expression on Enter or blur. */
export function CompactSemiControlledNumberField({
  value,
  onChange,
  canBeUnlimitedUsingMinus1,
  getDisplayedValueFromValue = String,
  getValueFromDisplayedValue = String,
  ...fieldProps
}: CompactSemiControlledNumberFieldProps) {
  const input = useRef<CompactTextFieldHandle>(null);
  /** Null while the field shows `value`. */
  const [editedText, setEditedText] = useState<string | null>(null);
  /** An expression was typed, and is neither evaluated nor abandoned yet. */
  const isPending = useRef(false);
  // Out of focus the field shows this converted text. On focus it switches to `text`, which is
  // converted back for editing. The default converters leave the text as it is.
  const shownText = getDisplayedValueFromValue(String(value));
  const text = editedText ?? (value === '' ? '' : getValueFromDisplayedValue(shownText));
  // While typing "-15", the field must not lock itself at "-1".
  const isUnlimited = !!canBeUnlimitedUsingMinus1 && value === -1 && editedText === null;

  // A change that isn't key input, made while no text is being edited, leaves `editedText` null,
  // so the field goes on following `value`. Typing "2+3" only marks the text as pending.
  function type(newText: string, reason?: CompactChangeReason) {
    const number = readPlainNumber(newText);
    const isTyped = reason === 'keyInput' || editedText !== null;
    isPending.current = number === null && isTyped;
    if (isTyped) setEditedText(newText);
    if (number !== null) onChange(number);
  }

  // Goes back through `type`, which replaces the expression by its result and reports it. Text
  // that can't be evaluated reports nothing.
  function commit() {
    const result = readTypedNumber(text);
    if (result !== null) type(String(result));
  }

  function step(event: { preventDefault(): void }, delta: number) {
    const number = stepTypedNumber(text, delta);
    // Returning before `preventDefault` leaves the browser's own behavior in place when there is
    // nothing to step, as with a purely horizontal scroll, whose delta is 0.
    if (number === null || delta === 0) return;
    event.preventDefault();
    type(String(number));
  }

  return (
    <div style={{ display: 'flex', alignItems: 'center', flex: 1, minWidth: 0, gap: 2 }}>
      <CompactTextField
        {...fieldProps}
        ref={input}
        type="number"
        disabled={fieldProps.disabled || isUnlimited}
        placeholder={isUnlimited ? t('Unlimited') : fieldProps.placeholder}
        value={isUnlimited ? '' : (editedText ?? (value === '' ? '' : shownText))}
        onChange={type}
        onFocus={() => setEditedText(text)}
        onBlur={() => {
          // Committing comes first because it may set the edited text; the null set last wins, and
          // the field shows `value` again.
          if (isPending.current) commit();
          isPending.current = false;
          setEditedText(null);
        }}
        onKeyDown={(event) => {
          if (isValidateKey(event)) commit();
          if (event.key === 'ArrowUp') step(event, 1);
          if (event.key === 'ArrowDown') step(event, -1);
        }}
        onKeyUp={(event) => {
          if (!isCancelKey(event)) return;
          // Must be cleared before the blur, whose handler would otherwise commit the abandoned
          // expression.
          isPending.current = false;
          input.current?.blur();
        }}
        onWheel={(event) => step(event, -Math.sign(event.deltaY))}
      />
      {canBeUnlimitedUsingMinus1 && (
        <IconButton
          size="small"
          selected={isUnlimited}
          disabled={fieldProps.disabled}
          tooltip={isUnlimited ? msg('Remove unlimited') : msg('Set to unlimited')}
          onClick={() => {
            // A disabled input can't take the focus.
            flushSync(() => onChange(isUnlimited ? 0 : -1));
            // Still the state from before the click, so the focus moves only when the limit has
            // just come back.
            if (isUnlimited) input.current?.focus();
          }}
        >
          <UnlimitedIcon style={{ fontSize: 18 }} />
        </IconButton>
      )}
    </div>
  );
}
