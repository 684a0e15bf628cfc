/*
 * Declares an extension with a single action, which passes its save path to the running game.
 * createExtension builds the extension with makeExtension, lets declareSections add the action,
 * and returns the result.
 */
import { declareSections } from '@core/tables/declareSections';
import { makeExtension } from '@core/tables/extensionTable';
import { text } from '@core/tables/parameters';
import type { JsExtension } from '../JsExtension';

const icon = 'JsPlatform/Extensions/take_screenshot32.png';

export const createExtension: JsExtension['createExtension'] = (translate, vn) => {
  const extension = makeExtension(vn, translate, {
    name: 'Screenshot',
    fullName: 'Screenshot',
    description: 'Allows to save screenshots of a running game.',
    shortDescription: 'Capture screenshots of the running game as PNG images.',
    author: 'The Kelvaro team',
    license: 'Open source (MIT License)',
    category: 'Advanced',
    helpPath: '/all-features/screenshot',
    groupIcon: icon,
  });
  // The include file brings the script that defines vnrt.screenshot; without it the action would
  // call something that the running game doesn't have. The name in braces in the sentence has to
  // match a key of the parameters.
  declareSections(
    extension,
    vn,
    translate,
    [
      {
        icon,
        actions: {
          TakeScreenshot: {
            name: 'Take screenshot',
            help: 'Take a screenshot of the game, and save it to a png file (supported only when running on Windows/Linux/macOS).',
            sentence: 'Take a screenshot and save at {savePath}',
            parameters: { savePath: text('Save path') },
            call: 'vnrt.screenshot.takeScreenshot',
          },
        },
      },
    ],
    { includeFiles: ['Extensions/Screenshot/screenshottools'] },
  );
  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];
