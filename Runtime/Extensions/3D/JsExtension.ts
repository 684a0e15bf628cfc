import type { JsExtension } from '../JsExtension';
import { makeBoxRenderer, makeFlatBoxRenderer } from './editor/boxRenderers';
import { declareBox } from './editor/declareBox';
import { declareCamera } from './editor/declareCamera';
import { declareCapability } from './editor/declareCapability';
import { declareEffects } from './editor/declareEffects';
import { declareModel } from './editor/declareModel';
import { makeFlatModelRenderer, makeModelRenderer } from './editor/modelRenderers';
import { icon } from './editor/sharedRows';

/** Objects, cameras, lights and other effects in 3D. */
export const createExtension: JsExtension['createExtension'] = (translate, vn) => {
  const extension = new vn.PlatformExtension();
  extension
    .setExtensionInformation(
      'Scene3D',
      translate('3D'),
      translate(
        'Support for 3D in Varnoth: this provides 3D objects and the common features for all 3D objects.',
      ),
      'The Kelvaro team',
      'MIT',
    )
    .setShortDescription(
      '3D objects (box, model), 3D camera, Z position/rotation/size. Base 3D capability for all objects.',
    )
    .setDimension('3D')
    .setCategory('General');
  extension.addInstructionOrExpressionGroupMetadata(translate('3D')).setIcon(icon);

  for (const declare of [declareCapability, declareModel, declareBox, declareCamera, declareEffects])
    declare(extension, vn, translate);
  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];

/** The editors of boxes and models are built into the editor. */
export const registerEditorConfigurations: JsExtension['registerEditorConfigurations'] = () => {};

export const registerInstanceRenderers: JsExtension['registerInstanceRenderers'] = (service) => {
  service.registerInstanceRenderer('Scene3D::Cube3DObject', makeFlatBoxRenderer(service));
  service.registerInstance3DRenderer('Scene3D::Cube3DObject', makeBoxRenderer(service));
  service.registerInstanceRenderer('Scene3D::Model3DObject', makeFlatModelRenderer(service));
  service.registerInstance3DRenderer('Scene3D::Model3DObject', makeModelRenderer(service));
};
