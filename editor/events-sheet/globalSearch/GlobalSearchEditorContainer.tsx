/*
 * Searches the event sheets of a whole project for a text and shows what was found under a bar
 * with the query and its filters. Typing and toggling filters change only the state of that bar; a
 * search runs on request and stores its results together with the inputs that produced them. After
 * project edits the stored groups go through followSheets again, so the list keeps up with renamed
 * and deleted sheets without a new search.
 */
import type { Project } from '@core/library';
import { useGetShownText } from '@editor/instructions/parameters/useGetShownText';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import type { EditorContainerProps } from '@editor/workbench/EditorContainerProps';
import { useNavigation } from '@editor/workbench/useNavigation';
import { msg, t } from '@foundation/i18n';
import { IconButton } from '@ui/buttons/IconButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { MatchCaseIcon, SearchIcon } from '@ui/icons/icons';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { ElementWithContextMenu } from '@ui/menus/ElementWithContextMenu';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import { SearchBar, type SearchBarHandle } from '@ui/search/SearchBar';
import { DotBadge } from '@ui/status/DotBadge';
import { EmptyStatePlaceholder } from '@ui/status/EmptyStatePlaceholder';
import { Text } from '@ui/text/Text';
import { ListFilter } from 'lucide-react';
import { type ReactNode, type Ref, useEffect, useImperativeHandle, useMemo, useRef, useState } from 'react';
import { GlobalSearchResults } from './GlobalSearchResults';
import {
  defaultSearchFilterParams,
  followSheets,
  type GlobalSearchFilterParams,
  type GlobalSearchGroup,
  type GlobalSearchInputs,
  searchInProjectEvents,
} from './searchInProject';

const FiltersIcon = outlineIcon(ListFilter);

export function GlobalSearchEditorContainer({ ref, project }: EditorContainerProps) {
  // The container owns this ref and the child attaches it to the search bar, so focusInitialField
  // can reach the field. While there is no project the bar isn't rendered, and the optional call
  // then does nothing.
  const field = useRef<SearchBarHandle>(null);
  const { clearGlobalSearchHighlights } = useNavigation();
  useImperativeHandle(ref, () => ({ focusInitialField: () => field.current?.focus() }));
  // The effect does nothing on mount. It returns the function as its cleanup, so the highlights
  // left in sheets are cleared when this editor unmounts.
  useEffect(() => clearGlobalSearchHighlights, [clearGlobalSearchHighlights]);
  return project && <GlobalEventsSearchEditor project={project} field={field} />;
}

const Centered = ({ children }: { children: ReactNode }) => (
  <div style={{ margin: 'auto', padding: 16, textAlign: 'center' }}>{children}</div>
);

function GlobalEventsSearchEditor({ project, field }: { project: Project; field: Ref<SearchBarHandle> }) {
  const [text, setText] = useState('');
  // The dot on the filter button depends on three of these: it shows when conditions, actions and
  // texts are all off, whatever the other filters are.
  const [filters, setFilters] = useState(defaultSearchFilterParams);
  const getShownText = useGetShownText();
  // Null until the first search. Inputs and groups are replaced together, so the heading and the
  // highlighting stay with the query that was run, even when the user has typed something else
  // since.
  const [done, setDone] = useState<{
    inputs: GlobalSearchInputs;
    groups: GlobalSearchGroup[];
    count: number;
  } | null>(null);

  // The revision isn't read by the memo below. It is a dependency because edits change the project
  // in place, and the unchanged reference alone would not make the memo run again.
  const revision = useEditRevision(['projectItems', 'extensions'], { canWait: true });
  const groups = useMemo(() => followSheets(project, done?.groups ?? []), [project, done, revision]);

  // Takes the text as an argument because the search bar hands over its own value on request,
  // while the button passes the current state. The filters are those of the current render.
  function search(searchText: string) {
    const inputs = { searchText, searchFilterParams: filters };
    // The count serves as the key of the results: 1 for the first search, 2 for the next. A new
    // key remounts them, so closed groups and the scroll position of an earlier search are not
    // carried over.
    setDone({
      inputs,
      groups: searchInProjectEvents(project, inputs, getShownText),
      count: (done?.count ?? 0) + 1,
    });
  }
  // Makes a new object instead of changing the old one, which the last search may still hold as
  // its inputs. A toggled filter therefore takes effect at the next search.
  const toggle = (name: keyof GlobalSearchFilterParams) => setFilters({ ...filters, [name]: !filters[name] });
  const checkbox = (label: string, name: keyof GlobalSearchFilterParams): MenuItemTemplate => ({
    type: 'checkbox',
    label,
    checked: filters[name],
    click: () => toggle(name),
  });

  // The body has three states: a hint before the first search, a message when no group is left,
  // and the results. The message also appears when every sheet with a match has been deleted since
  // the search.
  return (
    <div
      style={{
        display: 'flex',
        flexDirection: 'column',
        flex: 1,
        minHeight: 0,
        width: '100%',
        maxWidth: 1100,
        margin: '0 auto',
      }}
    >
      <div style={{ display: 'flex', alignItems: 'center', gap: 8, padding: 12 }}>
        <div style={{ flex: 1, minWidth: 0 }}>
          <SearchBar
            ref={field}
            value={text}
            onChange={setText}
            onRequestSearch={search}
            placeholder={msg('Search in all event sheets...')}
            autoFocus="desktop"
            noDebounce
          />
        </div>
        <IconButton
          size="small"
          tooltip={msg('Match case')}
          selected={filters.matchCase}
          onClick={() => toggle('matchCase')}
        >
          <MatchCaseIcon />
        </IconButton>
        <ElementWithContextMenu
          element={
            <IconButton size="small" tooltip={msg('Search filters')}>
              <DotBadge
                color="error"
                invisible={
                  filters.searchInConditions || filters.searchInActions || filters.searchInEventStrings
                }
              >
                <FiltersIcon />
              </DotBadge>
            </IconButton>
          }
          buildMenuTemplate={() => [
            checkbox(t('Conditions'), 'searchInConditions'),
            checkbox(t('Actions'), 'searchInActions'),
            checkbox(t('Texts'), 'searchInEventStrings'),
            checkbox(t('Event sentences'), 'searchInEventSentences'),
            checkbox(t('Internal instruction names'), 'searchInInstructionNames'),
            { type: 'separator' },
            checkbox(t('Include store extensions'), 'includeStoreExtensions'),
          ]}
        />
        <RaisedButton primary label={t('Search')} disabled={!text.trim()} onClick={() => search(text)} />
      </div>
      {!done ? (
        <Centered>
          <SearchIcon fontSize="large" />
          <Text color="secondary">
            {t('Enter a query and press Search to find matches across all event sheets in your project.')}
          </Text>
        </Centered>
      ) : groups.length === 0 ? (
        <Centered>
          <EmptyStatePlaceholder
            title={t('No matches found for "{0}".', { 0: done.inputs.searchText })}
            description={t('Try different search terms or check your search options.')}
            actionLabel={t('Clear search')}
            actionIcon={<SearchIcon fontSize="small" />}
            onAction={() => setText('')}
          />
        </Centered>
      ) : (
        <GlobalSearchResults key={done.count} inputs={done.inputs} groups={groups} />
      )}
    </div>
  );
}
