/** Extensions and asset packs, through the browser's file picker and downloads. */
import type {
  ChosenFile,
  EventsFunctionsExtensionOpener,
  EventsFunctionsExtensionWriter,
} from '@editor/extensions/extensionFiles';
import { withTrailingNewline } from '@editor/project/serialization/serialization';
import { pickFiles } from '@foundation/browser/pickFiles';
import { openBlobDownloadUrl } from '@foundation/files/blobs';

/** Only the desktop has paths. */
const toFile = (file: ChosenFile): File => {
  // The type also allows a path, which a page has no means to read, so a string is refused here
  // instead of failing later.
  if (typeof file === 'string') throw new Error('Not supported');
  return file;
};

export const BrowserEventsFunctionsExtensionWriter: EventsFunctionsExtensionWriter = {
  // No dialog is opened: the result is just the name for the download, "Extension.json" when the
  // extension has no name.
  chooseEventsFunctionExtensionFile: async (extensionName) => `${extensionName || 'Extension'}.json`,
  async writeSerializedObject(content, fileName) {
    const text = withTrailingNewline(JSON.stringify(content, null, 2));
    // The URL keeps the blob in memory until it is revoked, which is why the timer below is
    // needed.
    const url = URL.createObjectURL(new Blob([text], { type: 'application/json' }));
    openBlobDownloadUrl(url, fileName);
    // Some browsers only start the download later.
    setTimeout(() => URL.revokeObjectURL(url), 60_000);
  },
};

export const BrowserEventsFunctionsExtensionOpener: EventsFunctionsExtensionOpener = {
  chooseEventsFunctionExtensionFile: () => pickFiles({ accept: 'application/json,.json', multiple: true }),
  // Text that isn't valid JSON rejects the promise, and the caller has to handle it.
  readEventsFunctionExtensionFile: async (file) => JSON.parse(await toFile(file).text()),
  // An empty selection gives null, where the extension picker above gives an empty array.
  chooseAssetPackFile: async () =>
    (await pickFiles({ accept: 'application/vno,.vno', multiple: false }))[0] ?? null,
  readAssetPackFile: async (file) => toFile(file),
};
