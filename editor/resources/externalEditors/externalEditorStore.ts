import { delay } from '@foundation/async/delay';
import { Store } from '@foundation/Store';

/** One at a time: two could edit the same file, and the last one that saves would undo what was made in the other. */
export const externalEditorStore = new Store({ isOpen: false });

/** Resolves when none is open, and the project has what was made there. */
export async function waitForExternalEditor(): Promise<void> {
  if (!externalEditorStore.getState().isOpen) return;
  await externalEditorStore.waitFor(({ isOpen }) => !isOpen);
  // Whoever has opened it uses the result only now.
  await delay(0);
}
