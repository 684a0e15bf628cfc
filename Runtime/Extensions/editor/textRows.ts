import type { InstructionRow } from '@core/tables/instructionTable';

/* What the objects that show a text declare alike. */

export const alignmentChoices = [
  ['left', 'Left'],
  ['center', 'Center'],
  ['right', 'Right'],
] as const;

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

export const wordWrapRows = (conditionName: string): InstructionRow[] => [
  {
    kind: 'condition',
    name: conditionName,
    fullName: 'Word wrapping',
    description: 'Check if word wrapping is enabled.',
    sentence: '_PARAM0_ word wrapping is enabled',
    icon: 'res/conditions/wordWrap24_black.png',
    smallIcon: 'res/conditions/wordWrap_black.png',
    call: 'isWrapping',
  },
  {
    kind: 'action',
    name: 'SetWordWrap',
    fullName: 'Word wrapping',
    description: 'Activate or deactivate word wrapping.',
    sentence: 'Activate word wrapping of _PARAM0_: _PARAM1_',
    icon: 'res/actions/wordWrap24_black.png',
    smallIcon: 'res/actions/wordWrap_black.png',
    parameters: [{ type: 'yesorno', label: 'Activate word wrapping' }],
    call: 'setWrapping',
  },
];

export const textIcon = 'res/conditions/text24_black.png';
export const colorIcons = { icon: 'res/actions/color24.png', smallIcon: 'res/actions/color.png' };
export const fontIcons = { icon: 'res/actions/font24.png', smallIcon: 'res/actions/font.png' };

export const textExpressionRow: InstructionRow = {
  kind: 'text',
  name: 'Text',
  fullName: 'Text',
  description: 'Return the text.',
  icon: textIcon,
  call: 'getText',
};

// For older games: capabilities offer these two now.
export const olderTextRow: InstructionRow = {
  kind: 'value',
  name: 'Text',
  fullName: 'Text',
  description: 'the text',
  sentence: 'the text',
  icon: textIcon,
  operand: { type: 'string', label: 'Text' },
  call: 'setText',
  getter: 'getText',
  isHidden: true,
};
export const olderOpacityRow: InstructionRow = {
  kind: 'value',
  name: 'Opacity',
  fullName: 'Opacity',
  description: 'the opacity, between 0 (fully transparent) and 255 (opaque)',
  sentence: 'the opacity',
  icon: 'res/conditions/opacity24.png',
  operand: { type: 'number', label: 'Opacity (0-255)' },
  call: 'setOpacity',
  getter: 'getOpacity',
  isHidden: true,
};
