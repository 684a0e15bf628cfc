/*
 * Describes as plain data the actions, conditions and numbers that events can use for the weather,
 * the sky and the time of day. Nothing is run here: an entry pairs its texts and parameters with a
 * call, the name of the function that does the work. createExtension hands the whole list to
 * declareSections. Parameters that recur are built once below and shared, so a change to one
 * reaches each entry that uses it. The weather names come from weatherKinds, the same table by
 * which SceneWeather recognizes and creates effects.
 */
import { choice, color, expression, type Parameter, yesNo } from '@core/tables/parameters';
import type { Section } from '@core/tables/sections';
import { weatherKinds } from '../internal/weatherKinds';

/**
 * Also imported by createExtension, which uses it for the extension's group and for the surface
 * behavior, so another path here changes those along with the weather and sky sections.
 */
export const icon = 'res/actions/effect_black.svg';
/**
 * Spread into two sections, the one that starts weather and the one that stops or adjusts it.
 * Sharing the object keeps both under exactly the same group text.
 */
const weatherGroup = { group: 'Weather 2D', icon };
/**
 * The text before the arrow repeats the weather group's name to the letter; a change to that name
 * has to be made in these group strings too.
 */
const skyGroup = { group: 'Weather 2D ❯ Sky', icon };
/**
 * Has its own icon, unlike the two groups above, so a change to the shared icon doesn't reach the
 * day and night section.
 */
const dayGroup = { group: 'Weather 2D ❯ Day and night', icon: 'res/actions/time.png' };

/**
 * Defaults are written as the source of an expression, not as values. A text default therefore
 * carries its own double quotes inside the TypeScript string, while a number such as the '2' of
 * the fade is written bare.
 */
const layer: Parameter = { type: 'layer', label: 'Layer (the base layer if empty)', default: '""' };
/**
 * Entries take this in shorthand, so the constant's name becomes the parameter's key, and
 * sentences refer to it as {fade}. Renaming the constant alone would leave those placeholders
 * without a parameter. The unit is seconds, as in the durations that SceneWeather adds its elapsed
 * time up to.
 */
const fade: Parameter = { type: 'expression', label: 'Fade (seconds)', default: '2' };
/**
 * The choices are the keys of weatherKinds with 'All' added at the end, turned into a JSON array
 * because extraInfo takes a string. A kind added to that table shows up in the selector without a
 * change here. There is no default, so the WeatherIntensity number, which uses this parameter
 * directly, has none for its weather.
 */
const weather: Parameter = {
  type: 'stringWithSelector',
  label: 'Weather',
  extraInfo: JSON.stringify([...Object.keys(weatherKinds), 'All']),
};
/**
 * A copy with the same choices, for the entries that can act on several kinds at once: checking,
 * stopping and changing the intensity. The default has inner quotes because it is an expression
 * for the text All. As the spread comes first, the two keys after it win over whatever the base
 * parameter holds.
 */
const anyWeather: Parameter = { ...weather, default: '"All"', isOptional: false };

/**
 * Each {placeholder} in a sentence is a key of the same entry's parameters, so the two have to be
 * renamed together; entries under numbers have no sentence. Where a helper such as choice or
 * expression is spread and followed by isOptional: false, that order matters: the later key
 * overrides what the helper returned, while its default stays. Fog is the start action with a
 * density instead of an intensity, which mirrors SceneWeather, where the goal of a fog effect is
 * read from its 'density' number and that of the other kinds from 'intensity'.
 */
export const instructions: Section[] = [
  {
    ...weatherGroup,
    tools: 'weather2d',
    actions: {
      StartRain: {
        name: 'Start rain',
        help: 'Start the rain on a layer (fades in). Uses the "Rain" effect of the layer, or adds one.',
        sentence: 'Start rain on layer {layer} (intensity: {intensity}, fade: {fade} s)',
        parameters: { layer, intensity: expression('Intensity (0 to 1)', '0.8'), fade },
        call: 'startRain',
      },
      StartSnow: {
        name: 'Start snow',
        help: 'Start the snow on a layer (fades in). Uses the "Snow" effect of the layer, or adds one.',
        sentence: 'Start snow on layer {layer} (intensity: {intensity}, fade: {fade} s)',
        parameters: { layer, intensity: expression('Intensity (0 to 1)', '0.8'), fade },
        call: 'startSnow',
      },
      StartFog: {
        name: 'Start fog',
        help: 'Bring fog on a layer (fades in). Uses the "Fog" effect of the layer, or adds one.',
        sentence: 'Start fog on layer {layer} (density: {density}, fade: {fade} s)',
        parameters: { layer, density: expression('Density (0 to 1)', '0.6'), fade },
        call: 'startFog',
      },
      StartDust: {
        name: 'Start dust motes',
        help: 'Show dust motes floating in the light on a layer (fades in).',
        sentence: 'Start dust motes on layer {layer} (intensity: {intensity}, fade: {fade} s)',
        parameters: { layer, intensity: expression('Intensity (0 to 1)', '1'), fade },
        call: 'startDust',
      },
      StartFireflies: {
        name: 'Start fireflies',
        help: 'Show fireflies on a layer (fades in). With the day/night cycle, they only show at night.',
        sentence: 'Start fireflies on layer {layer} (intensity: {intensity}, fade: {fade} s)',
        parameters: { layer, intensity: expression('Intensity (0 to 1)', '1'), fade },
        call: 'startFireflies',
      },
      StartStars: {
        name: 'Show the starry sky',
        help: 'Show twinkling stars on a layer (fades in). With the day/night cycle, they only show at night.',
        sentence: 'Show the starry sky on layer {layer} (intensity: {intensity}, fade: {fade} s)',
        parameters: { layer, intensity: expression('Intensity (0 to 1)', '1'), fade },
        call: 'startStars',
      },
      StartShafts: {
        name: 'Show light shafts',
        help: 'Show rays of light on a layer (fades in). Uses the "Light shafts" effect of the layer, or adds one.',
        sentence: 'Show light shafts on layer {layer} (intensity: {intensity}, fade: {fade} s)',
        parameters: { layer, intensity: expression('Intensity (0 to 1)', '0.5'), fade },
        call: 'startShafts',
      },
      StartEmbers: {
        name: 'Start embers',
        help: 'Show glowing embers rising on a layer (fades in). Uses the "Embers" effect of the layer, or adds one.',
        sentence: 'Start embers on layer {layer} (intensity: {intensity}, fade: {fade} s)',
        parameters: { layer, intensity: expression('Intensity (0 to 1)', '1'), fade },
        call: 'startEmbers',
      },
      StartSand: {
        name: 'Start blowing sand',
        help: 'Show sand blown by the wind on a layer (fades in). Uses the "Blowing sand" effect of the layer, or adds one.',
        sentence: 'Start blowing sand on layer {layer} (intensity: {intensity}, fade: {fade} s)',
        parameters: { layer, intensity: expression('Intensity (0 to 1)', '0.8'), fade },
        call: 'startSand',
      },
    },
  },
  {
    ...skyGroup,
    tools: 'weather2d',
    actions: {
      SetSkyColors: {
        name: 'Sky colors',
        help: 'Change the colors of the sky of a layer (top and horizon), at once or smoothly. Adds a "Sky" effect to the layer if it has none.',
        sentence:
          'Set the sky of layer {layer} to {colorAtTheTop} (top) and {colorAtTheHorizon} (horizon) over {transition} s',
        parameters: {
          layer,
          colorAtTheTop: { ...color('Color at the top', '"74;140;219"'), isOptional: false },
          colorAtTheHorizon: { ...color('Color at the horizon', '"255;237;209"'), isOptional: false },
          transition: expression('Transition (seconds)', '0'),
        },
        call: 'setSkyColors',
      },
      SetSkyBody: {
        name: 'Sun or moon',
        help: 'Show the sun, the moon or nothing in the sky of a layer, at a position on the screen.',
        sentence:
          'Show {sunOrMoon} in the sky of layer {layer} at {positionX}; {positionY} (screen fractions)',
        parameters: {
          layer,
          sunOrMoon: { ...choice('Sun or moon', ['Sun', 'Moon', 'None'], '"Sun"'), isOptional: false },
          positionX: {
            ...expression('Position X (0 = left of the screen, 1 = right)', '0.78'),
            isOptional: false,
          },
          positionY: {
            ...expression('Position Y (0 = top of the screen, 1 = bottom)', '0.22'),
            isOptional: false,
          },
        },
        call: 'setSkyBody',
      },
      SetAurora: {
        name: 'Aurora',
        help: 'Show an aurora in the sky of a layer (0 = none, 1 = bright).',
        sentence: 'Set the aurora of layer {layer} to {strength}',
        parameters: { layer, strength: expression('Strength (0 to 1)') },
        call: 'setAurora',
      },
    },
  },
  {
    ...weatherGroup,
    tools: 'weather2d',
    conditions: {
      IsWeatherActive: {
        name: 'Weather is active',
        help: 'Check if a weather is on (rain, snow...) on a layer.',
        sentence: '{anyWeather} is active on layer {layer}',
        parameters: { layer, anyWeather },
        call: 'isWeatherActive',
      },
    },
    actions: {
      StopWeather: {
        name: 'Stop weather',
        help: 'Fade out the weather of a layer.',
        sentence: 'Stop {anyWeather} on layer {layer} (fade: {fade} s)',
        parameters: { layer, anyWeather, fade },
        call: 'stopWeather',
      },
      StopAllWeather: {
        name: 'Stop all weather',
        help: 'Fade out the weather of every layer of the scene.',
        sentence: 'Stop all weather (fade: {fade} s)',
        parameters: { fade },
        call: 'stopAllWeather',
      },
      SetWeatherIntensity: {
        name: 'Weather intensity',
        help: 'Change the intensity of the weather of a layer (rain getting heavier, fog getting thinner...).',
        sentence: 'Set the intensity of {anyWeather} on layer {layer} to {intensity} (over {fade} s)',
        parameters: { layer, anyWeather, intensity: expression('Intensity (0 to 1)'), fade },
        call: 'setWeatherIntensity',
      },
      SetWind: {
        name: 'Wind',
        help: 'Change the wind of the scene: rain slant, snow drift, fog speed and plants swaying.',
        sentence: 'Set the wind to {strength} (gusts: {gusts})',
        parameters: {
          strength: expression('Strength (-1 to 1, negative to the left)'),
          gusts: expression('Gusts (0 = steady, 1 = gusty)', '0.5'),
        },
        call: 'setWind',
      },
      LightningFlash: {
        name: 'Lightning flash',
        help: 'A lightning flash lights the scene now (with a bolt if it rains).',
        sentence: 'Lightning flash',
        call: 'lightningFlash',
      },
    },
    numbers: {
      WeatherIntensity: {
        name: 'Weather intensity',
        help: 'Current intensity of a weather on a layer (0 to 1, changes while fading).',
        parameters: { layer: { type: 'layer', label: 'Layer' }, weather },
        call: 'weatherIntensity',
      },
      Wind: { name: 'Wind', help: 'Current wind of the scene, with the gusts (-1 to 1).', call: 'wind' },
    },
  },
  {
    ...dayGroup,
    tools: 'weather2d',
    conditions: {
      IsNight: {
        name: 'It is night',
        help: 'Check if it is night (with the day/night cycle).',
        sentence: 'It is night',
        call: 'isNight',
      },
      IsDayNightCycleRunning: {
        name: 'Day/night cycle is running',
        help: 'Check if the time of day is going by.',
        sentence: 'The day/night cycle is running',
        call: 'isDayNightCycleRunning',
      },
    },
    actions: {
      StartDayNightCycle: {
        name: 'Start the day/night cycle',
        help: 'Make the time of day go by: day, dusk, night, dawn. Layers with the "Day/night cycle" effect change color.',
        sentence: 'Start the day/night cycle (one day lasts {lengthOfAWhole} seconds)',
        parameters: { lengthOfAWhole: expression('Length of a whole day (seconds)') },
        call: 'startDayNightCycle',
      },
      SetTimeOfDay: {
        name: 'Time of day',
        help: 'Change the time of day (moves forward through dusk or dawn when the change is not immediate).',
        sentence: 'Set the time of day to {hour} h (over {transition} s)',
        parameters: {
          hour: expression('Hour (0 to 24, e.g. 12 = noon, 21.5 = 9:30 PM)'),
          transition: expression('Transition (seconds)', '0'),
        },
        call: 'setTimeOfDay',
      },
      PauseDayNightCycle: {
        name: 'Pause the day/night cycle',
        help: 'Stop or restart the time of day going by.',
        sentence: 'Pause the day/night cycle: {pause}',
        parameters: { pause: { ...yesNo('Pause?', 'yes'), isOptional: false } },
        call: 'pauseDayNightCycle',
      },
    },
    numbers: {
      TimeOfDay: {
        name: 'Time of day',
        help: 'Time of day in hours (0 to 24, e.g. 18.5 = 6:30 PM).',
        call: 'timeOfDay',
      },
      Darkness: { name: 'Darkness', help: 'How dark it is: 0 during the day, 1 at night.', call: 'darkness' },
      DayLength: {
        name: 'Length of a day',
        help: 'Length of a whole day of the cycle (seconds).',
        call: 'dayLength',
      },
    },
  },
];
