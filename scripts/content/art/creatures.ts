/*
 * Builds the animals and hazards as SVG strings and collects them by name in one record when the
 * module loads. Animated builders take a single number that bends the pose, and frames() pairs two
 * calls of a builder as "_a" and "_b". Parts are painted in the order they are passed, so whatever
 * should disappear behind the body has to come before it. Squashed versions come from flattened(),
 * which takes a finished picture and knows nothing of the animal in it.
 */
import {
  box,
  eye,
  flat,
  ink,
  line,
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

/* All look to the right. Each has two frames, "a" and "b". */

const bee = (wing: number): Picture => {
  // The stripes run from y = 10 to 60 while the body covers 16 to 52. solid() clips them to the
  // body, so they need not follow its curve.
  const stripes = flat('M22 10h9v50h-9zM39 10h9v50h-9z', ink);
  const whole = [
    solid('M10 36L1 33L10 41Z', ink, '', 1),
    turned(wing, 30, 20, solid(oval(24, 10, 9, 13), '#dff3ff', '', 3)),
    solid(oval(32, 34, 23, 18), '#ffc93b', stripes + shine(26, 23, 8, 4, -15)),
    turned(wing * 1.3, 34, 20, solid(oval(37, 10, 9, 13), '#f3fbff', '', 3)),
    eye(46, 29, 6.5, 0.3),
    line('M46 41q4 2 7 -1', ink, 2.5),
  ];
  // Before turning, the wings reach up to y = -3. Moving everything down by 7 brings them into the
  // picture, and 3 to the right makes room for the outline at the left tip.
  return picture(64, 60, moved(3, 7, ...whole));
};

/**
 * The bottom stays at y = 50 while the top sinks and the sides spread. A squash of 8 moves the top
 * from 10 to 18 and widens the base from 6..58 to 2..62; the eyes sink by half as much.
 */
const slime = (squash: number): Picture => {
  const top = 10 + squash;
  const width = 26 + squash / 2;
  const body = `M${32 - width} 50C${30 - width} 30 ${20 - squash} ${top} 32 ${top}C${44 + squash} ${top} ${34 + width} 30 ${32 + width} 50Q32 55 ${32 - width} 50Z`;
  return picture(
    64,
    54,
    solid(body, '#ef6fa5', shine(24, top + 10, 8, 4) + flat(oval(45, 44, 4), '#ffffff', 0.25)),
    eye(31, 31 + squash / 2, 6.5),
    eye(46, 31 + squash / 2, 6),
    line(`M36 ${43 + squash / 3}q4 3 8 0`, ink, 2.5),
  );
};

const snail = (reach: number): Picture =>
  picture(
    64,
    56,
    line(`M50 30L${52 + reach} 16M57 30L${60 + reach} 18`, ink, 3),
    flat(oval(52 + reach, 15, 3) + oval(60 + reach, 17, 3), ink),
    solid(`M4 52Q14 42 30 44L46 32Q58 26 ${60 + reach} 36Q62 52 50 52Z`, '#f7cf8c', '', 3),
    solid(oval(26, 29, 22), '#c7703f', shine(18, 18, 8, 4)),
    line('M26 29q1 -6 6 -3q6 6 -3 11q-14 4 -15 -9q3 -14 17 -12', tone('#c7703f', -0.4), 3.5),
    eye(53 + reach / 2, 38, 3.5),
  );

const frog = (legs: number): Picture =>
  picture(
    64,
    56,
    solid(`M12 30Q0 34 ${4 - legs} ${48 + legs / 2}L22 ${50 + legs / 2}Z`, '#2f9c8a', '', 3),
    solid(oval(36, 14, 9) + oval(50, 14, 8), '#3fb8a2', '', 2),
    solid(
      'M8 40Q10 18 36 18Q60 18 60 34Q60 50 34 51Q10 52 8 40Z',
      '#3fb8a2',
      flat(oval(42, 50, 22, 12), '#cdf2c8'),
    ),
    eye(37, 14, 6),
    eye(51, 14, 5.5),
    line('M34 36Q48 42 58 33', ink, 2.5),
    solid(box(36, 46 + legs / 3, 16, 8, 4), '#3fb8a2', '', 2),
  );

const mouse = (step: number): Picture =>
  picture(
    64,
    50,
    line(`M12 36Q-2 ${30 - step} 6 16`, '#e59aa8', 4),
    solid(box(16 + step, 41, 12, 7, 3.5) + box(38 - step, 41, 12, 7, 3.5), '#e59aa8', '', 2),
    solid('M8 40Q6 16 32 16Q46 16 61 34Q60 44 48 44H14Z', '#9aa2c0', shine(24, 23, 8, 3.5, -15)),
    solid(oval(34, 14, 9), '#9aa2c0', flat(oval(35, 15, 5), '#e59aa8'), 2),
    eye(46, 28, 4.5),
    flat(oval(60, 34, 3.5), ink),
  );

/**
 * The middle leg swings against the outer two. At 0 all three point straight down, which the flat
 * version uses.
 */
const ladybug = (step: number): Picture => {
  const spots = [oval(20, 22, 5), oval(34, 17, 5), oval(32, 34, 5), oval(15, 36, 4)].join('');
  return picture(
    64,
    50,
    line(`M16 42l${-step} 6M30 42l${step} 6M42 42l${-step} 6`, ink, 5),
    line('M50 20q2 -10 9 -11', ink, 3),
    solid(oval(48, 31, 13), ink, '', 0),
    solid('M4 42Q4 8 28 8Q50 8 48 42Z', '#e8433f', flat(spots, ink) + shine(20, 13, 8, 3, -20)),
    eye(53, 28, 5),
  );
};

/**
 * The body is one path stroked twice: 19 wide in ink, then 13 wide in pink, which leaves a rim of
 * 3 on both sides. Both paths must stay equal. A hump of 22 lifts the middle of the arch by three
 * quarters of that, 16.5.
 */
const worm = (hump: number): Picture =>
  picture(
    64,
    44,
    line(`M8 36C18 ${36 - hump} 30 ${36 - hump} 38 36Q50 36 50 24V16`, ink, 19),
    line(`M8 36C18 ${36 - hump} 30 ${36 - hump} 38 36Q50 36 50 24V16`, '#e88fb4', 13),
    line(`M14 ${36 - hump / 3}l2 3M26 ${36 - hump * 0.7}v4M38 33l-1 4`, '#c4658f', 3),
    eye(53, 15, 4.5),
    line('M49 24q4 2 7 -1', ink, 2),
  );

const fish = (tail: number): Picture =>
  picture(
    64,
    48,
    solid(`M18 24L${4 + tail} 8Q12 24 ${4 + tail} 40Z`, '#f28a2e', '', 3),
    solid('M28 10Q36 0 44 9Z', '#f28a2e', '', 2),
    solid(
      'M14 24Q28 6 44 8Q60 12 61 24Q60 38 44 40Q28 42 14 24Z',
      '#ffa645',
      flat('M30 0h7v50h-7z', '#fff3dd') + shine(46, 14, 7, 3, -10),
    ),
    eye(50, 21, 5.5),
    line('M52 31q4 1 7 -1', ink, 2.5),
    solid('M34 27q8 0 8 7q-7 2 -8 -7z', '#f28a2e', '', 1),
  );

/**
 * The trunk ends at y = 90, below the picture's 88, so no outline closes it at the ground. The
 * arms come first because the trunk hides where they join.
 */
const cactus = (): Picture =>
  picture(
    64,
    88,
    solid('M14 34Q4 34 4 44V52Q4 64 20 64H26V52H18V42Q18 34 14 34Z', '#3c9a5f', '', 3),
    solid('M52 22Q44 22 44 32V44H38V56H44Q60 56 60 42V32Q60 22 52 22Z', '#3c9a5f', '', 3),
    solid('M20 90V20Q20 5 32 5Q44 5 44 20V90Z', '#4cb572', line('M28 14V84M36 14V84', '#3c9a5f', 2.5)),
    line('M20 30l-5 -3M44 68l6 -3M20 74l-5 2M34 5l2 -4M60 34l3 -2', ink, 2.5),
    solid(oval(32, 6, 6, 5), '#ff7fa8', '', 2),
  );

const saw = (angle: number): Picture => {
  // Twelve teeth take 30 degrees each. The tip sits at 0.75 of a tooth, 22.5 degrees after the
  // notch, so the teeth lean. The second frame's angle of 15 is half a tooth, and another 15 would
  // give the first shape again.
  const teeth = Array.from({ length: 12 }, (_, tooth) => {
    const at = (turn: number, radius: number) => {
      const radians = ((tooth + turn) * Math.PI) / 6 + (angle * Math.PI) / 180;
      return `${(36 + Math.cos(radians) * radius).toFixed(1)} ${(36 + Math.sin(radians) * radius).toFixed(1)}`;
    };
    return `${tooth ? 'L' : 'M'}${at(0, 25)}L${at(0.75, 34)}`;
  }).join('');
  return picture(
    72,
    72,
    solid(`${teeth}Z`, '#c3cbdc', line(oval(36, 36, 17), '#99a3bb', 3)),
    solid(oval(36, 36, 8), '#ef6a4a', '', 2),
  );
};

const spikes = (): Picture =>
  picture(
    64,
    40,
    ...[2, 22, 42].map(
      (x) =>
        solid(`M${x} 40L${x + 10} 4L${x + 20} 40Z`, '#cdd5e4', '', 0) +
        flat(`M${x + 11} 9L${x + 17} 38H${x + 11}Z`, '#94a0bb'),
    ),
  );

/**
 * 0.62 and 0.38 must add up to 1 to keep the bottom edge in place: at a height of 54, the content
 * shrinks to 20.52 and moves down by 33.48. The picture keeps its size.
 */
const flattened = ({ width, height, content }: Picture): Picture =>
  picture(width, height, moved(0, height * 0.62, scaled(1, 0.38, content)));

const frames = (name: string, first: Picture, second: Picture): Record<string, Picture> => ({
  [`${name}_a`]: first,
  [`${name}_b`]: second,
});

export const creatures: Record<string, Picture> = {
  ...frames('bee', bee(-6), bee(22)),
  bee_flat: flattened(bee(22)),
  ...frames('slime', slime(0), slime(8)),
  slime_flat: flattened(slime(0)),
  ...frames('snail', snail(0), snail(3)),
  snail_flat: flattened(snail(0)),
  ...frames('frog', frog(0), frog(5)),
  frog_flat: flattened(frog(0)),
  ...frames('mouse', mouse(0), mouse(7)),
  mouse_flat: flattened(mouse(0)),
  ...frames('ladybug', ladybug(-3), ladybug(3)),
  ladybug_flat: flattened(ladybug(0)),
  ...frames('worm', worm(0), worm(22)),
  worm_flat: flattened(worm(0)),
  ...frames('fish', fish(0), fish(4)),
  ...frames('saw', saw(0), saw(15)),
  cactus: cactus(),
  spikes: spikes(),
};
