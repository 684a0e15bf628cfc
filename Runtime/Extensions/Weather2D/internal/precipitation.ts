/*
 * Registers rain, snow and sand when it is loaded. Falling drops, flakes and grains have no state:
 * hashes of the index and the elapsed time and wind place them, and `onScreen` wraps them around.
 * What has landed does have state, so rain and snow each create a `Landings` for their effect,
 * update it once per frame and then draw its spots. Spots are stored in layer coordinates and
 * converted when drawn, which keeps them in place while the camera moves.
 */
import { castRay, clamp, getSceneHitBoxes, hash, lerp, readColor } from '@runtime/engine';
import type { WeatherFrame } from './registerWeather';
import type { Specks } from './Specks';
import { onScreen, registerSpeckWeather, scaleAmount } from './speckWeather';

/** Where drops splash and flakes rest, in the coordinates of the layer. */
class Landings {
  spots: { x: number; y: number; age: number; seed: number }[] = [];
  private due = 0;
  private count = 0;

  /**
   * `age` goes from 0 to 1 over `lifetime` seconds. A rate of 0 adds no spots but still lets the
   * old ones run out, so callers keep calling this when landing is switched off.
   */
  update(frame: WeatherFrame, perSecond: number, lifetime: number, landsAnywhere: boolean): void {
    const { layer, weather, seconds, width, height } = frame;
    for (const spot of this.spots) spot.age += seconds / lifetime;
    this.spots = this.spots.filter(({ age }) => age < 1);
    // Carries the fraction over: at 30 per second and 60 frames per second, a spot is made in
    // every second frame.
    for (this.due += perSecond * seconds; this.due >= 1; this.due--) {
      const seed = this.count++;
      const { x, y } = layer.toLayer(hash(seed, 1) * width, hash(seed, 2) * height);
      // As soon as the scene has a surface, spots appear on surfaces alone, even where
      // `landsAnywhere` is true.
      if (weather.surfaces.size > 0) this.landOnSurface(frame, x, seed);
      else if (landsAnywhere) this.spots.push({ x, y, age: 0, seed });
    }
  }
  /**
   * Casts a ray straight down through the view at `x` and puts the spot where it first meets a
   * surface. Hits are fractions of the ray: 0.25 in a view from 0 to 600 is a height of 150. If
   * nothing is hit, `nearest` stays infinite and the spot is dropped.
   */
  private landOnSurface({ layer, weather }: WeatherFrame, x: number, seed: number): void {
    const top = layer.getCameraY() - layer.getCameraHeight() / 2;
    const bottom = top + layer.getCameraHeight();
    let nearest = Infinity;
    for (const surface of weather.surfaces) {
      if (!surface.activated()) continue;
      // Kept per surface, not per box: a 0 from one box means the ray starts inside, and then the
      // whole surface is passed over, including its other boxes.
      let hit = Infinity;
      for (const box of getSceneHitBoxes(surface.owner, x, top, x, bottom))
        hit = Math.min(hit, castRay(box, x, top, x, bottom) ?? Infinity);
      // A ray that starts inside a surface hits no top.
      nearest = Math.min(nearest, hit || Infinity);
    }
    if (nearest <= 1) this.spots.push({ x, y: lerp(top, bottom, nearest), age: 0, seed });
  }
}

const cover = (specks: Specks, { width, height }: WeatherFrame, color: number, alpha: number) =>
  specks.add('solid', width / 2, height / 2, width + 8, height + 8, color, alpha);

/**
 * The count of flashes is the seed, so a bolt keeps its shape while it fades and the next one
 * looks different. Its 16 pieces each go down by 5 percent of the height, so it ends at 80
 * percent: 480 of 600 pixels.
 */
function drawBolt(specks: Specks, { weather, width, height }: WeatherFrame): void {
  const seed = weather.lightningCount;
  const alpha = weather.getLightning() * 2;
  let [x, y] = [lerp(0.15, 0.85, hash(seed, 1)) * width, 0];
  for (let i = 0; i < 16 && alpha > 0.1; i++) {
    const [dx, dy] = [(hash(i, seed) - 0.5) * height * 0.11, height * 0.05];
    const [length, rotation] = [Math.hypot(dx, dy), Math.atan2(dy, dx)];
    specks.add('glow', x + dx / 2, y + dy / 2, length * 3, 70, 0xb8c8ff, alpha * 0.5, rotation);
    specks.add('solid', x + dx / 2, y + dy / 2, length + 1, 4 - i * 0.15, 0xffffff, alpha, rotation);
    [x, y] = [x + dx, y + dy];
  }
}

registerSpeckWeather('Rain', 'normal', () => {
  const splashes = new Landings();
  return (specks, rain, frame) => {
    const { intensity, time, blown, wind, width, height, layer } = frame;
    const color = readColor(rain.color);
    cover(specks, frame, 0x141c2e, rain.darken * intensity * 0.7);
    drawBolt(specks, frame);
    const count = scaleAmount(rain.amount, frame) * intensity;
    // Matches the path below, where wind moves a drop sideways at 0.7 of its falling speed.
    // Without wind the angle is a quarter turn, straight down; changing one factor alone would
    // make drops slide across their own direction.
    const rotation = Math.atan2(1, wind * 0.7);
    for (let i = 0; i < count; i++) {
      // At full depth this runs from 0.4 to 1.9, and the square makes distant drops more common.
      // At depth 0 it is 1 for all drops.
      const near = 1 + (hash(i) ** 2 - 0.4) * clamp(rain.depth, 0, 1) * 1.5;
      const x = onScreen(hash(i, 1) * 9973 + (blown * 0.7 * rain.speed - frame.scrollX) * near, width);
      const y = onScreen(hash(i, 2) * 9973 + (time * rain.speed - frame.scrollY) * near, height);
      specks.add(
        'streak',
        x,
        y,
        rain.dropLength * near,
        rain.thickness * near * 2,
        color,
        rain.opacity * Math.min(1, near),
        rotation,
      );
    }
    // With 500 drops this makes 100 splashes per second, and at 0.3 seconds each about 30 are
    // visible at once.
    splashes.update(frame, rain.splashes ? count / 5 : 0, 0.3, true);
    for (const spot of splashes.spots) {
      const { x, y } = layer.toScreen(spot.x, spot.y);
      const { age, seed } = spot;
      const alpha = rain.opacity * 1.5 * (1 - age);
      specks.add('ring', x, y, 4 + age * 18, 2 + age * 5, color, alpha);
      for (const side of [-1, 1])
        specks.add(
          'dot',
          x + side * age * (4 + 8 * hash(seed, side + 4)),
          y - Math.sin(age * Math.PI) * 9,
          3,
          3,
          color,
          alpha,
        );
    }
  };
});

registerSpeckWeather('Snow', 'normal', () => {
  const resting = new Landings();
  return (specks, snow, frame) => {
    const { intensity, time, blown, width, height, layer } = frame;
    const color = readColor(snow.color);
    cover(specks, frame, 0xaab6c8, snow.haze * intensity * 0.6);
    const count = scaleAmount(snow.amount, frame) * intensity;
    for (let i = 0; i < count; i++) {
      const near = 1 + (hash(i) ** 2 - 0.45) * clamp(snow.depth, 0, 1) * 1.8;
      const sway = Math.sin(time * (0.6 + hash(i, 3)) + i) * snow.sway * 18;
      const x = onScreen(hash(i, 1) * 9973 + (blown * 260 + sway - frame.scrollX) * near, width);
      const y = onScreen(hash(i, 2) * 9973 + (time * snow.speed - frame.scrollY) * near, height);
      const size = snow.size * near;
      // The last factor fades in the newest flake while the intensity changes: with a count of
      // 10.4, the flake at index 10 has 0.4 of its opacity.
      specks.add('dot', x, y, size, size, color, snow.opacity * Math.min(1, near) * Math.min(1, count - i));
    }
    // Flakes rest on surfaces alone, so a scene without any shows none. 200 flakes give 20 per
    // second, and about 60 lie there at a time.
    resting.update(frame, snow.settle ? count / 10 : 0, 3, false);
    for (const spot of resting.spots) {
      const { x, y } = layer.toScreen(spot.x, spot.y);
      specks.add(
        'dot',
        x,
        y,
        snow.size * 1.2,
        snow.size * 0.8,
        color,
        snow.opacity * Math.min(spot.age * 15, (1 - spot.age) * 2, 1),
      );
    }
  };
});

registerSpeckWeather('Sand', 'normal', () => (specks, sand, frame) => {
  const { intensity, time, blown, wind, width, height } = frame;
  const color = readColor(sand.color);
  const count = scaleAmount(sand.amount, frame) * intensity;
  for (let i = 0; i < count; i++) {
    const speed = sand.speed * (0.8 + hash(i) * 1.6);
    // The wide margin hides the jump to the other side for the glows, which are 520 pixels wide.
    const x = onScreen(hash(i, 1) * 9973 + blown * speed - frame.scrollX, width, 200);
    const wave = x / 190 + i;
    const y = lerp(sand.bandBottom, sand.bandTop, hash(i, 2) ** 1.6) * height + Math.sin(wave) * 10;
    const alpha = sand.opacity * (0.75 + 0.45 * Math.sin(time * 1.3 + x / 300));
    // The cosine follows the slope of the sine wave in `y`, since 10 / 190 is about 0.05. Half a
    // turn points the heads of the streaks left when the wind blows that way.
    const rotation = Math.cos(wave) * 0.05 + (wind < 0 ? Math.PI : 0);
    // Of 12 grains in a row, one is a wide glow, three are streaks and eight are dots.
    if (i % 12 === 0) specks.add('glow', x, y, 520, 170, color, alpha * 0.9);
    else if (i % 3 === 0)
      specks.add(
        'streak',
        x,
        y,
        sand.length * (0.5 + Math.abs(wind)),
        sand.size * 1.3,
        color,
        alpha * 1.5,
        rotation,
      );
    else specks.add('dot', x, y, sand.size * 2, sand.size * 1.7, color, alpha * 1.5);
  }
});
