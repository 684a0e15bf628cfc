import type { Layout } from '@core/library';
import { clampRgbComponent, rgbColorToRgbString, rgbStringToRgbColor } from '@foundation/colors';
import { msg } from '@foundation/i18n';

/** As "R;G;B". */
export const getBackgroundColor = (scene: Layout): string =>
  rgbColorToRgbString({
    r: scene.getBackgroundColorRed(),
    g: scene.getBackgroundColorGreen(),
    b: scene.getBackgroundColorBlue(),
  });

/** A text that is no color gives black. */
export function setBackgroundColor(scene: Layout, text: string): void {
  const { r = 0, g = 0, b = 0 } = rgbStringToRgbColor(text) ?? {};
  scene.setBackgroundColor(clampRgbComponent(r), clampRgbComponent(g), clampRgbComponent(b));
}

export const resourcesPreloadingChoices = {
  inherit: msg('Use the project setting'),
  'at-startup': msg('Always preload at startup'),
  never: msg('Never preload'),
};

export const resourcesUnloadingChoices = {
  inherit: msg('Use the project setting'),
  'at-scene-exit': msg('Unload at scene exit'),
  never: msg('Never unload'),
};
