import { openFilePicker } from '@foundation/files/filePickers';
import { readJSONFile } from '@foundation/files/readJSONFile';
import { t } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { ProductConfig } from '@foundation/ProductConfig';
import { startTutorial } from './inAppTutorials';
import { checkInAppTutorialFormat, type InAppTutorial } from './model/InAppTutorial';

/** Lets the author of a lesson try it on the open project. */
export async function loadInAppTutorialFromLocalFile(): Promise<void> {
  const path = await openFilePicker({
    title: t('Open a guided lesson'),
    message: t('Choose a guided lesson (.json file)'),
    properties: ['openFile'],
    filters: [{ name: `${ProductConfig.productName} in-app tutorial`, extensions: ['json'] }],
  });
  if (!path) return;
  const errors: unknown[] = [];
  const document = await readJSONFile(path).catch((error: unknown) => void errors.push(error));
  if (errors.length === 0) errors.push(...checkInAppTutorialFormat(document));
  if (errors.length > 0) {
    showErrorBox({
      message: t("Guided lesson file doesn't respect the format. Check developer console for details."),
      rawError: errors,
      errorId: 'guided-lesson-format',
      doNotReport: true,
    });
    return;
  }
  const tutorial = document as InAppTutorial;
  if (tutorial.initialTemplateUrl)
    console.warn(
      'Starting tutorial from file. The tutorial has the field initialTemplateUrl set so make sure the project is already open in the editor.',
    );
  startTutorial(
    // Only lessons of the catalogue can block the window.
    { ...tutorial, isMiniTutorial: true, shouldRestrictUI: false },
    { projectData: tutorial.initialProjectData },
  );
}
