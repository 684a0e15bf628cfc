import { ShapePainterObject } from '../model/objects/ShapePainterObject';
import type { ExtensionDeclaration } from './declarations';
import { action, numberProperty } from './entries';
import { color, number, type Parameters, yesNo } from './parameters';

const icon = 'CppPlatform/Extensions/primitivedrawingicon.png';

const center: Parameters = { x: number('X position of the center'), y: number('Y position of the center') };
const ends: Parameters = {
  x1: number('Start X position'),
  y1: number('Start Y position'),
  x2: number('End X position'),
  y2: number('End Y position'),
};

export const shapePainter: ExtensionDeclaration = {
  name: 'PrimitiveDrawing',
  fullName: 'Shape painter',
  help: 'Draw lines, rectangles, circles and other shapes.',
  category: 'Advanced',
  icon,
  helpPath: '/objects/shape_painter',
  hasPrefix: true,
  objects: {
    Drawer: {
      name: 'Shape painter',
      help: 'Draws lines, rectangles, circles and other shapes with events.',
      icon,
      category: 'Advanced',
      helpPath: '/objects/shape_painter',
      behaviors: ['EffectCapability::EffectBehavior'],
      configuration: () => new ShapePainterObject(),
      sections: [
        {
          group: 'Drawing',
          icon,
          actions: {
            Rectangle: action(
              'Rectangle',
              'Draw a rectangle.',
              'Draw from {x1}; {y1} to {x2}; {y2} a rectangle with {object}',
              {
                x1: number('Left X position'),
                y1: number('Top Y position'),
                x2: number('Right X position'),
                y2: number('Bottom Y position'),
              },
              'drawRectangle',
            ),
            Circle: action(
              'Circle',
              'Draw a circle.',
              'Draw at {x}; {y} a circle of radius {radius} with {object}',
              { ...center, radius: number('Radius (in pixels)') },
              'drawCircle',
            ),
            Ellipse: action(
              'Ellipse',
              'Draw an ellipse.',
              'Draw at {x}; {y} an ellipse of {width} x {height} pixels with {object}',
              { ...center, width: number('Width'), height: number('Height') },
              'drawEllipse',
            ),
            Line: action(
              'Line',
              'Draw a line.',
              'Draw from {x1}; {y1} to {x2}; {y2} a line (thickness: {thickness}) with {object}',
              { ...ends, thickness: number('Thickness (in pixels)') },
              'drawLine',
            ),
            Arc: action(
              'Arc',
              'Draw a part of a circle.',
              'Draw at {x}; {y} an arc of radius {radius} from {start}° to {end}° with {object}',
              {
                ...center,
                radius: number('Radius (in pixels)'),
                start: number('Start angle (in degrees)'),
                end: number('End angle (in degrees)'),
                isClosed: yesNo('Close the shape', 'no'),
              },
              'drawArc',
            ),
            BeginPath: action(
              'Begin a shape',
              'Begin to draw a shape of your own. Add lines to it, then close it.',
              'Begin a shape at {x}; {y} with {object}',
              { x: number('X position'), y: number('Y position') },
              'beginPath',
            ),
            PathLineTo: action(
              'Line of a shape',
              'Continue the shape that was begun with a straight line.',
              'Continue the shape of {object} with a line to {x}; {y}',
              { x: number('X position'), y: number('Y position') },
              'addPathLine',
            ),
            EndPath: {
              name: 'Close a shape',
              help: 'Draw the shape that was begun.',
              sentence: 'Close the shape of {object}',
              call: 'endPath',
            },
            Clear: {
              name: 'Clear shapes',
              help: 'Remove everything that was drawn.',
              sentence: 'Clear the shapes of {object}',
              call: 'clearShapes',
            },
          },
        },
        {
          group: 'Setup',
          icon,
          actions: {
            SetFillColor: action(
              'Fill color',
              'Change the color inside the next shapes.',
              'Change the fill color of {object} to {color}',
              { color: color('Fill color') },
              'setFillColor',
            ),
            SetOutlineColor: action(
              'Outline color',
              'Change the color of the lines of the next shapes.',
              'Change the outline color of {object} to {color}',
              { color: color('Outline color') },
              'setOutlineColor',
            ),
          },
          values: {
            FillOpacity: numberProperty('FillOpacity', 'Fill opacity', 'Opacity (0-255)'),
            OutlineOpacity: numberProperty('OutlineOpacity', 'Outline opacity', 'Opacity (0-255)'),
            OutlineSize: numberProperty('OutlineSize', 'Outline size', 'Size (in pixels)'),
          },
        },
      ],
    },
  },
};
