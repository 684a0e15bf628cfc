/** What events can do with the weather. The other scripts draw it. */
import {
  clamp,
  type Effect,
  evtTools,
  type Layer,
  perScene,
  RuntimeBehavior,
  type RuntimeScene,
  readColor,
  registerBehavior,
  registerExtensionCallbacks,
  registerSavedClasses,
} from '@runtime/engine';
import { DayClock } from './internal/DayClock';
import { getWeatherKind, SceneWeather } from './internal/SceneWeather';
import type { WeatherKind } from './internal/weatherKinds';

export { weatherKinds } from './internal/weatherKinds';

/**
 * The state that the events, the surfaces and the drawing scripts share. They all go through this
 * function, so what an event sets in a scene is what gets drawn there.
 */
export const getSceneWeather = perScene((scene) => new SceneWeather(scene), 'Weather2D');
// The event functions call methods on the weather and on its clock, so after a load both have to
// be instances of their classes again. The shorthand makes the class name the key: renaming a
// class renames its key too.
registerSavedClasses({ SceneWeather, DayClock });

registerExtensionCallbacks('Weather2D', {
  // Elapsed time comes in milliseconds and the weather counts in seconds: a frame of 16 becomes
  // 0.016. Stepping before the events lets them read the values of the current frame.
  onScenePreEvents: (scene) => getSceneWeather(scene).step(scene.getElapsedTime() / 1000),
});

/**
 * Enters itself in the weather's set of surfaces for as long as it exists. Without the removal in
 * onDestroy, the set would go on holding behaviors of deleted objects.
 */
class WeatherSurfaceBehavior extends RuntimeBehavior {
  override onCreated(): void {
    getSceneWeather(this.getScene()).surfaces.add(this);
  }
  override onDestroy(): void {
    getSceneWeather(this.getScene()).surfaces.delete(this);
  }
}
registerBehavior('Weather2D::WeatherSurface', WeatherSurfaceBehavior);

/**
 * The test for a kind comes first, because the choice "All" would otherwise match effects that are
 * no weather at all. Disabled effects are included, so callers that care must look at isEnabled
 * themselves.
 */
const findEffects = (layer: Layer, choice: string): Effect[] =>
  layer.effects.effects.filter(
    (effect) => getWeatherKind(effect) && [getWeatherKind(effect), 'All'].includes(choice),
  );

/**
 * Fixes the kind once, so that one body serves the whole table below. An effect of that kind that
 * the layer already has is used again, and a second start changes it instead of stacking another.
 */
const start =
  (kind: WeatherKind) => (scene: RuntimeScene, layerName: string, intensity: number, seconds: number) => {
    const [weather, layer] = [getSceneWeather(scene), scene.getLayer(layerName)];
    weather.change(layer, weather.getOrAddEffect(layer, kind), { isEnabled: true, intensity }, seconds);
  };

/**
 * Works on the effects that are there and adds none, so a layer without the chosen weather stays
 * as it is.
 */
function stopWeather(scene: RuntimeScene, layerName: string, choice: string, seconds: number): void {
  const layer = scene.getLayer(layerName);
  for (const effect of findEffects(layer, choice))
    getSceneWeather(scene).change(layer, effect, { isEnabled: false }, seconds);
}

/**
 * Makes sure that the layer has an enabled sky before a caller sets anything on it, and hands back
 * what the caller needs for that. Callers without a duration of their own get 0.
 */
function showSky(scene: RuntimeScene, layerName: string, seconds = 0) {
  const [weather, layer] = [getSceneWeather(scene), scene.getLayer(layerName)];
  const sky = weather.getOrAddEffect(layer, 'Sky');
  weather.change(layer, sky, { isEnabled: true }, seconds);
  return { weather, layer, sky };
}

const getClock = (scene: RuntimeScene) => getSceneWeather(scene).clock;

evtTools['weather2d'] = {
  startRain: start('Rain'),
  startSnow: start('Snow'),
  startFog: start('Fog'),
  startDust: start('Dust'),
  startFireflies: start('Fireflies'),
  startStars: start('Stars'),
  startShafts: start('Shafts'),
  startEmbers: start('Embers'),
  startSand: start('Sand'),
  setSkyColors(scene: RuntimeScene, layerName: string, top: string, horizon: string, seconds: number): void {
    // The sky appears and its colors change over the same number of seconds.
    const { weather, layer, sky } = showSky(scene, layerName, seconds);
    weather.setSkyColors(layer, sky, readColor(top), readColor(horizon), seconds);
  },
  setSkyBody(scene: RuntimeScene, layerName: string, body: string, x: number, y: number): void {
    const { layer, sky } = showSky(scene, layerName);
    layer.effects.setText(sky.name, 'body', body);
    layer.effects.setNumber(sky.name, 'bodyX', x);
    layer.effects.setNumber(sky.name, 'bodyY', y);
  },
  setAurora(scene: RuntimeScene, layerName: string, strength: number): void {
    const { layer, sky } = showSky(scene, layerName);
    layer.effects.setNumber(sky.name, 'aurora', strength);
  },
  stopWeather,
  stopAllWeather(scene: RuntimeScene, seconds: number): void {
    for (const { name } of scene.getLayers()) stopWeather(scene, name, 'All', seconds);
  },
  setWeatherIntensity(
    scene: RuntimeScene,
    layerName: string,
    choice: string,
    intensity: number,
    seconds: number,
  ): void {
    const layer = scene.getLayer(layerName);
    // The change names no isEnabled, so setting an intensity does not ask for stopped weather to
    // start again.
    for (const effect of findEffects(layer, choice))
      getSceneWeather(scene).change(layer, effect, { intensity }, seconds);
  },
  setWind(scene: RuntimeScene, strength: number, gusts: number): void {
    // The sign of the wind is its direction, so it keeps a range from -1 to 1, while gusts run
    // from 0 to 1. A strength of 3 is stored as 1, and -0.8 stays.
    Object.assign(getSceneWeather(scene), { wind: clamp(strength, -1, 1), gusts: clamp(gusts, 0, 1) });
  },
  lightningFlash: (scene: RuntimeScene) => getSceneWeather(scene).flashLightning(),
  isWeatherActive: (scene: RuntimeScene, layer: string, choice: string): boolean =>
    findEffects(scene.getLayer(layer), choice).some(({ isEnabled }) => isEnabled),
  // Several effects can match, and the strongest counts: 0.3 and 0.7 give 0.7. The leading 0 is
  // the answer when none match, where Math.max would return -Infinity.
  weatherIntensity: (scene: RuntimeScene, layer: string, choice: string): number =>
    Math.max(
      0,
      ...findEffects(scene.getLayer(layer), choice).map((effect) =>
        getSceneWeather(scene).getIntensity(effect),
      ),
    ),
  wind: (scene: RuntimeScene) => getSceneWeather(scene).getWind(),
  startDayNightCycle: (scene: RuntimeScene, dayLength: number) => getClock(scene).start(dayLength),
  setTimeOfDay: (scene: RuntimeScene, hour: number, seconds: number) =>
    getClock(scene).setHour(hour, seconds),
  pauseDayNightCycle(scene: RuntimeScene, isPaused: boolean): void {
    getClock(scene).isPaused = isPaused;
  },
  isNight: (scene: RuntimeScene) => getClock(scene).getDarkness() > 0.5,
  isDayNightCycleRunning: (scene: RuntimeScene) => getClock(scene).isRunning(),
  timeOfDay: (scene: RuntimeScene) => getClock(scene).hour,
  darkness: (scene: RuntimeScene) => getClock(scene).getDarkness(),
  dayLength: (scene: RuntimeScene) => getClock(scene).dayLength,
};
