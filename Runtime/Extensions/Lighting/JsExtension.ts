/*
 * Declares the light object and the light obstacle behavior to the editor. The tables at the top
 * describe the properties and the actions; createExtension turns them into declarations, and names
 * the scripts that the game needs. The exports after it register the property editor and the scene
 * renderer of the light, both under the type that the extension and object names form together.
 */
import { declareSections } from '@core/tables/declareSections';
import { declareBehavior, makeExtension } from '@core/tables/extensionTable';
import { makeObjectImplementation, type ObjectPropertyRow } from '@core/tables/objectTable';
import { color, expression } from '@core/tables/parameters';
import type { Section } from '@core/tables/sections';
import { addCapabilities, addScripts, registerDefaultEditor } from '../editor/declareObject';
import type { JsExtension } from '../JsExtension';
import { icon, makeRenderer } from './editor/makeRenderer';
import { initialContent } from './internal/content';

/**
 * The rows carry no defaults: these come from initialContent, so each name has to be a key there.
 */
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

/**
 * Each call names the method that the action runs on the light. The braces in a sentence refer to
 * the parameters by key; {object} isn't among them here, because it is added to all actions when
 * the sections are declared.
 */
const sections: Section[] = [
  {
    icon: 'CppPlatform/Extensions/lightIcon24.png',
    smallIcon: 'CppPlatform/Extensions/lightIcon16.png',
    isUnscoped: true,
    actions: {
      SetRadius: {
        name: 'Light radius',
        help: 'Set the radius of light object',
        sentence: 'Set the radius of {object} to: {radius}',
        parameters: { radius: expression('Radius') },
        call: 'setRadius',
      },
    },
  },
  {
    icon: 'res/actions/color24.png',
    smallIcon: 'res/actions/color.png',
    isUnscoped: true,
    actions: {
      SetColor: {
        name: 'Light color',
        help: 'Set the color of light object in format "R;G;B" string.',
        sentence: 'Set the color of {object} to: {color}',
        parameters: { color: color('Color') },
        call: 'setColor',
      },
    },
  },
];

/** Lights, and the obstacles that stop them. */
export const createExtension: JsExtension['createExtension'] = (translate, vn) => {
  // The name is the first half of types such as Lighting::LightObject. Changing it means changing
  // the registrations at the end as well.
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

  // The path has no file extension. The same script is listed for the light object below, so
  // moving it takes a change in both places.
  declareBehavior(extension, vn, translate, {
    name: 'LightObstacleBehavior',
    fullName: 'Light Obstacle Behavior',
    description:
      'Flag objects as being obstacles to 2D lights. The light emitted by light objects will be stopped by the object. This does not work on 3D objects and 3D games.',
    icon: 'CppPlatform/Extensions/lightObstacleIcon32.png',
    includeFiles: ['Extensions/Lighting/lightobstacleruntimebehavior'],
  });

  // The rows describe the fields and initialContent fills them for a new light. The same content
  // is given to the renderer of the scene editor, so both agree on what a light without changes
  // looks like.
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
  // The folder comes first, then the scripts in it.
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
  // The lead parameter goes in front of those of each action. It fills {object} in the sentences,
  // and its extra info limits the choice to lights.
  declareSections(object, vn, translate, sections, {
    lead: { object: { type: 'object', label: 'Object', extraInfo: 'LightObject' } },
  });
  return extension;
};

/**
 * An empty list, as there is nothing to check.
 */
export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];

/**
 * The type has to be spelled like the names declared above: extension, two colons, object.
 */
export const registerEditorConfigurations: JsExtension['registerEditorConfigurations'] = (service) =>
  registerDefaultEditor(service, 'Lighting::LightObject', '/all-features/lighting/reference');

/**
 * The class is made for this service, because its base class depends on it.
 */
export const registerInstanceRenderers: JsExtension['registerInstanceRenderers'] = (service) =>
  service.registerInstanceRenderer('Lighting::LightObject', makeRenderer(service));
