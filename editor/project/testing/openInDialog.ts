import { onTestFinished } from 'vitest';
import { openDrafts } from '../edits/internal/drafts';

/** As if a dialog had the object open, which could still take its edits back. */
export function openInDialog(subject: object, changesCount = 0): void {
  const draft = { subjects: new Set([subject]), changesCount, onEdit() {}, onEditElsewhere() {} };
  openDrafts.add(draft);
  onTestFinished(() => void openDrafts.delete(draft));
}
