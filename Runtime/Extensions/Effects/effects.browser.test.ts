/*
 * Draws a small scene in a real browser and compares pictures to prove that each effect, and
 * nearly every parameter, has a visible result. The effects come from the extension's own
 * declaration, so a newly declared one is tested without a change here. A draw function placed in
 * the page swaps the effects of the base layer and returns the canvas as text, which makes two
 * pictures comparable with a plain equality. Further checks read a few pixels beside a turned box,
 * to see which effects keep to the shape of an object.
 */
import { createCoreLibrary } from '@core/initialize';
import { drawing } from '@core/testing/drawing';
import { closeBrowser } from '@core/testing/openPage';
import { afterAll, expect, test } from 'vitest';
import { makeEffectData } from '../../effects/EffectList';
import { openGame } from '../../testing/openGame';
import { createExtension } from './JsExtension';

afterAll(closeBrowser);

/**
 * Gives pairs of an effect's type and its metadata. Texts pass through untranslated.
 */
const effects = [...createExtension((text) => text, createCoreLibrary()).effects];

/** Where the defaults change nothing, or leave other parameters without work. */
const starts: Record<string, Record<string, number | string>> = {
  Adjustment: { gamma: 2 },
  BlendingMode: { opacity: 0.8 },
  BulgePinch: { centerX: 0.5, centerY: 0.5 },
  ColorMap: { colorMapTexture: 'map' },
  CRT: { lineWidth: 4, noiseSize: 4 },
  Displacement: { displacementMapTexture: 'map' },
  DropShadow: { distance: 6 },
  Glitch: { offset: 30 },
  HslAdjustment: { hue: 90 },
  MotionBlur: { velocityX: 9 },
  OldFilm: { noiseSize: 4, scratch: 1, scratchDensity: 1 },
  RadialBlur: { angle: 20, radius: 60 },
  Shockwave: { time: 0.05, wavelength: 60 },
  TiltShift: { gradientBlur: 100 },
  ZoomBlur: { innerRadius: 10 },
};
/** These show only at the edges of objects, over time, or with another parameter. */
const notSeen = /\.(padding|animationSpeed|animationFrequency)$|Godray\.[xy]|Glitch\.minSize/;

/**
 * Picks another value that should show: a kernelSize of 5 becomes 9, an opacity of 0.8 becomes
 * 0.32, and true becomes false. The two modes have fixed replacements, as a scaled mode number
 * would mean nothing.
 */
const changeValue = (name: string, value: number | string | boolean) => {
  // Scaling leaves 0 at 0, so zeros get a value of their own: 8 for names such as offset or redX,
  // which need more to be seen, and 0.4 for the rest.
  if (typeof value === 'number')
    return (
      { blendmode: 1, fillMode: 2 }[name] ??
      (/kernelSize|quality/.test(name)
        ? value + 4
        : value * 0.4 ||
          0.4 * (/red|green|blue|offset|rotation|direction|radius|velocity|amplitude/.test(name) ? 20 : 1))
    );
  // The only text that isn't taken for a color is the name of the map image.
  return typeof value === 'boolean' ? !value : value === 'map' ? 'image' : '20;200;90';
};

test('every effect changes the picture, and so does each of its parameters', async () => {
  const shapes =
    '<rect width="90" height="70" fill="#fc0341"/><circle cx="30" cy="30" r="22" fill="#8cf"/><path d="M50 70L70 5L90 70" fill="#ffd"/>';
  // Scripts of the filter collection are sorted to the front, ahead of the wrappers that use them.
  // The draw function restarts Math.random from the same seed on each call and pauses the game;
  // otherwise random noise alone would make two pictures differ and hide a parameter that does
  // nothing.
  const game = await openGame({
    data: {
      properties: { windowWidth: 128, windowHeight: 96 },
      resources: {
        resources: [
          { kind: 'image', name: 'image', file: drawing(90, 70, shapes) },
          {
            kind: 'image',
            name: 'map',
            file: drawing(
              64,
              8,
              '<linearGradient id="a"><stop stop-color="#29d"/><stop offset="1" stop-color="#3fe"/></linearGradient><rect width="64" height="8" fill="url(#a)"/><circle cx="30" cy="4" r="12" fill="#e63"/>',
            ),
          },
        ],
      },
      layouts: [
        {
          name: 'Scene',
          r: 60,
          v: 70,
          b: 90,
          objects: [
            {
              name: 'Box',
              type: 'Sprite',
              animations: [{ directions: [{ sprites: [{ image: 'image' }] }] }],
            } as never,
          ],
          instances: [{ name: 'Box', x: 19, y: 13 }],
        },
      ],
    },
    scripts: [
      ...new Set(effects.flatMap(([, { includeFiles }]) => includeFiles.map((file) => `${file}.js`))),
      'Extensions/Looks/lookstools.js',
    ].sort((a, b) => Number(b.includes('/filter-')) - Number(a.includes('/filter-'))),
    code: `window.draw = (effects) => {
      const { game, canvas } = gamePage;
      let seed = 7;
      Math.random = () => (seed = (seed * 16807) % 2147483647) / 2147483647;
      game.pause(true);
      const { effects: shown } = game.getSceneStack().getCurrentScene().getLayer('');
      shown.clear();
      for (const effect of effects) shown.add(effect);
      game.render();
      return canvas.toDataURL();
    };`,
  });
  // Effects travel into the page as JSON, so they have to be plain data.
  const draw = (...list: unknown[]) => game.page.evaluate(`draw(${JSON.stringify(list)})`);
  // The scene without effects, which each effect has to differ from.
  const plain = await draw();
  // Gathers the names of whatever changed nothing, so that one run reports them all instead of
  // stopping at the first.
  const idle: string[] = [];
  for (const [type, { properties }] of effects) {
    const name = type.replace('Effects::', '');
    // Property values are stored as text, so "0.5" is parsed to 0.5 and "true" to true, while
    // colors and image names stay text.
    const defaults = [...properties.items].map(([key, property]) => [
      key,
      /number|boolean/i.test(property.getType()) ? JSON.parse(property.getValue()) : property.getValue(),
    ]);
    // The start values come last, so they win over the defaults.
    const parameters: Record<string, number | string | boolean> = {
      ...Object.fromEntries(defaults),
      ...starts[name],
    };
    const picture = await draw(makeEffectData('Effect', type, parameters));
    if (picture === plain) idle.push(name);
    for (const [key, value] of Object.entries(parameters)) {
      // The pattern sees effect and parameter together, so Godray.x is skipped but the x of
      // another effect would not be.
      if (notSeen.test(`${name}.${key}`)) continue;
      // One parameter changes at a time while the others keep their start values, so a difference
      // can only come from this one.
      if (
        (await draw(makeEffectData('Effect', type, { ...parameters, [key]: changeValue(key, value) }))) ===
        picture
      )
        idle.push(`${name}.${key}`);
    }
  }
  expect(idle).toEqual([]);

  // On an object, these leave the transparent parts of its box alone.
  const getCorner = (onBox: unknown[] = [], onLayer: unknown[] = []) =>
    game.page.evaluate(`{
      const [box] = gamePage.game.getSceneStack().getCurrentScene().getObjects('Box');
      box.setAngle(45);
      box.effects.clear();
      for (const effect of ${JSON.stringify(onBox)}) box.effects.add(effect);
      box.markChanged();
      draw(${JSON.stringify(onLayer)});
      const context = new OffscreenCanvas(128, 96).getContext('2d');
      context.drawImage(gamePage.canvas, 0, 0);
      context.getImageData(12, 2, 6, 6).data.join();
    }`);
  // The box of 90 by 70 is turned by 45 degrees about its middle. The pixels read from 12, 2 then
  // lie within its bounding box but outside its shape, so they show the bare background.
  const background = await getCorner();
  for (const name of ['Godray', 'CRT', 'OldFilm'])
    expect(await getCorner([makeEffectData('Effect', `Effects::${name}`, {})]), name).toBe(background);

  // The grain of a look also covers what lies below its layer.
  const grain = await game.page.evaluate<Record<string, number | boolean>>(`{
    const scene = gamePage.game.getSceneStack().getCurrentScene();
    const { effects } = scene.getLayer('');
    vnrt.evtTools.looks.applyLookToScene(scene, 'Haunted', '');
    const { numbers, booleans } = effects.find('Look: grain');
    effects.clear();
    ({ ...numbers, ...booleans });
  }`);
  // Noise reaches the background only with coversTransparent, which the grain of the look brings
  // along; plain noise of 0.5 has to leave it as it was.
  for (const [parameters, isCovered] of [
    [grain, true],
    [{ noise: 0.5 }, false],
  ] as const) {
    // The box has no effects here; the noise is on the layer.
    const corner = await getCorner([], [makeEffectData('Effect', 'Effects::Noise', parameters)]);
    expect(corner !== background).toBe(isCovered);
  }
  // Messages of the graphics driver are ignored, but any other one fails the test.
  expect(game.messages.filter((message) => !/GL Driver Message/.test(message))).toEqual([]);
  await game.close();
});
