import { msg } from '@foundation/i18n';
import { optionalRequire } from '@foundation/optionalRequire';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { commitTyping } from '@ui/keyboard/commitTyping';
import { isDialogOpen } from '@ui/window/pageElements';
import { useEffect } from 'react';
import { popOuts } from '../navigation/popOuts';
import { hasChangesToLose, takeConsentToLeave } from '../project/closeProject';
import { saveProject, waitForSave } from '../project/saveProject';
import type { Frame } from '../state/Frame';

const findPopOutWithDialog = (): Window | undefined =>
  [...popOuts.values()].find(({ window }) => isDialogOpen(window.document))?.window;

async function saveAndClose(frame: Frame): Promise<void> {
  const { isSavingProject, isSavingCopy, currentFileMetadata } = frame.store.getState();
  // One that is running may miss the latest changes.
  await waitForSave(frame);
  // Each save brings other metadata.
  const hasSaveFailed = isSavingProject && frame.store.getState().currentFileMetadata === currentFileMetadata;
  const hasChanges = hasChangesToLose(frame);
  // Otherwise the save has told why it failed, or the user has canceled it. What was changed meanwhile is asked about again.
  if (hasChanges && !(await saveProject(frame))) return;
  // The user has to see that it failed. A second save makes up for it, unless that was one to another place.
  if (hasSaveFailed && (isSavingCopy || !hasChanges)) return;
  const popOut = findPopOutWithDialog();
  if (!popOut) return EditorWindow.close();
  popOut.focus();
  frame.store.update({ snackMessage: { message: msg('Close the open dialog before closing the editor.') } });
}

/**
 * When the user closes the last window of the desktop, its browser ends without waiting for its storage process. While the
 * computer is busy, that may not even have got what the page has stored. The first access to a storage waits for it, and
 * nothing else uses this one.
 */
const waitForStorage = (): void => void sessionStorage.getItem('');

/** Makes the browser ask before closing a window with unsaved changes or during a save. Pop-outs would close with it. */
export function useWindowCloseGuard(frame: Frame): void {
  useEffect(() => {
    const askAboutChanges = (event: BeforeUnloadEvent) => {
      commitTyping();
      if (takeConsentToLeave(frame)) return;
      // The project can be without changes while a copy of it is saved.
      const { isSavingProject } = frame.store.getState();
      if (isSavingProject || hasChangesToLose(frame) || findPopOutWithDialog()) event.preventDefault();
      else waitForStorage();
    };
    window.addEventListener('beforeunload', askAboutChanges);
    const stop = optionalRequire('channels')?.on('save-and-close', () => void saveAndClose(frame));
    return () => {
      window.removeEventListener('beforeunload', askAboutChanges);
      stop?.();
    };
  }, [frame]);
}
