import type { ChirpController } from '../../../../externalEditors/chirp/main';
import { readAsDataUrl } from '../../../../externalEditors/shared/dataUrls';
import { runIntegrationPage } from '../utils/integrationPage';

void runIntegrationPage<ChirpController>({
  key: 'chirp',
  open: (generator, { resources: [resource], externalEditorData }) => {
    const { data } = (externalEditorData ?? {}) as { data?: string };
    generator.applyPreset(generator.presets[1]!);
    if (data)
      try {
        generator.parse(data);
      } catch (error) {
        console.error('The stored description of the sound is damaged: it begins anew.', error);
      }
    return Boolean(resource?.name && resource.dataUrl);
  },
  save: async (generator, { resources: [resource] }, { name, isOverwritingExistingResource }) => ({
    resources: [
      {
        ...(isOverwritingExistingResource && { name, localFilePath: resource?.localFilePath }),
        dataUrl: await readAsDataUrl(new Blob([generator.synthesize()], { type: 'audio/wav' })),
        extension: '.wav',
      },
    ],
    externalEditorData: { data: generator.serialize(), name },
  }),
});
