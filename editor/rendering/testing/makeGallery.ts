/*
 * Builds the data of a project that shows objects in a grid, one row for each object and one
 * column for each pose. `readTemplate` and `makeOtherObjects` collect objects with the resources
 * they need, and `makeGallery` lays either collection out in a single scene. For the poses inside
 * a custom object, it also wraps each object in two custom objects of the extension "Gallery".
 * Types and instances find each other by names put together from the object's name, so names must
 * be unique within a gallery. The result is plain JSON, for a project to load.
 */
import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import type { JsonRecord } from '@core/serialization/json';

/**
 * In pixels. The window is a whole number of cells wide and high, so a picture of it can be
 * compared cell by cell.
 */
export const cellSize = 128;

interface ObjectData extends JsonRecord {
  name: string;
  type: string;
  content?: JsonRecord;
}

/**
 * Starting at 0.35 of a cell, or 44.8 pixels, a width of 70 ends at 114.8, still inside the 128.
 */
const resized = { customSize: true, width: 70, height: 44, customDepth: true, depth: 30 };
/**
 * Three different angles, so that mixing up two axes changes the picture.
 */
const turned = { angle: 30, rotationX: 20, rotationY: 50 };

/** The ways in which each object is shown: by itself, or as the child of a custom object. */
export const poses: Record<string, JsonRecord & { parent?: 'Scaled' | 'LaidOut' }> = {
  resized,
  'flipped, in its second animation': {
    ...resized,
    flippedX: true,
    flippedZ: true,
    numberProperties: [{ name: 'animation', value: 1 }],
  },
  'turned and flipped': { ...resized, ...turned, flippedY: true },
  'in a custom object': { parent: 'Scaled', ...resized, ...turned, width: 90, flippedX: true },
  'anchored in a custom object': { parent: 'LaidOut', ...resized, width: 100, height: 90, flippedY: true },
};

const anchor = {
  name: 'Anchor',
  type: 'AnchorBehavior::AnchorBehavior',
  content: { leftEdgeAnchor: 'WindowLeft', rightEdgeAnchor: 'WindowRight', bottomEdgeAnchor: 'WindowBottom' },
};
/**
 * Holds all four edges, where `anchor` leaves the top one free.
 */
const fill = { ...anchor, content: { ...anchor.content, topEdgeAnchor: 'WindowTop' } };

/** The editor draws a symbol for these. */
const symbolTypes = /^(ParticleSystem|PrimitiveDrawing|TextEntryObject)::/;

/** Without lights, and small enough for a cell. */
const comparableContents: Record<string, JsonRecord> = {
  'Scene3D::Cube3DObject': { materialType: 'Basic' },
  'Scene3D::Model3DObject': { materialType: 'Basic' },
  'TextObject::Text': { text: 'Ag fit 12', characterSize: 22 },
};

interface Gallery {
  objects: ObjectData[];
  resources: JsonRecord[];
  /** Custom objects of the extension "Gallery". */
  types?: JsonRecord[];
}

/** The objects of a starter template, without what moves or lights them. */
export function readTemplate(slug: string): Gallery {
  // Relative to the working directory, so this has to run from the folder that contains `app`.
  const folder = resolve('app/www/templates', slug);
  const data = JSON.parse(readFileSync(resolve(folder, `${slug}.json`), 'utf8'));
  // The project's global objects come first, then those of each layout.
  const all: ObjectData[] = [data, ...data.layouts].flatMap((owner) => owner.objects ?? []);
  // Keeps sprites, types such as "TextObject::Text" and 3D objects. A type such as "Gallery::Menu"
  // matches neither form and is dropped. The comparable content is spread last, so it wins over
  // the template's own.
  const objects = all
    .filter(({ type }) => !symbolTypes.test(type) && /^(Sprite$|\w+Object::|Scene3D::)/.test(type))
    .map((object) => ({
      ...object,
      behaviors: [],
      effects: [],
      content: { ...object.content, ...comparableContents[object.type] },
    }));
  // If two layouts use the same name, the later object replaces the earlier one but keeps its
  // place. File paths become absolute, so they don't depend on where the gallery's project is.
  return {
    objects: [...new Map(objects.map((object) => [object.name, object])).values()],
    resources: data.resources.resources.map((resource: { file: string }) => ({
      ...resource,
      file: resolve(folder, resource.file),
    })),
  };
}

/** What the templates have none of. */
export function makeOtherObjects(): Gallery {
  const { resources } = readTemplate('blank-2d');
  // The template has to have two images: the objects below alternate between them to tell sides
  // and directions apart.
  const [image, otherImage] = resources.filter(({ kind }) => kind === 'image').map(({ name }) => name);
  // Four unequal margins, so that swapped sides show.
  const margins = { texture: image, leftMargin: 12, topMargin: 8, rightMargin: 40, bottomMargin: 10 };
  const sprite = { image, originPoint: { x: 20, y: 30 }, centerPoint: { x: 5, y: 40, automatic: false } };
  // Two directions of one sprite each. "OffCenter" and "Directed" share them, but only the latter
  // turns on `useMultipleDirections`.
  const directions = [[sprite], [{ image: otherImage }]].map((sprites) => ({ sprites }));
  const faces = {
    frontFaceResourceName: image,
    backFaceResourceName: otherImage,
    rightFaceResourceName: image,
    topFaceResourceName: otherImage,
    bottomFaceResourceName: image,
    leftFaceResourceName: otherImage,
    leftFaceResourceRepeat: true,
  };
  // `makeCustomTypes` picks "Panel" and "PlainBox" from this list by name, so renaming them here
  // would leave the button without these children.
  const objects: ObjectData[] = [
    { name: 'Panel', type: 'PanelSpriteObject::PanelSprite', content: { ...margins, tiled: false } },
    { name: 'TiledPanel', type: 'PanelSpriteObject::PanelSprite', content: { ...margins, tiled: true } },
    { name: 'OffCenter', type: 'Sprite', preScale: 0.5, animations: [{ directions }] },
    { name: 'Directed', type: 'Sprite', animations: [{ useMultipleDirections: true, directions }] },
    {
      name: 'Caption',
      type: 'TextObject::Text',
      content: {
        text: 'Ag fit 12',
        textAlignment: 'right',
        verticalTextAlignment: 'bottom',
        isShadowEnabled: true,
      },
    },
    {
      name: 'Box',
      type: 'Scene3D::Cube3DObject',
      content: { ...faces, width: 20, height: 30, depth: 40, materialType: 'Basic', tint: '255;160;90' },
    },
    {
      name: 'PlainBox',
      type: 'Scene3D::Cube3DObject',
      content: {
        topFaceResourceName: image,
        width: 20,
        height: 30,
        depth: 40,
        materialType: 'Basic',
        tint: '255;160;90',
      },
    },
    { name: 'Start', type: 'Gallery::Button', content: { Caption: 'Start' } },
    { name: 'Menu', type: 'Gallery::Menu', content: { Title: 'Play' } },
  ];
  return { objects, resources, types: makeCustomTypes(objects) };
}

/** A button with a label in its middle, and a menu that hands its title on to a button. */
function makeCustomTypes(objects: readonly ObjectData[]): JsonRecord[] {
  // Declares a text property and a mapping that passes it to a child. `handOn('Caption',
  // 'Label.Text')` gives the choice "Label.Text=Caption". "Menu" thus passes its title "Play" to
  // the caption of "Top", and that button passes it to its label.
  const handOn = (property: string, target: string) => [
    { name: property, type: 'String', value: 'default' },
    { name: '_PropertyMapping', type: 'Choice', choices: [{ value: `${target}=${property}`, label: '' }] },
  ];
  const area = { minX: 0, minY: 0, minZ: 0, maxX: 60, maxY: 40, maxZ: 0 };
  const centered = { textAlignment: 'center', verticalTextAlignment: 'center', characterSize: 16 };
  // Anchored on all sides by `fill`, so that the label follows when the button is resized.
  const label = { name: 'Label', type: 'TextObject::Text', content: centered, behaviors: [fill] };
  return [
    {
      name: 'Button',
      isInnerAreaFollowingParentSize: true,
      propertyDescriptors: handOn('Caption', 'Label.Text'),
      defaultVariant: {
        area,
        layers: [{ name: '', visibility: true }],
        objects: [label, ...objects.filter(({ name }) => name === 'Panel' || name === 'PlainBox')],
        instances: [
          { name: 'Label', x: 0, y: 20, customSize: true, width: 60, height: 20 },
          { name: 'Panel', zOrder: 1, hidden: true },
          // Only 3D objects show it.
          { name: 'PlainBox' },
        ],
      },
    },
    {
      name: 'Menu',
      propertyDescriptors: handOn('Title', 'Top.Caption'),
      defaultVariant: {
        area,
        layers: [{ name: '', visibility: true }],
        objects: [{ name: 'Top', type: 'Gallery::Button' }],
        instances: [{ name: 'Top' }],
      },
    },
  ];
}

/** A project with one row for each object and one column for each pose. */
export function makeGallery({ objects, resources, types = [] }: Gallery): JsonRecord {
  // "Panel" gets the parents "ScaledPanel" and "LaidOutPanel". They differ only in whether the
  // inner area follows the size of the parent. That area starts at (-10, -20) instead of zero, so
  // a renderer that ignores its origin puts the child in the wrong place.
  const parents = objects.flatMap((object) =>
    ['Scaled', 'LaidOut'].map((kind) => ({
      name: `${kind}${object.name}`,
      is3D: object.type.startsWith('Scene3D::'),
      isInnerAreaFollowingParentSize: kind === 'LaidOut',
      defaultVariant: {
        area: { minX: -10, minY: -20, minZ: 0, maxX: 70, maxY: 50, maxZ: 40 },
        layers: [{ name: '', visibility: true }],
        objects: [{ ...object, behaviors: [anchor] }],
        instances: [{ name: object.name, x: 10, y: 5, z: 8, ...resized, width: 40, height: 30 }],
      },
    })),
  );
  // `parent` is taken out of the pose and only goes into the name: "Scaled" and "Panel" make
  // "ScaledPanel". The third pose of the third object is at 2.35 × 128 = 300.8 on both axes.
  const instances = objects.flatMap(({ name }, row) =>
    Object.values(poses).map(({ parent = '', ...pose }, column) => ({
      name: parent + name,
      x: (column + 0.35) * cellSize,
      y: (row + 0.35) * cellSize,
      zOrder: row,
      ...pose,
    })),
  );
  // Orthographic, like the camera of the drawing page, so depth doesn't change the size of an
  // object.
  const layer = { name: '', visibility: true, cameraType: 'orthographic', effects: [] };
  // Five poses make a window 640 pixels wide. The background of 128 in each channel is the gray
  // that the drawing page paints. The posed instances come first, row by row, and those that are
  // only measured follow in the order of the objects: with 3 objects, they are at the indices 15
  // to 17.
  return {
    properties: {
      windowWidth: Object.keys(poses).length * cellSize,
      windowHeight: objects.length * cellSize,
    },
    resources: { resources },
    eventsFunctionsExtensions: [{ name: 'Gallery', eventsBasedObjects: [...types, ...parents] }],
    layouts: [
      {
        name: 'Gallery',
        r: 128,
        v: 128,
        b: 128,
        layers: [layer],
        objects: [...objects, ...parents.map(({ name }) => ({ name, type: `Gallery::${name}` }))],
        // At their own size, objects would hide each other: those instances are only measured.
        instances: [...instances, ...objects.map(({ name }) => ({ name, x: -100_000, y: 0 }))],
      },
    ],
  };
}
