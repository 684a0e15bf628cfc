import { styled } from '@mui/material/styles';
import { createElement, type ReactNode } from 'react';

const Root = styled('table')({
  width: '100%',
  borderCollapse: 'collapse',
  tableLayout: 'fixed',
  fontSize: 13,
  '& th, & td': {
    padding: '6px 10px',
    textAlign: 'left',
    verticalAlign: 'top',
    overflowWrap: 'anywhere',
    borderBottom: '1px solid var(--theme-toolbar-separator-color)',
  },
  '& td': { userSelect: 'text' },
  '& th': { color: 'var(--theme-text-secondary-color)' },
});

/** A table of a few plain rows. */
export const Table = ({
  columns,
  columnWidths = [],
  rows,
}: {
  columns?: string[];
  /** Columns without one share the rest. */
  columnWidths?: readonly string[];
  rows: ReactNode[][];
}) => (
  <Root>
    <colgroup>{columnWidths.map((width, key) => createElement('col', { key, style: { width } }))}</colgroup>
    {columns && (
      <thead>
        <tr>
          {columns.map((column) => (
            <th key={column}>{column}</th>
          ))}
        </tr>
      </thead>
    )}
    <tbody>
      {rows.map((cells, row) =>
        // When a row is deleted, all are made anew: the rest of a double click deletes no other one.
        createElement(
          'tr',
          { key: `${rows.length} ${row}` },
          ...cells.map((cell) => createElement('td', null, cell)),
        ),
      )}
    </tbody>
  </Root>
);
