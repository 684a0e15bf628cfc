import type { ChirpController } from '../../../../externalEditors/chirp/main';
import { hashDataUrl, readAsDataUrl } from '../../../../externalEditors/shared/dataUrls';
import { runIntegrationPage } from '../utils/integrationPage';

/** What is stored beside the file. */
interface StoredSound {
  data?: string;
  /** Of the file that was saved with it. Older versions stored none. */
  fileHash?: string;
}

void runIntegrationPage<ChirpController>({
  key: 'chirp',
  open: (generator, { resources: [resource], externalEditorData }) => {
    const { data, fileHash } = (externalEditorData ?? {}) as StoredSound;
    generator.applyPreset(generator.presets[1]!);
    // What it can't show, such as a recording or a file that was replaced, must not be overwritten.
    if (!data || (resource?.dataUrl && fileHash && fileHash !== hashDataUrl(resource.dataUrl))) return false;
    try {
      generator.parse(data);
      return Boolean(resource?.name && resource.dataUrl);
    } catch (error) {
      console.error('The stored description of the sound is damaged: it begins anew.', error);
      return false;
    }
  },
  save: async (generator, { resources: [resource] }, { name, isOverwritingExistingResource }) => {
    const dataUrl = await readAsDataUrl(new Blob([generator.synthesize()], { type: 'audio/wav' }));
    return {
      resources: [
        {
          ...(isOverwritingExistingResource && { name, localFilePath: resource?.localFilePath }),
          dataUrl,
          extension: '.wav',
        },
      ],
      externalEditorData: { data: generator.serialize(), name, fileHash: hashDataUrl(dataUrl) },
    };
  },
});
