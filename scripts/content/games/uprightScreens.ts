import type { JsonRecord } from '@core/serialization/json';
import { action, always, when } from '@core/testing/writeEvents';
import { compare } from '../instructions';
import { resize } from '../instructions3D';
import { comment, group } from '../records';

/** How much wider than usual the camera has to see on a narrow screen, in degrees. */
export const widerView = '45 * Max(0, 1 - SceneWindowWidth() / SceneWindowHeight())';

/** Lets a 3D game fit phones that are held upright. The large texts are made for a game area of the usual width. */
export const fitUprightScreens = (...largeTexts: string[]): JsonRecord =>
  group(
    'Upright screens',
    comment('On a phone held upright, the game area is narrower, so that texts stay large enough to read.'),
    when(
      [compare('SceneWindowHeight()', '>', 'SceneWindowWidth()'), compare('SceneWindowWidth()', '>', '800')],
      [action('SetGameResolutionSize', '800', '800 * SceneWindowHeight() / SceneWindowWidth()')],
    ),
    comment('The largest texts shrink with it.'),
    ...largeTexts.map((text) =>
      always(resize(text, 'Min(1, SceneWindowWidth() / 1280)'), action('SetCenterX', text, '=', '640')),
    ),
  );
