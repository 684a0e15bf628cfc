/*
 * Lists the effects that can be put on a layer or an object, as rows of text, flags and a property
 * table. createExtension walks the rows and declares one effect for each, under the row's key. The
 * property tables come from the internal folder, which the runtime reads too: SceneWeather takes
 * the start hour, day length and colors of the day/night cycle from the same dayNightProperties as
 * the row here. A property changed there therefore changes both what is declared and what the
 * scene reads.
 */
import type { EffectRow } from '@core/tables/extensionTable';
import {
  dayNightProperties,
  fogProperties,
  shaftsProperties,
  skyProperties,
  windSwayProperties,
} from '../internal/atmosphereProperties';
import {
  dustProperties,
  embersProperties,
  firefliesProperties,
  rainProperties,
  sandProperties,
  snowProperties,
  starsProperties,
} from '../internal/particleProperties';

/**
 * The keys are more than labels. SceneWeather recognizes an effect by its type, 'Weather2D::'
 * followed by a name such as 'Rain', looks that name up in weatherKinds, and compares
 * 'Weather2D::DayNight' literally, so a key renamed here has to be renamed there as well. WindSway
 * is the one row without isForLayersOnly, since it bends a single sprite, and DayNight is the one
 * marked isUnique. Several descriptions quote the full names of other effects, such as "Starry
 * sky", and need to follow when a fullName changes.
 */
export const effects: Record<string, EffectRow> = {
  Rain: {
    fullName: 'Rain',
    description:
      'Rain on the whole view of the layer: slanted streaks at several depths, splashes, overcast sky and optional thunderstorm.',
    isForLayersOnly: true,
    properties: rainProperties,
  },
  Snow: {
    fullName: 'Snow',
    description:
      'Snowflakes drifting and swaying at several depths. They rest a moment on objects with the "Weather surface" behavior.',
    isForLayersOnly: true,
    properties: snowProperties,
  },
  Fog: {
    fullName: 'Fog',
    description:
      'Soft animated fog in layers, thicker near the bottom of the screen, drifting with the wind.',
    isForLayersOnly: true,
    properties: fogProperties,
  },
  Dust: {
    fullName: 'Dust motes',
    description:
      'Specks of dust floating and glinting in the light, with a few blurry ones close to the camera.',
    isForLayersOnly: true,
    properties: dustProperties,
  },
  Fireflies: {
    fullName: 'Fireflies',
    description:
      'Glowing fireflies wandering and blinking. They appear at night with the day/night cycle, and can light the scene with the "Lighting 2D" effect. Put them on a layer above the scene without the "Day/night cycle" or "Lighting 2D" effects, so they keep glowing.',
    isForLayersOnly: true,
    properties: firefliesProperties,
  },
  Stars: {
    fullName: 'Starry sky',
    description:
      'Twinkling stars and shooting stars, visible at night with the day/night cycle. Put it on a layer in front of the sky, without the "Day/night cycle" effect (or the stars get darkened too).',
    isForLayersOnly: true,
    properties: starsProperties,
  },
  Sky: {
    fullName: 'Sky',
    description:
      'A painted sky behind everything on the layer: a gradient from the top of the screen to the horizon, a sun or a moon with its glow, a warm glow on the horizon at sunrise or sunset, and an optional aurora. Put it on the lowest layer; add "Starry sky" on the same layer for a night sky.',
    isForLayersOnly: true,
    properties: skyProperties,
  },
  Shafts: {
    fullName: 'Light shafts',
    description:
      'Soft rays of light fanning out from a point (the sun, a window), slowly moving. Drawn additively: put it on a layer above the scene for rays in the air, or on the sky layer for rays behind the hills.',
    isForLayersOnly: true,
    properties: shaftsProperties,
  },
  Embers: {
    fullName: 'Embers',
    description:
      'Glowing sparks rising, flickering and drifting with the wind: from lava, fires, braziers (objects you name) or from the bottom of the screen.',
    isForLayersOnly: true,
    properties: embersProperties,
  },
  Sand: {
    fullName: 'Blowing sand',
    description:
      'Streaks and grains of sand (or dust, or snow powder) carried by the wind, low over the ground, in gusts.',
    isForLayersOnly: true,
    properties: sandProperties,
  },
  DayNight: {
    fullName: 'Day/night cycle',
    description:
      'Colors the layer with the time of day of the scene: day, dusk, night, dawn. The first one of the scene starts the clock. With the "Lighting 2D" effect on the same layer, it drives its ambient light instead (lights then shine at night).',
    isForLayersOnly: true,
    isUnique: true,
    properties: dayNightProperties,
  },
  WindSway: {
    fullName: 'Wind sway',
    description:
      'Bends the top of a sprite back and forth like in the wind (grass, bushes, trees, flags). Neighbors sway one after another, stronger when the scene wind blows. Cheap: hundreds of plants are fine.',
    properties: windSwayProperties,
  },
};
