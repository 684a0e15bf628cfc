/*
 * Describes one extension with one behavior that deletes objects beyond the screen, as data only.
 * Because the behavior has a property table, declareExtension builds a BehaviorJsImplementation
 * for it and not a plain Behavior.
 */
import { destroyOutsideProperties } from '../tables/behaviorProperties';
import type { ExtensionDeclaration } from './declarations';

/**
 * The extension, its behavior and the section share this icon.
 */
const icon = 'CppPlatform/Extensions/destroyoutsideicon.png';

/**
 * The margin counts from the edge of the screen: at 200, an object is deleted 200 pixels outside.
 * Having a setter, it can be changed by events as well as read and compared.
 */
export const destroyOutside: ExtensionDeclaration = {
  name: 'DestroyOutsideBehavior',
  fullName: 'Delete outside the screen',
  help: 'Delete objects that have left the screen, such as bullets.',
  category: 'Game mechanic',
  icon,
  helpPath: '/behaviors/destroyoutside',
  hasPrefix: true,
  behaviors: {
    DestroyOutside: {
      name: 'Delete outside the screen',
      defaultName: 'DestroyOutside',
      help: 'Delete an object once it has left the screen. One that starts far outside has to come near the screen first.',
      icon,
      category: 'Game mechanic',
      helpPath: '/behaviors/destroyoutside',
      properties: destroyOutsideProperties,
      sections: [
        {
          group: 'Deletion outside the screen',
          icon,
          values: {
            ExtraBorder: {
              name: 'Deletion margin',
              subject: 'the distance from the screen at which the object is deleted',
              sentence: 'the deletion margin',
              value: { type: 'number', label: 'Distance (in pixels)' },
              get: 'getExtraBorder',
              set: 'setExtraBorder',
              isAdvanced: true,
            },
          },
        },
      ],
    },
  },
};
