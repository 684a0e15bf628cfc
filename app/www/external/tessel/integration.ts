/*
 * Connects the image editor to the integration page. Opening turns the input into a drawing
 * through openDrawing, and saving renders each frame to a PNG. Layers that the images can't hold
 * are serialized beside them, for openDrawing to restore.
 */
import { hashDataUrl } from '../../../../externalEditors/shared/dataUrls';
import { renderFrame, serializeDocument } from '../../../../externalEditors/tessel/canvases';
import type { TesselController } from '../../../../externalEditors/tessel/main';
import { runIntegrationPage } from '../utils/integrationPage';
import { openDrawing } from './openDrawing';

void runIntegrationPage<TesselController>({
  key: 'tessel',
  open: async (editor, input) => {
    const { document, isExisting } = await openDrawing(input);
    const isSingle = input.singleFrame === true;
    // The size is asked for only when nothing of an existing drawing was found.
    editor.open(document, { isTiled: isSingle, hasFramesList: !isSingle, asksForSize: !isExisting });
    return isExisting;
  },
  save: async (editor, _, { name, isOverwritingExistingResource }) => {
    const document = editor.getDocument();
    const resources = document.frames.map(
      ({ originalResourceName, originalLocalFilePath, originalIndex }, frame) => ({
        ...(isOverwritingExistingResource && {
          name: originalResourceName,
          localFilePath: originalLocalFilePath,
        }),
        originalIndex,
        dataUrl: renderFrame(document, frame),
        extension: '.png',
      }),
    );
    // Plain images can hold a drawing of one layer. More layers, and hidden ones, are stored separately.
    const isWholeInImages = document.layers.length === 1 && document.layers[0]!.isVisible;
    // Names and hashes are in the order of the frames, because restoring pairs them by index. The
    // hashes are those of the rendered images, so a later difference means that an image was
    // changed elsewhere.
    const externalEditorData = isWholeInImages
      ? {}
      : {
          data: serializeDocument(document),
          resourceNames: resources.map((resource) => resource.name),
          imageHashes: resources.map(({ dataUrl }) => hashDataUrl(dataUrl)),
          name,
        };
    return { resources, externalEditorData };
  },
});
