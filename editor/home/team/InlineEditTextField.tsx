import { msg } from '@foundation/i18n';
import { isOfInputMethod } from '@runtime/pages/inputMethods';
import { IconButton } from '@ui/buttons/IconButton';
import { TextField, type TextFieldProps } from '@ui/fields/TextField';
import { CheckIcon, CloseIcon } from '@ui/icons/icons';
import { isCancelKey, isValidateKey } from '@ui/keyboard/keys';
import { type KeyboardEvent, useRef, useState } from 'react';

interface InlineEditTextFieldProps
  extends Pick<TextFieldProps, 'aria-label' | 'hintText' | 'maxLength' | 'style'> {
  /** The text at the beginning. */
  value: string;
  /** Gets a text that has changed, without spaces around it. When it rejects, the field stays. */
  callback: (text: string) => Promise<void>;
  callbackErrorText: string;
  emptyErrorText: string;
  /** Returns why a text can't be taken. */
  findError?: (text: string) => string | undefined;
  onCancel: () => void;
}

/** Edits a text in the place where it is shown. */
export function InlineEditTextField(props: InlineEditTextFieldProps) {
  const { value, onCancel } = props;
  const [text, setText] = useState(value);
  const [isBusy, setIsBusy] = useState(false);
  const [error, setError] = useState<string>();
  /** The Enter that pressed the button which shows this field is released here. */
  const isOwnKey = useRef(false);

  const validate = async () => {
    const newText = text.trim();
    if (newText && newText === value) return onCancel();
    const reason = newText ? props.findError?.(newText) : props.emptyErrorText;
    setError(reason);
    if (reason) return;
    setIsBusy(true);
    try {
      await props.callback(newText);
    } catch (failure) {
      console.error('An edited text was not saved:', failure);
      setError(props.callbackErrorText);
    }
    setIsBusy(false);
  };

  const onKeyDown = (event: KeyboardEvent) => {
    isOwnKey.current = !isOfInputMethod(event);
    // A dialog around the field must not close.
    if (isCancelKey(event)) event.stopPropagation();
  };
  const onKeyUp = (event: KeyboardEvent) => {
    if (!isOwnKey.current || isBusy) return;
    if (isValidateKey(event)) void validate();
    else if (isCancelKey(event)) {
      event.stopPropagation();
      onCancel();
    }
  };

  return (
    <TextField
      aria-label={props['aria-label']}
      hintText={props.hintText}
      maxLength={props.maxLength}
      style={props.style}
      margin="dense"
      autoFocus="desktopAndMobileDevices"
      autoComplete="off"
      value={text}
      onChange={(_, newText) => setText(newText)}
      onKeyDown={onKeyDown}
      onKeyUp={onKeyUp}
      disabled={isBusy}
      errorText={error}
      endAdornment={
        <>
          <IconButton size="small" tooltip={msg('Cancel')} disabled={isBusy} onClick={onCancel}>
            <CloseIcon fontSize="small" />
          </IconButton>
          <IconButton size="small" tooltip={msg('Validate')} disabled={isBusy} onClick={() => validate()}>
            <CheckIcon fontSize="small" />
          </IconButton>
        </>
      }
    />
  );
}
