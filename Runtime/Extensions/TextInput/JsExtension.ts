/*
 * Declares the text input for the editor: the extension, its object with properties, the scripts
 * to load in the game, and the instructions for events. The tables supply the rows and this code
 * joins them to the object. The editor form and the picture in the scene are registered
 * separately, under the type 'TextInput::TextInputObject', which is the extension's name and the
 * object's name joined.
 */
import { declareSections } from '@core/tables/declareSections';
import { makeExtension } from '@core/tables/extensionTable';
import { makeObjectImplementation } from '@core/tables/objectTable';
import { addCapabilities, addScripts, registerDefaultEditor } from '../editor/declareObject';
import type { JsExtension } from '../JsExtension';
import { icon, makeRenderer } from './editor/makeRenderer';
import { instructions, properties } from './editor/tables';
import { initialContent } from './internal/content';

const description = 'A text field the player can type text into.';

export const createExtension: JsExtension['createExtension'] = (translate, vn) => {
  const extension = makeExtension(vn, translate, {
    name: 'TextInput',
    fullName: 'Text Input',
    description,
    shortDescription:
      'Text input field for players. Placeholder, font, color, disabled state, read-only, focus control.',
    author: 'The Kelvaro team',
    license: 'MIT',
    category: 'User interface',
    helpPath: '/objects/text_input',
    groupIcon: icon,
  });
  // The instance rows repeat two names of the content, so that a single instance can have its own
  // texts. The renderer for the editor reads them under these names.
  const implementation = makeObjectImplementation(vn, translate, {
    content: initialContent,
    rows: properties,
    instanceRows: [
      { name: 'initialValue', label: 'Initial value' },
      { name: 'placeholder', label: 'Placeholder' },
    ],
  });
  const object = extension
    .addObject('TextInputObject', translate('Text input'), translate(description), icon, implementation)
    .setCategory('User interface');
  addCapabilities(object, 'TextContainer', 'Resizable', 'Opacity');
  addScripts(object, 'TextInput', 'textinputruntimeobject', 'textinputruntimeobject-renderer');
  // The lead is the parameter that the {object} in the sentences of the tables refers to.
  declareSections(object, vn, translate, instructions, {
    lead: { object: { type: 'object', label: 'Text input', extraInfo: 'TextInputObject' } },
  });
  // Must follow declareSections, which creates this expression. Its name has a space and can't be
  // typed in a formula; the FontSize expression is offered instead.
  object.getAllExpressions().get('Font size').setHidden();
  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];

/**
 * The type must match the one the runtime renderer registers, or the object is not recognised as
 * the same.
 */
export const registerEditorConfigurations: JsExtension['registerEditorConfigurations'] = (service) =>
  registerDefaultEditor(service, 'TextInput::TextInputObject', '/objects/text_input');

export const registerInstanceRenderers: JsExtension['registerInstanceRenderers'] = (service) =>
  service.registerInstanceRenderer('TextInput::TextInputObject', makeRenderer(service));
