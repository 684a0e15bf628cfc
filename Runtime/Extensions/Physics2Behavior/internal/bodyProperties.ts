/*
 * Holds the settings of a physics body and of its world as two constant tables of plain data, with
 * no logic of their own. Each row gives a setting its name, value type, default and label, and
 * some add choices, a unit, a group or a `parse` function from the shared helpers. `as const
 * satisfies PropertyRow[]` checks every row against the common shape while keeping the exact names
 * and literals in the type, so other code can derive types from them. Both tables are built once
 * when the module loads, and the compiler treats them as read-only.
 */
import type { PropertyRow } from '@core/tables/propertyTable';
import { parseAtLeastZero, parseInteger, parseOnlyOneAsTrue } from '@core/tables/propertyValues';

/**
 * Kept apart from its row so the same list can also serve as a type, through `(typeof
 * bodyTypes)[number]`. The `bodyType` row accepts nothing outside this list, so its default,
 * 'Dynamic', has to stay in it.
 */
export const bodyTypes = ['Static', 'Dynamic', 'Kinematic'] as const;

/**
 * The rows depend on each other in places. `shape` decides what the two dimensions mean: 40 in
 * `shapeDimensionA` is a width for a box but a radius for a circle. `vertices` and `polygonOrigin`
 * matter for a polygon, and the default '[]' is an empty list of points. In the bitmasks, layer n
 * is worth 2 to the power n - 1, so layers 1 and 3 together give 1 + 4 = 5, and all 16 give 65535.
 * Both masks default to 1, which is layer 1 alone.
 */
export const bodyProperties = [
  {
    name: 'bodyType',
    type: 'choice',
    value: 'Dynamic',
    label: 'Type',
    description:
      "A static object won't move (perfect for obstacles). Dynamic objects can move. Kinematic will move according to forces applied to it only (useful for characters or specific mechanisms).",
    choices: bodyTypes,
    acceptsOnlyChoices: true,
  },
  {
    name: 'bullet',
    type: 'boolean',
    value: false,
    label: 'Considered as a bullet',
    description: 'Useful for fast moving objects which requires a more accurate collision detection.',
    group: 'Physics body advanced settings',
    advanced: true,
    parse: parseOnlyOneAsTrue,
  },
  {
    name: 'fixedRotation',
    type: 'boolean',
    value: false,
    label: 'Fixed Rotation',
    description:
      "If enabled, the object won't rotate and will stay at the same angle. Useful for characters for example.",
    group: 'Movement',
    parse: parseOnlyOneAsTrue,
  },
  {
    name: 'canSleep',
    type: 'boolean',
    value: true,
    label: 'Can be put to sleep by the engine',
    description:
      "Allows the physics engine to stop computing interaction with the object when it's not touched. It's recommended to keep this on.",
    group: 'Physics body advanced settings',
    advanced: true,
    parse: parseOnlyOneAsTrue,
  },
  {
    name: 'shape',
    type: 'choice',
    value: 'Box',
    label: 'Shape',
    description:
      'The shape used for collisions. It gives their meaning to the dimension properties. A polygon is defined by its "Vertices" and positioned according to "Polygon origin".',
    choices: ['Box', 'Circle', 'Edge', 'Polygon'],
    acceptsOnlyChoices: true,
    affectsOthers: true,
  },
  {
    name: 'shapeDimensionA',
    type: 'number',
    value: 0,
    label: 'Width',
    description:
      'Width of the box, radius of the circle or length of the edge. Use 0 to follow the object size.',
    unitName: 'Pixel',
  },
  {
    name: 'shapeDimensionB',
    type: 'number',
    value: 0,
    label: 'Height',
    description:
      'Height of the box, or angle of the edge in degrees. Not used by a circle. Use 0 to follow the object height.',
    unitName: 'Pixel',
  },
  {
    name: 'shapeOffsetX',
    type: 'number',
    value: 0,
    label: 'Shape offset X',
    description: 'Offset of the collision shape relative to the object center, on the X axis.',
    unitName: 'Pixel',
    advanced: true,
  },
  {
    name: 'shapeOffsetY',
    type: 'number',
    value: 0,
    label: 'Shape offset Y',
    description: 'Offset of the collision shape relative to the object center, on the Y axis.',
    unitName: 'Pixel',
    advanced: true,
  },
  {
    name: 'polygonOrigin',
    type: 'choice',
    value: 'Center',
    label: 'Polygon origin',
    description: 'Point of the object the polygon vertices are relative to.',
    choices: ['Center', 'Origin', 'TopLeft'],
    acceptsOnlyChoices: true,
  },
  // Stored as a list of points, and shown as its JSON.
  { name: 'vertices', type: 'string', value: '[]', label: 'Vertices' },
  {
    name: 'density',
    type: 'number',
    value: 1,
    label: 'Density',
    description:
      'Define the weight of the object, according to its size. The bigger the density, the heavier the object.',
  },
  {
    name: 'friction',
    type: 'number',
    value: 0.3,
    label: 'Friction',
    description: 'The friction applied when touching other objects. The higher the value, the more friction.',
    group: 'Movement',
  },
  {
    name: 'restitution',
    type: 'number',
    value: 0.1,
    label: 'Restitution',
    description:
      'The "bounciness" of the object. The higher the value, the more other objects will bounce against it.',
    group: 'Movement',
  },
  {
    name: 'linearDamping',
    type: 'number',
    value: 0.1,
    label: 'Linear Damping',
    group: 'Movement',
    parse: parseAtLeastZero,
  },
  {
    name: 'angularDamping',
    type: 'number',
    value: 0.1,
    label: 'Angular Damping',
    group: 'Movement',
    parse: parseAtLeastZero,
  },
  {
    name: 'gravityScale',
    type: 'number',
    value: 1,
    label: 'Gravity Scale',
    group: 'Gravity',
    advanced: true,
  },
  {
    name: 'layers',
    type: 'bitmask',
    value: 1,
    label: 'Layers',
    description:
      'Layers the object belongs to, as a bitmask: layer 1 is 1, layer 2 is 2, layer 3 is 4, and so on up to layer 16 which is 32768.',
    group: 'Collision filtering',
    advanced: true,
    extraInfo: 'bitCount=16',
    parse: parseInteger,
  },
  {
    name: 'masks',
    type: 'bitmask',
    value: 1,
    label: 'Masks (collides with)',
    description:
      'Layers the object can collide with, as a bitmask: layer 1 is 1, layer 2 is 2, layer 3 is 4, and so on up to layer 16 which is 32768.',
    group: 'Collision filtering',
    advanced: true,
    extraInfo: 'bitCount=16',
    parse: parseInteger,
  },
] as const satisfies PropertyRow[];

/**
 * The default gravity is (0, 9.8), so it acts along the Y axis only. The three scales share the
 * default 100 and therefore agree until one of them is changed; a new default has to be given to
 * all three to keep that. `worldScale` is the one row here with its own `parse`. Groups and
 * descriptions are optional in a row, so the compiler accepts these without them.
 */
export const worldProperties = [
  { name: 'gravityX', type: 'number', value: 0, label: '', unitName: 'Newton', advanced: true },
  { name: 'gravityY', type: 'number', value: 9.8, label: '', unitName: 'Newton', advanced: true },
  // Older projects have only these two.
  { name: 'scaleX', type: 'number', value: 100, label: '' },
  { name: 'scaleY', type: 'number', value: 100, label: '' },
  { name: 'worldScale', type: 'number', value: 100, label: '', advanced: true, parse: parseInteger },
] as const satisfies PropertyRow[];
