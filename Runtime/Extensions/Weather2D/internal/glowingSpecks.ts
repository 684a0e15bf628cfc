/*
 * Registers four additive effects when it is loaded: dust, stars, fireflies and embers. Dust,
 * stars and fireflies keep no positions; a speck's index is hashed into its traits, and its place
 * is worked out anew from the time and the scroll. Embers are the exception, with a list of living
 * particles that is moved on by the seconds of the frame. Fireflies bypass `registerSpeckWeather`
 * because they also offer lights to the lighting extension and need `hide` to take them back.
 */
import { evtTools, hash, lerp, mixColors, readColor, smoothNoise, smoothStep } from '@runtime/engine';
import type { Light, Lighting2DTools, LightSource } from '../../Lighting2D/lighting2dtools';
import { registerWeather, type WeatherFrame } from './registerWeather';
import { Specks } from './Specks';
import { getNightShare, onScreen, registerSpeckWeather, scaleAmount } from './speckWeather';

registerSpeckWeather('Dust', 'add', () => (specks, dust, frame) => {
  const { intensity, time, blown, width, height } = frame;
  const color = readColor(dust.color);
  const drift = time * dust.speed;
  for (let i = 0, count = scaleAmount(dust.amount, frame); i < count; i++) {
    // With bokeh on, every eleventh mote is a large, faint one close to the camera, which is 10 of
    // 110.
    const isBlurry = dust.bokeh && i % 11 === 0;
    const near = isBlurry ? 1.6 : 0.5 + hash(i) * 0.7;
    // The factor 9973 scatters the motes far beyond the screen and `onScreen` folds them back: at
    // a width of 800, position 1000 becomes 1000 - 880 - 40 = 80. Multiplying drift and scroll by
    // `near` lets close motes move faster.
    const x = onScreen(
      hash(i, 1) * 9973 + (drift * 0.5 + blown * 40 + smoothNoise(drift / 60, i) * 40 - frame.scrollX) * near,
      width,
    );
    const y =
      lerp(dust.bandTop, dust.bandBottom, hash(i, 2)) * height + smoothNoise(drift / 70, -i) * 40 * near;
    // Without twinkle the glint is a steady 0.8. With full twinkle it rests at 0.45 and peaks at
    // 1.45, and the sixth power keeps the peaks short.
    const glint = lerp(0.8, 0.45 + Math.max(0, Math.sin(time * (0.8 + hash(i, 3)) + i)) ** 6, dust.twinkle);
    const size = dust.size * (isBlurry ? 9 : near * 2);
    specks.add('dot', x, y, size, size, color, dust.opacity * intensity * (isBlurry ? 0.16 : glint));
  }
});

registerSpeckWeather('Stars', 'add', () => (specks, stars, frame) => {
  const { time, width, height } = frame;
  const color = readColor(stars.color);
  const brightness = frame.intensity * getNightShare(stars.onlyAtNight, frame);
  for (let i = 0, count = scaleAmount(stars.amount, frame); i < count; i++) {
    const x = onScreen(hash(i, 1) * 9973 - frame.scrollX * stars.parallax, width, 8);
    const y = lerp(stars.bandTop, stars.bandBottom, hash(i, 2)) * height - frame.scrollY * stars.parallax;
    const twinkle = 1 - stars.twinkle * 0.3 * (1 + smoothNoise(time * 2.5, i));
    // The hash is the one that sets the height, so the stars in the lowest 30 percent of the band
    // fade out toward its bottom edge.
    const alpha = brightness * twinkle * (1 - smoothStep(0.7, 1, hash(i, 2)));
    // The fourth power makes big stars rare: a hash of 0.5 gives 2.2 and one near 1 gives 5.5,
    // before the size setting.
    const size = stars.size * (2 + hash(i) ** 4 * 3.5);
    specks.add('dot', x, y, size, size, color, alpha * 1.2);
    if (hash(i) > 0.85) specks.add('glow', x, y, size * 5, size * 5, color, alpha * 0.5);
  }
  // One every few seconds, for a fraction of a second.
  const [round, part] = [Math.floor(time / 6), (time % 6) / 0.7 - 2];
  // `part` runs from 0 to 1 between 1.4 and 2.1 seconds of each round of 6 seconds. The return has
  // to stay behind the loop, or the fixed stars would vanish as well.
  if (!stars.shootingStars || part < 0 || part > 1) return;
  const angle = hash(round, 4) < 0.5 ? 0.45 : Math.PI - 0.45;
  const x = lerp(0.2, 0.8, hash(round, 5)) * width + Math.cos(angle) * part * 420;
  const y =
    lerp(stars.bandTop, stars.bandBottom, hash(round, 6) * 0.4) * height + Math.sin(angle) * part * 420;
  specks.add('streak', x, y, 150, 3 * stars.size, color, brightness * Math.sin(part * Math.PI), angle);
});

registerWeather('Fireflies', () => {
  const specks = new Specks('add');
  let lights: Light[] = [];
  const source: LightSource = { getLights: () => lights };
  let sources: Set<LightSource> | undefined;
  return {
    view: specks.view,
    // `draw` is not called while the effect is hidden, so without this the last lights would go on
    // shining.
    hide: () => sources?.delete(source),
    draw(flies, frame) {
      const { time, width, height, layer } = frame;
      const color = readColor(flies.color);
      const brightness = frame.intensity * getNightShare(flies.onlyAtNight, frame);
      const flown = time * flies.speed * 0.3;
      specks.clear();
      // A new list for this frame; `source` reads the variable when it is asked, so it hands out
      // the latest list.
      lights = [];
      for (let i = 0, count = scaleAmount(flies.amount, frame); i < count; i++) {
        const x = onScreen(
          hash(i, 1) * 9973 + smoothNoise(flown + hash(i, 4), i) * 110 - frame.scrollX,
          width,
          100,
        );
        const y =
          lerp(flies.bandTop, flies.bandBottom, hash(i, 2)) * height +
          smoothNoise(flown * 1.3 + hash(i, 5), -i) * 45;
        // The fly is dark while the sine is below -0.7, about a quarter of a blink, and fully lit
        // above 0.6.
        const alpha = brightness * smoothStep(-0.7, 0.6, Math.sin(time * flies.blink * (1 + hash(i, 3)) + i));
        specks.add('glow', x, y, 44 * flies.size, 44 * flies.size, color, alpha * 0.8);
        specks.add('dot', x, y, 6 * flies.size, 6 * flies.size, color, alpha);
        // Lights go to the first flies only: with 3, those at index 0 to 2 shine on the scene and
        // the others are just drawn.
        if (i >= flies.lights) continue;
        const shine = { intensity: alpha * 0.6, radius: 110 * flies.size, height: 40, falloff: 2, halo: 0 };
        lights.push({ layer: layer.name, ...layer.toLayer(x, y), color, castShadows: false, ...shine });
      }
      // Looked up until it is found, as the lighting extension may be absent. Adding the source in
      // each draw brings it back after `hide`, and a set takes no duplicates.
      sources ??= (evtTools['lighting2d'] as Lighting2DTools | undefined)?.getLightSources(frame.scene);
      sources?.add(source);
    },
  };
});

/** Returns what gives the starting point of an ember, or null while no source is on the screen. */
function findEmberSources(sources: string, { scene, layer, width, height }: WeatherFrame) {
  const names = sources
    .split(',')
    .map((name) => name.trim())
    .filter(Boolean);
  if (names.length === 0) return (seed: number) => layer.toLayer(hash(seed, 1) * width, height);
  const [from, to] = [layer.toLayer(0, 0), layer.toLayer(width, height)];
  const objects = names
    .flatMap((name) => (scene._objects.has(name) ? scene.getLivingObjects(name) : []))
    .filter((object) => object.isVisible() && object.isNear(from.x, from.y, to.x, to.y));
  // Differs from a list without names, where embers rise from the bottom edge: named sources that
  // are out of view give none.
  if (objects.length === 0) return null;
  return (seed: number) => {
    const object = objects[Math.floor(hash(seed, 2) * objects.length)]!;
    return {
      x: lerp(Math.max(from.x, object.getLeft()), Math.min(to.x, object.getRight()), hash(seed, 1)),
      y: object.getTop(),
    };
  };
}

registerSpeckWeather('Embers', 'add', () => {
  // In the coordinates of the layer, so that embers stay with the scene when the camera moves.
  let alive: { x: number; y: number; age: number; seed: number }[] = [];
  let [due, made] = [0, 0];
  return (specks, embers, frame) => {
    const { seconds, time, layer } = frame;
    const life = Math.max(0.1, embers.life);
    const getStart = findEmberSources(embers.sources, frame);
    // Dividing by the life keeps about `amount` embers alive: 60 with a life of 2 seconds means 30
    // new ones per second. `due` carries the fraction to the next frame. It is also used up while
    // there is no source, so no burst follows when one appears.
    for (due += (scaleAmount(embers.amount, frame) * frame.intensity * seconds) / life; due >= 1; due--)
      if (getStart) alive.push({ ...getStart(++made), age: 0, seed: made });
    alive = alive.filter(({ age }) => age < 1);
    const [hot, cool] = [readColor(embers.color), readColor(embers.color2)];
    for (const ember of alive) {
      // The age is read before it grows, so what is drawn is still below 1 and the fade cannot
      // turn negative.
      const { age, seed } = ember;
      ember.age += seconds / life;
      ember.x += (frame.wind * 120 + smoothNoise(time * 1.5, seed) * 45 * embers.wiggle) * seconds;
      ember.y -= embers.speed * (0.6 + hash(seed) * 0.9) * seconds;
      const { x, y } = layer.toScreen(ember.x, ember.y);
      const color = mixColors(hot, cool, age);
      const alpha =
        Math.min(age * 12, (1 - age) * 2, 1, frame.intensity * 4) *
        (0.8 + 0.2 * smoothNoise(time * 12, seed));
      const size = embers.size * (4 + 3 * hash(seed, 3)) * (1 - age / 2);
      specks.add('glow', x, y, size * 6, size * 6, mixColors(color, cool, 0.6), alpha * 0.8);
      specks.add('dot', x, y, size, size, color, alpha);
    }
  };
});
