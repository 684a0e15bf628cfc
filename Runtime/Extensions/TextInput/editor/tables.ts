import type { InstructionRow } from '@core/tables/instructionTable';
import type { ObjectPropertyRow } from '@core/tables/objectTable';
import {
  alignmentChoices,
  colorIcons,
  fontIcons,
  olderOpacityRow,
  olderTextRow,
  textExpressionRow,
  textIcon,
} from '../../editor/textRows';
import { inputTypes } from '../internal/content';

const field = 'Field appearance';
const border = 'Border appearance';
const color = { type: 'color', fallback: '0;0;0', isNeverEmpty: true } as const;
const opacity = { type: 'number', fallback: 255, min: 0, max: 255 } as const;

export const properties: ObjectPropertyRow[] = [
  { name: 'initialValue', type: 'string', label: 'Initial value', group: 'Content' },
  { name: 'placeholder', type: 'string', label: 'Placeholder', group: 'Content' },
  { name: 'fontResourceName', type: 'resource', extraInfo: 'font', label: 'Font', group: 'Font' },
  {
    name: 'fontSize',
    type: 'number',
    fallback: 20,
    isNeverEmpty: true,
    min: 1,
    label: 'Font size (px)',
    group: 'Font',
  },
  {
    name: 'inputType',
    type: 'choice',
    choices: inputTypes,
    label: 'Input type',
    description:
      'By default, a "text" is single line. Choose "text area" to allow multiple lines to be entered.',
  },
  { name: 'readOnly', type: 'boolean', label: 'Read only', group: 'Field' },
  { name: 'disabled', type: 'boolean', label: 'Disabled', group: 'Field' },
  { name: 'spellCheck', type: 'boolean', label: 'Enable spell check', group: 'Field' },
  { ...color, name: 'textColor', label: 'Text color', group: 'Font' },
  { ...color, name: 'fillColor', fallback: '255;255;255', label: 'Fill color', group: field },
  { ...opacity, name: 'fillOpacity', label: 'Fill opacity', group: field },
  { ...color, name: 'borderColor', label: 'Color', group: border },
  { ...opacity, name: 'borderOpacity', label: 'Opacity', group: border },
  { name: 'borderWidth', type: 'number', min: 0, label: 'Width', group: border },
  { name: 'paddingX', type: 'number', fallback: 2, min: 0, label: 'Padding (horizontal)', group: field },
  { name: 'paddingY', type: 'number', fallback: 1, min: 0, label: 'Padding (vertical)', group: field },
  {
    name: 'maxLength',
    type: 'number',
    isStoredAsText: true,
    isNeverEmpty: true,
    advanced: true,
    label: 'Max length',
    description:
      'The maximum length of the input value (this property will be ignored if the input type is a number).',
  },
  {
    name: 'textAlign',
    type: 'choice',
    choices: alignmentChoices,
    fallback: 'left',
    isNeverEmpty: true,
    label: 'Text alignment',
    group: field,
  },
];

/** A value whose description is its full name. */
const value = (name: string, fullName: string, member = name): InstructionRow => ({
  kind: 'value',
  name,
  fullName,
  description: `the ${fullName.toLowerCase()}`,
  sentence: `the ${fullName.toLowerCase()}`,
  icon: textIcon,
  call: `set${member}`,
  getter: `get${member}`,
});
const colorRow = (part: string): InstructionRow => ({
  ...colorIcons,
  kind: 'scopedAction',
  name: `Set${part}Color`,
  fullName: `${part} color`,
  description: `Set the ${part.toLowerCase()} color of the object.`,
  sentence: `Set the ${part.toLowerCase()} color of _PARAM0_ to _PARAM1_`,
  group: field,
  parameters: [{ type: 'color', label: 'Color' }],
  call: `set${part}Color`,
});
const opacityRow = (part: string): InstructionRow => ({
  ...value(`${part}Opacity`, `${part} opacity`),
  description: `the ${part.toLowerCase()} opacity, between 0 (fully transparent) and 255 (opaque)`,
  group: field,
  icon: olderOpacityRow.icon,
  operand: olderOpacityRow.operand,
});
const flag = { kind: 'value', icon: textIcon, operand: { type: 'boolean' } } as const;
const focusIcons = { icon: 'res/conditions/surObjet24.png', smallIcon: 'res/conditions/surObjet.png' };

export const instructions: InstructionRow[] = [
  olderTextRow,
  { ...textExpressionRow, isHidden: true },
  { ...value('Placeholder', 'Placeholder'), operand: { type: 'string', label: 'Text' } },
  { ...value('Font size', 'Font size', 'FontSize'), group: 'Font', icon: olderOpacityRow.icon },
  // Its name has a space, so that its expression can't be typed: this one can.
  {
    kind: 'number',
    name: 'FontSize',
    fullName: 'Font size',
    description: 'Return the font size.',
    group: 'Font',
    icon: olderOpacityRow.icon,
    call: 'getFontSize',
  },
  {
    kind: 'readOnlyValue',
    name: 'FontResourceName',
    fullName: 'Font name',
    description: 'the font name',
    sentence: 'the font name',
    group: 'Font',
    icon: 'res/conditions/font24.png',
    operand: { type: 'string' },
    call: 'getFontResourceName',
  },
  {
    ...fontIcons,
    kind: 'scopedAction',
    name: 'SetFontResourceName',
    fullName: 'Font name',
    description: 'Set the font of the object.',
    sentence: 'Set the font of _PARAM0_ to _PARAM1_',
    group: 'Font',
    parameters: [{ type: 'fontResource', label: 'Font resource name' }],
    call: 'setFontResourceName',
  },
  {
    ...value('InputType', 'Input type'),
    group: 'Type',
    operand: {
      type: 'string',
      parameterType: 'stringWithSelector',
      label: 'Input type',
      choices: inputTypes.map(([type]) => type),
    },
  },
  colorRow('Text'),
  colorRow('Fill'),
  opacityRow('Fill'),
  colorRow('Border'),
  opacityRow('Border'),
  { ...value('BorderWidth', 'Border width'), group: field, icon: 'res/conditions/outlineSize24_black.png' },
  {
    ...flag,
    name: 'ReadOnly',
    fullName: 'Read-only',
    description: 'the text input is read-only',
    sentence: 'read-only',
    operand: { type: 'boolean', label: 'Read-only?' },
    call: 'setReadOnly',
    getter: 'isReadOnly',
  },
  {
    ...flag,
    name: 'Disabled',
    fullName: 'Disabled',
    description: 'the text input is disabled',
    sentence: 'disabled',
    call: 'setDisabled',
    getter: 'isDisabled',
  },
  {
    ...flag,
    name: 'SpellCheck',
    fullName: 'Spell check enabled',
    description: 'spell check is enabled',
    sentence: 'spell check enabled',
    call: 'setSpellCheck',
    getter: 'isSpellCheckEnabled',
  },
  olderOpacityRow,
  {
    ...focusIcons,
    kind: 'scopedCondition',
    name: 'Focused',
    fullName: 'Focused',
    description:
      'Check if the text input is focused (the cursor is in the field and player can type text in).',
    sentence: '_PARAM0_ is focused',
    call: 'isFocused',
  },
  {
    ...focusIcons,
    kind: 'scopedCondition',
    name: 'IsInputSubmitted',
    fullName: 'Input is submitted',
    description:
      'Check if the input is submitted, which usually happens when the Enter key is pressed on a keyboard, or a specific button on mobile virtual keyboards.',
    sentence: '_PARAM0_ value was submitted',
    call: 'isSubmitted',
  },
  {
    ...focusIcons,
    kind: 'scopedAction',
    name: 'Focus',
    fullName: 'Focus',
    description: 'Focus the input so that text can be entered (like if it was touched/clicked).',
    sentence: 'Focus _PARAM0_',
    call: 'focus',
  },
];
