import { declareSections } from '@core/tables/declareSections';
import { makeExtension } from '@core/tables/extensionTable';
import { makeObjectImplementation, type ObjectPropertyRow } from '@core/tables/objectTable';
import { color } from '@core/tables/parameters';
import type { Operand, Section } from '@core/tables/sections';
import { addCapabilities, addScripts, registerDefaultEditor } from '../editor/declareObject';
import { alignmentChoices, verticalAlignmentRow, wordWrapSections } from '../editor/textRows';
import type { JsExtension } from '../JsExtension';
import { makeRenderer } from './editor/makeRenderer';
import { initialContent } from './internal/content';

const icon = 'JsPlatform/Extensions/bbcode32.png';
const fontIcon = 'res/actions/font24.png';

const properties: ObjectPropertyRow[] = [
  { name: 'text', type: 'multilinestring', label: 'BBCode text' },
  { name: 'color', type: 'color', label: 'Base color', group: 'Appearance' },
  { name: 'fontSize', type: 'number', label: 'Base size', group: 'Font' },
  { name: 'align', type: 'choice', label: 'Base alignment', group: 'Appearance', choices: alignmentChoices },
  verticalAlignmentRow,
  { name: 'fontFamily', type: 'resource', extraInfo: 'font', label: 'Font', group: 'Font' },
  { name: 'visible', type: 'boolean', label: 'Visible on start', group: 'Appearance' },
  { name: 'opacity', type: 'number' },
];

/** An expression, an action and a condition for one value. */
function makeValueSection(
  functionName: string,
  icon: string,
  { name, sentence, value }: { name: string; sentence: string; value: Operand },
  help: { get: string; set: string; compare: string },
): Section {
  const get = `get${functionName}`;
  const expression = { [`Get${functionName}`]: { name: help.get, help: help.get, call: get } };
  return {
    icon,
    isUnscoped: true,
    conditions: {
      [`Is${functionName}`]: { name, help: help.compare, sentence, compares: value, call: get },
    },
    actions: {
      [`Set${functionName}`]: {
        name,
        help: help.set,
        sentence,
        changes: value,
        get,
        call: `set${functionName}`,
      },
    },
    ...(value.type === 'number' ? { numbers: expression } : { texts: expression }),
  };
}

const fontFamily = makeValueSection(
  'FontFamily',
  fontIcon,
  {
    name: 'Font family',
    sentence: 'the base font family',
    value: { type: 'string', label: 'Font family' },
  },
  { get: 'Get the base font family', set: 'Set font family', compare: 'Compare the value of font family' },
);

const sections: Section[] = [
  makeValueSection(
    'BBText',
    'res/actions/text24_black.png',
    { name: 'BBCode text', sentence: 'the BBCode text', value: { type: 'string', label: 'Text' } },
    { get: 'Get BBCode text', set: 'Set BBCode text', compare: 'Compare the value of the BBCode text.' },
  ),
  {
    icon: 'res/actions/color24.png',
    isUnscoped: true,
    actions: {
      SetColor: {
        name: 'Color',
        help: 'Set base color',
        sentence: 'Set base color of {object} to {color}',
        parameters: { color: color('Color (R;G;B)') },
        call: 'setColor',
      },
    },
  },
  {
    ...makeValueSection(
      'Opacity',
      'res/actions/opacity24.png',
      {
        name: 'Opacity',
        sentence: 'the base opacity',
        value: { type: 'number', label: 'Opacity (0-255)' },
      },
      {
        get: 'Get the base opacity',
        set: 'Set base opacity',
        compare: 'Compare the value of the base opacity of the text.',
      },
    ),
    isHidden: true,
  },
  makeValueSection(
    'FontSize',
    'res/actions/characterSize24.png',
    { name: 'Font size', sentence: 'the base font size', value: { type: 'number', label: 'Font size' } },
    {
      get: 'Get the base font size',
      set: 'Set base font size',
      compare: 'Compare the base font size of the text.',
    },
  ),
  // The action was replaced by one that takes a font resource.
  { ...fontFamily, actions: {} },
  { icon: fontIcon, isUnscoped: true, actions: fontFamily.actions, isHidden: true },
  makeValueSection(
    'Alignment',
    'res/actions/textAlign24.png',
    {
      name: 'Alignment',
      sentence: 'text alignment',
      value: {
        type: 'stringWithSelector',
        label: 'Alignment',
        extraInfo: JSON.stringify(['left', 'right', 'center']),
      },
    },
    {
      get: 'Get the text alignment',
      set: 'Change the alignment of the text.',
      compare: 'Check the current text alignment.',
    },
  ),
  makeValueSection(
    'WrappingWidth',
    'res/actions/scaleWidth24_black.png',
    {
      name: 'Wrapping width',
      sentence: 'the wrapping width',
      value: { type: 'number', label: 'Wrapping width' },
    },
    {
      get: 'Get the wrapping width',
      set: 'Change the width, in pixels, after which the text is wrapped on next line.',
      compare: 'Compare the width, in pixels, after which the text is wrapped on next line.',
    },
  ),
  ...wordWrapSections('IsWordWrap'),
  {
    icon: fontIcon,
    isUnscoped: true,
    actions: {
      SetFontFamily2: {
        name: 'Font family',
        help: 'Set font family',
        sentence: 'Set the font of {object} to {font}',
        parameters: { font: { type: 'fontResource', label: 'Font family' } },
        call: 'setFontFamily',
      },
    },
  },
];

/** Rich text: styles are mixed with BBCode markup. */
export const createExtension: JsExtension['createExtension'] = (translate, vn) => {
  const extension = makeExtension(vn, translate, {
    name: 'BBText',
    fullName: 'BBCode Text Object',
    description:
      'A BBText is an object displaying on the screen a rich text formatted using BBCode markup (allowing to set parts of the text as bold, italic, use different colors and shadows).',
    shortDescription:
      'Rich text with BBCode markup: bold, italic, colors, sizes, shadows in a single object.',
    dimension: '2D',
    author: 'The Kelvaro team',
    license: 'Open source (MIT License)',
    category: 'Text',
    helpPath: '/objects/bbtext',
    groupIcon: icon,
  });
  const object = extension
    .addObject(
      'BBText',
      translate('BBText'),
      translate('Formatted text allowing to mix styles using BBCode markup.'),
      icon,
      makeObjectImplementation(vn, translate, { content: initialContent, rows: properties }),
    )
    .setCategory('Text');
  addCapabilities(object, 'Effect', 'Opacity');
  addScripts(object, 'BBText', 'bbtextruntimeobject', 'bbtextruntimeobject-renderer');
  declareSections(object, vn, translate, sections, {
    lead: { object: { type: 'object', label: 'BBText', extraInfo: 'BBText' } },
  });
  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];

export const registerEditorConfigurations: JsExtension['registerEditorConfigurations'] = (service) =>
  registerDefaultEditor(service, 'BBText::BBText', '/objects/bbtext');

export const registerInstanceRenderers: JsExtension['registerInstanceRenderers'] = (service) =>
  service.registerInstanceRenderer('BBText::BBText', makeRenderer(service));
