/*
 * Shows the panel that searches the events of a sheet and replaces text in them. The search form
 * (tab, text, case and filters) lives in the sheet's state: fields and footer read it with
 * useSheetState and write it through changeSearchForm, while the replacement text stays local to
 * the fields. Searching runs an operation on the sheet, and the footer words its status and
 * enables its arrows from searchHighlight in the state. Requests to focus the search field arrive
 * through sheet.searchFocusRequested. Key presses that the sheet could take for edits of its
 * selection are stopped at the panel's root.
 */
import { useGetShownText } from '@editor/instructions/parameters/useGetShownText';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { type MessageDescriptor, msg, t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { IconButton } from '@ui/buttons/IconButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { ErrorBoundary } from '@ui/errors/ErrorBoundary';
import { TextField, type TextFieldHandle } from '@ui/fields/TextField';
import { CloseIcon, FilterIcon, MatchCaseIcon } from '@ui/icons/icons';
import { isCancelKey, isCommandOrCtrlHeld, isShiftEnterKey, isValidateKey } from '@ui/keyboard/keys';
import { Surface } from '@ui/layout/Surface';
import { Tabs } from '@ui/layout/Tabs';
import { ElementWithContextMenu } from '@ui/menus/ElementWithContextMenu';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import { DotBadge } from '@ui/status/DotBadge';
import { Text } from '@ui/text/Text';
import { useAutofocusAllowed } from '@ui/window/useScreenType';
import { useWindowSize } from '@ui/window/useWindowSize';
import { type KeyboardEvent, type RefObject, useEffect, useRef, useState } from 'react';
import { DownIcon, UpIcon } from '../icons';
import type { Sheet } from '../model/Sheet';
import type { SearchHighlight } from '../model/SheetState';
import { useSheet, useSheetState } from '../model/useSheet';
import {
  changeSearchForm,
  closeSearchPanel,
  goToSearchResult,
  replaceInEvents,
  searchOrGoToNextResult,
} from '../operations/search';

/** Keys that would change or copy the selected events, though the user is searching. */
function isMeantForSearch(press: KeyboardEvent): boolean {
  // Lower-cased because Shift or Caps Lock turns "a" into "A", and so that "Delete" and
  // "Backspace" match the names below.
  const key = press.key.toLowerCase();
  // With Command or Ctrl held, just these letters stay in the panel: Ctrl+C is stopped, while
  // Ctrl+Z bubbles on to the handlers above.
  if (isCommandOrCtrlHeld(press)) return ['a', 'c', 'g', 'v', 'x'].includes(key);
  // A printable key has a name of one character, such as "x" or a space. "Enter" or "ArrowDown"
  // are longer, so they pass through.
  return key.length === 1 || key === 'delete' || key === 'backspace';
}

/**
 * The key handler wraps the fields, so their own handlers have run by the time a press bubbles up
 * to it. It stops the propagation but leaves the default action alone, so typing and pasting in
 * the fields still work.
 */
export function EventsSearchPanel() {
  const sheet = useSheet();
  return (
    <ErrorBoundary
      componentTitle={t('Search panel')}
      scope="scene-events-search"
      onClose={() => closeSearchPanel(sheet)}
    >
      <div role="none" onKeyDown={(press) => isMeantForSearch(press) && press.stopPropagation()}>
        <Surface
          background="medium"
          square
          style={{ borderTop: '1px solid var(--mosaic-layout-border-color)' }}
        >
          <SearchFields />
          <SearchFooter />
        </Surface>
      </div>
    </ErrorBoundary>
  );
}

interface SearchFieldProps {
  ref: RefObject<TextFieldHandle | null>;
  hint: MessageDescriptor;
  value: string;
  onChange(text: string): void;
  /**
   * Gets the presses other than the cancel key, which SearchField handles itself by closing the
   * panel.
   */
  onKeyDown(event: KeyboardEvent): void;
}

function SearchField({ ref, hint, value, onChange, onKeyDown }: SearchFieldProps) {
  const sheet = useSheet();
  const canAutofocus = useAutofocusAllowed();
  // Empties the value through onChange, since its owner holds it. The click may have moved the
  // focus to the button, which disappears along with the text, so the field takes the focus back
  // where autofocus is allowed.
  const clear = () => {
    onChange('');
    if (canAutofocus) ref.current?.focus();
  };
  return (
    <TextField
      ref={ref}
      fullWidth
      translatableHintText={hint}
      value={value}
      onChange={(_event, text) => onChange(text)}
      onKeyDown={(event) => (isCancelKey(event) ? closeSearchPanel(sheet) : onKeyDown(event))}
      endAdornment={
        value && (
          <IconButton size="small" aria-label={t('Clear')} tabIndex={-1} onClick={clear}>
            <CloseIcon fontSize="small" />
          </IconButton>
        )
      }
    />
  );
}

function SearchFields() {
  const sheet = useSheet();
  const { tab, searchText } = useSheetState((state) => state.searchForm);
  // Unlike the search form, this is component state: it survives a change of tab, as SearchFields
  // stays mounted, but is lost when the panel is closed and unmounted.
  const [replaceText, setReplaceText] = useState('');
  const searchField = useRef<TextFieldHandle>(null);
  const replaceField = useRef<TextFieldHandle>(null);
  const canAutofocus = useAutofocusAllowed();
  const { isMobile } = useWindowSize();
  // Selects the whole text, so that typing at once starts a new search.
  const focus = useStableCallback(() => searchField.current?.focus({ selectAll: true }));
  // Focusing unasked depends on whether autofocus is allowed; an explicit request calls focus
  // directly and skips that check.
  const autofocus = useStableCallback(() => canAutofocus && focus());
  // Focuses the field when the panel appears and again after a change of tab. The returned
  // function ends the subscription, so a panel that is gone or shows another sheet no longer
  // answers requests. Both callbacks are stable and need no place among the dependencies.
  useEffect(() => {
    autofocus();
    return sheet.searchFocusRequested.subscribe(focus);
  }, [sheet, canAutofocus, tab]);

  const canReplace = tab === 'search-and-replace';
  const getShownText = useGetShownText();
  // Shared by the button and the validate key, so pressing either again with the same form can
  // step on to the next result.
  const search = () => searchOrGoToNextResult(sheet, getShownText);
  const replace = () => replaceInEvents(sheet, replaceText);
  return (
    <>
      {/* A click on the tab that is shown focuses the field, too. */}
      <div role="none" onClick={autofocus}>
        <Tabs
          value={tab}
          onChange={(value) => changeSearchForm(sheet, { tab: value })}
          variant={isMobile ? 'scrollable' : undefined}
          options={[
            { value: 'search-and-replace', label: t('Search and replace in parameters') },
            { value: 'search-in-event-sentences', label: t('Search in event sentences') },
          ]}
        />
      </div>
      <div
        style={{ display: 'grid', gridTemplateColumns: '1fr auto', alignItems: 'center', gap: 8, margin: 8 }}
      >
        <SearchField
          ref={searchField}
          hint={canReplace ? msg('Text to search in parameters') : msg('Text to search in event sentences')}
          value={searchText}
          onChange={(text) => changeSearchForm(sheet, { searchText: text })}
          onKeyDown={(event) => {
            // The validate key searches or goes forward, and Shift+Enter goes one result back,
            // like the arrow in the footer.
            if (isValidateKey(event)) search();
            else if (isShiftEnterKey(event)) goToSearchResult(sheet, -1);
          }}
        />
        <RaisedButton primary label={t('Search')} disabled={!searchText} onClick={search} />
        {canReplace && (
          <>
            <SearchField
              ref={replaceField}
              hint={msg('Text to replace in parameters')}
              value={replaceText}
              onChange={setReplaceText}
              onKeyDown={(event) => isValidateKey(event) && replace()}
            />
            <FlatButton label={t('Replace')} disabled={!searchText} onClick={replace} />
          </>
        )}
      </div>
    </>
  );
}

/**
 * Built from sheet.state at the moment the menu asks for its template, so the check marks need no
 * subscription.
 */
const buildFiltersMenu = (sheet: Sheet): MenuItemTemplate[] =>
  (
    [
      ['searchInConditions', t('Conditions')],
      ['searchInActions', t('Actions')],
      ['searchInEventStrings', t('Texts')],
      ['searchInInstructionNames', t('Internal instruction names')],
    ] as const
  ).map(([filter, label]) => {
    // The click handler flips the value read here. The computed key below limits the change to
    // that one filter: if searchInActions was true, the form receives { searchInActions: false }.
    const checked = sheet.state.searchForm[filter];
    return { type: 'checkbox', label, checked, click: () => changeSearchForm(sheet, { [filter]: !checked }) };
  });

/**
 * The offset counts from zero and the text from one: offset 0 among 5 results reads "Showing 1 of
 * 5". With a null offset, no result is focused yet and the text is "5 results".
 */
function describeResults({ results, focusOffset }: SearchHighlight): string {
  const resultsCount = results.length;
  if (resultsCount === 0) return t('No results');
  if (focusOffset === null) return t('{resultsCount} results', { resultsCount });
  return t('Showing {0} of {resultsCount}', { 0: focusOffset + 1, resultsCount });
}

function SearchFooter() {
  const sheet = useSheet();
  const form = useSheetState((state) => state.searchForm);
  const highlight = useSheetState((state) => state.searchHighlight);
  // True both before a search, when there is no highlight, and after one that found nothing. The
  // status text tells these apart: it is blank in the first case and "No results" in the second.
  const hasNoResults = !highlight?.results.length;
  return (
    <div style={{ display: 'flex', alignItems: 'center', gap: 4, margin: 8 }}>
      <IconButton
        size="small"
        tooltip={msg('Match case')}
        selected={form.matchCase}
        onClick={() => changeSearchForm(sheet, { matchCase: !form.matchCase })}
      >
        <MatchCaseIcon fontSize="small" />
      </IconButton>
      <ElementWithContextMenu
        buildMenuTemplate={() => buildFiltersMenu(sheet)}
        element={
          <IconButton size="small" tooltip={msg('Search filters')}>
            <DotBadge
              color="error"
              invisible={form.searchInConditions || form.searchInActions || form.searchInEventStrings}
            >
              <FilterIcon fontSize="small" />
            </DotBadge>
          </IconButton>
        }
      />
      <div role="status" style={{ marginLeft: 'auto', marginRight: 4 }}>
        <Text noMargin>{highlight && describeResults(highlight)}</Text>
      </div>
      <IconButton
        size="small"
        tooltip={msg('Previous result')}
        disabled={hasNoResults}
        onClick={() => goToSearchResult(sheet, -1)}
      >
        <UpIcon fontSize="small" />
      </IconButton>
      <IconButton
        size="small"
        tooltip={msg('Next result')}
        disabled={hasNoResults}
        onClick={() => goToSearchResult(sheet, 1)}
      >
        <DownIcon fontSize="small" />
      </IconButton>
      <FlatButton label={t('Close')} onClick={() => closeSearchPanel(sheet)} />
    </div>
  );
}
