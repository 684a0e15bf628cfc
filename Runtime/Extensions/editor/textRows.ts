/*
 * Holds the rows and sections that declarations of text objects put into their tables, as plain
 * data without behavior. The entries name methods as strings, under call, get and set, so an
 * object that uses a section must have methods of exactly those names. Renaming such a method
 * means changing the text here too.
 */
import { yesNo } from '@core/tables/parameters';
import type { Section } from '@core/tables/sections';

/* What the objects that show a text declare alike. */

export const alignmentChoices = [
  ['left', 'Left'],
  ['center', 'Center'],
  ['right', 'Right'],
] as const;

/**
 * The fallback has to be the first part of one of the choices, which are pairs of a stored value
 * and a label. The const assertion keeps these as literal types instead of plain strings.
 */
export const verticalAlignmentRow = {
  name: 'verticalTextAlignment',
  type: 'choice',
  fallback: 'top',
  isNeverEmpty: true,
  label: 'Vertical alignment',
  group: 'Appearance',
  choices: [
    ['top', 'Top'],
    ['center', 'Center'],
    ['bottom', 'Bottom'],
  ],
} as const;

/**
 * A function, because the condition goes by a name that the caller picks, while the action is
 * SetWordWrap for each of them. The condition and the action need separate sections, as their
 * icons differ.
 */
export const wordWrapSections = (conditionName: string): Section[] => [
  {
    icon: 'res/conditions/wordWrap24_black.png',
    smallIcon: 'res/conditions/wordWrap_black.png',
    isUnscoped: true,
    conditions: {
      [conditionName]: {
        name: 'Word wrapping',
        help: 'Check if word wrapping is enabled.',
        sentence: '{object} word wrapping is enabled',
        call: 'isWrapping',
      },
    },
  },
  {
    icon: 'res/actions/wordWrap24_black.png',
    smallIcon: 'res/actions/wordWrap_black.png',
    isUnscoped: true,
    actions: {
      SetWordWrap: {
        name: 'Word wrapping',
        help: 'Activate or deactivate word wrapping.',
        sentence: 'Activate word wrapping of {object}: {activateWordWrapping}',
        parameters: { activateWordWrapping: yesNo('Activate word wrapping') },
        call: 'setWrapping',
      },
    },
  },
];

export const textIcon = 'res/conditions/text24_black.png';
export const colorIcons = { icon: 'res/actions/color24.png', smallIcon: 'res/actions/color.png' };
export const fontIcons = { icon: 'res/actions/font24.png', smallIcon: 'res/actions/font.png' };

/**
 * Gives only an expression that reads the text, through the same getText as the hidden entry
 * below.
 */
export const textExpressionSection: Section = {
  icon: textIcon,
  texts: {
    Text: { name: 'Text', help: 'Return the text.', call: 'getText' },
  },
};

// For older games: capabilities offer these two now.
export const olderTextSection: Section = {
  icon: textIcon,
  values: {
    Text: {
      name: 'Text',
      subject: 'the text',
      type: 'string',
      value: { type: 'string', label: 'Text' },
      isHidden: true,
      get: 'getText',
      set: 'setText',
    },
  },
};
/**
 * Hidden like the older text, so it is still declared but not offered. The range from 0 to 255
 * stands only in the wording; the value itself is declared as a plain number.
 */
export const olderOpacitySection: Section = {
  icon: 'res/conditions/opacity24.png',
  values: {
    Opacity: {
      name: 'Opacity',
      subject: 'the opacity, between 0 (fully transparent) and 255 (opaque)',
      sentence: 'the opacity',
      value: { type: 'number', label: 'Opacity (0-255)' },
      isHidden: true,
      get: 'getOpacity',
      set: 'setOpacity',
    },
  },
};
