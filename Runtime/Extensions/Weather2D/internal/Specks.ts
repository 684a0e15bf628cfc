/*
 * Draws many small tinted shapes through one Pixi particle container. The first constructor call
 * paints a row of white shapes into one texture, which later instances share; the shapes differ in
 * opacity alone, so a particle's color can tint them. For a new frame the caller clears the
 * container and adds its specks again, while the particles stay in a pool and are reused.
 */
import { drawPixels, makePixelSource } from '@runtime/drawing/pixels';
import { clamp } from '@runtime/engine';
import { Particle, ParticleContainer, Rectangle, Texture } from 'pixi.js';

const cellSize = 64;
/**
 * The order gives the cell of a shape in the texture: streak is third, so its cell starts at 2 *
 * 64 = 128 pixels.
 */
const shapeNames = ['dot', 'glow', 'streak', 'ring', 'solid'] as const;
export type Shape = (typeof shapeNames)[number];

/** The opacity of each shape at a point, with x and y from -1 to 1. A streak's head is at the right. */
const shapeAlphas: Record<Shape, (x: number, y: number) => number> = {
  dot: (x, y) => (1 - Math.hypot(x, y)) * 2.5,
  glow: (x, y) => Math.max(0, 1 - Math.hypot(x, y)) ** 2.5,
  streak: (x, y) => Math.min(1, (1 - Math.abs(y)) * 2) * Math.min((x + 1) / 1.6, (1 - x) * 8),
  ring: (x, y) => 1 - Math.abs(Math.hypot(x, y) - 0.8) * 6,
  solid: () => 1,
};

function makeShapes(): Record<Shape, Texture> {
  const pixels = drawPixels(cellSize * shapeNames.length, cellSize, (context) =>
    shapeNames.forEach((name, cell) => {
      const image = context.createImageData(cellSize, cellSize);
      image.data.fill(255);
      // Pixel centers run from about -1.034 to 1.034, slightly past the unit range, which leaves a
      // transparent rim around the shapes other than solid.
      const toUnit = (at: number) => ((at + 0.5) / cellSize) * 2.1 - 1.05;
      for (let i = 0; i < cellSize ** 2; i++)
        image.data[i * 4 + 3] =
          255 * shapeAlphas[name](toUnit(i % cellSize), toUnit(Math.floor(i / cellSize)));
      context.putImageData(image, cell * cellSize, 0);
    }),
  );
  const source = makePixelSource(pixels, { autoGenerateMipmaps: true });
  // Solid has no rim, so its frame is the inner 16 by 16 pixels of its cell, out of reach of the
  // neighbor's transparent edge.
  const getFrame = (name: Shape, cell: number) =>
    name === 'solid'
      ? new Rectangle(cell * cellSize + 24, 24, 16, 16)
      : new Rectangle(cell * cellSize, 0, cellSize, cellSize);
  return Object.fromEntries(
    shapeNames.map((name, cell) => [name, new Texture({ source, frame: getFrame(name, cell) })]),
  ) as Record<Shape, Texture>;
}
let shapes: Record<Shape, Texture> | undefined;

/** Thousands of small shapes that are drawn anew in each frame, in one batch. */
export class Specks {
  private readonly shapes: Record<Shape, Texture>;
  private readonly pool: Particle[] = [];
  readonly view: ParticleContainer;

  constructor(blendMode: 'normal' | 'add') {
    shapes ??= makeShapes();
    this.shapes = shapes;
    const dynamicProperties = { position: true, vertex: true, rotation: true, uvs: true, color: true };
    this.view = new ParticleContainer({ texture: this.shapes.dot, dynamicProperties, blendMode });
  }

  clear(): void {
    this.view.particleChildren.length = 0;
    this.view.update();
  }

  /** `color` is 0xRRGGBB, `rotation` in radians. */
  add(
    shape: Shape,
    x: number,
    y: number,
    width: number,
    height: number,
    color: number,
    alpha: number,
    rotation = 0,
  ): void {
    // The negation also drops NaN, and 0.004 is about one step of 255.
    if (!(alpha > 0.004)) return;
    const shown = this.view.particleChildren;
    const texture = this.shapes[shape];
    // The next free place in the list is also the index in the pool, so a particle is made only
    // when a frame shows more specks than any before it.
    this.pool[shown.length] ??= new Particle({ texture, anchorX: 0.5, anchorY: 0.5 });
    const particle = this.pool[shown.length]!;
    particle.texture = texture;
    particle.x = x;
    particle.y = y;
    particle.scaleX = width / texture.width;
    particle.scaleY = height / texture.height;
    particle.rotation = rotation;
    // As the renderer reads it. The setters of `tint` and `alpha` would parse the color each time.
    particle.color =
      (((clamp(alpha, 0, 1) * 255) << 24) | ((color & 0xff) << 16) | (color & 0xff00) | (color >> 16)) >>> 0;
    shown.push(particle);
  }
}
