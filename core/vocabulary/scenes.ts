/*
 * Describes the instructions that start, pause, leave and end scenes, as tables of labels, help
 * texts and runtime function names. There is no object or behavior here: the entries sit directly
 * in the sections of the extension. The pausing entries form a cycle: pushScene puts a new scene
 * on top, popScene ends it, and hasJustResumed then holds for one frame in the scene below. The
 * second section creates the content of an external layout, and is the one that asks for
 * objectsContext.
 */
import { color, number, sceneName, yesNo } from '../tables/parameters';
import type { ExtensionDeclaration } from './declarations';

/**
 * The words in braces have to match the keys of parameters, as {scene} does in both sentences that
 * use it. A parameter may also be left out of the sentence, as stopsOthers is. The key, the label
 * and the call are separate strings: DepartScene is shown as 'At the beginning of the scene' and
 * runs hasJustBegun. For an external layout, x, y and z are each given '0', which puts the origin
 * at 0; 0; 0 when they are left so.
 */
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
          help: 'True only in the first frame of the scene. Use it to set things up.',
          sentence: 'At the beginning of the scene',
          call: 'hasJustBegun',
        },
        SceneJustResumed: {
          name: 'Scene resumed',
          help: 'True in the first frame after the scene resumes, once the scene that was on top of it has ended.',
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
            stopsOthers: yesNo('End the paused scenes too?', 'yes'),
          },
          call: 'replaceScene',
        },
        PushScene: {
          name: 'Pause the scene and start another',
          help: 'Pause the scene and start another one on top of it, such as a menu. "Return to the paused scene" resumes it.',
          sentence: 'Pause the scene and start {scene}',
          parameters: { scene: sceneName('Name of the new scene') },
          call: 'pushScene',
        },
        PopScene: {
          name: 'Return to the paused scene',
          help: 'End this scene, and resume the one that was paused to start it.',
          sentence: 'End the scene and return to the paused one',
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
          help: 'End the game. On a web page, the game stops but the page stays open.',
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
          help: 'Create everything that was placed in an external layout.',
          sentence: 'Create the objects of the external layout {layout} at {x}; {y}; {z}',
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
