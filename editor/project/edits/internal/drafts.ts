import type { EditTarget } from '../EditTarget';

/** What an open dialog may still take back. Edits of it aren't final until the dialog is applied. */
export interface Draft {
  readonly subjects: ReadonlySet<object>;
  /** What Apply will change, too. Nothing edits it before. */
  getFollowers?(): readonly object[];
  readonly changesCount: number;
  onEdit(target: EditTarget): void;
  /** For all other edits. Cancel must not take back what agents did before the user changed anything. */
  onEditElsewhere(isByTool: boolean): void;
  /** Lets a refactoring rewrite what Cancel will restore. Returns the functions that end this. */
  lendOriginals?(): (() => void)[];
}

/** In the order in which the dialogs were opened. */
export const openDrafts = new Set<Draft>();

export const findDraft = (subject: object | undefined): Draft | undefined =>
  subject && [...openDrafts].findLast((draft) => draft.subjects.has(subject));
