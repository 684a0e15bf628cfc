/*
 * Turns code names into paths below the preview folder of this tab and stores the generated code
 * there. The include URL and the stored file both use getPath, so they must keep sharing it, or
 * games would ask for files that aren't there.
 */
import {
  type MakeEventsFunctionCodeWriter,
  makeCodeFileNames,
} from '@editor/extensions/EventsFunctionCodeWriter';
import {
  getBrowserSWPreviewInstancePath,
  getBrowserSWPreviewRootUrl,
} from '@editor/preview/storedPreviewFiles';
import { putBrowserSWPreviewFile } from './BrowserSWIndexedDB';

/** Stores the code of extensions with this tab's previews, where the service worker serves it. */
export const makeBrowserSWEventsFunctionCodeWriter: MakeEventsFunctionCodeWriter = ({ onWriteFile }) => {
  const getFileName = makeCodeFileNames();
  const getPath = (codeName: string) =>
    getBrowserSWPreviewInstancePath(`extensions-code/${getFileName(codeName)}`);
  const getIncludeFileFor = (codeName: string) => getBrowserSWPreviewRootUrl() + getPath(codeName);
  const writeCode = async (codeName: string, content: string): Promise<void> => {
    // The listener hears of the file before it is stored, so it has been told even if storing
    // fails.
    onWriteFile({ includeFile: getIncludeFileFor(codeName), content });
    await putBrowserSWPreviewFile(getPath(codeName), content);
  };
  return {
    getIncludeFileFor,
    writeFunctionCode: writeCode,
    writeBehaviorCode: writeCode,
    writeObjectCode: writeCode,
  };
};
