import type { ExtensionDeclaration } from './declarations';
import { color, number, sceneName, yesNo } from './parameters';

export const scenes: ExtensionDeclaration = {
  name: 'BuiltinScene',
  fullName: 'Scenes',
  help: 'Start, pause and change scenes, and end the game.',
  category: 'General',
  icon: 'res/actions/scene_black.svg',
  helpPath: '/scenes',
  sections: [
    {
      group: '',
      icon: 'res/actions/scene_black.svg',
      tools: 'scene',
      conditions: {
        DepartScene: {
          name: 'At the beginning of the scene',
          help: 'Is true only in the first frame of the scene.',
          sentence: 'At the beginning of the scene',
          call: 'hasJustBegun',
        },
        SceneJustResumed: {
          name: 'Scene resumed',
          help: 'Is true in the first frame after the scene was resumed, because the scene that had paused it has ended.',
          sentence: 'The scene was just resumed',
          call: 'hasJustResumed',
        },
      },
      actions: {
        Scene: {
          name: 'Change the scene',
          help: 'End the scene and start another one.',
          sentence: 'Change to scene {scene}',
          parameters: {
            scene: sceneName('Name of the new scene'),
            stopsOthers: yesNo('Stop any other paused scenes?', 'yes'),
          },
          call: 'replaceScene',
        },
        PushScene: {
          name: 'Pause and start a new scene',
          help: 'Pause the scene and start another one on top of it. "Stop and go back to previous scene" resumes it.',
          sentence: 'Pause the scene and start {scene}',
          parameters: { scene: sceneName('Name of the new scene') },
          call: 'pushScene',
        },
        PopScene: {
          name: 'Stop and go back to previous scene',
          help: 'End the scene, and resume the one that was paused for it.',
          sentence: 'Stop the scene and go back to the previous paused one',
          call: 'popScene',
        },
        SceneBackground: {
          name: 'Background color',
          help: 'Change the background color of the scene.',
          sentence: 'Set the background color to {color}',
          parameters: { color: color('Color') },
          call: 'setBackgroundColor',
        },
        Quit: {
          name: 'Quit the game',
          help: 'End the game. In a web page, the game stops, and the page stays.',
          sentence: 'Quit the game',
          call: 'stopGame',
        },
      },
      texts: {
        CurrentSceneName: {
          name: 'Current scene name',
          help: 'Return the name of the scene that is running.',
          call: 'getName',
        },
      },
    },
    {
      group: 'External layouts',
      icon: 'res/icons_default/external_layout_black.svg',
      tools: 'scene',
      context: 'objectsContext',
      actions: {
        CreateObjectsFromExternalLayout: {
          name: 'Create objects from an external layout',
          help: 'Create all instances that an external layout holds.',
          sentence: 'Create objects from the external layout named {layout} at {x}; {y}; {z}',
          parameters: {
            layout: { type: 'externalLayoutName', label: 'Name of the external layout' },
            x: number('X position of the origin', '0'),
            y: number('Y position of the origin', '0'),
            z: number('Z position of the origin', '0'),
          },
          call: 'createObjectsFromExternalLayout',
        },
      },
    },
  ],
};
