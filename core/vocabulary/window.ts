import { number, text, yesNo } from '../tables/parameters';
import type { ExtensionDeclaration } from './declarations';

export const gameWindow: ExtensionDeclaration = {
  name: 'BuiltinWindow',
  fullName: 'Game window and resolution',
  help: 'Fill the screen, and change the size and the title of the game.',
  category: 'User interface',
  icon: 'res/actions/window_black.svg',
  helpPath: '/all-features/window',
  sections: [
    {
      group: '',
      icon: 'res/actions/window_black.svg',
      tools: 'window',
      actions: {
        SetFullScreen: {
          name: 'Fullscreen',
          help: 'Let the game fill the whole screen, or return to its window. Web browsers only allow this right after a click, a touch or a key press.',
          sentence: 'Fill the screen: {fullscreen} (keep proportions: {keepRatio})',
          parameters: {
            fullscreen: yesNo('Fill the screen?'),
            keepRatio: yesNo('Keep the proportions of the game?', 'yes'),
          },
          call: 'setFullScreen',
        },
        SetGameResolutionSize: {
          name: 'Game resolution',
          help: 'Change the size of the area that the game shows.',
          sentence: 'Set game resolution to {width} x {height}',
          parameters: { width: number('Width'), height: number('Height') },
          call: 'setGameResolutionSize',
          isAdvanced: true,
        },
        SetWindowTitle: {
          name: 'Window title',
          help: 'Change the title of the window of the game.',
          sentence: 'Change the window title to {title}',
          parameters: { title: text('New title') },
          call: 'setWindowTitle',
        },
      },
      conditions: {
        IsFullScreen: {
          name: 'Fullscreen',
          help: 'Check if the game fills the screen.',
          sentence: 'The game fills the screen',
          call: 'isFullScreen',
        },
      },
      numbers: {
        SceneWindowWidth: {
          name: 'Width of the game area',
          help: 'Return the width of the area that the game shows, in pixels.',
          call: 'getGameWidth',
        },
        SceneWindowHeight: {
          name: 'Height of the game area',
          help: 'Return the height of the area that the game shows, in pixels.',
          call: 'getGameHeight',
        },
        ScreenWidth: {
          name: 'Width of the screen',
          help: "Return the width of the player's screen, in pixels.",
          call: 'getScreenWidth',
        },
        ScreenHeight: {
          name: 'Height of the screen',
          help: "Return the height of the player's screen, in pixels.",
          call: 'getScreenHeight',
        },
      },
    },
  ],
};
