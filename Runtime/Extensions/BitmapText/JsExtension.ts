import { declareSections } from '@core/tables/declareSections';
import { makeExtension } from '@core/tables/extensionTable';
import { makeObjectImplementation, type ObjectPropertyRow } from '@core/tables/objectTable';
import { color } from '@core/tables/parameters';
import type { Section } from '@core/tables/sections';
import { addCapabilities, addScripts, registerDefaultEditor } from '../editor/declareObject';
import {
  alignmentChoices,
  colorIcons,
  fontIcons,
  olderOpacitySection,
  olderTextSection,
  textExpressionSection,
  verticalAlignmentRow,
  wordWrapSections,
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
  name: 'Bitmap files resources',
  help: 'Change the Bitmap Font and/or the atlas image used by the object.',
  sentence: 'Set the bitmap font of {object} to {font} and the atlas to {atlas}',
  call: 'setBitmapFontAndTextureAtlasResourceName',
};
const font = { type: 'bitmapFontResource', label: 'Bitmap font resource name' };
const atlas = { type: 'imageResource', label: 'Texture atlas resource name' };

const sections: Section[] = [
  olderTextSection,
  textExpressionSection,
  olderOpacitySection,
  {
    icon: 'res/conditions/characterSize24.png',
    values: {
      FontSize: {
        name: 'Font size',
        subject: 'the font size, defined in the Bitmap Font',
        sentence: 'the font size',
        get: 'getFontSize',
      },
    },
  },
  {
    icon: 'res/actions/scale24_black.png',
    values: {
      Scale: {
        name: 'Scale',
        subject: 'the scale (1 by default)',
        sentence: 'the scale',
        value: { type: 'number', label: 'Scale (1 by default)' },
        isHidden: true,
        get: 'getScale',
        set: 'setScale',
      },
    },
  },
  {
    icon: 'res/conditions/font24.png',
    values: {
      FontName: {
        name: 'Font name',
        subject: 'the font name (defined in the Bitmap font)',
        sentence: 'the font name',
        type: 'string',
        get: 'getFontName',
      },
    },
  },
  {
    ...colorIcons,
    isUnscoped: true,
    actions: {
      SetTint: {
        name: 'Tint',
        help: 'Set the tint of the Bitmap Text object.',
        sentence: 'Set tint of {object} to {color}',
        parameters: { color: color('Color') },
        call: 'setTint',
      },
    },
  },
  {
    ...fontIcons,
    isUnscoped: true,
    actions: {
      SetBitmapFontAndTextureAtlasResourceName: {
        ...setFont,
        parameters: {
          font: { ...font, longDescription: 'The resource name of the font file, without quotes.' },
          atlas: {
            ...atlas,
            type: 'string',
            longDescription: 'The resource name of the image exported with the font, with quotes.',
          },
        },
        isHidden: true,
      },
      SetBitmapFontAndTextureAtlasResourceName2: {
        ...setFont,
        parameters: { font, atlas },
      },
    },
  },
  {
    icon: 'res/actions/textAlign24.png',
    values: {
      Alignment: {
        name: 'Alignment',
        subject: 'the text alignment',
        type: 'string',
        value: { type: 'string', label: 'Alignment ("left", "right" or "center")' },
        get: 'getTextAlignment',
      },
    },
  },
  {
    icon: 'res/actions/textAlign24.png',
    smallIcon: 'res/actions/textAlign.png',
    isUnscoped: true,
    actions: {
      SetAlignment: {
        name: 'Alignment',
        help: 'Change the alignment of a Bitmap text object.',
        sentence: 'Set the alignment of {object} to {alignment}',
        parameters: {
          alignment: {
            type: 'stringWithSelector',
            label: 'Alignment',
            extraInfo: '["left", "center", "right"]',
          },
        },
        call: 'setTextAlignment',
      },
    },
  },
  ...wordWrapSections('WordWrap'),
  {
    icon: 'res/actions/scaleWidth24_black.png',
    values: {
      WrappingWidth: {
        name: 'Wrapping width',
        subject: 'the width, in pixels, after which the text is wrapped on next line',
        sentence: 'the wrapping width',
        get: 'getWrappingWidth',
        set: 'setWrappingWidth',
      },
    },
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
  declareSections(object, vn, translate, sections, {
    lead: { object: { type: 'object', label: 'Bitmap text', extraInfo: 'BitmapTextObject' } },
  });
  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];

export const registerEditorConfigurations: JsExtension['registerEditorConfigurations'] = (service) =>
  registerDefaultEditor(service, 'BitmapText::BitmapTextObject', '/objects/bitmap_text');

export const registerInstanceRenderers: JsExtension['registerInstanceRenderers'] = (service) =>
  service.registerInstanceRenderer('BitmapText::BitmapTextObject', makeRenderer(service));
