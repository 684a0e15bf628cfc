import { useDebouncedCallback } from '@foundation/hooks/useDebouncedCallback';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { i18n, type MessageDescriptor, msg } from '@foundation/i18n';
import Autocomplete from '@mui/material/Autocomplete';
import Collapse from '@mui/material/Collapse';
import { styled } from '@mui/material/styles';
import { type KeyboardEvent, memo, type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { HelpIconButton } from '../buttons/HelpButton';
import { IconButton } from '../buttons/IconButton';
import { TagChips } from '../chips/TagChips';
import { AutocompletePaper } from '../fields/AutocompleteField';
import type { FieldAutoFocus } from '../fields/TextField';
import { CloseIcon, FilterIcon, SearchIcon } from '../icons/icons';
import { isValidateKey } from '../keyboard/keys';
import { ElementWithContextMenu } from '../menus/ElementWithContextMenu';
import type { MenuBuilder } from '../menus/MenuItemTemplate';
import { useAutofocusAllowed } from '../window/useScreenType';
import { useWindowSize } from '../window/useWindowSize';

export interface SearchBarHandle {
  focus: () => void;
  blur: () => void;
}

interface TagsHandler {
  chosenTags: ReadonlySet<string>;
  add: (tag: string) => void;
  remove: (tag: string) => void;
}

interface SearchBarProps {
  value: string;
  /** Debounced while typing; called immediately when the field is cleared. */
  onChange: (text: string) => void;
  /** Reports every key at once, for searches that take less than a frame. */
  noDebounce?: boolean;
  onRequestSearch?: (text: string) => void;
  placeholder?: MessageDescriptor;
  aspect?: 'integrated-search-bar';
  /** Offered as completions. */
  tags?: string[];
  tagsHandler?: TagsHandler;
  /** The menu of a filter button. */
  buildMenuTemplate?: MenuBuilder;
  helpPagePath?: string | null;
  autoFocus?: FieldAutoFocus;
  disabled?: boolean;
  id?: string;
  ref?: Ref<SearchBarHandle>;
}

const reportDelay = 250;

const Bar = styled('div')({
  position: 'relative',
  display: 'flex',
  alignItems: 'center',
  flex: 1,
  boxSizing: 'border-box',
  height: 30,
  borderRadius: 6,
  border: '1px solid transparent',
  backgroundColor: 'var(--theme-search-bar-default-background-color)',
  color: 'var(--theme-search-bar-default-text-color)',
  '&.integrated-search-bar': { borderRadius: 0 },
  '&:hover': { borderColor: 'var(--theme-search-bar-hovered-border-color)' },
  '&:focus-within': { borderColor: 'var(--theme-search-bar-focused-border-color)' },
  '&.filled:focus-within': { color: 'var(--theme-search-bar-focused-text-color)' },
  '&.disabled': {
    borderColor: 'transparent',
    color: 'var(--theme-search-bar-disabled-text-color)',
    backgroundColor: 'var(--theme-search-bar-disabled-background-color)',
  },
  '& .searchIcon': { fontSize: 18, margin: '0 8px', opacity: 0.5, flexShrink: 0 },
  '&:focus-within .searchIcon': { opacity: 1 },
  '& .inputContainer': { display: 'flex', flex: 1, minWidth: 0 },
  '& input': {
    flex: 1,
    width: '100%',
    minWidth: 0,
    padding: 0,
    border: 'none',
    outline: 'none',
    font: 'inherit',
    color: 'inherit',
    background: 'none',
    textOverflow: 'ellipsis',
    caretColor: 'var(--theme-text-field-active-caret-color)',
    '&::placeholder': { color: 'inherit', opacity: 1 },
  },
  // Shown at the end, unless the clear button is.
  '& .buttons': { display: 'flex', transition: 'transform 0.15s', transform: 'translateX(30px)' },
  '&.filled .buttons': { transform: 'none' },
  '& .clear': { width: 30, display: 'flex', justifyContent: 'center' },
  '&:not(.filled) .clear, &.disabled .clear': { visibility: 'hidden' },
  '& .Mui-disabled': { opacity: 0.38 },
});

/** Not rendered again for each key. */
const ClearButton = memo(({ onClick }: { onClick(): void }) => (
  <IconButton size="small" tooltip={msg('Clear the search')} onClick={onClick}>
    <CloseIcon fontSize="small" />
  </IconButton>
));

export function SearchBar(props: SearchBarProps) {
  const { value, onChange, tags, tagsHandler, disabled, autoFocus, placeholder = msg('Search') } = props;
  const { isMobile } = useWindowSize();
  const isAutofocusAllowed = useAutofocusAllowed();
  const takesFocus =
    autoFocus === 'desktopAndMobileDevices' || (autoFocus === 'desktop' && isAutofocusAllowed);
  const bar = useRef<HTMLDivElement>(null);
  /** Around the input, whichever of the two there is. */
  const inputContainer = useRef<HTMLDivElement>(null);
  const [text, setText] = useState(value);
  const [isTyping, setIsTyping] = useState(false);
  /** The pending debounced change; an immediate one replaces it. */
  const pending = useRef<string | null>(null);
  // Typed text wins over prop changes that arrive meanwhile.
  useEffect(() => {
    if (!isTyping && pending.current === null) setText(value);
  }, [value, isTyping]);

  const reportPending = useDebouncedCallback(() => {
    if (pending.current !== null) onChange(pending.current);
    pending.current = null;
  }, reportDelay);
  const type = (typedText: string) => {
    setIsTyping(true);
    if (props.noDebounce) return reportAtOnce(typedText);
    setText(typedText);
    pending.current = typedText;
    reportPending();
  };
  const reportAtOnce = (newText: string) => {
    pending.current = null;
    setText(newText);
    onChange(newText);
  };

  const getInput = () => inputContainer.current?.querySelector('input');
  const focus = () => getInput()?.focus();
  useImperativeHandle(props.ref, () => ({ focus, blur: () => getInput()?.blur() }));
  const selectRemembered = useStableCallback(() => {
    if (takesFocus) getInput()?.select();
  });
  // A text that was kept from the last time is replaced by typing.
  useEffect(selectRemembered, [selectRemembered]);

  const clear = useStableCallback(() => {
    reportAtOnce('');
    if (!isMobile) focus();
  });

  const chosenTags = [...(tagsHandler?.chosenTags ?? [])];
  const hadTagsAtFirst = useRef(chosenTags.length > 0);
  const onLastTagRemoved = useStableCallback(() => {
    if (takesFocus && hadTagsAtFirst.current) focus();
  });
  useEffect(() => {
    if (chosenTags.length === 0) onLastTagRemoved();
  }, [chosenTags.length]);

  const inputProps = {
    id: props.id,
    type: 'text',
    spellCheck: false,
    disabled,
    autoFocus: takesFocus,
    placeholder: i18n._(placeholder),
    'aria-label': i18n._(placeholder),
    // In-app tutorials look for it.
    'data-search-bar': 'true',
    onBlur: () => {
      setIsTyping(false);
      // Not for a search that stays empty: its results may have been scrolled.
      if (text.trim() === '' && (text || value)) reportAtOnce('');
    },
    onKeyDown: (event: KeyboardEvent<HTMLInputElement>) => {
      if (!props.onRequestSearch || !isValidateKey(event)) return;
      // Or the key would press the button that gets the focus back when a dialog closes.
      event.preventDefault();
      props.onRequestSearch(event.currentTarget.value);
    },
  };
  const classNames = [text !== '' && 'filled', disabled && 'disabled', props.aspect];

  return (
    <div style={{ flex: 1, minWidth: 0 }}>
      <Bar ref={bar} className={classNames.filter(Boolean).join(' ')}>
        <SearchIcon className="searchIcon" />
        <div ref={inputContainer} className="inputContainer" data-search-bar-container="true">
          {tags ? (
            <Autocomplete<string, false, false, true>
              freeSolo
              fullWidth
              disabled={disabled}
              options={tags}
              value={null}
              inputValue={text}
              getOptionDisabled={(tag) => chosenTags.includes(tag)}
              onChange={(_event, tag, reason) => {
                if (reason === 'createOption') reportAtOnce(tag ?? '');
                if (reason !== 'selectOption' || !tag) return;
                tagsHandler?.add(tag);
                reportAtOnce('');
              }}
              onInputChange={(_event, typedText, reason) => {
                if (reason === 'input') type(typedText);
              }}
              slots={{ paper: AutocompletePaper }}
              slotProps={{
                popper: {
                  placement: 'bottom-start',
                  // As wide as the whole bar, not only as the part to type in.
                  anchorEl: () => bar.current ?? document.body,
                  style: { width: bar.current?.offsetWidth },
                },
              }}
              renderInput={({ slotProps }) => {
                const { onBlur, ...autocompleteProps } = slotProps.htmlInput;
                return (
                  <div ref={slotProps.input.ref} style={{ display: 'flex', width: '100%' }}>
                    <input
                      {...autocompleteProps}
                      {...inputProps}
                      spellCheck={false}
                      id={props.id ?? autocompleteProps.id}
                      onBlur={(event) => {
                        onBlur?.(event);
                        inputProps.onBlur();
                      }}
                    />
                  </div>
                );
              }}
            />
          ) : (
            <input {...inputProps} value={text} onChange={(event) => type(event.target.value)} />
          )}
        </div>
        <div className="buttons">
          {props.buildMenuTemplate && (
            <ElementWithContextMenu
              buildMenuTemplate={props.buildMenuTemplate}
              element={
                <IconButton size="small" disabled={disabled} tooltip={msg('Filter')} aria-haspopup="menu">
                  <FilterIcon fontSize="small" />
                </IconButton>
              }
            />
          )}
          <HelpIconButton size="small" disabled={disabled} helpPagePath={props.helpPagePath} />
        </div>
        <div className="clear">
          <ClearButton onClick={clear} />
        </div>
      </Bar>
      {tagsHandler && (
        <Collapse in={chosenTags.length > 0}>
          <TagChips
            tags={chosenTags}
            onRemove={(tag) => {
              if (chosenTags.length === 1) focus();
              tagsHandler.remove(tag);
            }}
          />
        </Collapse>
      )}
    </div>
  );
}
