/*
 * Turns models made of shapes into a three.js scene, and that into a GLB file or a size. The
 * shapes are baked and merged by material, and each part becomes a named group at its pivot. Clips
 * become keyframe tracks that find those groups by name, so the names in parts and motions have to
 * agree.
 */
import {
  AnimationClip,
  Box3,
  Euler,
  Group,
  MathUtils,
  Mesh,
  MeshStandardMaterial,
  Quaternion,
  QuaternionKeyframeTrack,
  Vector3,
  VectorKeyframeTrack,
} from 'three';
import { GLTFExporter } from 'three/examples/jsm/exporters/GLTFExporter.js';
import { mergeGeometries, mergeVertices } from 'three/examples/jsm/utils/BufferGeometryUtils.js';
import type { Shape } from './Shape';

type Place = readonly [x: number, y: number, z: number];

/** Shapes that move together, around a point. */
export interface Part {
  readonly name: string;
  /**
   * The shapes of the part are placed relative to this point, which is also what it turns around.
   */
  readonly pivot: Place;
  readonly shapes: readonly Shape[];
}

/** Where a part is at each moment of a movement, evenly spread over its time. */
export interface Motion {
  readonly part: string;
  /** Degrees around X, Y and Z. */
  readonly turned?: readonly Place[];
  /**
   * Offsets from the pivot, not positions in the model.
   */
  readonly moved?: readonly Place[];
}
export interface Clip {
  readonly name: string;
  readonly seconds: number;
  readonly isOnce?: boolean;
  readonly motions: readonly Motion[];
}

export interface Model {
  readonly shapes?: readonly Shape[];
  readonly parts?: readonly Part[];
  readonly clips?: readonly Clip[];
}

const roughness = { dull: 1, shiny: 0.3, glow: 1 };

function makeMaterial({ finish, color }: Shape): MeshStandardMaterial {
  if (finish !== 'glow')
    return new MeshStandardMaterial({ vertexColors: true, roughness: roughness[finish] });
  // With black as its base colour, the surface shows just its emissive colour. That is one value
  // for the whole material, so the paint of a glowing shape must be a string, not a function.
  return new MeshStandardMaterial({ color: 0, emissive: String(color), emissiveIntensity: 1.6 });
}

/** One mesh per material: each costs a draw call. */
function makeMeshes(shapes: readonly Shape[]): Mesh[] {
  const kinds = new Map<string, Shape[]>();
  for (const shape of shapes) {
    // Glowing shapes are split by colour because theirs is in the material; the others carry it in
    // their corners and can share a mesh.
    const kind = shape.finish === 'glow' ? String(shape.color) : shape.finish;
    kinds.set(kind, [...(kinds.get(kind) ?? []), shape]);
  }
  return [...kinds.values()].map((alike) => {
    const baked = alike.map((shape) => {
      const geometry = shape.bake();
      // Its material says it all.
      if (shape.finish === 'glow') geometry.deleteAttribute('color');
      return geometry;
    });
    // Merging needs the same attributes in all geometries, which holds within a kind. Afterwards
    // corners are joined where position, normal and colour agree, so flat sides keep their hard
    // edges.
    return new Mesh(mergeVertices(mergeGeometries(baked)), makeMaterial(alike[0]!));
  });
}

function makeClip({ name, seconds, motions }: Clip, parts: readonly Part[]): AnimationClip {
  const tracks = motions.flatMap(({ part, turned, moved }) => {
    const pivot = parts.find((candidate) => candidate.name === part)?.pivot;
    if (!pivot) throw new Error(`The clip "${name}" moves a part "${part}" that isn't there.`);
    // Five places over 0.4 seconds get the times 0, 0.1, 0.2, 0.3 and 0.4. The maximum keeps a
    // single place from dividing by zero.
    const spread = (places: readonly Place[]) =>
      places.map((_, index) => (index * seconds) / Math.max(1, places.length - 1));
    // Between two keys a quaternion takes the shorter way round, so a full turn has to be given in
    // steps below 180 degrees.
    const turn = (angles: Place) =>
      new Quaternion().setFromEuler(
        new Euler(...(angles.map(MathUtils.degToRad) as [number, number, number])),
      );
    // A position track replaces the position of the group, so the pivot is added: with a pivot at
    // Y 38, moving by 7 gives 45.
    return [
      ...(turned
        ? [
            new QuaternionKeyframeTrack(
              `${part}.quaternion`,
              spread(turned),
              turned.flatMap((angles) => turn(angles).toArray()),
            ),
          ]
        : []),
      ...(moved
        ? [
            new VectorKeyframeTrack(
              `${part}.position`,
              spread(moved),
              moved.flatMap((by) => by.map((value, axis) => value + pivot[axis]!)),
            ),
          ]
        : []),
    ];
  });
  return new AnimationClip(name, seconds, tracks);
}

function build({ shapes = [], parts = [] }: Model): Group {
  const root = new Group();
  for (const mesh of makeMeshes(shapes)) root.add(mesh);
  for (const { name, pivot, shapes: own } of parts) {
    const group = new Group().add(...makeMeshes(own));
    group.name = name;
    group.position.set(...pivot);
    root.add(group);
  }
  return root;
}

/** Length, width and height. */
export function measure(model: Model): { width: number; height: number; depth: number } {
  // The origin is included, so a model that hovers is measured from the ground: the lowest point
  // of the drone is at 28, yet its size starts at 0.
  const box = new Box3().setFromObject(build(model)).union(new Box3(new Vector3(), new Vector3()));
  const { x, y, z } = box.getSize(new Vector3());
  // Y is up in the model, but its extent is returned as the depth, and that of Z as the height.
  return { width: Math.round(x), height: Math.round(z), depth: Math.round(y) };
}

/** What the exporter needs of a page. */
class FileReader {
  result: ArrayBuffer | null = null;
  onloadend: (() => void) | null = null;
  async readAsArrayBuffer(blob: Blob): Promise<void> {
    // The result must be there before the handler runs. Waiting also lets a caller set onloadend
    // after it has started to read.
    this.result = await blob.arrayBuffer();
    this.onloadend?.();
  }
}

/** The content of a GLB file. */
export async function writeModel(model: Model): Promise<Buffer> {
  // The exporter looks for FileReader among the globals, where Node has none, so this must come
  // before parsing.
  Object.assign(globalThis, { FileReader });
  const { parts = [], clips = [] } = model;
  const content = await new GLTFExporter().parseAsync(build(model), {
    binary: true,
    animations: clips.map((clip) => makeClip(clip, parts)),
  });
  return Buffer.from(content as ArrayBuffer);
}
