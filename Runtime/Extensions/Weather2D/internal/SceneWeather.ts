/*
 * Keeps the weather of a scene as numbers. Each step moves the time and the clock, then goes
 * through the effects of the layers: it eases intensities, takes over changed winds, counts down
 * to lightning, blends sky colors and applies the daylight. The effects' own parameters hold the
 * goals, while the progress towards them sits in maps keyed by the effect object. Actions go
 * through change or setSkyColors, and values such as the intensity, wind and lightning are worked
 * out when asked for.
 */
import { readPropertyValues } from '@core/tables/propertyValues';
import {
  clamp,
  type Effect,
  getEffectParameters,
  hash,
  type Layer,
  lerp,
  makeColor,
  makeEffectData,
  mixColors,
  type RuntimeBehavior,
  type RuntimeScene,
  readColor,
  smoothNoise,
  smoothStep,
  writeColor,
} from '@runtime/engine';
import { dayNightProperties } from './atmosphereProperties';
import { DayClock } from './DayClock';
import { type WeatherKind, weatherKinds } from './weatherKinds';

interface Fade {
  from: number;
  to: number;
  elapsed: number;
  duration: number;
}

interface SkyTransition extends Pick<Fade, 'elapsed' | 'duration'> {
  colors: [parameter: string, from: number, to: number][];
}

/** What goes on with an effect. */
interface SavedEffect {
  layer: string;
  name: string;
  fade?: Fade;
  wind?: number;
  skyTransition?: SkyTransition;
}

const prefix = 'Weather2D::';
/**
 * Object.hasOwn keeps inherited names such as 'toString' from passing as a kind.
 */
export const getWeatherKind = ({ type }: Effect): WeatherKind | undefined =>
  type.startsWith(prefix) && Object.hasOwn(weatherKinds, type.slice(prefix.length))
    ? (type.slice(prefix.length) as WeatherKind)
    : undefined;

const getIntensityName = (effect: Effect) => (getWeatherKind(effect) === 'Fog' ? 'density' : 'intensity');
/**
 * A disabled effect has goal 0 whatever its number says, which is how switching one off becomes a
 * fade out. A missing number counts as 1.
 */
const getGoal = (effect: Effect) =>
  effect.isEnabled ? clamp(effect.numbers[getIntensityName(effect)] ?? 1, 0, 1) : 0;
/**
 * Testing the end first also covers a duration of 0, which would otherwise divide 0 by 0.
 */
const getPart = ({ elapsed, duration }: Fade | SkyTransition) =>
  elapsed >= duration ? 1 : elapsed / duration;

/** The weather of a scene, without anything that draws it. */
export class SceneWeather {
  /**
   * Holds the field's name as text, so the two must be renamed together.
   */
  static readonly notSaved: readonly string[] = ['surfaces'];

  readonly clock = new DayClock();
  readonly surfaces = new Set<RuntimeBehavior>();
  time = 0;
  wind = 0;
  gusts = 0.5;
  /** In seconds since the last one. */
  lightningAge = Infinity;
  lightningCount = 0;
  private nextLightning = 2;
  /**
   * Weak keys let an entry go along with its effect.
   */
  private readonly fades = new WeakMap<Effect, Fade>();
  /** The wind of each effect when it last set the scene's: a later action holds until that changes. */
  private readonly effectWinds = new WeakMap<Effect, number>();
  private readonly skyTransitions = new WeakMap<Effect, SkyTransition>();

  constructor(private readonly scene: RuntimeScene) {
    // A step of no time records the starting intensities, winds and clock settings before anything
    // reads them.
    this.step(0);
  }

  /** By name, since a load replaces the effects. */
  getSaveState(): SavedEffect[] {
    return this.scene.getLayers().flatMap((layer) =>
      layer.effects.effects.filter(getWeatherKind).map((effect) => ({
        layer: layer.name,
        name: effect.name,
        fade: this.fades.get(effect),
        wind: this.effectWinds.get(effect),
        skyTransition: this.skyTransitions.get(effect),
      })),
    );
  }
  onRestored(saved: SavedEffect[]): void {
    for (const { layer, name, fade, wind, skyTransition } of saved) {
      const effect = this.scene.getLayer(layer).effects.find(name);
      if (effect && fade) this.fades.set(effect, fade);
      // Compared with undefined because a wind of 0 is a real value to restore.
      if (effect && wind !== undefined) this.effectWinds.set(effect, wind);
      if (effect && skyTransition) this.skyTransitions.set(effect, skyTransition);
    }
  }

  step(seconds: number): void {
    this.time += seconds;
    this.lightningAge += seconds;
    // Runs before the effects, so that the daylight uses this step's hour.
    this.clock.step(seconds);
    for (const layer of this.scene.getLayers())
      for (const effect of layer.effects.effects)
        if (getWeatherKind(effect)) this.stepEffect(layer, effect, seconds);
        else if (effect.type === `${prefix}DayNight` && effect.isEnabled) this.stepDayNight(layer, effect);
  }
  private stepEffect(layer: Layer, effect: Effect, seconds: number): void {
    // Effects can also be changed with the general actions for effects.
    if (this.getFade(effect).to !== getGoal(effect)) this.fade(effect, effect.numbers['fadeTime'] ?? 2);
    // Fetched again, since the line above may have put a new fade in the map.
    this.getFade(effect).elapsed += seconds;
    this.followWind(effect);

    if (effect.booleans['lightning'] && this.getIntensity(effect) > 0.2) {
      this.nextLightning -= seconds;
      if (this.nextLightning <= 0) this.flashLightning();
    }
    const transition = this.skyTransitions.get(effect);
    if (!transition) return;
    transition.elapsed += seconds;
    for (const [name, from, to] of transition.colors)
      layer.effects.setText(effect.name, name, writeColor(mixColors(from, to, getPart(transition))));
    // getPart returns exactly 1 at the end, and the goal colors have just been written by then.
    if (getPart(transition) === 1) this.skyTransitions.delete(effect);
  }
  private followWind(effect: Effect): void {
    const { wind } = effect.numbers;
    // With 0.3 recorded here, an action that sets the scene to -0.5 holds until the effect's own
    // number moves away from 0.3.
    if (!effect.isEnabled || wind === undefined || wind === this.effectWinds.get(effect)) return;
    this.effectWinds.set(effect, wind);
    this.wind = clamp(wind, -1, 1);
  }
  private stepDayNight(layer: Layer, effect: Effect): void {
    const { clock } = this;
    const { startHour, dayLength } = readPropertyValues(dayNightProperties, effect.numbers);
    // The first enabled day/night effect reached sets the hour, unless an action already did; the
    // flag then stops the others.
    if (!clock.isHourSet) clock.setHour(startHour, 0);
    if (!clock.isLengthSet) clock.start(dayLength);
    const lighting = this.findDrivenLighting(layer, effect);
    const color = writeColor(this.getDaylight(effect));
    if (lighting && lighting.texts['ambientColor'] !== color)
      layer.effects.setText(lighting.name, 'ambientColor', color);
  }

  findDrivenLighting(layer: Layer, dayNight: Effect): Effect | undefined {
    // A missing setting counts as on.
    if (dayNight.booleans['driveLighting'] === false) return undefined;
    return layer.effects.effects.find(({ type, isEnabled }) => isEnabled && type === 'Lighting2D::Lighting');
  }
  /** The color that a day/night effect multiplies its layer by. */
  getDaylight(effect: Effect): number {
    const { clock } = this;
    const properties = readPropertyValues(dayNightProperties, getEffectParameters(effect));
    const night = mixColors(
      makeColor(0, 0, 0),
      readColor(properties.nightColor),
      clamp(properties.nightBrightness * 1.3, 0, 1.5),
    );
    const twilight = readColor(clock.hour < 12 ? properties.dawnColor : properties.duskColor);
    // Night goes over twilight, and squaring delays it: at 19 h the darkness is 0.5, so night
    // weighs only 0.25.
    const color = mixColors(
      mixColors(0xffffff, twilight, clock.getTwilight()),
      night,
      clock.getDarkness() ** 2,
    );
    // White leaves a multiplied layer unchanged, so strength 0 turns the tint off.
    return mixColors(0xffffff, color, clamp(properties.strength, 0, 1));
  }

  private getFade(effect: Effect): Fade {
    const known = this.fades.get(effect);
    if (known) return known;
    // What the scene starts with is there at once.
    const fade = { from: 0, to: getGoal(effect), elapsed: 0, duration: 0 };
    this.fades.set(effect, fade);
    return fade;
  }
  private fade(effect: Effect, duration: number): void {
    // Starts from the present intensity, so a reversal doesn't jump: halfway from 0 to 0.8,
    // stopping fades from 0.4 to 0.
    this.fades.set(effect, { from: this.getIntensity(effect), to: getGoal(effect), elapsed: 0, duration });
  }
  getIntensity(effect: Effect): number {
    const fade = this.getFade(effect);
    return lerp(fade.from, fade.to, smoothStep(0, 1, getPart(fade)));
  }
  /** Doing it again, as an event without conditions does, doesn't restart the fade. */
  change(
    layer: Layer,
    effect: Effect,
    { isEnabled = effect.isEnabled, intensity }: { isEnabled?: boolean; intensity?: number },
    seconds: number,
  ): void {
    // Must come before the setters: for an effect not seen yet, getFade takes the current goal as
    // already reached, and the fade would be skipped.
    const { to } = this.getFade(effect);
    layer.effects.setEnabled(effect.name, isEnabled);
    if (intensity !== undefined) layer.effects.setNumber(effect.name, getIntensityName(effect), intensity);
    if (to !== getGoal(effect)) this.fade(effect, seconds);
    this.followWind(effect);
  }

  /** Returns the layer's effect of that kind, or a new one that is disabled. */
  getOrAddEffect(layer: Layer, kind: WeatherKind): Effect {
    const own = layer.effects.effects.find((effect) => getWeatherKind(effect) === kind);
    if (own) return own;
    const name = `Weather: ${kind}`;
    layer.effects.add({
      ...makeEffectData(name, prefix + kind, readPropertyValues(weatherKinds[kind])),
      enabled: false,
    });
    const effect = layer.effects.find(name)!;
    // Its default wind yields to one that is blowing.
    if (this.wind !== 0 && effect.numbers['wind'] !== undefined)
      this.effectWinds.set(effect, effect.numbers['wind']);
    // Still disabled, so its goal is 0 and enabling it through change fades in from nothing.
    return effect;
  }
  setSkyColors(layer: Layer, sky: Effect, top: number, horizon: number, duration: number): void {
    const goals = { topColor: top, middleColor: mixColors(top, horizon, 0.45), horizonColor: horizon };
    const colors = Object.entries(goals).map(([name, to]): SkyTransition['colors'][number] => [
      name,
      readColor(sky.texts[name] ?? ''),
      to,
    ]);
    // Only goals are compared, so repeating the action lets a running transition go on, while new
    // goals start from the colors shown now.
    if (this.skyTransitions.get(sky)?.colors.every(([, , to], index) => to === colors[index]![2])) return;
    this.skyTransitions.set(sky, { colors, elapsed: 0, duration });
    // With a duration of 0, this writes the goals at once.
    this.stepEffect(layer, sky, 0);
  }

  getWind(): number {
    // Gusts scale the wind, so calm stays calm. Wind 0.5 with gusts 0.5 and a noise of 1 gives 0.5
    // * 1.35 = 0.675.
    return clamp(this.wind * (1 + this.gusts * 0.7 * smoothNoise(this.time * 0.45)), -1, 1);
  }
  flashLightning(): void {
    this.lightningAge = 0;
    // The delay depends on the count alone; a hash of 0.5 gives 8.5 seconds.
    this.nextLightning = 4 + 9 * hash(++this.lightningCount);
  }
  /** Two flashes, the second one weaker. */
  getLightning(): number {
    const age = this.lightningAge;
    // Starts at 1, has dropped to about 0.08 by 0.18 s, then jumps by about 0.6. The initial age
    // of Infinity gives 0.
    return age > 1 ? 0 : Math.exp(-age * 14) + (age > 0.18 ? 0.6 * Math.exp(-(age - 0.18) * 8) : 0);
  }
}
