import type { JsonRecord } from '@core/serialization/json';
import { Clipboard } from '@foundation/Clipboard';
import type { EditTarget } from './EditTarget';
import type { Item } from './internal/itemAccess';
import { followCopiedItems } from './internal/openHistories';
import { getRecords, holdItems } from './internal/snapshots';

/**
 * Copies events or instances to the clipboard. When this page pastes them, what they refer to has the name that it has by
 * then. The target names the list in which they mean what they do.
 */
export function copyItems(
  clipboardKind: string,
  target: EditTarget<'events' | 'instances'>,
  items: readonly Item[],
  makeContent: (records: JsonRecord[]) => unknown,
): void {
  const snapshot = holdItems(target.kind === 'events' ? target.events : target.instances, items);
  const getContent = () => makeContent(getRecords(snapshot));
  Clipboard.set(clipboardKind, getContent(), getContent);
  followCopiedItems({ target, snapshot });
}
