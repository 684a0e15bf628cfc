/*
 * A controlled search input with an icon: each edit goes straight to onChange, and the text shown
 * is the value that the parent passes back. A key accepted by isValidateKey also requests the
 * search. Parents move the focus through a small handle and don't get the DOM element.
 */
import { i18n, type MessageDescriptor, msg } from '@foundation/i18n';
import { styled } from '@mui/material/styles';
import { type Ref, useImperativeHandle, useRef } from 'react';
import { SearchIcon } from '../icons/icons';
import { isValidateKey } from '../keyboard/keys';
import { compactBox, compactIcon, compactInput, compactStates, joinClasses } from './internal/styles';
import { useGeneratedId } from './internal/useGeneratedId';

export interface CompactSearchBarHandle {
  focus: () => void;
  blur: () => void;
}

interface CompactSearchBarProps {
  value: string;
  onChange: (text: string) => void;
  /**
   * Gets no text: the parent already has it from the last onChange.
   */
  onRequestSearch?: () => void;
  /**
   * A descriptor instead of a string, so that it is translated on each render. It is also the
   * accessible name of the input, which has no visible label; the default serves both uses too.
   */
  placeholder?: MessageDescriptor;
  id?: string;
  disabled?: boolean;
  errored?: boolean;
  ref?: Ref<CompactSearchBarHandle>;
}

const Container = styled('div')({
  display: 'flex',
  flex: 1,
  minWidth: 0,
  ...compactStates,
  '& > .compactSearchBar': { ...compactBox, minHeight: 28, borderRadius: 6 },
  '& .searchIconContainer': { display: 'flex', marginLeft: 9 },
  '& .searchIcon': { ...compactIcon, opacity: 0.6 },
  '& input': compactInput,
});

export function CompactSearchBar(props: CompactSearchBarProps) {
  const { disabled, errored, placeholder = msg('Search') } = props;
  const id = useGeneratedId(props.id);
  const input = useRef<HTMLInputElement>(null);
  // Without a dependency list the handle is made anew after each render. Its methods read the ref
  // when they are called, and do nothing while no input is mounted.
  useImperativeHandle(props.ref, () => ({
    focus: () => input.current?.focus(),
    blur: () => input.current?.blur(),
  }));
  return (
    <Container className={joinClasses('container', disabled && 'disabled', errored && 'errored')}>
      <div className="compactSearchBar">
        <div className="searchIconContainer">
          <SearchIcon className="searchIcon" />
        </div>
        <input
          ref={input}
          id={id}
          type="text"
          spellCheck={false}
          disabled={disabled}
          placeholder={i18n._(placeholder)}
          aria-label={i18n._(placeholder)}
          value={props.value}
          onChange={(event) => props.onChange(event.target.value)}
          onKeyDown={(event) => {
            // The search is optional, and pressing the key without a handler is simply ignored
            // here.
            if (isValidateKey(event)) props.onRequestSearch?.();
          }}
        />
      </div>
    </Container>
  );
}
