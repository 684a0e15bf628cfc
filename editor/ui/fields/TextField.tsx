/*
 * Wraps the Material UI text field and offers a handle to focus, blur and measure it. Props are
 * spread over the frame, the input and the label, while the text itself belongs to the caller;
 * only the visibility of a password is state of the component. One ref leads to the input element
 * and serves focus, caret and number handling, and another leads to the root, whose width is
 * measured. The rules for selecting and placing the caret are in focusField, which needs nothing
 * but an input element.
 */
import { i18n, type MessageDescriptor, msg } from '@foundation/i18n';
import { dataObjectToProps } from '@foundation/text/dataObjectToProps';
import InputAdornment from '@mui/material/InputAdornment';
import MuiTextField from '@mui/material/TextField';
import {
  type ChangeEvent,
  type CSSProperties,
  type FocusEvent,
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  type Ref,
  useId,
  useImperativeHandle,
  useRef,
  useState,
} from 'react';
import { IconButton } from '../buttons/IconButton';
import { VisibilityIcon, VisibilityOffIcon } from '../icons/icons';
import { useAutofocusAllowed } from '../window/useScreenType';
import { getFieldHelperText } from './getFieldHelperText';
import { getTextFieldVariantProps } from './textFieldVariantProps';
import { numberInputProps, useNumberInput } from './useNumberInput';

export type FieldElement = HTMLInputElement | HTMLTextAreaElement;

/** "desktop" leaves touch screens alone, where the on-screen keyboard would open. */
export type FieldAutoFocus = 'desktop' | 'desktopAndMobileDevices';

/**
 * With both options set, the caret is placed after the selecting and so undoes the selection in a
 * field that has text and a caret.
 */
export interface FieldFocusOptions {
  selectAll?: boolean;
  caretPosition?: 'end' | number | null;
}

export interface TextFieldHandle {
  focus: (options?: FieldFocusOptions) => void;
  blur: () => void;
  getInputNode: () => FieldElement | null;
  getFieldWidth: () => number | null;
  getCaretPosition: () => number | null;
}

/** What all text fields of the forms have in common. */
export interface CommonTextFieldProps {
  type?: 'text' | 'number' | 'password' | 'email' | 'url';
  floatingLabelText?: ReactNode;
  /** The label stays raised when the field is empty. */
  floatingLabelFixed?: boolean;
  /** For a field without a label. */
  'aria-label'?: string;
  /**
   * Wins over translatableHintText, even as an empty string.
   */
  hintText?: string;
  translatableHintText?: MessageDescriptor;
  errorText?: ReactNode;
  helperMarkdownText?: string | null;
  margin?: 'none' | 'dense';
  multiline?: boolean;
  /**
   * The height a multiline field starts with; rowsMax is the one up to which it grows with its
   * text.
   */
  rows?: number;
  rowsMax?: number;
  autoFocus?: FieldAutoFocus;
  fullWidth?: boolean;
  disabled?: boolean;
  required?: boolean;
  readOnly?: boolean;
  name?: string;
  id?: string;
  /**
   * Only an explicit false removes the underline.
   */
  underlineShow?: boolean;
  /**
   * Split up when rendered: width, flex and top go to the root, the font and the padding to the
   * box around the input.
   */
  style?: Pick<CSSProperties, 'fontSize' | 'fontStyle' | 'padding' | 'width' | 'flex' | 'top'>;
  inputStyle?: CSSProperties;
  onFocus?: (event: FocusEvent<FieldElement>) => void;
  onBlur?: (event: FocusEvent<FieldElement>) => void;
  onKeyPress?: (event: KeyboardEvent<FieldElement>) => void;
  onKeyUp?: (event: KeyboardEvent<FieldElement>) => void;
  onKeyDown?: (event: KeyboardEvent<FieldElement>) => void;
  onClick?: (event: MouseEvent<FieldElement>) => void;
  maxLength?: number;
  min?: number;
  max?: number;
  step?: number;
  autoComplete?: string;
  /** Turned into data attributes of the input. */
  dataset?: Record<string, string>;
  startAdornment?: ReactNode;
  endAdornment?: ReactNode;
  stopContextMenuPropagation?: boolean;
}

export interface TextFieldProps extends CommonTextFieldProps {
  /**
   * A field with a value is controlled and needs onChange to follow the typing; one with only a
   * defaultValue keeps its own text.
   */
  value?: string | number;
  defaultValue?: string;
  /**
   * The text is what the input holds, a string for number fields, too.
   */
  onChange?: (event: ChangeEvent<FieldElement>, text: string) => void;
  ref?: Ref<TextFieldHandle>;
}

/**
 * Does nothing without an element, so a handle may call it while no input is mounted.
 */
export function focusField(input: FieldElement | null, { selectAll, caretPosition }: FieldFocusOptions = {}) {
  if (!input) return;
  input.focus();
  if (selectAll) input.select();
  // Fields for email addresses have no caret that could be placed.
  const hasCaret = input.selectionStart !== null;
  // setSelectionRange throws on an input type without a selection, for which selectionStart is
  // null. The position is compared with null and undefined, not tested for truth, because 0 is a
  // valid place at the start of the text.
  if (!input.value || !hasCaret || caretPosition === null || caretPosition === undefined) return;
  // For "Player", 'end' gives 6. The browser limits a number beyond the text to its end.
  const position = caretPosition === 'end' ? input.value.length : caretPosition;
  input.setSelectionRange(position, position);
}

export function TextField({ ref, ...props }: TextFieldProps) {
  const { multiline, autoFocus, style = {} } = props;
  const input = useRef<FieldElement>(null);
  const root = useRef<HTMLDivElement>(null);
  const [isPasswordShown, setIsPasswordShown] = useState(false);
  const isAutofocusAllowed = useAutofocusAllowed();
  // Fields of other tabs, and of a panel behind a dialog, can have the same id, and would take the label and its clicks.
  const labelId = useId();
  const isPassword = props.type === 'password';

  useImperativeHandle(ref, () => ({
    focus: (options) => focusField(input.current, options),
    blur: () => input.current?.blur(),
    getInputNode: () => input.current,
    getFieldWidth: () => root.current?.getBoundingClientRect().width ?? null,
    // Null without a mounted input and for input types that report no caret. A caret at 0 stays 0,
    // as ?? replaces only null and undefined.
    getCaretPosition: () => input.current?.selectionStart ?? null,
  }));

  // Such a field is rendered with the type "text" and gets numberInputProps and the hook's
  // handling instead of the browser's number input. This also gives it a caret, which a native
  // number input does not report.
  const isNumber = props.type === 'number';
  // Called for each type of field, with a flag, since hooks must run in the same order on every
  // render.
  useNumberInput(input, isNumber);

  // In a password field the button takes the place of the caller's endAdornment, which is not
  // shown there. It only switches the input between the types "password" and "text", so the typed
  // text stays.
  const endAdornment = isPassword ? (
    <IconButton
      size="small"
      edge="end"
      tooltip={isPasswordShown ? msg('Hide the password') : msg('Show the password')}
      onClick={() => setIsPasswordShown(!isPasswordShown)}
    >
      {isPasswordShown ? <VisibilityOffIcon fontSize="small" /> : <VisibilityIcon fontSize="small" />}
    </IconButton>
  ) : (
    props.endAdornment
  );

  return (
    <MuiTextField
      {...getTextFieldVariantProps(props)}
      ref={root}
      inputRef={input}
      color="secondary"
      type={isNumber || (isPassword && isPasswordShown) ? 'text' : props.type}
      value={props.value}
      defaultValue={props.defaultValue}
      onChange={props.onChange && ((event) => props.onChange?.(event, event.target.value))}
      label={props.floatingLabelText}
      placeholder={props.hintText ?? (props.translatableHintText && i18n._(props.translatableHintText))}
      error={Boolean(props.errorText)}
      helperText={getFieldHelperText(props.errorText, props.helperMarkdownText)}
      multiline={multiline}
      minRows={props.rows}
      maxRows={props.rowsMax}
      autoFocus={autoFocus === 'desktopAndMobileDevices' || (autoFocus === 'desktop' && isAutofocusAllowed)}
      fullWidth={props.fullWidth}
      disabled={props.disabled}
      required={props.required}
      name={props.name}
      id={props.id}
      autoComplete={props.autoComplete}
      onContextMenu={props.stopContextMenuPropagation ? (event) => event.stopPropagation() : undefined}
      style={{ width: style.width, flex: style.flex, top: style.top }}
      slotProps={{
        input: {
          readOnly: props.readOnly,
          disableUnderline: props.underlineShow === false,
          onFocus: props.onFocus,
          onBlur: props.onBlur,
          style: { fontSize: style.fontSize, fontStyle: style.fontStyle, padding: style.padding },
          startAdornment: props.startAdornment && (
            <InputAdornment position="start">{props.startAdornment}</InputAdornment>
          ),
          endAdornment: endAdornment && (
            <InputAdornment position="end" style={multiline ? { marginTop: -17 } : undefined}>
              {endAdornment}
            </InputAdornment>
          ),
        },
        htmlInput: {
          ...dataObjectToProps(props.dataset),
          ...(isNumber && numberInputProps),
          'aria-label': props['aria-label'],
          'aria-labelledby': props.floatingLabelText ? labelId : undefined,
          spellCheck: false,
          autoCapitalize: 'off',
          onKeyPress: props.onKeyPress,
          onKeyUp: props.onKeyUp,
          onKeyDown: props.onKeyDown,
          onClick: props.onClick,
          maxLength: props.maxLength,
          min: props.min,
          max: props.max,
          step: props.step,
          style: props.inputStyle,
        },
        inputLabel: {
          id: labelId,
          // Preventing the default keeps the browser from looking up the label's target by id. The
          // ref knows the right input, and focusing it this way selects nothing and leaves the
          // caret alone.
          onClick: (event: MouseEvent) => {
            event.preventDefault();
            input.current?.focus();
          },
          shrink: props.floatingLabelFixed ? true : undefined,
        },
      }}
    />
  );
}
