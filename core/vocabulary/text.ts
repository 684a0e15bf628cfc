import { TextObject } from '../model/objects/TextObject';
import { choice, color, type Parameter, yesNo } from '../tables/parameters';
import type { ExtensionDeclaration } from './declarations';
import { action, advanced, numberProperty } from './entries';

const icon = 'CppPlatform/Extensions/texticon24.png';

const change = (name: string, help: string, sentence: string, value: Parameter, call: string) =>
  action(name, help, sentence, { value }, call);

export const textObject: ExtensionDeclaration = {
  name: 'TextObject',
  fullName: 'Text',
  help: 'Texts on the scene, such as scores, titles and dialogs.',
  category: 'Text',
  icon,
  helpPath: '/objects/text',
  hasPrefix: true,
  objects: {
    Text: {
      name: 'Text',
      help: 'A text on the scene, in one font and color.',
      icon,
      category: 'Text',
      helpPath: '/objects/text',
      behaviors: [
        'TextContainerCapability::TextContainerBehavior',
        'ResizableCapability::ResizableBehavior',
        'ScalableCapability::ScalableBehavior',
        'OpacityCapability::OpacityBehavior',
        'EffectCapability::EffectBehavior',
      ],
      configuration: () => new TextObject(),
      sections: [
        {
          group: 'Font',
          icon: 'res/actions/font24.png',
          values: {
            FontSize: numberProperty('CharacterSize', 'Font size', 'Font size'),
            LineHeight: numberProperty('LineHeight', 'Line height', 'Line height (in pixels)', {
              subject: 'the line height (0 for that of the font)',
              sentence: 'the line height',
              isAdvanced: true,
            }),
          },
          actions: {
            SetFont: change(
              'Font',
              'Change the font of a text.',
              'Change the font of {object} to {value}',
              { type: 'fontResource', label: 'Font resource name' },
              'setFontName',
            ),
            SetBold: change(
              'Bold',
              'Make a text bold, or not.',
              'Make {object} bold: {value}',
              yesNo('Bold?'),
              'setBold',
            ),
            SetItalic: change(
              'Italic',
              'Make a text italic, or not.',
              'Make {object} italic: {value}',
              yesNo('Italic?'),
              'setItalic',
            ),
            SetColor: change(
              'Text color',
              'Change the color of a text.',
              'Change the color of {object} to {value}',
              color('Color'),
              'setColor',
            ),
          },
        },
        {
          group: 'Layout',
          icon: 'res/actions/textAlign24.png',
          conditions: {
            IsWrapping: {
              name: 'Word wrapping',
              help: 'Check if a text that is too long for a line continues on the next one.',
              sentence: '{object} wraps long lines',
              call: 'isWrapping',
            },
          },
          actions: {
            SetWrapping: change(
              'Word wrapping',
              'Let a text that is too long for a line continue on the next one, or not.',
              'Wrap long lines of {object}: {value}',
              yesNo('Wrap long lines?'),
              'setWrapping',
            ),
            SetTextAlignment: change(
              'Text alignment',
              'Change how the lines of a text are aligned.',
              'Align {object}: {value}',
              choice('Alignment', ['left', 'center', 'right']),
              'setTextAlignment',
            ),
          },
          values: {
            WrappingWidth: numberProperty('WrappingWidth', 'Wrapping width', 'Width (in pixels)', {
              subject: 'the width at which long lines are wrapped',
              sentence: 'the wrapping width',
            }),
          },
        },
        {
          group: 'Outline and shadow',
          icon: 'res/conditions/outlineSize24_black.png',
          values: {
            OutlineThickness: numberProperty(
              'OutlineThickness',
              'Outline thickness',
              'Thickness (in pixels)',
              advanced,
            ),
          },
          actions: {
            EnableOutline: change(
              'Enable outline',
              'Draw a line around the letters, or not.',
              'Enable the outline of {object}: {value}',
              yesNo('Enable?'),
              'setOutlineEnabled',
            ),
            SetOutlineColor: change(
              'Outline color',
              'Change the color of the outline.',
              'Change the outline color of {object} to {value}',
              color('Color'),
              'setOutlineColor',
            ),
            EnableShadow: change(
              'Enable shadow',
              'Let the letters cast a shadow, or not.',
              'Enable the shadow of {object}: {value}',
              yesNo('Enable?'),
              'setShadowEnabled',
            ),
            SetShadowColor: change(
              'Shadow color',
              'Change the color of the shadow.',
              'Change the shadow color of {object} to {value}',
              color('Color'),
              'setShadowColor',
            ),
          },
        },
      ],
    },
  },
};
