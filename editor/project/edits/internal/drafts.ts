import type { EditTarget } from '../EditTarget';
import type { FormerItem } from '../formerItems';

/** What an open dialog may still take back. Edits of it aren't final until the dialog is applied. */
export interface Draft {
  readonly subjects: ReadonlySet<object>;
  /** What Apply will change, too. Nothing edits it before. */
  getFollowers?(): readonly object[];
  readonly changesCount: number;
  onEdit(target: EditTarget): void;
  /** For all other edits. Cancel must not take back what agents did before the user changed anything. */
  onEditElsewhere(isByTool: boolean): void;
  /** What Cancel will restore. */
  getFormerItems?(): readonly FormerItem[];
}

/** In the order in which the dialogs were opened. */
export const openDrafts = new Set<Draft>();

export const findDraft = (subject: object | undefined): Draft | undefined =>
  subject && [...openDrafts].findLast((draft) => draft.subjects.has(subject));
