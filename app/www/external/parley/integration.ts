/*
 * Connects the dialogue editor to the integration page. Opening loads the text of the first
 * resource, and saving returns the editor's data as one JSON file. The result of opening tells the
 * page whether an existing dialogue was loaded.
 */
import type { ParleyController } from '../../../../externalEditors/parley/main';
import { readAsDataUrl, readDataUrl } from '../../../../externalEditors/shared/dataUrls';
import type { ExternalEditorInput } from '../../../channels';
import { runIntegrationPage } from '../utils/integrationPage';

async function openResource(
  editor: ParleyController,
  resource: ExternalEditorInput['resources'][number] | undefined,
): Promise<boolean> {
  if (!resource?.name || !resource.dataUrl) return false;
  try {
    // Reading and parsing share the try block: a damaged file is logged and counts as not
    // existing, so the editor still opens.
    editor.loadData(await (await readDataUrl(resource.dataUrl)).text());
    return true;
  } catch (error) {
    console.error('Error while loading the resource - ignoring it.', error);
    return false;
  }
}

void runIntegrationPage<ParleyController>({
  key: 'parley',
  open: async (editor, { resources: [resource] }, saveAndClose) => {
    const isExisting = await openResource(editor, resource);
    // Added after loading, so it can't save a dialogue that isn't there yet.
    editor.addToolbarButton({ label: 'Apply', onClick: saveAndClose });
    return isExisting;
  },
  save: async (editor, { resources: [resource] }, { name, isOverwritingExistingResource }) => ({
    resources: [
      {
        ...(isOverwritingExistingResource && { name, localFilePath: resource?.localFilePath }),
        dataUrl: await readAsDataUrl(new Blob([editor.getSaveData()], { type: 'application/json' })),
        extension: '.json',
      },
    ],
    externalEditorData: null,
  }),
});
