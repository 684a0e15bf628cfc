/*
 * Describes the text input as data: the properties that the editor shows, and the actions,
 * conditions and expressions that events can use. Small helpers build the entries that differ just
 * by a name, such as the colors and opacities of the parts. JsExtension hands the first table to
 * the object's implementation and the second to declareSections. Nothing here runs in the game,
 * but the method names must be those of the runtime object.
 */
import type { ObjectPropertyRow } from '@core/tables/objectTable';
import type { Section, Value } from '@core/tables/sections';
import {
  alignmentChoices,
  colorIcons,
  fontIcons,
  olderOpacitySection,
  olderTextSection,
  textExpressionSection,
  textIcon,
} from '../../editor/textRows';
import { inputTypes } from '../internal/content';

/**
 * Also the group of the instructions for colors, opacities and the border width. In the events,
 * the border and the text color are therefore found here, although their properties stand under
 * other headings.
 */
const field = 'Field appearance';
const border = 'Border appearance';
/**
 * Spread at the start of a row, so that what the row says afterwards wins: the fill color replaces
 * the black fallback with '255;255;255'. The const assertion keeps 'color' a literal type, which
 * the type of the rows needs.
 */
const color = { type: 'color', fallback: '0;0;0', isNeverEmpty: true } as const;
/**
 * Stored from 0 to 255. Both renderers divide by 255, so 51 shows as an opacity of 0.2.
 */
const opacity = { type: 'number', fallback: 255, min: 0, max: 255 } as const;

/**
 * The names are the keys of the initial content, and both renderers read the values under them, so
 * renaming one means changing all these places and losing what saved projects hold. The fallbacks
 * for font size, padding and alignment repeat the initial content and should change with it. The
 * maximum length is stored as text, which is why the runtime renderer turns it into a number
 * before use.
 */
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

/** A value that is described by its name. */
const value = (name: string, label: string, more: Partial<Value> = {}): Value => ({
  name: label,
  subject: `the ${label.toLowerCase()}`,
  get: `get${name}`,
  set: `set${name}`,
  ...more,
});
/**
 * The part has to be written as in the method names. 'Fill' gives the action SetFillColor, which
 * calls setFillColor and reads 'Set the fill color of {object} to {color}', where {color} is the
 * key of the parameter. There is no condition or expression for colors, just this action.
 */
const makeColorSection = (part: string): Section => ({
  ...colorIcons,
  group: field,
  actions: {
    [`Set${part}Color`]: {
      name: `${part} color`,
      help: `Set the ${part.toLowerCase()} color of the object.`,
      sentence: `Set the ${part.toLowerCase()} color of {object} to {color}`,
      parameters: { color: { type: 'color', label: 'Color' } },
      call: `set${part}Color`,
    },
  },
});
/**
 * For 'Border' this makes the value BorderOpacity, with getBorderOpacity and setBorderOpacity. The
 * subject is replaced to tell the range, so the sentence has to be given separately to stay short.
 */
const makeOpacitySection = (part: string): Section => ({
  group: field,
  icon: olderOpacitySection.icon,
  values: {
    [`${part}Opacity`]: value(`${part}Opacity`, `${part} opacity`, {
      subject: `the ${part.toLowerCase()} opacity, between 0 (fully transparent) and 255 (opaque)`,
      sentence: `the ${part.toLowerCase()} opacity`,
      value: { type: 'number', label: 'Opacity (0-255)' },
    }),
  },
});
/**
 * Shared by the conditions about focus and submission and by the focus action.
 */
const focusIcons = { icon: 'res/conditions/surObjet24.png', smallIcon: 'res/conditions/surObjet.png' };

/**
 * The keys name the instructions: JsExtension finds the expression 'Font size' by its key, so the
 * two must change together. Methods are given as plain texts, some put together by the helpers, so
 * renaming one in the runtime object needs a search here. The font name has a getter among the
 * values but its setter as an action of its own, because that takes a font resource as its
 * parameter. The input types are offered by their stored names, such as 'text area', and not by
 * their labels.
 */
export const instructions: Section[] = [
  olderTextSection,
  { ...textExpressionSection, isHidden: true },
  {
    icon: textIcon,
    values: {
      Placeholder: value('Placeholder', 'Placeholder', {
        type: 'string',
        value: { type: 'string', label: 'Text' },
      }),
    },
  },
  {
    group: 'Font',
    icon: olderOpacitySection.icon,
    values: { 'Font size': value('FontSize', 'Font size') },
    numbers: {
      // The name of the value above has a space, so that its expression can't be typed: this one can.
      FontSize: { name: 'Font size', help: 'Return the font size.', call: 'getFontSize' },
    },
  },
  {
    group: 'Font',
    icon: 'res/conditions/font24.png',
    values: {
      FontResourceName: {
        name: 'Font name',
        subject: 'the font name',
        type: 'string',
        get: 'getFontResourceName',
      },
    },
  },
  {
    ...fontIcons,
    group: 'Font',
    actions: {
      SetFontResourceName: {
        name: 'Font name',
        help: 'Set the font of the object.',
        sentence: 'Set the font of {object} to {fontResourceName}',
        parameters: { fontResourceName: { type: 'fontResource', label: 'Font resource name' } },
        call: 'setFontResourceName',
      },
    },
  },
  {
    group: 'Type',
    icon: textIcon,
    values: {
      InputType: value('InputType', 'Input type', {
        type: 'string',
        value: {
          type: 'stringWithSelector',
          label: 'Input type',
          extraInfo: JSON.stringify(inputTypes.map(([type]) => type)),
        },
      }),
    },
  },
  makeColorSection('Text'),
  makeColorSection('Fill'),
  makeOpacitySection('Fill'),
  makeColorSection('Border'),
  makeOpacitySection('Border'),
  {
    group: field,
    icon: 'res/conditions/outlineSize24_black.png',
    values: { BorderWidth: value('BorderWidth', 'Border width') },
  },
  {
    icon: textIcon,
    values: {
      ReadOnly: {
        name: 'Read-only',
        subject: 'the text input is read-only',
        sentence: 'read-only',
        type: 'boolean',
        value: { type: 'boolean', label: 'Read-only?' },
        get: 'isReadOnly',
        set: 'setReadOnly',
      },
      Disabled: {
        name: 'Disabled',
        subject: 'the text input is disabled',
        sentence: 'disabled',
        type: 'boolean',
        get: 'isDisabled',
        set: 'setDisabled',
      },
      SpellCheck: {
        name: 'Spell check enabled',
        subject: 'spell check is enabled',
        sentence: 'spell check enabled',
        type: 'boolean',
        get: 'isSpellCheckEnabled',
        set: 'setSpellCheck',
      },
    },
  },
  olderOpacitySection,
  {
    ...focusIcons,
    conditions: {
      Focused: {
        name: 'Focused',
        help: 'Check if the text input is focused (the cursor is in the field and player can type text in).',
        sentence: '{object} is focused',
        call: 'isFocused',
      },
      IsInputSubmitted: {
        name: 'Input is submitted',
        help: 'Check if the input is submitted, which usually happens when the Enter key is pressed on a keyboard, or a specific button on mobile virtual keyboards.',
        sentence: '{object} value was submitted',
        call: 'isSubmitted',
      },
    },
    actions: {
      Focus: {
        name: 'Focus',
        help: 'Focus the input so that text can be entered (like if it was touched/clicked).',
        sentence: 'Focus {object}',
        call: 'focus',
      },
    },
  },
];
