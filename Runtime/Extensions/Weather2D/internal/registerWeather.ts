import { readPropertyValues, type TableValues } from '@core/tables/propertyValues';
import { type Effect, getEffectParameters, type Layer, type RuntimeScene } from '@runtime/engine';
import { registerFilter } from '@runtime/pixi';
import { Container } from 'pixi.js';
import { getSceneWeather, weatherKinds } from '../weather2d-a-core';
import type { SceneWeather } from './SceneWeather';
import type { WeatherKind } from './weatherKinds';

export interface WeatherFrame {
  scene: RuntimeScene;
  layer: Layer;
  weather: SceneWeather;
  /** From 0 to 1, with the fade. */
  intensity: number;
  seconds: number;
  /** Since the effect was made. */
  time: number;
  wind: number;
  /** How far the wind has carried things, in seconds of full wind. */
  blown: number;
  width: number;
  height: number;
  /** How far the camera is from where it starts, in pixels of the screen. */
  scrollX: number;
  scrollY: number;
}

export type WeatherProperties<Kind extends WeatherKind> = TableValues<(typeof weatherKinds)[Kind]>;

/** Draws in the coordinates of the screen, among the objects of the layer. */
export interface WeatherView<Kind extends WeatherKind> {
  view: Container;
  draw(properties: WeatherProperties<Kind>, frame: WeatherFrame): void;
  /** Called in place of `draw` while there is nothing to see, and at the end. */
  hide?(): void;
}

export function registerWeather<Kind extends WeatherKind>(
  kind: Kind,
  makeView: () => WeatherView<Kind>,
): void {
  registerFilter(`Weather2D::${kind}`, ({ game }, target) => {
    if (!target.objects) return { apply() {} };
    const { owner: layer } = target;
    const scene = layer.container.getScene();
    const weather = getSceneWeather(scene);
    const drawn = makeView();
    const screen = new Container({ label: 'overlay', children: [drawn.view] });
    let current: { effect: Effect; properties: WeatherProperties<Kind> };
    let [time, blown] = [0, 0];
    return {
      apply(effect) {
        current = { effect, properties: readPropertyValues(weatherKinds[kind], getEffectParameters(effect)) };
        // Below the objects that have this very Z order.
        screen.zIndex = (current.properties as WeatherProperties<'Sky'>).zOrder - 0.5;
      },
      update(seconds) {
        const intensity = weather.getIntensity(current.effect);
        screen.visible = intensity > 0;
        if (!screen.visible) return drawn.hide?.();
        const parent = target.getScreenParent(screen.zIndex);
        if (screen.parent !== parent) parent.addChild(screen);
        parent.updateLocalTransform();
        screen.setFromMatrix(parent.localTransform.clone().invert());
        const wind = weather.getWind();
        time += seconds;
        blown += wind * seconds;
        const [width, height] = [game.getResolutionWidth(), game.getResolutionHeight()];
        const scrollX = (layer.getCameraX() - width / 2) * layer.getCameraZoom();
        const scrollY = (layer.getCameraY() - height / 2) * layer.getCameraZoom();
        drawn.draw(current.properties, {
          scene,
          layer,
          weather,
          intensity,
          seconds,
          time,
          wind,
          blown,
          width,
          height,
          scrollX,
          scrollY,
        });
      },
      destroy() {
        drawn.hide?.();
        if (!screen.destroyed) screen.destroy({ children: true });
      },
    };
  });
}
