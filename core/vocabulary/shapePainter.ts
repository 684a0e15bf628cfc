/*
 * Describes an object that draws shapes through events, with one group for drawing and one for
 * colors, opacities and outline size. Most actions go through the action helper, which takes name,
 * help, sentence, parameters and call in that order, while EndPath and Clear are plain literals
 * because they have no parameters. The parameter sets for a center and for two ends are spread
 * into the shapes that need them. Colors apply to the shapes drawn next, so events have to set
 * them before drawing.
 */
import { ShapePainterObject } from '../model/objects/ShapePainterObject';
import { color, number, type Parameters, yesNo } from '../tables/parameters';
import type { ExtensionDeclaration } from './declarations';
import { action, numberProperty } from './entries';

const icon = 'CppPlatform/Extensions/primitivedrawingicon.png';

/**
 * Spread first in Circle, Ellipse and Arc, so x and y come before the sizes: Circle ends up with
 * the keys x, y, radius. The keys must stay x and y, since the sentences refer to {x} and {y}.
 */
const center: Parameters = { x: number('X position of the center'), y: number('Y position of the center') };
/**
 * Used by Line, which adds thickness after the four positions. Rectangle has the same keys but
 * writes its own entries, because there x1 and y1 are labelled as the left and top edges and not
 * as a start point.
 */
const ends: Parameters = {
  x1: number('Start X position'),
  y1: number('Start Y position'),
  x2: number('End X position'),
  y2: number('End Y position'),
};

/**
 * A shape of one's own takes several actions in a fixed order. For a triangle, BeginPath at 0; 0
 * is followed by PathLineTo 100; 0 and PathLineTo 50; 80, and EndPath then draws it. Arc takes its
 * angles in degrees, and its isClosed parameter is not part of the sentence. The two opacities are
 * on a scale of 0 to 255, so half opacity is about 128 and not 0.5.
 */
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
      help: 'Draws lines, rectangles, circles and other shapes with events. Nothing collides with them.',
      icon,
      category: 'Advanced',
      helpPath: '/objects/shape_painter',
      behaviors: ['EffectCapability::EffectBehavior'],
      // Each call gives a new ShapePainterObject, so that painters need not share their settings.
      configuration: () => new ShapePainterObject(),
      sections: [
        {
          group: 'Drawing',
          icon,
          actions: {
            Rectangle: action(
              'Rectangle',
              'Draw a rectangle.',
              'Draw a rectangle from {x1}; {y1} to {x2}; {y2} with {object}',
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
              'Draw a circle of radius {radius} at {x}; {y} with {object}',
              { ...center, radius: number('Radius (in pixels)') },
              'drawCircle',
            ),
            Ellipse: action(
              'Ellipse',
              'Draw an ellipse.',
              'Draw an ellipse of {width} x {height} pixels at {x}; {y} with {object}',
              { ...center, width: number('Width'), height: number('Height') },
              'drawEllipse',
            ),
            Line: action(
              'Line',
              'Draw a line.',
              'Draw a line from {x1}; {y1} to {x2}; {y2} with {object} (thickness: {thickness})',
              { ...ends, thickness: number('Thickness (in pixels)') },
              'drawLine',
            ),
            Arc: action(
              'Arc',
              'Draw part of a circle.',
              'Draw an arc of radius {radius} at {x}; {y} from {start}° to {end}° with {object}',
              {
                ...center,
                radius: number('Radius (in pixels)'),
                start: number('Start angle (in degrees)'),
                end: number('End angle (in degrees)'),
                isClosed: yesNo('Join its ends?', 'no'),
              },
              'drawArc',
            ),
            BeginPath: action(
              'Begin a shape',
              'Begin a shape of your own. Add lines to it, then close it to draw it.',
              'Begin a shape at {x}; {y} with {object}',
              { x: number('X position'), y: number('Y position') },
              'beginPath',
            ),
            PathLineTo: action(
              'Line of a shape',
              'Add a straight line to the shape that was begun.',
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
              'Change the color that the next shapes are filled with.',
              'Change the fill color of {object} to {color}',
              { color: color('Fill color') },
              'setFillColor',
            ),
            SetOutlineColor: action(
              'Outline color',
              'Change the color that the next shapes are outlined with.',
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
