import {
  BoxGeometry,
  BufferAttribute,
  type BufferGeometry,
  Color,
  ConeGeometry,
  CylinderGeometry,
  ExtrudeGeometry,
  IcosahedronGeometry,
  MathUtils,
  Shape as Outline,
  PlaneGeometry,
  TorusGeometry,
  Vector2,
} from 'three';

/*
 * Models are made of simple shapes with flat sides. X goes ahead, Y up and Z to the right; 100 units are a meter.
 */

/** The material of a surface. What glows is emissive. */
export type Finish = 'dull' | 'shiny' | 'glow';

type Axis = 'X' | 'Y' | 'Z';

/** A colour, or one for each triangle by where its middle is. */
export type Paint = string | ((x: number, y: number, z: number) => string);

/** A piece of a model. */
export class Shape {
  constructor(
    readonly geometry: BufferGeometry,
    readonly color: Paint,
    readonly finish: Finish = 'dull',
  ) {}

  at(x: number, y: number, z: number): this {
    this.geometry.translate(x, y, z);
    return this;
  }
  turn(axis: Axis, degrees: number): this {
    this.geometry[`rotate${axis}`](MathUtils.degToRad(degrees));
    return this;
  }
  stretch(x: number, y = x, z = x): this {
    this.geometry.scale(x, y, z);
    return this;
  }
  /** Moves every corner, as for hills that shouldn't look turned on a lathe. */
  bend(move: (x: number, y: number, z: number) => readonly [x: number, y: number, z: number]): this {
    const position = this.geometry.getAttribute('position') as BufferAttribute;
    for (let index = 0; index < position.count; index++)
      position.setXYZ(index, ...move(position.getX(index), position.getY(index), position.getZ(index)));
    return this;
  }

  /** Its triangles, each with the same normal at all corners and with the colour in them. */
  bake(): BufferGeometry {
    const flat = this.geometry.index ? this.geometry.toNonIndexed() : this.geometry.clone();
    flat.deleteAttribute('uv');
    flat.computeVertexNormals();
    const position = flat.getAttribute('position') as BufferAttribute;
    const colors = new Uint16Array(position.count * 4);
    for (let index = 0; index < position.count; index += 3) {
      const { r, g, b } = new Color(this.getColorOfTriangle(position, index));
      const color = [r, g, b, 1].map((value) => Math.round(value * 65535));
      colors.set([...color, ...color, ...color], index * 4);
    }
    flat.setAttribute('color', new BufferAttribute(colors, 4, true));
    return flat;
  }
  private getColorOfTriangle(position: BufferAttribute, first: number): string {
    if (typeof this.color === 'string') return this.color;
    const middle = [0, 1, 2].map(
      (axis) => [0, 1, 2].reduce((sum, corner) => sum + position.getComponent(first + corner, axis), 0) / 3,
    );
    return this.color(middle[0]!, middle[1]!, middle[2]!);
  }
}

/** What is there once on the left (-1) and once on the right (1). */
export const bothSides = <Made>(make: (side: number) => Made): Made[] => [make(-1), make(1)];

/** Around the origin; the others stand on it. */
export const ball = (radius: number, color: Paint, finish?: Finish, detail = 1): Shape =>
  new Shape(new IcosahedronGeometry(radius, detail), color, finish);
export const box = (length: number, height: number, width: number, color: Paint, finish?: Finish): Shape =>
  new Shape(new BoxGeometry(length, height, width), color, finish).at(0, height / 2, 0);
/** Only what one sees of a box from above. */
export const pane = (length: number, width: number, color: Paint, finish?: Finish): Shape =>
  new Shape(new PlaneGeometry(length, width), color, finish).turn('X', -90);
export const cylinder = (
  radius: number,
  height: number,
  color: Paint,
  finish?: Finish,
  { top = radius, sides = 12 } = {},
): Shape => new Shape(new CylinderGeometry(top, radius, height, sides), color, finish).at(0, height / 2, 0);
export const cone = (radius: number, height: number, color: Paint, finish?: Finish, sides = 10): Shape =>
  new Shape(new ConeGeometry(radius, height, sides), color, finish).at(0, height / 2, 0);
/** Lies flat. */
export const ring = (
  radius: number,
  thickness: number,
  color: Paint,
  finish?: Finish,
  { sides = 24, around = 6 } = {},
): Shape => new Shape(new TorusGeometry(radius, thickness, around, sides), color, finish).turn('X', 90);

/** An outline in X and Y, extruded to the given width, with its middle at Z 0. */
export const slab = (
  outline: readonly (readonly [x: number, y: number])[],
  width: number,
  color: Paint,
  finish?: Finish,
  bevel = 0,
): Shape =>
  new Shape(
    new ExtrudeGeometry(new Outline(outline.map(([x, y]) => new Vector2(x, y))), {
      depth: width - 2 * bevel,
      bevelEnabled: bevel > 0,
      bevelSize: bevel,
      bevelThickness: bevel,
      bevelOffset: -bevel,
      bevelSegments: 1,
      steps: 1,
    }),
    color,
    finish,
  ).at(0, 0, bevel - width / 2);
