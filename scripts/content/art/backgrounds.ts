/*
 * Draws the layers of the backgrounds as vector pictures: skies, clouds and landscapes. A
 * landscape starts from a profile, a function from x to the height of the ground there. The same
 * profile goes to `ground`, which fills the area below it, and to `plants`, which sets drawings on
 * it, so the two stay together when a profile changes. The resulting strings are painted in the
 * order in which they are passed, from far to near.
 */
import { flat, line, makeRandom, moved, oval, type Picture, picture, scaled, tone } from './draw';

/* Landscapes repeat after 1280 pixels: everything on them is drawn a second time beyond the edge. */
const width = 1280;
const height = 470;

/** How high a landscape is at a place: waves that fit into its width. */
type Profile = (x: number) => number;
/**
 * Adds sine waves to a base height. `times` must be a whole number, or the ground would jump where
 * the picture repeats. As y grows downwards, a larger base lies lower: `waves(170, [2, 45, 0.6],
 * [5, 14, 2])` stays between 111 and 229.
 */
const waves =
  (base: number, ...heights: readonly (readonly [times: number, height: number, start: number])[]): Profile =>
  (x) =>
    heights.reduce(
      (sum, [times, size, start]) => sum + size * Math.sin((x / width) * times * Math.PI * 2 + start),
      base,
    );
/** Flat mountains with steep sides. */
const mesas =
  (base: number, size: number, times: number, start: number): Profile =>
  (x) => {
    const wave =
      Math.sin((x / width) * times * Math.PI * 2 + start) + 0.4 * Math.sin((x / width) * 10 * Math.PI);
    // Clamping makes the flat parts: the ground stays at `base` where the wave is negative, and at
    // `base - size` once it passes about 0.42. With 250 and 130, that is 250 in the valleys and
    // 120 on top.
    return base - size * Math.min(1, Math.max(0, wave * 2.4));
  };

const ground = (profile: Profile, color: string): string => {
  // One point every 8 pixels; the extra one puts a point on the right edge, so 161 points run from
  // 0 to 1280.
  const points = Array.from(
    { length: width / 8 + 1 },
    (_, index) => `${index * 8} ${profile(index * 8).toFixed(1)}`,
  );
  return flat(`M0 ${height}L${points.join('L')}L${width} ${height}Z`, color);
};
type Plant = (size: number, color: string) => string;
/**
 * Divides the width into `count` equal slots and puts one plant in each, so that they look
 * scattered but never bunch up.
 */
const plants = (
  profile: Profile,
  count: number,
  seed: number,
  sizes: readonly [number, number],
  color: string,
  plant: Plant,
): string => {
  const random = makeRandom(seed);
  return Array.from({ length: count }, (_, index) => {
    // Stays within the middle 70% of the slot: with 13 plants, a slot is about 98 pixels wide and
    // the first plant stands between 15 and 84.
    const x = ((index + random(0.15, 0.85)) * width) / count;
    const drawing = plant(random(...sizes), color);
    // The copies one width to either side complete a plant that the edge cuts off. The 6 pixels
    // sink its foot into the ground, which hides gaps on slopes.
    return [0, -width, width].map((shift) => moved(x + shift, profile(x) + 6, drawing)).join('');
  }).join('');
};

/**
 * Plants are drawn around their foot at 0 0 and grow towards negative y, so scaling keeps them on
 * the ground.
 */
const roundTree: Plant = (size, color) =>
  scaled(
    size,
    size,
    flat('M-4 4V-34H4V4Z', tone(color, -0.45)),
    flat(oval(0, -52, 25, 29), color),
    flat(oval(-7, -60, 13, 14), tone(color, 0.14)),
  );
const fir: Plant = (size, color) =>
  scaled(
    size,
    size,
    flat('M-4 4V-14H4V4Z', tone(color, -0.4)),
    ...[0, 22, 44].map((up, step) => {
      // Tiers narrow from 27 to 21 to 15 and are drawn from the bottom up, each overlapping the
      // one below. The snow's 0.45 follows the slope of the tier at that height.
      const half = 27 - step * 6;
      return (
        flat(`M${-half} ${-10 - up}L0 ${-56 - up}L${half} ${-10 - up}Z`, color) +
        flat(
          `M${-half * 0.45} ${-35 - up}L0 ${-56 - up}L${half * 0.45} ${-35 - up}L${half * 0.15} ${-31 - up}L${-half * 0.1} ${-36 - up}Z`,
          '#ffffff',
          0.85,
        )
      );
    }),
  );
const cactus: Plant = (size, color) =>
  scaled(size, size, line('M0 4V-60M0 -20H-18V-38M0 -28H17V-48', color, 11));
const mushroom: Plant = (size, color) =>
  scaled(
    size,
    size,
    flat('M-9 6Q-4 -30 -7 -58H7Q4 -30 9 6Z', tone(color, 0.25)),
    flat('M-46 -50Q-42 -98 0 -100Q42 -98 46 -50Q0 -38 -46 -50Z', color),
    flat(oval(-18, -72, 8, 6) + oval(10, -82, 9, 7) + oval(26, -62, 6, 5), tone(color, 0.22)),
  );

const landscape = (...content: string[]): Picture => picture(width, height, ...content);

/**
 * Nearer ridges have larger bases, so they lie lower and leave the farther ones visible above
 * them.
 */
const hillsBack = waves(170, [2, 45, 0.6], [5, 14, 2]);
const hillsMiddle = waves(260, [3, 34, 2.2], [4, 16, 0.4]);
const hillsFront = waves(360, [2, 30, 4], [5, 12, 1]);
const dunesBack = mesas(250, 130, 3, 0.6);
const dunesMiddle = waves(290, [3, 30, 1], [1, 16, 0]);
const dunesFront = waves(370, [2, 32, 3], [5, 9, 0]);

/**
 * Repeats like the plants: a cloud of size 1 at 1200 would reach 1316, and its copy at -80 shows
 * the missing 36 pixels on the left.
 */
const cloud = (x: number, y: number, size: number, color: string): string =>
  [0, -width, width]
    .map((shift) =>
      moved(
        x + shift,
        y,
        scaled(
          size,
          size,
          flat(
            `${oval(0, 0, 46, 24)}${oval(36, -14, 34, 26)}${oval(76, 3, 40, 21)}M0 0V24H76V0Z`,
            color,
            0.8,
          ),
        ),
      ),
    )
    .join('');
const clouds = (color: string): Picture =>
  picture(
    width,
    300,
    cloud(150, 235, 1, color),
    cloud(330, 60, 0.7, color),
    cloud(800, 50, 0.85, color),
    cloud(1060, 200, 1.15, color),
  );

/** A vertical gradient, one image column wide. */
const sky = (...colors: string[]): Picture =>
  picture(
    32,
    720,
    `<linearGradient id="sky" x2="0" y2="1">${colors
      .map((color, index) => `<stop offset="${index / (colors.length - 1)}" stop-color="${color}"/>`)
      .join('')}</linearGradient><rect width="32" height="720" fill="url(#sky)"/>`,
  );

/**
 * Within a front layer, the nearer ground comes after the farther plants and covers whatever
 * reaches below its ridge. The far desert uses one profile twice, 46 pixels apart, which leaves a
 * lighter rim along the top.
 */
export const backgrounds: Record<string, Picture> = {
  background_sky_day: sky('#4fb0ea', '#9fdcf5', '#e4f8f4'),
  background_sky_sunset: sky('#f08a5d', '#fbbf77', '#ffeeb8'),
  background_sky_winter: sky('#7fa6e0', '#bcd5f5', '#f1f6ff'),
  background_sky_night: sky('#221b4f', '#4b2f7f', '#a8569c'),
  background_clouds: clouds('#ffffff'),
  background_clouds_night: clouds('#5f4a9c'),
  background_color_hills_back: landscape(
    ground(hillsBack, '#a5d9cf'),
    plants(hillsBack, 13, 4, [0.45, 0.7], '#93cdc2', roundTree),
  ),
  background_color_hills_front: landscape(
    ground(hillsMiddle, '#83cfa6'),
    plants(hillsMiddle, 12, 9, [0.7, 1.05], '#69bd93', roundTree),
    ground(hillsFront, '#5fb98a'),
    plants(hillsFront, 9, 21, [1, 1.5], '#47a377', roundTree),
  ),
  background_color_desert_back: landscape(
    ground(dunesBack, '#f0a36b'),
    ground((x) => dunesBack(x) + 46, '#e8935c'),
  ),
  background_color_desert_front: landscape(
    ground(dunesMiddle, '#f2bf78'),
    plants(dunesMiddle, 6, 5, [0.5, 0.8], '#c99a55', cactus),
    ground(dunesFront, '#e5a85f'),
    plants(dunesFront, 5, 13, [1, 1.4], '#a9793f', cactus),
  ),
  background_color_trees_back: landscape(
    ground(hillsBack, '#d3e1f6'),
    plants(hillsBack, 18, 8, [0.5, 0.8], '#b3c8e8', fir),
  ),
  background_color_trees_front: landscape(
    ground(hillsMiddle, '#c0d3ef'),
    plants(hillsMiddle, 15, 3, [0.8, 1.2], '#8fabd6', fir),
    ground(hillsFront, '#e6effb'),
    plants(hillsFront, 9, 17, [1.2, 1.7], '#6c8cc0', fir),
  ),
  background_color_mushrooms_back: landscape(
    ground(hillsBack, '#54398c'),
    plants(hillsBack, 9, 6, [0.6, 1], '#6b479f', mushroom),
  ),
  background_color_mushrooms_front: landscape(
    ground(hillsMiddle, '#4a3183'),
    plants(hillsMiddle, 8, 12, [0.8, 1.2], '#6f41a0', mushroom),
    ground(hillsFront, '#382569'),
    plants(hillsFront, 5, 31, [1.2, 1.7], '#8a4aa8', mushroom),
  ),
};
