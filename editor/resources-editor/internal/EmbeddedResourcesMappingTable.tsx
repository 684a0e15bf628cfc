/*
 * Lists, for one resource, the file names its content mentions next to the project resources that
 * stand for them.
 */
import type { Resource } from '@core/library';
import { getEmbeddedResourcesMapping } from '@editor/resources/resourceMetadata';
import { t } from '@foundation/i18n';
import Table from '@mui/material/Table';
import TableBody from '@mui/material/TableBody';
import TableCell from '@mui/material/TableCell';
import TableHead from '@mui/material/TableHead';
import TableRow from '@mui/material/TableRow';

/** Which resources stand for the files that a tile map, a skeleton or an atlas refers to. */
export function EmbeddedResourcesMappingTable({ resource }: { resource: Resource }) {
  // Without a mapping nothing is rendered, so the parent can place this under a resource of any
  // kind. An empty mapping still gives a table, with only its header. Values aren't trusted to be
  // strings: `{ 'a.png': 'Hero', 'b.png': 3 }` gives a row with Hero and one with the message for
  // unrecognized values.
  const mapping = getEmbeddedResourcesMapping(resource);
  if (!mapping) return null;
  return (
    <Table size="small" style={{ overflowWrap: 'anywhere' }}>
      <TableHead>
        <TableRow>
          <TableCell>{t('Embedded file name')}</TableCell>
          <TableCell>{t('Associated resource name')}</TableCell>
        </TableRow>
      </TableHead>
      <TableBody>
        {Object.entries(mapping).map(([file, name]) => (
          <TableRow key={file}>
            <TableCell>{file}</TableCell>
            <TableCell>{typeof name === 'string' ? name : t('Unrecognized value.')}</TableCell>
          </TableRow>
        ))}
      </TableBody>
    </Table>
  );
}
