import type { InstructionRow, ParameterRow } from '@core/tables/instructionTable';

const screenShakeGroup = {
  group: 'Screen shake',
  icon: 'res/actions/camera24.png',
  smallIcon: 'res/actions/camera.png',
};
const hitStopGroup = {
  group: 'Hit stop',
  icon: 'res/actions/pauseTimer24.png',
  smallIcon: 'res/actions/pauseTimer.png',
};
const floatingNumbersGroup = {
  group: 'Floating numbers',
  icon: 'res/actions/texte24.png',
  smallIcon: 'res/actions/texte.png',
};

const layer: ParameterRow = { type: 'layer', label: 'Layer (base layer if empty)', default: '""' };
const style: ParameterRow[] = [
  { type: 'color', label: 'Color', default: '"255;255;255"' },
  { type: 'expression', label: 'Size (pixels)', default: '36' },
  { type: 'expression', label: 'Duration (seconds)', default: '0.8' },
];

export const freeInstructions: InstructionRow[] = [
  {
    kind: 'action',
    name: 'ShakeCamera',
    fullName: 'Shake the screen',
    description:
      'Shakes a layer camera smoothly. Each shake adds "trauma": several hits in a row shake more, then it calms down. Light hit: 0.3 to 0.4, heavy hit: 0.6 to 0.7, explosion: 1.',
    sentence: 'Shake the camera of layer _PARAM1_: intensity _PARAM2_ for _PARAM3_ s',
    ...screenShakeGroup,
    parameters: [
      layer,
      { type: 'expression', label: 'Intensity (0 to 1)', default: '0.5' },
      { type: 'expression', label: 'Duration (seconds)', default: '0.4' },
      {
        type: 'expression',
        label: 'Maximum offset (pixels on screen)',
        default: '40',
        longDescription:
          'How far the camera moves at intensity 1. The shake grows with the square of the intensity.',
      },
      { type: 'expression', label: 'Frequency (shakes per second)', default: '16' },
      {
        type: 'expression',
        label: 'Rotation shake (maximum degrees, 0 = no rotation)',
        default: '0',
        longDescription: 'For example 3 for a heavy hit.',
      },
    ],
    call: 'vnrt.evtTools.juice.shakeCamera',
  },
  {
    kind: 'action',
    name: 'StopShake',
    fullName: 'Stop the screen shake',
    description: 'Stops the shake of a layer camera at once.',
    sentence: 'Stop the shake of layer _PARAM1_',
    ...screenShakeGroup,
    parameters: [layer],
    call: 'vnrt.evtTools.juice.stopShake',
  },
  {
    kind: 'condition',
    name: 'IsShaking',
    fullName: 'Screen is shaking',
    description: 'Checks if a layer camera is shaking.',
    sentence: 'The camera of layer _PARAM1_ is shaking',
    ...screenShakeGroup,
    parameters: [layer],
    call: 'vnrt.evtTools.juice.isShaking',
  },
  {
    kind: 'number',
    name: 'Trauma',
    fullName: 'Shake trauma',
    description: 'Current shake trauma of a layer camera (0 to 1).',
    ...screenShakeGroup,
    parameters: [{ type: 'layer', label: 'Layer (base layer if empty)', isOptional: true }],
    call: 'vnrt.evtTools.juice.trauma',
  },
  {
    kind: 'action',
    name: 'HitStop',
    fullName: 'Hit stop (freeze the game)',
    description:
      'Freezes (or slows down) the whole game for a few milliseconds, then resumes: the classic impact freeze. It uses the scene time scale, so movement, animations, timers, tweens and "wait" actions all pause together. The screen shake and floating numbers keep moving. Typical: 60 to 120 ms for a hit, 200 ms or slow motion for a final blow.',
    sentence: 'Hit stop for _PARAM1_ ms (time scale _PARAM2_)',
    ...hitStopGroup,
    parameters: [
      { type: 'expression', label: 'Duration (milliseconds, real time)', default: '80' },
      {
        type: 'expression',
        label: 'Time scale during the hit stop (0 = freeze, 0.2 = slow motion)',
        default: '0',
      },
      { type: 'expression', label: 'Ease back to normal speed (milliseconds, 0 = at once)', default: '0' },
    ],
    call: 'vnrt.evtTools.juice.hitStop',
  },
  {
    kind: 'action',
    name: 'CancelHitStop',
    fullName: 'End the hit stop',
    description: 'Ends the current hit stop at once (the time scale goes back to what it was).',
    sentence: 'End the hit stop',
    ...hitStopGroup,
    call: 'vnrt.evtTools.juice.cancelHitStop',
  },
  {
    kind: 'condition',
    name: 'IsHitStopActive',
    fullName: 'Hit stop is running',
    description: 'Checks if a hit stop is running.',
    sentence: 'A hit stop is running',
    ...hitStopGroup,
    call: 'vnrt.evtTools.juice.isHitStopActive',
  },
  {
    kind: 'action',
    name: 'PopNumberOnObject',
    fullName: 'Pop a number above an object',
    description: 'Shows a number (damage, score, coins) that pops above the object, rises and fades away.',
    sentence: 'Pop the number _PARAM2_ above _PARAM1_ (color _PARAM3_, size _PARAM4_)',
    ...floatingNumbersGroup,
    parameters: [{ type: 'objectList', label: 'Object' }, { type: 'expression', label: 'Number' }, ...style],
    call: 'vnrt.evtTools.juice.popNumberOnObject',
  },
  {
    kind: 'action',
    name: 'PopNumber',
    fullName: 'Pop a number at a position',
    description: 'Shows a number (damage, score, coins) that pops at a position, rises and fades away.',
    sentence:
      'Pop the number _PARAM1_ at _PARAM2_;_PARAM3_ on layer _PARAM4_ (color _PARAM5_, size _PARAM6_)',
    ...floatingNumbersGroup,
    parameters: [
      { type: 'expression', label: 'Number' },
      { type: 'expression', label: 'X position' },
      { type: 'expression', label: 'Y position' },
      layer,
      ...style,
    ],
    call: 'vnrt.evtTools.juice.popNumber',
  },
  {
    kind: 'action',
    name: 'PopTextOnObject',
    fullName: 'Pop a text above an object',
    description:
      'Shows a short text ("Critical!", "+1 life") that pops above the object, rises and fades away.',
    sentence: 'Pop the text _PARAM2_ above _PARAM1_ (color _PARAM3_, size _PARAM4_)',
    ...floatingNumbersGroup,
    parameters: [{ type: 'objectList', label: 'Object' }, { type: 'string', label: 'Text' }, ...style],
    call: 'vnrt.evtTools.juice.popTextOnObject',
  },
  {
    kind: 'action',
    name: 'PopText',
    fullName: 'Pop a text at a position',
    description: 'Shows a short text ("Critical!", "+1 life") that pops at a position, rises and fades away.',
    sentence: 'Pop the text _PARAM1_ at _PARAM2_;_PARAM3_ on layer _PARAM4_ (color _PARAM5_, size _PARAM6_)',
    ...floatingNumbersGroup,
    parameters: [
      { type: 'string', label: 'Text' },
      { type: 'expression', label: 'X position' },
      { type: 'expression', label: 'Y position' },
      layer,
      ...style,
    ],
    call: 'vnrt.evtTools.juice.popText',
  },
  {
    kind: 'action',
    name: 'SetNumbersStyle',
    fullName: 'Floating numbers style',
    description:
      'Floating numbers and texts use the font, outline and shadow of a text object (style it in the editor; it does not need to be on the scene). The color and size still come from each "Pop" action.',
    sentence: 'Floating numbers use the style of _PARAM1_',
    ...floatingNumbersGroup,
    parameters: [{ type: 'objectList', label: 'Text object', extraInfo: 'TextObject::Text' }],
    call: 'vnrt.evtTools.juice.setNumbersStyle',
  },
  {
    kind: 'action',
    name: 'UseDefaultNumbersStyle',
    fullName: 'Default floating numbers style',
    description: 'Floating numbers and texts use the default style again (bold, dark outline, small shadow).',
    sentence: 'Floating numbers use the default style',
    ...floatingNumbersGroup,
    call: 'vnrt.evtTools.juice.useDefaultNumbersStyle',
  },
  {
    kind: 'number',
    name: 'FloatingNumbersCount',
    fullName: 'Floating numbers on screen',
    description: 'Number of floating numbers and texts currently shown.',
    ...floatingNumbersGroup,
    call: 'vnrt.evtTools.juice.floatingNumbersCount',
  },
];
