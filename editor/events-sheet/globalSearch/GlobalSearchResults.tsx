/*
 * Shows the groups of a finished search as a scrolling list of sheet headers, each followed by its
 * matches. Groups and matches are flattened into one array of rows, from which the virtualizer
 * picks those to render. Clicking a header closes or opens its group, and clicking a match works
 * out where the found events are now and navigates there. The search inputs are passed on with the
 * navigation and also drive the highlighting in the rows.
 */
import { useNavigation } from '@editor/workbench/useNavigation';
import { t } from '@foundation/i18n';
import { highlightSearchMatches } from '@foundation/text/textRanges';
import { styled } from '@mui/material/styles';
import { useVirtualizer } from '@tanstack/react-virtual';
import { Chip } from '@ui/chips/Chip';
import { Text } from '@ui/text/Text';
import { textEllipsisStyle } from '@ui/text/textEllipsisStyle';
import { Blocks, ChevronDown, ChevronRight, ListPlus, ListTree } from 'lucide-react';
import { useMemo, useRef, useState } from 'react';
import {
  type GlobalSearchGroup,
  type GlobalSearchInputs,
  type GlobalSearchMatch,
  locateMatches,
} from './searchInProject';

/**
 * The keys are the location types of a group, which renderGroup uses as an index. A new location
 * type needs an entry here.
 */
const icons = { layout: ListTree, 'external-events': ListPlus, extension: Blocks };
/**
 * A text of 140 characters is shown whole; one of 141 becomes its first 139 characters and three
 * dots.
 */
const maxTextLength = 140;

/**
 * Headers and matches share this button and differ by class name. The conditions cell has a fixed
 * share of 40%, so the two columns line up from row to row whatever their texts are.
 */
const RowButton = styled('button')({
  display: 'flex',
  width: '100%',
  padding: 0,
  border: 'none',
  font: 'inherit',
  fontSize: 13,
  color: 'inherit',
  textAlign: 'left',
  background: 'none',
  cursor: 'pointer',
  '&:focus-visible': { outline: '2px solid var(--theme-secondary-color)', outlineOffset: -2 },
  '&.group': { alignItems: 'center', gap: 8, padding: '12px 4px 6px', fontWeight: 600 },
  '&.match': { borderTop: '1px solid var(--theme-toolbar-separator-color)' },
  '&.match:hover': { backgroundColor: 'var(--theme-hover-background-color)' },
  '& .cell': { flex: 1, padding: '6px 10px', overflowWrap: 'anywhere' },
  '& .conditions': {
    flex: '0 0 40%',
    boxSizing: 'border-box',
    backgroundColor: 'var(--theme-hover-background-color)',
  },
  '& .other': { fontStyle: 'italic' },
  '& .found': { color: '#000', backgroundColor: '#ffd54f', borderRadius: 2 },
});

/**
 * One match can only be in one sheet, so the first case needs no look at the sheet count. The
 * singular forms are separate messages so that each can be translated as a whole.
 */
function getCountText(totalMatchCount: number, sheetCount: number): string {
  if (totalMatchCount === 1) return t('Found 1 match in 1 event sheet');
  return sheetCount === 1
    ? t('Found {totalMatchCount} matches in 1 event sheet', { totalMatchCount })
    : t('Found {totalMatchCount} matches in {0} event sheets', { totalMatchCount, 0: sheetCount });
}

export function GlobalSearchResults({
  inputs,
  groups,
}: {
  inputs: GlobalSearchInputs;
  groups: GlobalSearchGroup[];
}) {
  const { searchText, searchFilterParams } = inputs;
  const { onNavigateToEvent } = useNavigation();
  // Holds ids, not groups, because followSheets makes new group objects after edits. It keeps the
  // id from the time of the search, so a closed group stays closed when its sheet is renamed.
  const [closedIds, setClosedIds] = useState<readonly string[]>([]);
  // A row without a match is a header. Two groups with 3 and 2 matches give 7 rows; closing the
  // first leaves 4.
  const rows = useMemo(
    () =>
      groups.flatMap((group): { group: GlobalSearchGroup; match?: GlobalSearchMatch }[] => [
        { group },
        ...(closedIds.includes(group.id) ? [] : group.matches.map((match) => ({ group, match }))),
      ]),
    [groups, closedIds],
  );
  const scroller = useRef<HTMLDivElement>(null);
  const virtualizer = useVirtualizer({
    count: rows.length,
    getScrollElement: () => scroller.current,
    // Only a first guess in pixels for rows that haven't been rendered. Long texts wrap, so
    // measureElement replaces it with the real height, using data-index to tell which row it
    // measured.
    estimateSize: () => 32,
    overscan: 10,
  });

  const renderCell = (text: string, className: string) => (
    <span className={`cell ${className}`}>
      {highlightSearchMatches(
        text.length > maxTextLength ? `${text.slice(0, maxTextLength - 1)}...` : text,
        searchText,
        { matchCase: searchFilterParams.matchCase, className: 'found' },
      )}
    </span>
  );
  function renderMatch(group: GlobalSearchGroup, { event, context }: GlobalSearchMatch) {
    const navigate = () => {
      // Paths are computed on the click, not kept from the search, because edits made in between
      // can move events.
      const paths = locateMatches(group);
      // The path is empty if the clicked event is gone. The other matches of the sheet that still
      // exist are highlighted along with it.
      onNavigateToEvent(group.location, paths.get(event) ?? [], {
        highlightedEventPaths: [...paths.values()],
        searchText,
        searchFilterParams,
      });
    };
    return (
      <RowButton type="button" className="match" onClick={navigate}>
        {context.otherText ? (
          renderCell(context.otherText, 'other')
        ) : (
          <>
            {renderCell(context.conditionText, 'conditions')}
            {renderCell(context.actionText, 'actions')}
          </>
        )}
      </RowButton>
    );
  }
  function renderGroup({ id, label, location, matches }: GlobalSearchGroup) {
    // Open is the default: a group is closed only while its id is in the list, which the click
    // below adds or removes.
    const isOpen = !closedIds.includes(id);
    const [Chevron, Icon] = [isOpen ? ChevronDown : ChevronRight, icons[location.locationType]];
    return (
      <RowButton
        type="button"
        className="group"
        aria-expanded={isOpen}
        onClick={() => setClosedIds(isOpen ? [...closedIds, id] : closedIds.filter((other) => other !== id))}
      >
        <Chevron size={16} />
        <Icon size={16} />
        <span style={{ ...textEllipsisStyle, userSelect: 'text' }}>{label}</span>
        <Chip
          size="small"
          label={
            matches.length === 1
              ? t('1 match')
              : t('{totalMatches} matches', { totalMatches: matches.length })
          }
        />
      </RowButton>
    );
  }

  // The inner box gets the height of the whole list so that the scrollbar is right, while the
  // rendered rows are placed inside it by their start offset.
  return (
    <>
      <div style={{ display: 'flex', justifyContent: 'space-between', gap: 16, padding: '0 16px' }}>
        <Text noMargin style={textEllipsisStyle}>{`${t('Results for:')} "${searchText}"`}</Text>
        <Text noMargin noShrink color="secondary" role="status">
          {getCountText(
            groups.reduce((count, { matches }) => count + matches.length, 0),
            groups.length,
          )}
        </Text>
      </div>
      <div ref={scroller} style={{ flex: 1, minHeight: 0, overflowY: 'auto', padding: '0 12px 12px' }}>
        <div style={{ position: 'relative', height: virtualizer.getTotalSize() }}>
          {virtualizer.getVirtualItems().map(({ index, key, start }) => {
            // The index is below the count given to the virtualizer, which is the length of this
            // same array, so the row exists.
            const { group, match } = rows[index]!;
            return (
              <div
                key={key}
                data-index={index}
                ref={virtualizer.measureElement}
                style={{ position: 'absolute', top: start, width: '100%' }}
              >
                {match ? renderMatch(group, match) : renderGroup(group)}
              </div>
            );
          })}
        </div>
      </div>
    </>
  );
}
