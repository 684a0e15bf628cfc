/*
 * Draws the things to collect, the marks and scenery of a level, and the round buttons, all as SVG
 * strings built when the module loads. Numbers such as a coin's width or a flag's wave turn one
 * builder into several frames. Both records end up in one list with the other pictures, so a name
 * used elsewhere would replace or be replaced.
 */
import {
  box,
  flat,
  ink,
  inside,
  line,
  moved,
  oval,
  type Picture,
  picture,
  scaled,
  shine,
  solid,
} from './draw';

/**
 * Width narrows the coin sideways and leaves its height alone, which makes the frames look like a
 * turn. At 0.25 the radius is 5 instead of 20, and the shine is left out because it needs more
 * than 0.5.
 */
const coin = (width: number): Picture =>
  picture(
    48,
    48,
    solid(oval(24, 24, 20 * width, 20), '#ffc82e', line(oval(24, 24, 13 * width, 13), '#e08f13', 3), 4),
    width > 0.5 ? shine(17, 14, 6 * width, 3) : '',
  );

/**
 * The facets are white at different opacities, so they suit any color passed in.
 */
const gem = (color: string): Picture =>
  picture(
    52,
    48,
    solid(
      'M14 5H38L49 18L26 45L3 18Z',
      color,
      flat('M14 5L20 18H3Z', '#ffffff', 0.45) +
        flat('M20 18L26 45L32 18Z', '#ffffff', 0.22) +
        flat('M14 5H38L32 18H20Z', '#ffffff', 0.28),
      4,
    ),
  );

/**
 * Even corners lie on the outer radius and odd ones on the inner, 36 degrees apart. Subtracting a
 * quarter turn puts the first one on top: for star() that is 28.0 5.0, followed by 35.3 19.9.
 */
const starOutline = (x: number, y: number, outer: number, inner: number): string =>
  `M${Array.from({ length: 10 }, (_, corner) => {
    const radius = corner % 2 ? inner : outer;
    const angle = (corner * Math.PI) / 5 - Math.PI / 2;
    return `${(x + Math.cos(angle) * radius).toFixed(1)} ${(y + Math.sin(angle) * radius).toFixed(1)}`;
  }).join('L')}Z`;
const star = (): Picture =>
  picture(56, 56, solid(starOutline(28, 30, 25, 12.5), '#ffd84a', shine(21, 22, 5, 3), 4));

const heartOutline = 'M26 45C6 30 2 20 4 13C7 3 20 2 26 12C32 2 45 3 48 13C50 20 46 30 26 45Z';
const heart = (color: string, shines = true): Picture =>
  picture(52, 48, solid(heartOutline, color, shines ? shine(15, 14, 6, 4) : '', 4));

const key = (): Picture =>
  picture(
    56,
    40,
    solid('M26 14H52V28H46V22H40V28H34V22H26Z', '#ffc82e', '', 3),
    solid(oval(17, 19, 14), '#ffc82e', '', 3),
    solid(oval(17, 19, 6), '#8a5b1d', '', 0),
  );

/**
 * Squash lowers the cap, its spots and the top of the stem together, while the foot stays at y =
 * 59. At 12 the stem is 15 high instead of 27, and the cap keeps its shape.
 */
const mushroom = (squash: number): Picture =>
  picture(
    72,
    60,
    solid(`M24 ${32 + squash}H48L52 59H20Z`, '#ffeed6', '', 4),
    solid(
      `M4 ${36 + squash}Q2 ${6 + squash} 36 ${5 + squash}Q70 ${6 + squash} 68 ${36 + squash}Q36 ${46 + squash} 4 ${36 + squash}Z`,
      '#e8433f',
      moved(
        0,
        squash,
        flat(oval(22, 18, 8, 7) + oval(46, 14, 7, 6) + oval(58, 30, 6, 5) + oval(36, 33, 6, 4), '#fff6e6'),
      ),
    ),
  );

const lightning = (): Picture =>
  picture(44, 56, solid('M26 3L6 32H19L14 53L38 22H25L32 3Z', '#ffe14d', '', 4));

/**
 * The four corners of the cloth stay where they are. T mirrors the control point before it, so the
 * second half of an edge bends against the first, and a wave of the opposite sign swaps the bends.
 */
const flag = (wave: number): Picture =>
  picture(
    80,
    128,
    solid(box(10, 6, 8, 124, 4), '#e9edf5', '', 3),
    solid(
      `M18 12Q34 ${12 - wave} 48 ${14 + wave}T76 14V52Q62 ${52 + wave} 48 ${54 + wave}T18 52Z`,
      '#f2553d',
      moved(0, wave / 2, flat(starOutline(46, 33, 13, 6), '#ffe7b0')),
      4,
    ),
    solid(oval(14, 7, 6), '#ffc82e', '', 2),
  );

/** Lit once the hero has passed it. */
const checkpoint = (isLit: boolean): Picture =>
  picture(
    56,
    88,
    solid(box(24, 34, 8, 56, 3), '#8a5b3d', '', 3),
    isLit ? flat(oval(28, 24, 26), '#ffe27a', 0.35) : '',
    solid(
      'M12 14H44L40 40H16Z',
      isLit ? '#ffe27a' : '#7d86a5',
      isLit ? solid('M28 18Q38 28 28 38Q18 28 28 18Z', '#f2753d', '', 2) : '',
      3,
    ),
    solid('M8 14L28 3L48 14Z', '#55607f', '', 2),
  );

const sign = (): Picture =>
  picture(
    72,
    76,
    solid(box(31, 40, 10, 38, 2), '#8a5b3d', '', 3),
    solid('M5 12H52L68 28L52 44H5Z', '#c78a54', line('M14 21H46M14 34H40', '#9c6638', 3), 4),
  );

/** A gate as wide as a wall of three cells. */
const door = (): Picture => {
  const stone = (x: number, y: number, width: number) =>
    flat(box(x, y, width, 24, 5), '#a3a9c2') + flat(box(x + 3, y + 3, width - 6, 6, 3), '#c3c8da');
  // Rows alternate between wide and narrow stones. On the right, x changes with the width so that
  // both end at 186: 156 + 30 and 168 + 18.
  const stones = [6, 36, 66, 96].map(
    (y, row) => stone(6, y, row % 2 ? 18 : 30) + stone(row % 2 ? 168 : 156, y, row % 2 ? 18 : 30),
  );
  const wood = 'M46 130V58Q46 14 96 14Q146 14 146 58V130Z';
  return picture(
    192,
    128,
    solid(box(1.5, 1.5, 189, 125, 4), '#7f86a3', stones.join(''), 3),
    solid(wood, '#a8673a', line('M62 10V130M79 10V130M113 10V130M130 10V130', '#7d4a28', 3), 5),
    line('M96 14V128', ink, 3),
    solid(box(82, 66, 28, 26, 6), '#ffc82e', flat(`${oval(96, 76, 4)}M93 78H99L101 87H91Z`, ink), 3),
  );
};

/** Soft puffs that one can jump on from below. */
const cloud = (): Picture => {
  // One outline serves as clip, fill and border. The white copy sits 9 higher, which leaves a blue
  // strip along the bottom. Calling inside() and line() directly allows a blue border where
  // solid() would draw a dark one.
  const outline =
    'M18 50Q2 48 4 34Q6 22 22 24Q28 6 50 9Q62 2 76 10Q92 4 104 14Q122 8 132 24Q154 22 155 37Q154 50 138 50Z';
  return picture(
    160,
    54,
    inside(outline, flat(outline, '#c7e0f7'), moved(0, -9, flat(outline, '#ffffff'))),
    line(outline, '#8db4dc', 3),
  );
};
/**
 * line() takes no opacity, so the ring is written out here. With a radius of 58 and a width of 4,
 * its outer edge meets that of the disc at 60.
 */
const button = (symbol: string): Picture =>
  picture(
    128,
    128,
    flat(oval(64, 64, 60), '#1d2145', 0.45),
    `<path d="${oval(64, 64, 58)}" fill="none" stroke="#ffffff" stroke-width="4" opacity="0.7"/>`,
    flat(symbol, '#ffffff', 0.9),
  );
const arrow = 'M78 32L44 64L78 96Z';

/** A mark that only the editor shows. */
const turnBack = (): Picture =>
  picture(
    64,
    64,
    flat(box(4, 4, 56, 56, 10), '#f2553d', 0.35),
    line('M20 18L10 30L20 42M10 30H28M44 18L54 30L44 42M54 30H36', '#ffffff', 5),
  );

export const items: Record<string, Picture> = {
  turn_back: turnBack(),
  coin_gold: coin(1),
  coin_gold_b: coin(0.7),
  coin_gold_c: coin(0.25),
  gem_blue: gem('#3fb4f2'),
  gem_red: gem('#f2556b'),
  star: star(),
  heart: heart('#f2405a'),
  heart_empty: heart('#4b4f74', false),
  key_yellow: key(),
  mushroom_red: mushroom(0),
  mushroom_red_down: mushroom(12),
  lightning: lightning(),
  flag_a: flag(-4),
  flag_b: flag(4),
  lamp_off: checkpoint(false),
  lamp_on: checkpoint(true),
  sign: sign(),
  door: door(),
  cloud: cloud(),
};

/**
 * Mirroring puts the right button at x = -128..0, and moving it by 128 brings it back. The arrow's
 * tip goes from 44 to -44 to 84.
 */
export const controls: Record<string, Picture> = {
  button_left: button(arrow),
  button_right: picture(128, 128, moved(128, 0, scaled(-1, 1, button(arrow).content))),
  button_jump: button('M64 28L100 70H78V98H50V70H28Z'),
  button_fire: button(starOutline(64, 66, 40, 19)),
};
