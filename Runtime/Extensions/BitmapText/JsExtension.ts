import { makeExtension } from '@core/tables/extensionTable';
import { declareInstructions, type InstructionRow } from '@core/tables/instructionTable';
import { makeObjectImplementation, type ObjectPropertyRow } from '@core/tables/objectTable';
import { addCapabilities, addScripts, registerDefaultEditor } from '../editor/declareObject';
import {
  alignmentChoices,
  colorIcons,
  fontIcons,
  olderOpacityRow,
  olderTextRow,
  textExpressionRow,
  verticalAlignmentRow,
  wordWrapRows,
} from '../editor/textRows';
import type { JsExtension } from '../JsExtension';
import { makeRenderer } from './editor/makeRenderer';
import { initialContent } from './internal/content';

const icon = 'JsPlatform/Extensions/bitmapfont32.png';

const properties: ObjectPropertyRow[] = [
  { name: 'text', type: 'multilinestring', label: 'Text' },
  { name: 'align', type: 'choice', label: 'Alignment', group: 'Appearance', choices: alignmentChoices },
  verticalAlignmentRow,
  {
    name: 'bitmapFontResourceName',
    type: 'resource',
    extraInfo: 'bitmapFont',
    label: 'Bitmap Font',
    group: 'Font',
  },
  {
    name: 'textureAtlasResourceName',
    type: 'resource',
    extraInfo: 'image',
    label: 'Bitmap Atlas',
    group: 'Font',
  },
  { name: 'scale', type: 'number', fallback: 1, label: 'Text scale', group: 'Appearance' },
  { name: 'tint', type: 'color', label: 'Font tint', group: 'Font' },
  { name: 'opacity', type: 'number' },
  { name: 'fontSize', type: 'number' },
];

const setFont = {
  ...fontIcons,
  kind: 'action',
  fullName: 'Bitmap files resources',
  description: 'Change the Bitmap Font and/or the atlas image used by the object.',
  sentence: 'Set the bitmap font of _PARAM0_ to _PARAM1_ and the atlas to _PARAM2_',
  call: 'setBitmapFontAndTextureAtlasResourceName',
} as const;
const font = { type: 'bitmapFontResource', label: 'Bitmap font resource name' };
const atlas = { type: 'imageResource', label: 'Texture atlas resource name' };

const rows: InstructionRow[] = [
  olderTextRow,
  textExpressionRow,
  olderOpacityRow,
  {
    kind: 'readOnlyValue',
    name: 'FontSize',
    fullName: 'Font size',
    description: 'the font size, defined in the Bitmap Font',
    sentence: 'the font size',
    icon: 'res/conditions/characterSize24.png',
    call: 'getFontSize',
  },
  {
    kind: 'value',
    name: 'Scale',
    fullName: 'Scale',
    description: 'the scale (1 by default)',
    sentence: 'the scale',
    icon: 'res/actions/scale24_black.png',
    operand: { type: 'number', label: 'Scale (1 by default)' },
    call: 'setScale',
    getter: 'getScale',
    isHidden: true,
  },
  {
    kind: 'readOnlyValue',
    name: 'FontName',
    fullName: 'Font name',
    description: 'the font name (defined in the Bitmap font)',
    sentence: 'the font name',
    icon: 'res/conditions/font24.png',
    operand: { type: 'string' },
    call: 'getFontName',
  },
  {
    ...colorIcons,
    kind: 'action',
    name: 'SetTint',
    fullName: 'Tint',
    description: 'Set the tint of the Bitmap Text object.',
    sentence: 'Set tint of _PARAM0_ to _PARAM1_',
    parameters: [{ type: 'color', label: 'Color' }],
    call: 'setTint',
  },
  {
    ...setFont,
    name: 'SetBitmapFontAndTextureAtlasResourceName',
    parameters: [
      { ...font, longDescription: 'The resource name of the font file, without quotes.' },
      {
        ...atlas,
        type: 'string',
        longDescription: 'The resource name of the image exported with the font, with quotes.',
      },
    ],
    isHidden: true,
  },
  { ...setFont, name: 'SetBitmapFontAndTextureAtlasResourceName2', parameters: [font, atlas] },
  {
    kind: 'readOnlyValue',
    name: 'Alignment',
    fullName: 'Alignment',
    description: 'the text alignment',
    sentence: 'the text alignment',
    icon: 'res/actions/textAlign24.png',
    operand: { type: 'string', label: 'Alignment ("left", "right" or "center")' },
    call: 'getTextAlignment',
  },
  {
    kind: 'action',
    name: 'SetAlignment',
    fullName: 'Alignment',
    description: 'Change the alignment of a Bitmap text object.',
    sentence: 'Set the alignment of _PARAM0_ to _PARAM1_',
    icon: 'res/actions/textAlign24.png',
    smallIcon: 'res/actions/textAlign.png',
    parameters: [
      { type: 'stringWithSelector', label: 'Alignment', extraInfo: '["left", "center", "right"]' },
    ],
    call: 'setTextAlignment',
  },
  ...wordWrapRows('WordWrap'),
  {
    kind: 'value',
    name: 'WrappingWidth',
    fullName: 'Wrapping width',
    description: 'the width, in pixels, after which the text is wrapped on next line',
    sentence: 'the wrapping width',
    icon: 'res/actions/scaleWidth24_black.png',
    call: 'setWrappingWidth',
    getter: 'getWrappingWidth',
  },
];

/** Text drawn with a bitmap font. */
export const createExtension: JsExtension['createExtension'] = (translate, vn) => {
  const extension = makeExtension(vn, translate, {
    name: 'BitmapText',
    fullName: 'Bitmap Text',
    description:
      'Displays a text using a "Bitmap Font" (an image representing characters). This is more performant than a traditional Text object and it allows for complete control on the characters aesthetic.',
    shortDescription:
      'Text rendered from bitmap font images. High performance, full character aesthetic control.',
    dimension: '2D',
    author: 'The Kelvaro team',
    license: 'Open source (MIT License)',
    category: 'Text',
    helpPath: '/objects/bitmap_text',
    groupIcon: icon,
  });
  const object = extension
    .addObject(
      'BitmapTextObject',
      translate('Bitmap Text'),
      translate('Image-based text.'),
      icon,
      makeObjectImplementation(vn, translate, { content: initialContent, rows: properties }),
    )
    .setCategory('Text')
    .setAssetStoreTag('bitmap texts');
  addCapabilities(object, 'TextContainer', 'Effect', 'Opacity', 'Scalable');
  addScripts(object, 'BitmapText', 'bitmaptextruntimeobject', 'bitmaptextruntimeobject-renderer');
  declareInstructions(object, vn, translate, {
    before: [{ type: 'object', label: 'Bitmap text', extraInfo: 'BitmapTextObject' }],
    rows,
  });
  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];

export const registerEditorConfigurations: JsExtension['registerEditorConfigurations'] = (service) =>
  registerDefaultEditor(service, 'BitmapText::BitmapTextObject', '/objects/bitmap_text');

export const registerInstanceRenderers: JsExtension['registerInstanceRenderers'] = (service) =>
  service.registerInstanceRenderer('BitmapText::BitmapTextObject', makeRenderer(service));
