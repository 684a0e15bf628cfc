/*
 * Declares the voxel world to the editor as an object rendered in 3D. `createExtension` makes the
 * extension, adds the object with its property rows, orders their groups, and then declares the
 * world instructions on the object and the mouse instructions on the extension itself. The other
 * exports register the default editor and two renderers, a flat one and one for the 3D view, all
 * under `worldType`.
 */
import { declareSections } from '@core/tables/declareSections';
import { makeExtension } from '@core/tables/extensionTable';
import { makeObjectImplementation, toStrictRows } from '@core/tables/objectTable';
import { orderPropertyGroups, registerDefaultEditor } from '../editor/declareObject';
import type { JsExtension } from '../JsExtension';
import { icon, mouseInstructions, worldInstructions } from './editor/instructions';
import { properties } from './editor/properties';
import { makeFlatRenderer, makeSlabRenderer } from './editor/renderers';
import { defaultContent, worldType } from './internal/properties';

/**
 * One list for the object, its instructions and the mouse instructions, so a script added here
 * reaches all three.
 */
const includeFile = [
  'Extensions/3D/A_RuntimeObject3D',
  'Extensions/3D/A_RuntimeObject3DRenderer',
  'Extensions/Voxel/voxelatlas',
  'Extensions/Voxel/voxelcore',
  'Extensions/Voxel/voxelshaders',
  'Extensions/Voxel/voxeltools',
  'Extensions/Voxel/voxelworldruntimeobject-renderer',
  'Extensions/Voxel/voxelworldruntimeobject',
];

export const createExtension: JsExtension['createExtension'] = (translate, vn) => {
  const extension = makeExtension(vn, translate, {
    name: 'Voxel',
    fullName: 'Voxel world',
    description:
      'An endless world made of blocks, generated from a seed: hills, caves, lakes with beaches, trees, flowers. Players break and place blocks, the sun rises and sets, and changes can be saved. Add a "Voxel world" object to a 3D layer, move the camera, and the world builds itself around it.',
    shortDescription:
      'Block world for building and survival games: terrain, break/place, day and night, save.',
    author: 'Game Engine',
    license: 'MIT',
    category: 'Game mechanic',
    dimension: '3D',
    groupIcon: icon,
  });
  // `defaultContent` serves twice, as the content a new object starts with and as the base of the
  // strict rows. These refuse a text that doesn't fit the property, such as "abc" for the seed,
  // and show the default for a value that the content lacks.
  const object = extension
    .addObject(
      'VoxelWorld',
      translate('Voxel world'),
      translate(
        'An endless block world built around the camera (hills, caves, water, trees). The object position is the water level and the world origin; the area around it is always dry land.',
      ),
      icon,
      makeObjectImplementation(vn, translate, {
        content: defaultContent,
        rows: toStrictRows(properties, defaultContent),
      }),
    )
    .setCategory('General');
  orderPropertyGroups(object, translate, properties);
  object.addDefaultBehavior('Scene3D::Base3DBehavior').markAsRenderedIn3D();
  for (const file of includeFile) object.addIncludeFile(file);

  // The leading parameter is what the sentences call `{object}`, and `extraInfo` names the type of
  // object it takes.
  declareSections(object, vn, translate, worldInstructions, {
    lead: { object: { type: 'object', label: 'Voxel world', extraInfo: 'VoxelWorld' } },
    includeFiles: includeFile,
  });
  // No `lead` here: the mouse pointer belongs to the page and not to a world, so these
  // instructions ask for no object.
  declareSections(extension, vn, translate, mouseInstructions, { includeFiles: includeFile });
  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];

export const registerEditorConfigurations: JsExtension['registerEditorConfigurations'] = (service) =>
  registerDefaultEditor(service, worldType, '');

export const registerInstanceRenderers: JsExtension['registerInstanceRenderers'] = (service) => {
  service.registerInstanceRenderer(worldType, makeFlatRenderer(service));
  service.registerInstance3DRenderer(worldType, makeSlabRenderer(service));
};
