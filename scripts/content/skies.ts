import { Color, MathUtils, Vector3 } from 'three';
import { writePng } from './writePng';

const { clamp, lerp, smoothstep, degToRad } = MathUtils;

interface Sky {
  /** From the horizon to right above. */
  readonly colors: readonly [horizon: string, middle: string, top: string];
  readonly ground: string;
  /** The elevation of the sun or the moon, as in the effect that lights the scene. */
  readonly elevation: number;
  readonly rotation: number;
  readonly light: string;
  /** Degrees across. */
  readonly size: number;
  /** How far its light spreads over the sky. */
  readonly glow: number;
  readonly clouds: string;
  readonly cloudiness: number;
  readonly hasStars?: boolean;
}

const skies: Readonly<Record<string, Sky>> = {
  sunset: {
    colors: ['#ffb46b', '#e8798a', '#4c4f9a'],
    ground: '#7d5a6b',
    elevation: 14,
    rotation: -28,
    light: '#fff0c4',
    size: 5,
    glow: 0.9,
    clouds: '#ff9d86',
    cloudiness: 0.5,
  },
  day: {
    colors: ['#d5efff', '#7cc4f5', '#2f7fd6'],
    ground: '#8fa98a',
    elevation: 35,
    rotation: -28,
    light: '#ffffff',
    size: 4,
    glow: 0.35,
    clouds: '#ffffff',
    cloudiness: 0.55,
  },
  night: {
    colors: ['#3b4a86', '#1d2452', '#0b0d28'],
    ground: '#11142c',
    elevation: 21,
    rotation: -28,
    light: '#f4f1ff',
    size: 4,
    glow: 0.3,
    clouds: '#39427c',
    cloudiness: 0.4,
    hasStars: true,
  },
  city: {
    colors: ['#c2469c', '#4a2a8c', '#120d38'],
    ground: '#602480',
    elevation: 48,
    rotation: -120,
    light: '#e8dcff',
    size: 5,
    glow: 0.25,
    clouds: '#7a3aa8',
    cloudiness: 0.45,
    hasStars: true,
  },
};

/** A hash of a position, between 0 and 1. */
const random = (x: number, y: number, z = 0): number => {
  const value = Math.sin(x * 127.1 + y * 311.7 + z * 74.7) * 43758.5453;
  return value - Math.floor(value);
};
/** Smooth noise. */
function drift(x: number, y: number): number {
  const [left, top] = [Math.floor(x), Math.floor(y)];
  const [right, down] = [smoothstep(x - left, 0, 1), smoothstep(y - top, 0, 1)];
  const row = (at: number) => lerp(random(left, at), random(left + 1, at), right);
  return lerp(row(top), row(top + 1), down);
}
const cloudsAt = (x: number, y: number): number =>
  drift(x, y) * 0.55 + drift(x * 2.1 + 7, y * 2.1) * 0.3 + drift(x * 4.3, y * 4.3 + 3) * 0.15;

/** Looks toward a direction: X ahead, Y up, Z to the right. */
function makeLook(sky: Sky): (direction: Vector3) => Color {
  const [horizon, middle, top] = sky.colors.map((color) => new Color(color).convertLinearToSRGB());
  const [ground, light, clouds] = [sky.ground, sky.light, sky.clouds].map((color) =>
    new Color(color).convertLinearToSRGB(),
  );
  const elevation = degToRad(sky.elevation);
  const rotation = degToRad(sky.rotation);
  const sun = new Vector3(
    Math.cos(elevation) * Math.cos(rotation),
    Math.sin(elevation),
    Math.cos(elevation) * Math.sin(rotation),
  );
  return (direction) => {
    const { x, y, z } = direction;
    const color = horizon!
      .clone()
      .lerp(middle!, smoothstep(y, 0, 0.28))
      .lerp(top!, smoothstep(y, 0.15, 0.85));
    const towardSun = clamp(direction.dot(sun), -1, 1);
    const glow = Math.exp((towardSun - 1) * 9) * sky.glow;
    if (y > 0.01) {
      const flatness = 1.4 / (y + 0.12);
      const thickness = cloudsAt(x * flatness + 4, z * flatness * 1.6);
      const cover =
        smoothstep(thickness, 1 - sky.cloudiness, 1.12 - sky.cloudiness) * smoothstep(y, 0.02, 0.2);
      if (sky.hasStars && random(Math.round(x * 260), Math.round(y * 260), Math.round(z * 260)) > 0.9985)
        color.lerp(light!, (1 - cover) * smoothstep(y, 0.1, 0.5));
      color.lerp(clouds!.clone().lerp(light!, glow * 0.8), cover * 0.75);
    }
    color.lerp(light!, clamp(glow, 0, 1) * 0.85);
    const disc = Math.cos(degToRad(sky.size / 2));
    color.lerp(light!, smoothstep(towardSun, disc - 0.0004, disc));
    return color.lerp(ground!, smoothstep(-y, 0, 0.06));
  };
}

/**
 * Where one looks through each side of the cube, for a place from -1 to 1 to the right and downward. The images are as
 * seen from outside, as usual: X is mirrored.
 */
const faces: Readonly<Record<string, (u: number, v: number) => Vector3>> = {
  right: (u, v) => new Vector3(-1, -v, -u),
  left: (u, v) => new Vector3(1, -v, u),
  top: (u, v) => new Vector3(-u, 1, v),
  bottom: (u, v) => new Vector3(-u, -1, -v),
  front: (u, v) => new Vector3(-u, -v, 1),
  back: (u, v) => new Vector3(u, -v, -1),
};
export const skyFaces = Object.keys(faces);

/** Skies in one image all around, by the names under which generated worlds look for them. */
const panoramas: Readonly<Record<string, string>> = {
  kloofendal_48d_partly_cloudy_puresky_hdr: 'day',
  evening_road_01_puresky_hdr: 'sunset',
  rogland_clear_night_hdr: 'night',
};
export const panoramaFiles = Object.keys(panoramas).map((name) => `assets/sky/${name}.png`);

function paintPanorama(sky: Sky): Buffer {
  const getColor = makeLook(sky);
  const [width, height] = [2048, 1024];
  const toColor = (x: number, y: number) => {
    const turn = ((x + 0.5) / width - 0.5) * 2 * Math.PI;
    const elevation = (0.5 - (y + 0.5) / height) * Math.PI;
    const flat = Math.cos(elevation);
    return getColor(new Vector3(flat * Math.cos(turn), Math.sin(elevation), flat * Math.sin(turn))).toArray();
  };
  return writePng(width, toColor, height);
}

/** A panorama, or one side of the cube around a scene, by the name of its file: `sunset_top`. */
export function paintSky(name: string): Buffer {
  const panorama = skies[panoramas[name] ?? ''];
  if (panorama) return paintPanorama(panorama);
  const [look = '', face = ''] = name.split('_');
  const [sky, toDirection] = [skies[look], faces[face]];
  if (!sky || !toDirection) throw new Error(`There is no sky "${name}".`);
  const getColor = makeLook(sky);
  // Nothing is to be seen below the horizon.
  const size = face === 'bottom' ? 16 : 512;
  return writePng(size, (x, y) =>
    getColor(toDirection(((x + 0.5) / size) * 2 - 1, ((y + 0.5) / size) * 2 - 1).normalize()).toArray(),
  );
}
