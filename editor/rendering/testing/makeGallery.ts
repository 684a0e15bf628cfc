import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import type { JsonRecord } from '@core/serialization/json';

export const cellSize = 128;

interface ObjectData extends JsonRecord {
  name: string;
  type: string;
  content?: JsonRecord;
}

const resized = { customSize: true, width: 70, height: 44, customDepth: true, depth: 30 };
const turned = { angle: 30, rotationX: 20, rotationY: 50 };

/** The ways in which each object is shown: by itself, or as the child of a custom object. */
export const poses: Record<string, JsonRecord & { parent?: 'Scaled' | 'LaidOut' }> = {
  resized,
  flipped: { ...resized, flippedX: true, flippedZ: true },
  'turned and flipped': { ...resized, ...turned, flippedY: true },
  'in a custom object': { parent: 'Scaled', ...resized, ...turned, width: 90, flippedX: true },
  'anchored in a custom object': { parent: 'LaidOut', ...resized, width: 100, height: 90, flippedY: true },
};

const anchor = {
  name: 'Anchor',
  type: 'AnchorBehavior::AnchorBehavior',
  content: { leftEdgeAnchor: 'WindowLeft', rightEdgeAnchor: 'WindowRight', bottomEdgeAnchor: 'WindowBottom' },
};

/** The editor draws a symbol for these. */
const symbolTypes = /^(ParticleSystem|PrimitiveDrawing|TextEntryObject)::/;

/** Without lights, and small enough for a cell. */
const comparableContents: Record<string, JsonRecord> = {
  'Scene3D::Cube3DObject': { materialType: 'Basic' },
  'Scene3D::Model3DObject': { materialType: 'Basic' },
  'TextObject::Text': { text: 'Ag fit 12', characterSize: 22 },
};

/** The objects of a starter template, without what moves or lights them. */
export function readTemplate(slug: string): { objects: ObjectData[]; resources: JsonRecord[] } {
  const folder = resolve('app/www/templates', slug);
  const data = JSON.parse(readFileSync(resolve(folder, `${slug}.json`), 'utf8'));
  const all: ObjectData[] = [data, ...data.layouts].flatMap((owner) => owner.objects ?? []);
  const objects = all
    .filter(({ type }) => !symbolTypes.test(type) && /^(Sprite$|\w+Object::|Scene3D::)/.test(type))
    .map((object) => ({
      ...object,
      behaviors: [],
      effects: [],
      content: { ...object.content, ...comparableContents[object.type] },
    }));
  return {
    objects: [...new Map(objects.map((object) => [object.name, object])).values()],
    resources: data.resources.resources.map((resource: { file: string }) => ({
      ...resource,
      file: resolve(folder, resource.file),
    })),
  };
}

/** What the templates have none of. */
export function makeOtherObjects(): ReturnType<typeof readTemplate> {
  const { resources } = readTemplate('blank-2d');
  const [image, otherImage] = resources.filter(({ kind }) => kind === 'image').map(({ name }) => name);
  const margins = { texture: image, leftMargin: 12, topMargin: 8, rightMargin: 40, bottomMargin: 10 };
  const sprite = { image, originPoint: { x: 20, y: 30 }, centerPoint: { x: 5, y: 40, automatic: false } };
  const directions = [[sprite], [{ image: otherImage }]].map((sprites) => ({ sprites }));
  // Where a face has no image, the editor shows that one is missing, and the game shows the tint.
  const faces = {
    frontFaceResourceName: image,
    backFaceResourceName: otherImage,
    rightFaceResourceName: image,
    topFaceResourceName: otherImage,
    bottomFaceResourceName: image,
    leftFaceResourceName: otherImage,
    leftFaceResourceRepeat: true,
  };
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
  ];
  return { objects, resources };
}

/** A project with one row for each object and one column for each pose. */
export function makeGallery({ objects, resources }: ReturnType<typeof readTemplate>): JsonRecord {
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
  const instances = objects.flatMap(({ name }, row) =>
    Object.values(poses).map(({ parent = '', ...pose }, column) => ({
      name: parent + name,
      x: (column + 0.35) * cellSize,
      y: (row + 0.35) * cellSize,
      zOrder: row,
      ...pose,
    })),
  );
  const layer = { name: '', visibility: true, cameraType: 'orthographic', effects: [] };
  return {
    properties: {
      windowWidth: Object.keys(poses).length * cellSize,
      windowHeight: objects.length * cellSize,
    },
    resources: { resources },
    eventsFunctionsExtensions: [{ name: 'Gallery', eventsBasedObjects: parents }],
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
