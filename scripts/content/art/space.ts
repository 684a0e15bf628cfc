import {
  box,
  flat,
  ink,
  inside,
  line,
  makeRandom,
  moved,
  oval,
  type Picture,
  picture,
  scaled,
  shine,
  solid,
  tone,
  turned,
} from './draw';

/* Ships look upwards. */

const ship = (hull: string): Picture =>
  picture(
    76,
    72,
    solid('M26 44L4 56V66L28 60Z', tone(hull, -0.15), '', 3),
    solid('M50 44L72 56V66L48 60Z', tone(hull, -0.15), '', 3),
    line('M6 54V40M70 54V40', ink, 5),
    solid(box(26, 58, 9, 10, 2) + box(41, 58, 9, 10, 2), '#6f7896', '', 2),
    solid('M38 3Q54 20 52 62H24Q22 20 38 3Z', hull, flat('M20 50H56V56H20Z', '#ffffff', 0.65)),
    solid('M38 18Q47 26 45 40Q38 45 31 40Q29 26 38 18Z', '#9fe3ff', shine(35, 28, 2.5, 5, 10), 3),
  );

const raider = (): Picture =>
  picture(
    72,
    64,
    solid(
      'M36 60L24 40L4 46V12L22 20L36 6L50 20L68 12V46L48 40Z',
      '#a14fd1',
      flat('M36 60L30 30H42Z', '#ffffff', 0.2),
    ),
    solid(oval(36, 28, 9, 10), '#ffd84a', shine(33, 24, 3, 2), 3),
    line('M4 46V56M68 46V56', ink, 5),
  );

const ufo = (color: string): Picture =>
  picture(
    80,
    56,
    solid('M22 26Q22 4 40 4Q58 4 58 26Z', '#9fe3ff', shine(33, 13, 5, 3), 3),
    solid(oval(40, 32, 37, 15), color, flat(oval(40, 24, 30, 7), '#ffffff', 0.25), 4),
    ...[14, 31, 49, 66].map((x) => solid(oval(x, 34 + (x > 20 && x < 60 ? 4 : 0), 4), '#ffe27a', '', 1)),
    flat(oval(40, 50, 14, 3.5), '#ffe27a', 0.7),
  );

const meteor = (size: number, seed: number, color = '#a8836b'): Picture => {
  const random = makeRandom(seed);
  const middle = size / 2;
  const corners = 10;
  const outline = `M${Array.from({ length: corners }, (_, index) => {
    const angle = (index * 2 * Math.PI) / corners;
    const radius = (middle - 3) * random(0.82, 1);
    return `${(middle + Math.cos(angle) * radius).toFixed(1)} ${(middle + Math.sin(angle) * radius).toFixed(1)}`;
  }).join('L')}Z`;
  const crater = (x: number, y: number, radius: number) => {
    const at = oval(x * size, y * size, radius * size);
    return flat(at, tone(color, -0.35)) + inside(at, moved(1.5, 2.5, flat(at, tone(color, -0.2))));
  };
  return picture(
    size,
    size,
    solid(
      outline,
      color,
      crater(0.36, 0.38, 0.13) + crater(0.64, 0.6, 0.1) + crater(0.4, 0.72, 0.07) + crater(0.68, 0.3, 0.06),
      size / 11,
    ),
  );
};

const laser = (color: string): Picture =>
  picture(
    14,
    40,
    flat(box(0, 0, 14, 40, 7), color, 0.45),
    flat(box(3, 3, 8, 34, 4), color),
    flat(box(5, 6, 4, 26, 2), '#ffffff', 0.95),
  );

const explosion = (step: number): Picture => {
  const burst = (radius: number, color: string, turn: number) =>
    flat(
      `M${Array.from({ length: 20 }, (_, corner) => {
        const angle = (corner * Math.PI) / 10 + turn;
        const reach = corner % 2 ? radius * 0.68 : radius;
        return `${(56 + Math.cos(angle) * reach).toFixed(1)} ${(56 + Math.sin(angle) * reach).toFixed(1)}`;
      }).join('L')}Z`,
      color,
    );
  const sparks = Array.from({ length: 9 }, (_, index) =>
    turned(
      index * 40 + 12,
      56,
      56,
      flat(oval(56, 56 - 16 - step * 9, Math.max(1, 6 - step)), index % 2 ? '#ffe27a' : '#ff8a4a'),
    ),
  );
  const layers = [
    [burst(24, '#ffe27a', 0), burst(14, '#ffffff', 0.2)],
    [burst(42, '#ff8a4a', 0.1), burst(32, '#ffe27a', 0.3), burst(18, '#ffffff', 0)],
    [burst(52, '#f2553d', 0.2), burst(42, '#ff8a4a', 0.4), burst(26, '#ffe27a', 0.1)],
    [
      `<path d="${oval(56, 56, 44)}${oval(56, 56, 26)}" fill="#7a4a5c" fill-rule="evenodd" opacity="0.8"/>`,
      flat(oval(34, 36, 12) + oval(80, 46, 14) + oval(50, 82, 13), '#ff8a4a', 0.8),
    ],
    [flat(oval(30, 34, 10) + oval(84, 44, 11) + oval(50, 88, 9) + oval(62, 20, 7), '#7a4a5c', 0.5)],
  ];
  return picture(112, 112, ...(layers[step] ?? []), ...sparks);
};

/** The sky between the stars: it repeats in both directions. */
const nebula = (): Picture => {
  const random = makeRandom(11);
  const repeated = (x: number, y: number, content: string) =>
    [-1280, 0, 1280]
      .flatMap((shiftX) => [-720, 0, 720].map((shiftY) => moved(x + shiftX, y + shiftY, content)))
      .join('');
  const glow = (color: string, index: number) =>
    `<radialGradient id="glow${index}"><stop stop-color="${color}" stop-opacity="0.5"/><stop offset="0.5" stop-color="${color}" stop-opacity="0.2"/><stop offset="1" stop-color="${color}" stop-opacity="0"/></radialGradient>`;
  const colors = ['#5b3fb5', '#2a6fb8', '#a8407f', '#2f8f9e'];
  const clouds = Array.from({ length: 9 }, (_, index) =>
    repeated(
      random(0, 1280),
      random(0, 720),
      `<ellipse rx="${random(180, 420).toFixed()}" ry="${random(110, 240).toFixed()}" fill="url(#glow${index % 4})"/>`,
    ),
  );
  const stars = Array.from({ length: 170 }, (_, index) => {
    const size = index % 17 === 0 ? 2.4 : random(0.6, 1.5);
    return flat(
      oval(random(4, 1276), random(4, 716), size),
      index % 5 ? '#ffffff' : '#ffe9b8',
      random(0.45, 1),
    );
  });
  return picture(
    1280,
    720,
    colors.map(glow).join(''),
    flat('M0 0H1280V720H0Z', '#10122e'),
    ...clouds,
    ...stars,
  );
};

export const space: Record<string, Picture> = {
  nebula: nebula(),
  ship_green: ship('#5fc35a'),
  ship_blue: ship('#3f8ff2'),
  raider_purple: raider(),
  ufo_red: ufo('#f2553d'),
  meteor_big: meteor(84, 5),
  meteor_medium: meteor(56, 9),
  meteor_small: meteor(34, 14),
  laser_cyan: laser('#3fe0f2'),
  laser_red: laser('#ff5a6e'),
  ...Object.fromEntries(
    ['a', 'b', 'c', 'd', 'e'].map((name, step) => [`explosion_${name}`, explosion(step)]),
  ),
  shield: picture(
    112,
    112,
    flat(oval(56, 56, 53), '#7fe4ff', 0.18),
    `<path d="${oval(56, 56, 52)}" fill="none" stroke="#b8f2ff" stroke-width="4" opacity="0.75"/>`,
    scaled(1, 1, shine(32, 28, 14, 6)),
  ),
};
