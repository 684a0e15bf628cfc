import { declareBehavior, makeExtension } from '@core/tables/extensionTable';
import { declareInstructions, type InstructionRow } from '@core/tables/instructionTable';
import { makeObjectImplementation, type ObjectPropertyRow } from '@core/tables/objectTable';
import { addCapabilities, addScripts, registerDefaultEditor } from '../editor/declareObject';
import type { JsExtension } from '../JsExtension';
import { icon, makeRenderer } from './editor/makeRenderer';
import { initialContent } from './internal/content';

const properties: ObjectPropertyRow[] = [
  { name: 'radius', type: 'number', label: 'Radius' },
  { name: 'color', type: 'color', label: 'Color' },
  {
    name: 'debugMode',
    type: 'boolean',
    label: 'Debug mode',
    description:
      'When activated, display the lines used to render the light - useful to understand how the light is rendered on screen.',
    group: 'Advanced',
  },
  {
    name: 'texture',
    type: 'resource',
    extraInfo: 'image',
    label: 'Light texture (optional)',
    description:
      "A texture to be used to display the light. If you don't specify a texture, the light is rendered as fading from bright, in its center, to dark.",
  },
];

const rows: InstructionRow[] = [
  {
    kind: 'action',
    name: 'SetRadius',
    fullName: 'Light radius',
    description: 'Set the radius of light object',
    sentence: 'Set the radius of _PARAM0_ to: _PARAM1_',
    icon: 'CppPlatform/Extensions/lightIcon24.png',
    smallIcon: 'CppPlatform/Extensions/lightIcon16.png',
    parameters: [{ type: 'expression', label: 'Radius' }],
    call: 'setRadius',
  },
  {
    kind: 'action',
    name: 'SetColor',
    fullName: 'Light color',
    description: 'Set the color of light object in format "R;G;B" string.',
    sentence: 'Set the color of _PARAM0_ to: _PARAM1_',
    icon: 'res/actions/color24.png',
    smallIcon: 'res/actions/color.png',
    parameters: [{ type: 'color', label: 'Color' }],
    call: 'setColor',
  },
];

/** Lights, and the obstacles that stop them. */
export const createExtension: JsExtension['createExtension'] = (translate, vn) => {
  const extension = makeExtension(vn, translate, {
    name: 'Lighting',
    fullName: 'Lights',
    description:
      'This provides a 2D light object, and a behavior to mark other 2D objects as being obstacles for the lights. This is a great way to create a special atmosphere to your game, along with effects, make it more realistic or to create gameplays based on lights.',
    shortDescription:
      '2D light objects with configurable radius, color, and optional texture. Obstacle behavior blocks light.',
    dimension: '2D',
    author: 'The Kelvaro team',
    license: 'MIT',
    category: 'Visual effect',
    helpPath: '/objects/light',
    tags: 'light',
  });

  declareBehavior(extension, vn, translate, {
    name: 'LightObstacleBehavior',
    fullName: 'Light Obstacle Behavior',
    description:
      'Flag objects as being obstacles to 2D lights. The light emitted by light objects will be stopped by the object. This does not work on 3D objects and 3D games.',
    icon: 'CppPlatform/Extensions/lightObstacleIcon32.png',
    includeFiles: ['Extensions/Lighting/lightobstacleruntimebehavior'],
  });

  const object = extension
    .addObject(
      'LightObject',
      translate('Light'),
      translate(
        'Displays a 2D light on the scene, with a customizable radius and color. Then add the Light Obstacle behavior to the objects that must act as obstacle to the lights.',
      ),
      icon,
      makeObjectImplementation(vn, translate, { content: initialContent, rows: properties }),
    )
    .setCategory('Visual effect');
  addCapabilities(object, 'Effect');
  addScripts(
    object,
    'Lighting',
    'lightruntimeobject',
    'lightruntimeobject-renderer',
    'lightobstacleruntimebehavior',
  );
  object
    .addInGameEditorResource()
    .setResourceName('InGameEditor-LightIcon')
    .setFilePath('Extensions/Lighting/InGameEditor/LightIcon.png')
    .setKind('image');
  declareInstructions(object, vn, translate, {
    before: [{ type: 'object', label: 'Object', extraInfo: 'LightObject' }],
    rows,
  });
  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];

export const registerEditorConfigurations: JsExtension['registerEditorConfigurations'] = (service) =>
  registerDefaultEditor(service, 'Lighting::LightObject', '/all-features/lighting/reference');

export const registerInstanceRenderers: JsExtension['registerInstanceRenderers'] = (service) =>
  service.registerInstanceRenderer('Lighting::LightObject', makeRenderer(service));
