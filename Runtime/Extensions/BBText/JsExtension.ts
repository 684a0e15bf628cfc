import { makeExtension } from '@core/tables/extensionTable';
import { declareInstructions, type InstructionRow } from '@core/tables/instructionTable';
import { makeObjectImplementation, type ObjectPropertyRow } from '@core/tables/objectTable';
import { addCapabilities, addScripts, registerDefaultEditor } from '../editor/declareObject';
import { alignmentChoices, verticalAlignmentRow, wordWrapRows } from '../editor/textRows';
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
function valueRows(
  functionName: string,
  value: Pick<InstructionRow, 'icon' | 'fullName' | 'sentence' | 'isHidden'> &
    Required<Pick<InstructionRow, 'operand'>>,
  descriptions: { get: string; set: string; compare: string },
): [expression: InstructionRow, action: InstructionRow, condition: InstructionRow] {
  const getter = `get${functionName}`;
  const kind = value.operand.type === 'number' ? 'number' : 'text';
  return [
    {
      ...value,
      kind,
      name: `Get${functionName}`,
      fullName: descriptions.get,
      description: descriptions.get,
      call: getter,
    },
    {
      ...value,
      kind: 'action',
      name: `Set${functionName}`,
      description: descriptions.set,
      call: `set${functionName}`,
      getter,
    },
    {
      ...value,
      kind: 'condition',
      name: `Is${functionName}`,
      description: descriptions.compare,
      call: getter,
    },
  ];
}

const rows: InstructionRow[] = [
  ...valueRows(
    'BBText',
    {
      icon: 'res/actions/text24_black.png',
      fullName: 'BBCode text',
      sentence: 'the BBCode text',
      operand: { type: 'string', label: 'Text' },
    },
    { get: 'Get BBCode text', set: 'Set BBCode text', compare: 'Compare the value of the BBCode text.' },
  ),
  {
    kind: 'action',
    name: 'SetColor',
    fullName: 'Color',
    description: 'Set base color',
    sentence: 'Set base color of _PARAM0_ to _PARAM1_',
    icon: 'res/actions/color24.png',
    parameters: [{ type: 'color', label: 'Color (R;G;B)' }],
    call: 'setColor',
  },
  ...valueRows(
    'Opacity',
    {
      icon: 'res/actions/opacity24.png',
      fullName: 'Opacity',
      sentence: 'the base opacity',
      operand: { type: 'number', label: 'Opacity (0-255)' },
      isHidden: true,
    },
    {
      get: 'Get the base opacity',
      set: 'Set base opacity',
      compare: 'Compare the value of the base opacity of the text.',
    },
  ),
  ...valueRows(
    'FontSize',
    {
      icon: 'res/actions/characterSize24.png',
      fullName: 'Font size',
      sentence: 'the base font size',
      operand: { type: 'number', label: 'Font size' },
    },
    {
      get: 'Get the base font size',
      set: 'Set base font size',
      compare: 'Compare the base font size of the text.',
    },
  ),
  // Its action was replaced by one that takes a font resource.
  ...valueRows(
    'FontFamily',
    {
      icon: fontIcon,
      fullName: 'Font family',
      sentence: 'the base font family',
      operand: { type: 'string', label: 'Font family' },
    },
    { get: 'Get the base font family', set: 'Set font family', compare: 'Compare the value of font family' },
  ).map((row) => ({ ...row, isHidden: row.kind === 'action' })),
  ...valueRows(
    'Alignment',
    {
      icon: 'res/actions/textAlign24.png',
      fullName: 'Alignment',
      sentence: 'text alignment',
      operand: {
        type: 'string',
        parameterType: 'stringWithSelector',
        label: 'Alignment',
        choices: ['left', 'right', 'center'],
      },
    },
    {
      get: 'Get the text alignment',
      set: 'Change the alignment of the text.',
      compare: 'Check the current text alignment.',
    },
  ),
  ...valueRows(
    'WrappingWidth',
    {
      icon: 'res/actions/scaleWidth24_black.png',
      fullName: 'Wrapping width',
      sentence: 'the wrapping width',
      operand: { type: 'number', label: 'Wrapping width' },
    },
    {
      get: 'Get the wrapping width',
      set: 'Change the width, in pixels, after which the text is wrapped on next line.',
      compare: 'Compare the width, in pixels, after which the text is wrapped on next line.',
    },
  ),
  ...wordWrapRows('IsWordWrap'),
  {
    kind: 'action',
    name: 'SetFontFamily2',
    fullName: 'Font family',
    description: 'Set font family',
    sentence: 'Set the font of _PARAM0_ to _PARAM1_',
    icon: fontIcon,
    parameters: [{ type: 'fontResource', label: 'Font family' }],
    call: 'setFontFamily',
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
  declareInstructions(object, vn, translate, {
    before: [{ type: 'object', label: 'BBText', extraInfo: 'BBText' }],
    rows,
  });
  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];

export const registerEditorConfigurations: JsExtension['registerEditorConfigurations'] = (service) =>
  registerDefaultEditor(service, 'BBText::BBText', '/objects/bbtext');

export const registerInstanceRenderers: JsExtension['registerInstanceRenderers'] = (service) =>
  service.registerInstanceRenderer('BBText::BBText', makeRenderer(service));
