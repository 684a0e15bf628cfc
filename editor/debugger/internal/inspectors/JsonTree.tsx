/*
 * Renders nested data as foldable rows with editable values. Entries and Branch call each other
 * down the data: Entries makes a Branch of each object and a Leaf of any other value, and splits
 * long key lists into groups. The path grows by one key per object level, so a Leaf can report
 * where its value belongs. The tree never changes the data itself; it hands edits to onEdit and
 * shows whatever data it is given next.
 */
import { t } from '@foundation/i18n';
import { styled } from '@mui/material/styles';
import { isCancelKey, isValidateKey } from '@ui/keyboard/keys';
import { useState } from 'react';
import { FoldToggle } from '../FoldToggle';
import { monospaceFonts } from '../styles';
import { isObject, type Path } from './dump';

export interface JsonEdit {
  /** From the root to the parent of the edited entry. */
  path: Path;
  /**
   * For an entry of an array this is the index as text, such as "0".
   */
  key: string;
  value: unknown;
}

interface JsonTreeProps {
  data: unknown;
  /** How many levels below the root are open at first; all by default. */
  openDepth?: number;
  /** Returns whether the edit is accepted. Without it, the tree is read-only. */
  onEdit?(edit: JsonEdit): boolean;
}

const Root = styled('div')({
  font: `12px/22px ${monospaceFonts}`,
  '& .row': { display: 'flex', alignItems: 'center', gap: 4 },
  '& .key': { flexShrink: 0 },
  '& .note': { color: 'var(--theme-text-secondary-color)' },
  '& .refusal': { color: 'var(--theme-message-error-color)' },
  '& .children': {
    marginLeft: 6,
    paddingLeft: 8,
    borderLeft: '1px solid var(--theme-toolbar-separator-color)',
  },
  '& .value': {
    minWidth: 0,
    padding: '0 4px',
    border: '1px solid transparent',
    borderRadius: 3,
    background: 'none',
    font: 'inherit',
    color: 'var(--theme-link-color)',
  },
  '& .value.string': { color: 'var(--theme-message-valid-color)' },
  '& input.value': {
    width: 280,
    height: 20,
    outline: 'none',
    textOverflow: 'ellipsis',
    '&:hover:not(:read-only)': { borderColor: 'var(--theme-text-field-hover-border-color)' },
    '&:focus:not(:read-only)': {
      borderColor: 'var(--theme-text-field-active-border-color)',
      backgroundColor: 'var(--theme-text-field-default-background-color)',
    },
  },
});

/** Long lists are split into closed groups, so that the size of the data doesn't matter. */
const groupSize = 50;

/** Strings stay strings; other values are read as JSON where possible. */
function parseEnteredText(text: string, current: unknown): unknown {
  // Typing 12 over a string gives the string "12", while typing it over the number 5 gives the
  // number 12.
  if (typeof current === 'string') return text;
  try {
    return JSON.parse(text);
  } catch {
    // Text that isn't JSON is passed on unchanged, and onEdit decides whether to refuse it.
    return text;
  }
}

function Leaf({
  name,
  value,
  onChange,
}: {
  name: string;
  value: unknown;
  onChange?(value: unknown): boolean;
}) {
  // Null means that nothing is being typed and the field follows the data. An empty string is a
  // draft like any other.
  const [draft, setDraft] = useState<string | null>(null);
  const [isRefused, setRefused] = useState(false);
  // Null and undefined both show as "null".
  const text = String(value ?? null);
  const commit = () => {
    // A draft equal to the shown text isn't sent, so just passing through a field causes no edit.
    if (draft !== null && draft !== text) setRefused(!onChange?.(parseEnteredText(draft, value)));
    // Also keeps an edit from being sent twice: when the field loses focus after Enter, the draft
    // is already null.
    setDraft(null);
  };
  return (
    <div className="row">
      <FoldToggle name={name} />
      <span className="key">{name}:</span>
      {typeof value === 'boolean' ? (
        <label className="row value">
          <input
            type="checkbox"
            aria-label={name}
            checked={value}
            disabled={!onChange}
            onChange={() => onChange?.(!value)}
          />
          {text}
        </label>
      ) : (
        <input
          className={`value ${typeof value}`}
          aria-label={name}
          aria-invalid={isRefused}
          readOnly={!onChange}
          spellCheck={false}
          placeholder='""'
          value={draft ?? text}
          onChange={({ target }) => {
            setDraft(target.value);
            // Until this next change, the refusal stays visible beside the old value that the
            // field has gone back to.
            setRefused(false);
          }}
          onBlur={commit}
          onKeyDown={(event) => {
            if (isValidateKey(event)) commit();
            else if (isCancelKey(event)) setDraft(null);
          }}
        />
      )}
      {isRefused && (
        <span role="alert" className="refusal">
          {t('Invalid value')}
        </span>
      )}
    </div>
  );
}

interface EntriesProps extends Omit<JsonTreeProps, 'data'> {
  parent: Record<string, unknown>;
  keys: string[];
  path: Path;
}

/**
 * Entries is mounted only while the branch is open, so closed data costs no rendering. Closing a
 * branch therefore also discards the folding and refusals below it.
 */
function Branch({
  name,
  isInitiallyOpen,
  ...props
}: EntriesProps & { name: string; isInitiallyOpen: boolean }) {
  // Read on mount only; a later change of openDepth doesn't fold or unfold branches that already
  // exist.
  const [isOpen, setOpen] = useState(isInitiallyOpen);
  const count = props.keys.length;
  return (
    <div role="group" aria-label={name}>
      <div className="row">
        <FoldToggle name={name} isOpen={isOpen} onToggle={count > 0 ? () => setOpen(!isOpen) : undefined} />
        <span className="key">{name}</span>
        {(!isOpen || count === 0) && (
          <span className="note">{t('{count, plural, one {# item} other {# items}}', { count })}</span>
        )}
      </div>
      {isOpen && (
        <div className="children">
          <Entries {...props} />
        </div>
      )}
    </div>
  );
}

function Entries(props: EntriesProps) {
  const { parent, keys, path, openDepth = Number.POSITIVE_INFINITY, onEdit } = props;
  if (keys.length > groupSize) {
    let size = groupSize;
    // Enlarges the groups until 50 of them are enough. 120 keys give groups of 50, 50 and 20; 3000
    // keys give groups of 2500 and 500, which are split again by their own Entries once opened.
    while (keys.length > size * groupSize) size *= groupSize;
    return Array.from({ length: Math.ceil(keys.length / size) }, (_, index) => {
      // A group passes on the same parent and path, so an edit inside it is reported as if there
      // were no groups.
      const group = keys.slice(index * size, (index + 1) * size);
      return (
        <Branch
          key={group[0]}
          {...props}
          keys={group}
          name={`${group[0]} … ${group.at(-1)}`}
          isInitiallyOpen={false}
        />
      );
    });
  }
  return keys.map((key) => {
    const value = parent[key];
    const name = key || '""';
    // Arrays count as objects here, with their indexes as keys.
    return isObject(value) ? (
      <Branch
        key={key}
        {...props}
        name={name}
        parent={value}
        keys={Object.keys(value)}
        path={[...path, key]}
        isInitiallyOpen={path.length < openDepth}
      />
    ) : (
      <Leaf
        key={key}
        name={name}
        value={value}
        onChange={onEdit && ((newValue) => onEdit({ path, key, value: newValue }))}
      />
    );
  });
}

/** Shows plain data as a tree whose values can be edited. An edit only shows once the data has changed. */
export function JsonTree({ data, ...props }: JsonTreeProps) {
  // Data that isn't an object, such as undefined for a missing part of a dump, ends up as "None".
  const parent = isObject(data) ? data : {};
  const keys = Object.keys(parent);
  return (
    <Root className="notranslate">
      {keys.length > 0 ? (
        <Entries {...props} parent={parent} keys={keys} path={[]} />
      ) : (
        <span className="note">{t('None')}</span>
      )}
    </Root>
  );
}
