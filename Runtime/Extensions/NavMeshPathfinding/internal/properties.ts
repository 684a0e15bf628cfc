import type { PropertyRow } from '@core/tables/propertyTable';
import { parseOnlyOneAsTrue } from '@core/tables/propertyValues';

export const characterProperties = [
  { name: 'acceleration', type: 'number', value: 400, label: 'Acceleration', unitName: 'PixelAcceleration' },
  { name: 'maxSpeed', type: 'number', value: 200, label: 'Max. speed', unitName: 'PixelSpeed' },
  {
    name: 'angularMaxSpeed',
    type: 'number',
    value: 180,
    label: 'Rotation speed',
    group: 'Rotation',
    unitName: 'AngularSpeed',
  },
  {
    name: 'rotateObject',
    type: 'boolean',
    value: true,
    label: 'Rotate object',
    group: 'Rotation',
    parse: parseOnlyOneAsTrue,
  },
  {
    name: 'angleOffset',
    type: 'number',
    value: 0,
    label: 'Angle offset',
    group: 'Rotation',
    unitName: 'DegreeAngle',
  },
  {
    name: 'radius',
    type: 'number',
    value: 0,
    label: 'Radius',
    description: 'Use the circle inside the object width and height when left to 0.',
    group: 'Collision',
    unitName: 'Pixel',
  },
  {
    name: 'avoidanceSightRange',
    type: 'number',
    value: 120,
    label: 'Avoidance sight range',
    group: 'Collision',
    unitName: 'Pixel',
  },
] as const satisfies PropertyRow[];

export const meshProperties = [
  { name: 'cellSize', type: 'number', value: 10, label: 'Cell size', unitName: 'Pixel', advanced: true },
  {
    name: 'cellDepth',
    type: 'number',
    value: 10,
    label: 'Cell depth',
    group: '3D only',
    unitName: 'Pixel',
    advanced: true,
  },
  {
    name: 'slopeMaxAngle',
    type: 'number',
    value: 50,
    label: 'Slope max. angle',
    group: '3D only',
    unitName: 'DegreeAngle',
    advanced: true,
  },
  {
    name: 'stairHeightMax',
    type: 'number',
    value: 20,
    label: 'Max. stair height',
    group: '3D only',
    unitName: 'Pixel',
    advanced: true,
  },
  {
    name: 'walkableRadius',
    type: 'number',
    value: -1,
    label: 'Walkable radius',
    description: 'The biggest character radius is automatically used when left negative.',
    unitName: 'Pixel',
    advanced: true,
  },
  {
    name: 'walkableDepth',
    type: 'number',
    value: 150,
    label: 'Walkable depth',
    description:
      'Minimum floor to ceiling height that will still allow the floor area to be considered walkable.',
    group: '3D only',
    unitName: 'Pixel',
    advanced: true,
  },
  {
    name: 'speedScaleY',
    type: 'number',
    value: 1,
    label: 'Y speed scale',
    description: 'Allow a depth effect for 2D games. Usually set to 0.5 for isometry.',
    group: '2D only',
    advanced: true,
  },
] as const satisfies PropertyRow[];

export const obstacleProperties = [
  {
    name: 'shape',
    type: 'choice',
    value: 'Box',
    label: 'Shape',
    description: 'Objects giving their own surface, like terrains, always use it.',
    choices: ['Box', 'Mesh'],
    acceptsOnlyChoices: true,
  },
  {
    name: 'meshShapeResourceName',
    type: 'resource',
    value: '',
    label: 'Simplified 3D model',
    extraInfo: 'model3D',
    description: "Leave empty to use object's one",
  },
  {
    name: 'obstacleOnly',
    type: 'boolean',
    value: false,
    label: 'Obstacle only',
    description:
      'Characters go around the object but can\'t walk on it (for example water or a table). Parts less than a step high above a floor can still be walked on. In 2D, objects that characters start on are floors, and the others are obstacles; once some are "Obstacle only", all others are floors.',
  },
] as const satisfies PropertyRow[];
