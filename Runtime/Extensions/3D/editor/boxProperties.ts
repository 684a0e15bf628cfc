/*
 * Builds the editor's 3D box object: the content it starts with, the rows that describe its
 * properties, and the callbacks that show and change them. One table from makeRows serves both
 * directions. getProperties turns stored values into text for each row, and updateProperty finds
 * the row by name, has readValue parse the text, and stores the result only if it is valid.
 */
import type { CoreLibrary } from '@core/initialize';
import type { ObjectJsImplementation } from '@core/library';
import { describeProperty, type PropertyRow } from '@core/tables/propertyTable';
import type { Translate } from '../../JsExtension';
import type { CubeContent } from '../Cube3DRuntimeObject';

type Content = Required<CubeContent>;

/**
 * The order matters: makeRows takes the first two image rows as front and back, and the flat
 * renderer searches for an image in this order.
 */
export const faces = ['front', 'back', 'left', 'right', 'top', 'bottom'] as const;
export const faceChoices = JSON.stringify(faces);

/** Faces are named as in 2D, where the front faces the player. In a 3D scene, that is the upper side. */
const facePlaces: Record<(typeof faces)[number], string> = {
  front: 'The upper side in a 3D scene (Z+).',
  back: 'The lower side in a 3D scene (Z-).',
  left: 'An upright side in a 3D scene (X-).',
  right: 'An upright side in a 3D scene (X+), where the box goes at angle 0.',
  top: 'An upright side in a 3D scene (Y-).',
  bottom: 'An upright side in a 3D scene (Y+).',
};
export const facesHelp =
  'In a 3D scene, "front" is the upper side and "back" the lower one. "left" (X-), "right" (X+), "top" (Y-) and "bottom" (Y+) stand upright.';

/** A member for each face: `frontFaceVisible`... */
const forFaces = <End extends string, Value>(end: End, value: Value) =>
  Object.fromEntries(faces.map((face) => [`${face}Face${end}`, value])) as Record<
    `${(typeof faces)[number]}Face${End}`,
    Value
  >;

/** What a new box is like. */
const initialContent: Content = {
  width: 100,
  height: 100,
  depth: 100,
  enableTextureTransparency: false,
  facesOrientation: 'Y',
  backFaceUpThroughWhichAxisRotation: 'X',
  ...forFaces('ResourceName', ''),
  ...forFaces('Visible', true),
  ...forFaces('ResourceRepeat', false),
  tileScale: 1,
  materialType: 'StandardWithoutMetalness',
  tint: '255;255;255',
  isCastingShadow: true,
  isReceivingShadow: true,
};

/** The value of a row is the fallback for an older box that lacks it, and for a non-numeric size or scale. */
type Row = PropertyRow & { readonly name: keyof Content };

/**
 * The values here are fallbacks, not what a new box gets: a new box has all its faces visible,
 * while a box without that member is shown with false.
 */
function makeRows(vn: CoreLibrary, translate: Translate): Row[] {
  const textures = translate('Textures');
  const orientation = { type: 'choice', group: 'Face orientation', advanced: true } as const;
  const size = {
    type: 'number',
    value: 0,
    group: 'Default size',
    unit: vn.MeasurementUnit.getPixel(),
  } as const;
  // A boolean row needs false as its fallback. getProperties reads with ||, so with true here a
  // stored false would show up as true.
  const lighting = { type: 'boolean', value: false, group: 'Lighting' } as const;
  // Makes six rows that differ by face. With 'ResourceName', the face 'front' gives the name
  // frontFaceResourceName and the label "Front face".
  const forEachFace = (
    end: 'ResourceName' | 'ResourceRepeat' | 'Visible',
    row: Omit<PropertyRow, 'name' | 'label'>,
  ) =>
    faces.map((face) => ({
      ...row,
      name: `${face}Face${end}` as const,
      label: `${face.charAt(0).toUpperCase()}${face.slice(1)} face`,
      description: facePlaces[face],
    }));
  const images = forEachFace('ResourceName', {
    type: 'resource',
    value: '',
    extraInfo: 'image',
    group: `${textures} > ${translate('Faces')}`,
  });
  const tiling = `${textures} > ${translate('Tiling')}`;
  // getProperties describes the rows in this order. The images are split in two so that the
  // orientation of the back face comes right after the back image.
  return [
    {
      name: 'enableTextureTransparency',
      type: 'boolean',
      value: false,
      label: 'Enable texture transparency',
      description: 'Enabling texture transparency has an impact on rendering performance.',
      group: 'Textures',
    },
    {
      ...orientation,
      name: 'facesOrientation',
      value: 'Y',
      label: 'Faces orientation',
      description:
        'The top of each image can touch the **top face** (Y) or the **front face** (Z). In a 3D scene, Z shows them upright on all four sides.',
      choices: ['Y', 'Z'],
    },
    { ...size, name: 'width', label: 'Width' },
    { ...size, name: 'height', label: 'Height' },
    { ...size, name: 'depth', label: 'Depth' },
    { name: 'tint', type: 'color', value: '255;255;255', label: 'Tint', group: 'Textures' },
    ...images.slice(0, 2),
    {
      ...orientation,
      name: 'backFaceUpThroughWhichAxisRotation',
      value: 'X',
      label: 'Back face orientation',
      description: 'The top of the image can touch the **top face** (Y) or the **bottom face** (X).',
      choices: ['X', 'Y'],
    },
    ...images.slice(2),
    ...forEachFace('ResourceRepeat', { type: 'boolean', value: false, group: tiling }),
    {
      name: 'tileScale',
      type: 'number',
      value: 1,
      label: 'Tile scale',
      description:
        'The scale applied to tiled textures. A value of 1 displays them at the same size as in 2D.',
      group: tiling,
    },
    ...forEachFace('Visible', { type: 'boolean', value: false, group: 'Face visibility', advanced: true }),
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
    { ...lighting, name: 'isCastingShadow', label: 'Shadow casting' },
    { ...lighting, name: 'isReceivingShadow', label: 'Shadow receiving' },
  ];
}

/** Parses a string for a property of a box; undefined if it is invalid. */
function readValue({ type, name, choices = [] }: Row, text: string): string | number | boolean | undefined {
  // Only the exact text 1 means true. Other text gives false, so a boolean row is never refused.
  if (type === 'boolean') return text === '1';
  if (type === 'number') {
    // Trailing characters are ignored: "12px" gives 12. Text that doesn't start with a number
    // gives NaN.
    const number = Number.parseFloat(text);
    // NaN fails the comparison too, so "abc", "0" and "-2" all give a scale of 1, while "0.5" is
    // kept.
    if (name === 'tileScale') return number > 0 ? number : 1;
    return Number.isNaN(number) ? undefined : number;
  }
  // Colors and resource names are stored as they come, without a check.
  if (type !== 'choice') return text;
  // A choice is either the value itself or a pair of value and label.
  const values = choices.map((choice) => (typeof choice === 'string' ? choice : choice[0]));
  // Case is ignored, but the declared spelling is what gets stored: "basic" gives "Basic".
  return values.find((value) => value.toLowerCase() === text.toLowerCase());
}

/** Each box has a content of its own, a copy of the declared one. */
const contentOf = (object: ObjectJsImplementation) => object.content as Record<string, unknown>;

/** The 3D box: its data is a plain record. */
export function makeBoxImplementation(vn: CoreLibrary, translate: Translate): ObjectJsImplementation {
  const rows = makeRows(vn, translate);
  const box = new vn.ObjectJsImplementation();
  // A shallow copy is enough to keep the shared initial content unchanged, because its values are
  // plain strings, numbers and booleans.
  box.content = { ...initialContent };
  // A regular function, not an arrow, so that it reads the content of the object it is called on
  // rather than that of the box declared here.
  box.getProperties = function (this: ObjectJsImplementation) {
    const content = contentOf(this);
    const properties = new vn.MapStringPropertyDescriptor();
    for (const row of rows)
      describeProperty(properties, row, String(content[row.name] || row.value), translate);
    return properties;
  };
  box.updateProperty = function (this: ObjectJsImplementation, name, text) {
    // An unknown name finds no row, leaves the value undefined, and is refused below like invalid
    // text.
    const row = rows.find((candidate) => candidate.name === name);
    const value = row && readValue(row, text);
    // The test is for undefined alone, since false, 0 and an empty text are valid values to store.
    if (value === undefined) return false;
    contentOf(this)[name] = value;
    return true;
  };
  // Instances have no properties of their own: the map is empty and updates are refused.
  box.getInitialInstanceProperties = () => new vn.MapStringPropertyDescriptor();
  box.updateInitialInstanceProperty = () => false;
  return box;
}
