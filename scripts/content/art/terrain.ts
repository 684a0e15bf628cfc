/*
 * Builds the pictures of platforms, plants, a bridge and water from vector paths, and gathers them
 * in one record by name. A ground is two colors and the path of a hem, which one function turns
 * into a platform; a plant is a string of shapes that gets its 64 x 48 picture only when the
 * record is made. Later shapes cover earlier ones, so their order matters.
 */
import {
  box,
  flat,
  inside,
  line,
  makeRandom,
  moved,
  oval,
  type Picture,
  picture,
  tone,
  turned,
} from './draw';

/*
 * Platforms are panels: a middle of 144 x 48 repeats, between edges of 24 pixels at the sides, 32 above and 16 below.
 */
const width = 192;
/**
 * 24 + 144 + 24 make the width, and 32 + 48 + 16 this height. The hem is repeated 8 times for 8 x
 * 24 = 192, so another width needs another count.
 */
const height = 96;

interface Ground {
  readonly earth: string;
  readonly cover: string;
  /** The lower edge of what covers the ground, for 24 pixels. */
  readonly hem: string;
}

const drawPlatform = ({ earth, cover, hem }: Ground): Picture => {
  const outline = box(1.5, 1.5, width - 3, height - 3, 12);
  // Runs along the top, down to y 18 on the right, then back to the left by the hem. So a hem
  // needs relative commands that end 24 pixels further left at the same height; otherwise the
  // pieces don't meet the left edge at 18.
  const hemLine = `M0 0H${width}V18${hem.repeat(8)}Z`;
  const random = makeRandom(7);
  // Odd stones lie around y 44, even ones around 66. Stones 0 and 3 get the tone 0.14, the others
  // -0.14.
  const stones = [0, 1, 2, 3, 4, 5].map((index) => {
    const x = 38 + index * 23 + random(-4, 4);
    const y = index % 2 ? 44 : 66;
    return flat(
      box(x, y + random(-4, 4), random(10, 18), random(6, 9), 3),
      tone(earth, index % 3 ? -0.14 : 0.14),
    );
  });
  return picture(
    width,
    height,
    inside(
      outline,
      flat(`M0 0H${width}V${height}H0Z`, earth),
      flat(`M0 84H${width}V${height}H0Z`, tone(earth, -0.18)),
      ...stones,
      moved(0, 5, flat(hemLine, tone(earth, -0.25))),
      flat(hemLine, cover),
      flat(`M0 0H${width}V7H0Z`, tone(cover, 0.35)),
    ),
    line(outline),
  );
};

// Each goes 24 pixels to the left and comes back to its height.
const drips = 'q-3 9 -8 7t-7 -3q-4 -6 -9 -4';
const waves = 'q-6 9 -12 4t-12 -4';
const edge = 'h-24';

const grounds: Record<string, Ground> = {
  grass: { earth: '#a9714b', cover: '#6cc04a', hem: drips },
  sand: { earth: '#d49a55', cover: '#f5d27a', hem: waves },
  snow: { earth: '#7f93b8', cover: '#f4f9ff', hem: drips },
  purple: { earth: '#6d4a8f', cover: '#c765d9', hem: drips },
  stone: { earth: '#757d98', cover: '#a5aec6', hem: edge },
};

/** A thin board: one can jump onto it from below. */
const bridge = (): Picture => {
  const outline = box(1.5, 1.5, 61, 21, 5);
  return picture(
    64,
    24,
    inside(
      outline,
      flat('M0 0H64V24H0Z', '#c78a54'),
      flat('M0 16H64V24H0Z', '#8f5c33'),
      flat('M0 0H64V5H0Z', '#e3ae77'),
      line('M14 12H34M42 12H50', '#a8703f', 2.5),
    ),
    line(outline),
  );
};

/**
 * One wave is 64 wide, and four of them reach from -64 to 192. The picture shows 0 to 128, so a
 * shift of up to 64 either way leaves no gap, and its two whole waves let copies join side by
 * side.
 */
const water = (shift: number): Picture => {
  const surface = `M-64 12${'q16 -14 32 0t32 0'.repeat(4)}V64H-64Z`;
  return picture(
    128,
    64,
    moved(shift, 0, flat(surface, '#bfeaff')),
    moved(shift, 7, flat(surface, '#3fa3dd')),
    flat(oval(30, 40, 6, 2) + oval(92, 50, 8, 2), '#7cc8f0'),
  );
};

/* What grows on the ground: without outlines, because nobody can touch it. */

const blades = (color: string, ...bends: number[]): string =>
  bends
    .map((bend, index) => {
      const x = 32 + (index - (bends.length - 1) / 2) * 8;
      const top = 22 + Math.abs(bend) * 0.7;
      return flat(
        `M${x - 4} 49Q${x} ${top + 10} ${x + bend} ${top}Q${x + 3} ${top + 14} ${x + 4} 49Z`,
        color,
      );
    })
    .join('');
const flower = (x: number, height: number, color: string): string => {
  const top = 48 - height;
  const petals = [0, 72, 144, 216, 288].map((angle) =>
    turned(angle, x, top, flat(oval(x, top - 6, 4, 5), color)),
  );
  return (
    line(`M${x} 49Q${x + 3} ${48 - height / 2} ${x} ${top}`, '#4b9c3a', 3) +
    petals.join('') +
    flat(oval(x, top, 3.5), '#fff3c4')
  );
};
/**
 * Here size is half the width of the cap. With height 20 and size 13 at x 38, it spans 25 to 51
 * and peaks near y 17, so it hides the top of the stem at 28.
 */
const cap = (x: number, height: number, size: number, color: string): string =>
  flat(box(x - size / 5, 48 - height, size / 2.5, height + 2, 2), '#f0d6f5') +
  flat(`M${x - size} ${50 - height}Q${x} ${46 - height - size * 1.7} ${x + size} ${50 - height}Z`, color);
const pebble = (x: number, width: number, height: number, color: string): string =>
  flat(`M${x - width} 50Q${x - width} ${50 - height} ${x} ${50 - height}T${x + width} 50Z`, color) +
  flat(oval(x - width * 0.25, 50 - height * 0.72, width * 0.35, height * 0.13), tone(color, 0.5));
const twig = (x: number): string =>
  flat(`M${x - 14} 50L${x} 12L${x + 14} 50Z`, '#8fabd6') +
  flat(`M${x - 7} 30L${x} 12L${x + 7} 30L${x} 26Z`, '#ffffff');

const plants: Record<string, string> = {
  grass_small: blades('#57ab3c', -9, -3, 3, 8),
  grass_large: flower(22, 24, '#ff8fb1') + flower(42, 33, '#ffffff') + blades('#57ab3c', -5, 4),
  sand_small: pebble(24, 12, 11, '#c98f4e') + pebble(42, 8, 7, '#b97f42'),
  sand_large: blades('#c7a24a', -14, -7, 0, 7, 13),
  snow_small: pebble(32, 24, 14, '#dbe7f8'),
  snow_large: twig(24) + pebble(38, 18, 11, '#e6effb'),
  purple_small: cap(24, 8, 9, '#7fe0d0') + cap(42, 12, 7, '#7fe0d0'),
  purple_large: cap(20, 10, 9, '#ffb45e') + cap(38, 20, 13, '#ffb45e') + cap(54, 7, 6, '#ffb45e'),
};

export const terrain: Record<string, Picture> = {
  ...Object.fromEntries(
    Object.entries(plants).map(([name, plant]) => [`plant_${name}`, picture(64, 48, plant)]),
  ),
  ...Object.fromEntries(
    Object.entries(grounds).map(([name, ground]) => [`platform_${name}`, drawPlatform(ground)]),
  ),
  bridge: bridge(),
  water: water(0),
};
