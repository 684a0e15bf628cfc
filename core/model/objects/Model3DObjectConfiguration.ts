/*
 * Describes the settings of an object that shows a 3D model as a table of rows and gives typed
 * getters for some of them. The getters read `content`, which the base class keeps, while
 * ClipsConfiguration adds the list of animations. `as const` keeps the names and choices literal
 * in `typeof rows`, which is passed on as a type argument.
 */
import { Model3DAnimation } from './ClipAnimation';
import { ClipsConfiguration } from './ClipsConfiguration';
import { degrees, pixels, seconds } from './numberRows';

/**
 * Shared by the width, height and depth rows, so that each starts at 100 in the same group.
 */
const size = { value: 100, group: 'Default size', ...pixels } as const;
/**
 * A row that differs must set its member after the spread: rotationX writes 90 there and starts at
 * 90, while rotationY keeps this 0.
 */
const rotation = { value: 0, group: 'Default orientation', ...degrees } as const;

/**
 * The first text of each pair is the value that is stored, as the default 'ModelOrigin' of both
 * point rows shows, and the second is its label. Changing a first text would leave saved objects
 * with a value that is no longer a choice.
 */
const points = [
  ['ModelOrigin', 'Model origin'],
  ['TopLeft', 'Top left'],
  ['ObjectCenter', 'Object center'],
  ['CenteredOnZ', 'Model origin, centered on Z'],
  ['BottomCenterZ', 'Bottom center (Z)'],
  ['BottomCenterY', 'Bottom center (Y)'],
] as const;

/**
 * Row names are the keys that the getters read from `content`, so a row and its getter have to be
 * renamed together.
 */
const rows = [
  { name: 'modelResourceName', type: 'resource', value: '', label: '3D model', extraInfo: 'model3D' },
  { name: 'width', label: 'Width', ...size },
  { name: 'height', label: 'Height', ...size },
  { name: 'depth', label: 'Depth', ...size },
  {
    name: 'keepAspectRatio',
    type: 'boolean',
    value: true,
    label: 'Reduce initial dimensions to keep aspect ratio',
    group: 'Default size',
  },
  // Model files have Y upwards, scenes Z.
  { name: 'rotationX', label: 'Rotation around X axis', ...rotation, value: 90 },
  { name: 'rotationY', label: 'Rotation around Y axis', ...rotation },
  {
    name: 'rotationZ',
    label: 'Rotation around Z axis',
    description:
      'The front of the model should look along the X axis, to the right: that is where objects at angle 0 go, look and shoot.',
    ...rotation,
  },
  {
    name: 'originLocation',
    type: 'choice',
    value: 'ModelOrigin',
    label: 'Origin point',
    choices: points,
    group: 'Points',
    advanced: true,
  },
  {
    name: 'centerLocation',
    type: 'choice',
    value: 'ModelOrigin',
    label: 'Center point',
    choices: points,
    group: 'Points',
    advanced: true,
  },
  {
    name: 'materialType',
    type: 'choice',
    value: 'StandardWithoutMetalness',
    label: 'Material type',
    choices: [
      ['Basic', 'Basic (no lighting, no shadows)'],
      ['StandardWithoutMetalness', 'Standard (without metalness)'],
    ],
    group: 'Lighting',
  },
  { name: 'isCastingShadow', type: 'boolean', value: true, label: 'Cast shadows', group: 'Lighting' },
  { name: 'isReceivingShadow', type: 'boolean', value: true, label: 'Receive shadows', group: 'Lighting' },
  {
    name: 'crossfadeDuration',
    value: 0.1,
    label: 'Crossfade duration',
    description: 'How long an animation takes to pass into the next one.',
    group: 'Animations',
    ...seconds,
  },
] as const;

/** An object that shows a 3D model. */
export class Model3DObjectConfiguration extends ClipsConfiguration<typeof rows, Model3DAnimation> {
  /**
   * A new object starts with 90, 0 and 90 degrees around X, Y and Z. The last differs from the 0
   * of its row, so it is set once the base class has made `content`.
   */
  constructor() {
    super(rows, Model3DAnimation);
    // Model files have their front toward +Z, and objects at angle 0 go along X. Objects that were stored without a
    // rotation keep their 0.
    this.content.rotationZ = 90;
  }

  getModelResourceName(): string {
    return this.content.modelResourceName;
  }
  getWidth(): number {
    return this.content.width;
  }
  getHeight(): number {
    return this.content.height;
  }
  getDepth(): number {
    return this.content.depth;
  }
  shouldKeepAspectRatio(): boolean {
    return this.content.keepAspectRatio;
  }
  getRotationX(): number {
    return this.content.rotationX;
  }
  getRotationY(): number {
    return this.content.rotationY;
  }
  getRotationZ(): number {
    return this.content.rotationZ;
  }
  getOriginLocation(): string {
    return this.content.originLocation;
  }
  getCenterLocation(): string {
    return this.content.centerLocation;
  }
}
