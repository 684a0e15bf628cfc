/*
 * Joins the property tables under the names by which `registerWeather` registers and reads the
 * effects. It takes `zOrder` from the values through a cast, so a table without that row would go
 * unnoticed by the compiler.
 */
import { fogProperties, shaftsProperties, skyProperties } from './atmosphereProperties';
import {
  dustProperties,
  embersProperties,
  firefliesProperties,
  rainProperties,
  sandProperties,
  snowProperties,
  starsProperties,
} from './particleProperties';

/** The kinds of weather, with the properties of their effects. */
export const weatherKinds = {
  Rain: rainProperties,
  Snow: snowProperties,
  Fog: fogProperties,
  Dust: dustProperties,
  Fireflies: firefliesProperties,
  Stars: starsProperties,
  Sky: skyProperties,
  Shafts: shaftsProperties,
  Embers: embersProperties,
  Sand: sandProperties,
};

export type WeatherKind = keyof typeof weatherKinds;
