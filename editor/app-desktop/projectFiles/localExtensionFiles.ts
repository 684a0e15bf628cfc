/** Extensions and asset packs in files of their own. */
import type {
  ChosenFile,
  EventsFunctionsExtensionOpener,
  EventsFunctionsExtensionWriter,
} from '@editor/extensions/extensionFiles';
import { withTrailingNewline } from '@editor/project/serialization/serialization';
import { readJSONFile } from '@foundation/files/readJSONFile';
import { t } from '@foundation/i18n';
import { optionalRequire } from '@foundation/optionalRequire';
import { ProductConfig } from '@foundation/ProductConfig';

const { productName } = ProductConfig;
const extensionFilters = [{ name: `${productName} "events based" extension`, extensions: ['json'] }];

/** Only a browser gives the file itself. */
const toPath = (file: ChosenFile): string => {
  if (typeof file !== 'string') throw new Error('Not supported');
  return file;
};

export const LocalEventsFunctionsExtensionWriter: EventsFunctionsExtensionWriter = {
  async chooseEventsFunctionExtensionFile(extensionName) {
    const dialog = optionalRequire('dialog');
    if (!dialog) throw new Error('Not supported');
    return dialog.promises.showSaveDialog({
      title: t('Export an extension of the project'),
      filters: extensionFilters,
      defaultPath: `${extensionName || 'Extension'}.json`,
    });
  },
  async writeSerializedObject(content, path) {
    const fs = optionalRequire('fs')?.promises;
    if (!fs) throw new Error('Filesystem is not supported.');
    try {
      await fs.makeFolder(optionalRequire('path')!.dirname(path));
      await fs.write(path, withTrailingNewline(JSON.stringify(content, null, 2)));
    } catch (error) {
      console.error('Unable to write the events function extension:', error);
      throw error;
    }
  },
};

export const LocalEventsFunctionsExtensionOpener: EventsFunctionsExtensionOpener = {
  chooseEventsFunctionExtensionFile: async () =>
    (await optionalRequire('dialog')?.promises.showOpenDialog({
      title: t('Import extensions into the project'),
      message: t('Choose extension files to import (.json file)'),
      filters: extensionFilters,
      properties: ['openFile', 'multiSelections'],
    })) ?? [],
  readEventsFunctionExtensionFile: async (file) => (await readJSONFile(toPath(file))) as object,
  chooseAssetPackFile: async () => {
    const [path = null] =
      (await optionalRequire('dialog')?.promises.showOpenDialog({
        title: t('Import an asset pack'),
        message: t('Choose an asset pack files to import (.vno file)'),
        filters: [{ name: `${productName} asset pack`, extensions: ['vno'] }],
        properties: ['openFile'],
      })) ?? [];
    return path;
  },
  readAssetPackFile: async (file) => {
    const bytes = await optionalRequire('fs')!.promises.readBytes(toPath(file));
    return new Blob([bytes as Uint8Array<ArrayBuffer>]);
  },
};
