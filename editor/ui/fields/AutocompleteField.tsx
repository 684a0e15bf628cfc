import { useLatestRef } from '@foundation/hooks/useLatestRef';
import { i18n, type MessageDescriptor } from '@foundation/i18n';
import Autocomplete from '@mui/material/Autocomplete';
import Divider from '@mui/material/Divider';
import ListItemIcon from '@mui/material/ListItemIcon';
import MuiTextField from '@mui/material/TextField';
import {
  type ComponentProps,
  type CSSProperties,
  type FocusEvent,
  type HTMLAttributes,
  type Key,
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  type Ref,
  useImperativeHandle,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import { floatingShadow } from '../constants';
import { isCancelKey, isSubmitKey, isValidateKey } from '../keyboard/keys';
import { Surface } from '../layout/Surface';
import { textEllipsisStyle } from '../text/textEllipsisStyle';
import { getFieldHelperText } from './getFieldHelperText';
import { filterSuggestions, findMeantSuggestion, isSeparator, type Suggestion } from './suggestions';
import { focusField } from './TextField';
import { getTextFieldVariantProps } from './textFieldVariantProps';
import { useFocusReturn } from './useFocusReturn';

/** Shared by all pickers that show such a list under their field. */
const autocompleteStyles = {
  container: { position: 'relative', width: '100%' },
  listItem: { padding: 0, margin: 0 },
  listBox: { padding: 0, margin: 0 },
  itemText: { marginTop: 1, marginBottom: 1 },
} as const satisfies Record<string, CSSProperties>;

/** The surface that holds the suggestions. */
export const AutocompletePaper = ({ children }: ComponentProps<'div'>) => (
  <Surface background="light" style={{ boxShadow: floatingShadow }}>
    {children}
  </Surface>
);

export interface AutocompleteFieldHandle {
  focus: (options?: { selectAll?: boolean }) => void;
  /** Replaces what is being typed. */
  forceInputValueTo: (text: string) => void;
  getInputValue: () => string;
}

interface AutocompleteFieldProps {
  value: string;
  onChange: (text: string) => void;
  /** Called with the value of a chosen suggestion, in place of `onChange`. */
  onChoose?: (value: string) => void;
  onApply?: () => void;
  onRequestClose?: () => void;
  /** Called with the text while it is typed. */
  onInputValueChange?: (text: string) => void;
  commitOnInputChange?: boolean;
  /** Only suggested values are of use, so Enter takes the one that the typed text stands for. */
  completesTypedText?: boolean;
  dataSource: Suggestion[];
  filterOptionById?: (id: string) => boolean;
  hintText?: string | MessageDescriptor;
  floatingLabelText?: ReactNode;
  helperMarkdownText?: string | null;
  errorText?: ReactNode;
  margin?: 'none' | 'dense';
  disabled?: boolean;
  fullWidth?: boolean;
  id?: string;
  style?: CSSProperties;
  textFieldStyle?: CSSProperties;
  inputStyle?: CSSProperties;
  onFocus?: (event: FocusEvent<HTMLInputElement>) => void;
  onBlur?: (event: FocusEvent<HTMLInputElement>) => void;
  onClick?: (event: MouseEvent<HTMLInputElement>) => void;
  ref?: Ref<AutocompleteFieldHandle>;
}

const getShownText = ({ translatableValue, value = '' }: Suggestion) =>
  translatableValue ? i18n._(translatableValue) : value;

function renderSuggestion(
  { key, ...itemProps }: HTMLAttributes<HTMLLIElement> & { key: Key },
  suggestion: Suggestion,
) {
  // A listbox may not contain elements with other roles.
  if (isSeparator(suggestion)) return <Divider key={key} component="li" role="none" />;
  const text = getShownText(suggestion);
  return (
    <li key={key} {...itemProps} style={{ cursor: 'default' }}>
      {suggestion.renderIcon && <ListItemIcon>{suggestion.renderIcon()}</ListItemIcon>}
      <span title={text} style={{ ...textEllipsisStyle, ...autocompleteStyles.itemText }}>
        {text}
      </span>
    </li>
  );
}

/** A free-text field with suggestions. */
export function AutocompleteField(props: AutocompleteFieldProps) {
  const { value, onChange, onRequestClose, onInputValueChange, hintText } = props;
  const latest = useLatestRef(props);
  /** Null unless something is being typed. */
  const [typedText, setTypedText] = useState<string | null>(null);
  const [isOpen, setIsOpen] = useState(false);
  /** The suggestion that the arrow keys have reached. One under the pointer must not be taken by Enter. */
  const reached = useRef<Suggestion | null>(null);
  const input = useRef<HTMLInputElement>(null);
  const focusReturn = useFocusReturn();
  const shownText = typedText ?? value;
  const suggestions = filterSuggestions(props.dataSource, typedText ?? '', props.filterOptionById);
  const completion =
    props.completesTypedText && typedText ? findMeantSuggestion(suggestions, typedText) : undefined;

  useImperativeHandle(props.ref, () => ({
    focus: (options) => focusField(input.current, options),
    forceInputValueTo: (text) => {
      setTypedText((current) => (current === null ? null : text));
      onInputValueChange?.(text);
    },
    getInputValue: () => input.current?.value ?? '',
  }));

  const close = () => {
    reached.current = null;
    setIsOpen(false);
  };

  const type = (text: string) => {
    reached.current = null;
    setTypedText(text);
    onInputValueChange?.(text);
    setIsOpen(true);
    if (props.commitOnInputChange) onChange(text);
  };

  /** The caller must have the value before it applies anything. */
  const apply = (commit: () => void) => {
    flushSync(commit);
    (latest.current.onApply ?? latest.current.onRequestClose)?.();
  };

  const choose = (suggestion: Suggestion) => {
    if (isSeparator(suggestion) || suggestion.disabled) return;
    if (suggestion.onClick) suggestion.onClick();
    else {
      const chosen = suggestion.value ?? '';
      // The callback may blur the field, which commits its text.
      flushSync(() => setTypedText(chosen));
      apply(() => (props.onChoose ?? onChange)(chosen));
    }
    setTypedText(null);
    close();
  };

  const onKeyDown = (event: KeyboardEvent<HTMLInputElement> & { defaultMuiPrevented?: boolean }) => {
    if (isCancelKey(event)) onRequestClose?.();
    else if (isSubmitKey(event)) {
      // Material UI would also choose the suggestion that is highlighted, and apply that.
      event.defaultMuiPrevented = true;
      const text = event.currentTarget.value;
      apply(() => onChange(text));
    } else if (isValidateKey(event)) {
      event.defaultMuiPrevented = true;
      const suggestion = isOpen && (reached.current ?? completion);
      if (suggestion) return choose(suggestion);
      onChange(event.currentTarget.value);
      // A text that could stand for several suggestions still needs them.
      if (!props.completesTypedText || !typedText) close();
    }
  };

  return (
    <Autocomplete<Suggestion, false, true, true>
      freeSolo
      disableClearable
      open={isOpen}
      onOpen={() => setIsOpen(true)}
      onClose={close}
      options={suggestions}
      onHighlightChange={(_event, suggestion, reason) => {
        if (reason === 'keyboard') reached.current = suggestion;
      }}
      filterOptions={(suggestions) => suggestions}
      getOptionLabel={(suggestion) =>
        typeof suggestion === 'string' ? suggestion : (suggestion.value ?? shownText)
      }
      getOptionKey={(suggestion) =>
        typeof suggestion === 'string' ? suggestion : props.dataSource.indexOf(suggestion)
      }
      getOptionDisabled={(suggestion) => isSeparator(suggestion) || suggestion.disabled === true}
      // Material UI also renders the last suggestions of a closed list, and their objects may be deleted by now.
      renderOption={(itemProps, suggestion) => isOpen && renderSuggestion(itemProps, suggestion)}
      value={shownText}
      // In an empty field, nothing is chosen yet: Enter must not run an action.
      isOptionEqualToValue={(suggestion, text) =>
        suggestion === completion || (text !== '' && suggestion.value === text)
      }
      onChange={(_event, suggestion) => {
        if (typeof suggestion !== 'string') choose(suggestion);
      }}
      inputValue={shownText}
      onInputChange={(_event, text, reason) => {
        if (reason === 'input') type(text);
      }}
      disabled={props.disabled}
      fullWidth={props.fullWidth}
      id={props.id}
      style={{
        ...autocompleteStyles.container,
        ...(!props.fullWidth && { width: undefined }),
        ...props.style,
      }}
      slots={{ paper: AutocompletePaper }}
      slotProps={{
        // The field of a sentence is narrower than most suggestions.
        popper: {
          placement: 'bottom-start',
          sx: { zIndex: (theme) => theme.zIndex.tooltip + 100, minWidth: 'min(320px, 100vw)' },
        },
        listbox: { style: autocompleteStyles.listBox },
      }}
      renderInput={({ slotProps, ...params }) => (
        <MuiTextField
          {...params}
          {...getTextFieldVariantProps(props)}
          color="secondary"
          inputRef={input}
          label={props.floatingLabelText}
          placeholder={typeof hintText === 'object' ? i18n._(hintText) : hintText}
          error={Boolean(props.errorText)}
          helperText={
            props.helperMarkdownText ? getFieldHelperText(null, props.helperMarkdownText) : props.errorText
          }
          style={props.textFieldStyle}
          slotProps={{
            ...slotProps,
            htmlInput: {
              ...slotProps.htmlInput,
              spellCheck: false,
              style: props.inputStyle,
              onKeyDown,
              onClick: props.onClick,
              onFocus: (event: FocusEvent<HTMLInputElement>) => {
                slotProps.htmlInput.onFocus?.(event);
                if (!focusReturn.enter()) setIsOpen(true);
                focusField(event.currentTarget, { caretPosition: 'end' });
                props.onFocus?.(event);
              },
              onBlur: (event: FocusEvent<HTMLInputElement>) => {
                slotProps.htmlInput.onBlur?.(event);
                focusReturn.leave(event);
                setTypedText(null);
                close();
                if (typedText !== null) onChange(event.currentTarget.value);
                props.onBlur?.(event);
              },
            },
          }}
        />
      )}
    />
  );
}
