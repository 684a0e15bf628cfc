/**
 * What may come back into the project: undo steps, copied items, and what dialogs have for Apply and Cancel.
 * Refactorings know only the project. While one runs, all this is therefore a part of it, and follows like the rest.
 */
import type { Instruction, InstructionsList } from '@core/library';
import { getUndoableContainer } from '../EditTarget';
import { lendFormerItem } from '../formerItems';
import { openDrafts } from './drafts';
import { getAllCompanions, getSteps } from './openHistories';
import { lendItems } from './snapshots';

/** The copies that dialogs edit, and the lists that they are for, with what they replace there. */
const editedInstructions = new Map<Instruction, { list: InstructionsList; original?: Instruction }>();

/** Until the returned function is called, refactorings rewrite the copy as if it were in the list. */
export function refactorWithList(
  copy: Instruction,
  list: InstructionsList,
  original?: Instruction,
): () => void {
  editedInstructions.set(copy, { list, original });
  return () => void editedInstructions.delete(copy);
}

/** Adds things to the project one by one, and yields the function that takes each out again. */
type Additions = Generator<() => void>;

function* addEditedInstructions(replacesOriginals: boolean): Additions {
  for (const [copy, { list, original }] of editedInstructions) {
    if (!list.isAlive) continue;
    const { instructions } = list;
    const others = replacesOriginals ? instructions.filter((each) => each !== original) : instructions;
    list.instructions = [...others, copy];
    yield () => {
      list.instructions = instructions;
    };
  }
}

function* addFormerItems(): Additions {
  const ofDialogs = [...openDrafts].flatMap((draft) => draft.getFormerItems?.() ?? []);
  const ofSteps = getAllCompanions().flatMap((companion) => companion.getFormerItems?.() ?? []);
  for (const item of [...ofDialogs, ...ofSteps]) yield lendFormerItem(item);
}

function* addSteps(names: readonly string[]): Additions {
  for (const { target, snapshots } of getSteps())
    yield lendItems(getUndoableContainer(target), snapshots, names, target.place.project);
}

function runWith<Result>(run: () => Result, ...added: Additions[]): Result {
  const ends: (() => void)[] = [];
  try {
    for (const additions of added) for (const end of additions) ends.push(end);
    return run();
  } finally {
    // Each gives its list back as it found it, and a list can have several additions.
    for (const end of ends.toReversed()) end();
  }
}

/** Runs a refactoring of what events and instances call by these names. */
export const refactorWithSteps = (names: readonly string[], refactor: () => void): void =>
  runWith(refactor, addSteps(names), addEditedInstructions(false), addFormerItems());

/**
 * The same without undo steps, for what doesn't concern them: they go on naming an object that is removed, and bring back no
 * resource.
 */
export const withEditedAndFormerContent = <Result>(run: () => Result): Result =>
  runWith(run, addEditedInstructions(false), addFormerItems());

/** Reads the project as it will be once the instructions that are being edited are applied. */
export const readWithEditedInstructions = <Result>(read: () => Result): Result =>
  runWith(read, addEditedInstructions(true));
