import { makeExtension } from '@core/tables/extensionTable';
import { declareInstructions } from '@core/tables/instructionTable';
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
  declareInstructions(extension, vn, translate, {
    before: [{ type: 'currentScene' }],
    includeFile: 'Extensions/Screenshot/screenshottools',
    rows: [
      {
        kind: 'action',
        name: 'TakeScreenshot',
        fullName: 'Take screenshot',
        description:
          'Take a screenshot of the game, and save it to a png file (supported only when running on Windows/Linux/macOS).',
        sentence: 'Take a screenshot and save at _PARAM1_',
        icon,
        parameters: [{ type: 'string', label: 'Save path' }],
        call: 'vnrt.screenshot.takeScreenshot',
      },
    ],
  });
  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];
