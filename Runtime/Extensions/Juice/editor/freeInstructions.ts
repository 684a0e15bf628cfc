import { color, expression, objects, type Parameter, type Parameters, text } from '@core/tables/parameters';
import type { Section } from '@core/tables/sections';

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

const layer: Parameter = { type: 'layer', label: 'Layer (base layer if empty)', default: '""' };
const style: Parameters = {
  color: color('Color', '"255;255;255"'),
  size: expression('Size (pixels)', '36'),
  duration: expression('Duration (seconds)', '0.8'),
};

export const freeInstructions: Section[] = [
  {
    ...screenShakeGroup,
    tools: 'juice',
    conditions: {
      IsShaking: {
        name: 'Screen is shaking',
        help: 'Checks if a layer camera is shaking.',
        sentence: 'The camera of layer {layer} is shaking',
        parameters: { layer },
        call: 'isShaking',
      },
    },
    actions: {
      ShakeCamera: {
        name: 'Shake the screen',
        help: 'Shakes a layer camera smoothly. Each shake adds "trauma": several hits in a row shake more, then it calms down. Light hit: 0.3 to 0.4, heavy hit: 0.6 to 0.7, explosion: 1.',
        sentence: 'Shake the camera of layer {layer}: intensity {intensity} for {duration} s',
        parameters: {
          layer,
          intensity: expression('Intensity (0 to 1)', '0.5'),
          duration: expression('Duration (seconds)', '0.4'),
          maximumOffset: {
            ...expression('Maximum offset (pixels on screen)', '40'),
            longDescription:
              'How far the camera moves at intensity 1. The shake grows with the square of the intensity.',
          },
          frequency: expression('Frequency (shakes per second)', '16'),
          rotationShake: {
            ...expression('Rotation shake (maximum degrees, 0 = no rotation)', '0'),
            longDescription: 'For example 3 for a heavy hit.',
          },
        },
        call: 'shakeCamera',
      },
      StopShake: {
        name: 'Stop the screen shake',
        help: 'Stops the shake of a layer camera at once.',
        sentence: 'Stop the shake of layer {layer}',
        parameters: { layer },
        call: 'stopShake',
      },
    },
    numbers: {
      Trauma: {
        name: 'Shake trauma',
        help: 'Current shake trauma of a layer camera (0 to 1).',
        parameters: { layer: { type: 'layer', label: 'Layer (base layer if empty)', isOptional: true } },
        call: 'trauma',
      },
    },
  },
  {
    ...hitStopGroup,
    tools: 'juice',
    conditions: {
      IsHitStopActive: {
        name: 'Hit stop is running',
        help: 'Checks if a hit stop is running.',
        sentence: 'A hit stop is running',
        call: 'isHitStopActive',
      },
    },
    actions: {
      HitStop: {
        name: 'Hit stop (freeze the game)',
        help: 'Freezes (or slows down) the whole game for a few milliseconds, then resumes: the classic impact freeze. It uses the scene time scale, so movement, animations, timers, tweens and "wait" actions all pause together. The screen shake and floating numbers keep moving. Typical: 60 to 120 ms for a hit, 200 ms or slow motion for a final blow.',
        sentence: 'Hit stop for {duration} ms (time scale {timeScaleDuring})',
        parameters: {
          duration: expression('Duration (milliseconds, real time)', '80'),
          timeScaleDuring: expression('Time scale during the hit stop (0 = freeze, 0.2 = slow motion)', '0'),
          easeBackToNormal: expression('Ease back to normal speed (milliseconds, 0 = at once)', '0'),
        },
        call: 'hitStop',
      },
      CancelHitStop: {
        name: 'End the hit stop',
        help: 'Ends the current hit stop at once (the time scale goes back to what it was).',
        sentence: 'End the hit stop',
        call: 'cancelHitStop',
      },
    },
  },
  {
    ...floatingNumbersGroup,
    tools: 'juice',
    actions: {
      PopNumberOnObject: {
        name: 'Pop a number above an object',
        help: 'Shows a number (damage, score, coins) that pops above the object, rises and fades away.',
        sentence: 'Pop the number {number} above {object} (color {color}, size {size})',
        parameters: { object: objects('Object'), number: expression('Number'), ...style },
        call: 'popNumberOnObject',
      },
      PopNumber: {
        name: 'Pop a number at a position',
        help: 'Shows a number (damage, score, coins) that pops at a position, rises and fades away.',
        sentence:
          'Pop the number {number} at {xPosition};{yPosition} on layer {layer} (color {color}, size {size})',
        parameters: {
          number: expression('Number'),
          xPosition: expression('X position'),
          yPosition: expression('Y position'),
          layer,
          ...style,
        },
        call: 'popNumber',
      },
      PopTextOnObject: {
        name: 'Pop a text above an object',
        help: 'Shows a short text ("Critical!", "+1 life") that pops above the object, rises and fades away.',
        sentence: 'Pop the text {text} above {object} (color {color}, size {size})',
        parameters: { object: objects('Object'), text: text('Text'), ...style },
        call: 'popTextOnObject',
      },
      PopText: {
        name: 'Pop a text at a position',
        help: 'Shows a short text ("Critical!", "+1 life") that pops at a position, rises and fades away.',
        sentence:
          'Pop the text {text} at {xPosition};{yPosition} on layer {layer} (color {color}, size {size})',
        parameters: {
          text: text('Text'),
          xPosition: expression('X position'),
          yPosition: expression('Y position'),
          layer,
          ...style,
        },
        call: 'popText',
      },
      SetNumbersStyle: {
        name: 'Floating numbers style',
        help: 'Floating numbers and texts use the font, outline and shadow of a text object (style it in the editor; it does not need to be on the scene). The color and size still come from each "Pop" action.',
        sentence: 'Floating numbers use the style of {textObject}',
        parameters: { textObject: objects('Text object', 'TextObject::Text') },
        call: 'setNumbersStyle',
      },
      UseDefaultNumbersStyle: {
        name: 'Default floating numbers style',
        help: 'Floating numbers and texts use the default style again (bold, dark outline, small shadow).',
        sentence: 'Floating numbers use the default style',
        call: 'useDefaultNumbersStyle',
      },
    },
    numbers: {
      FloatingNumbersCount: {
        name: 'Floating numbers on screen',
        help: 'Number of floating numbers and texts currently shown.',
        call: 'floatingNumbersCount',
      },
    },
  },
];
