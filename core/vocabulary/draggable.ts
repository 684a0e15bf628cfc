import { draggableProperties } from '../tables/behaviorProperties';
import type { ExtensionDeclaration } from './declarations';

const icon = 'CppPlatform/Extensions/draggableicon.png';

export const draggable: ExtensionDeclaration = {
  name: 'DraggableBehavior',
  fullName: 'Draggable objects',
  help: 'Let the player drag objects with the mouse or a finger.',
  category: 'Input',
  icon,
  helpPath: '/behaviors/draggable',
  hasPrefix: true,
  behaviors: {
    Draggable: {
      name: 'Draggable object',
      defaultName: 'Draggable',
      help: 'Let the player drag an object with the mouse or a finger.',
      icon,
      category: 'Input',
      helpPath: '/behaviors/draggable',
      properties: draggableProperties,
      sections: [
        {
          group: 'Dragging',
          icon,
          isUnscoped: true,
          conditions: {
            IsDragged: {
              name: 'Being dragged',
              help: 'Check if the player is dragging the object.',
              sentence: '{object} is being dragged',
              call: 'isDragged',
            },
            WasJustDropped: {
              name: 'Was just dropped',
              help: 'Check if the player has just let go of the object.',
              sentence: '{object} was just dropped',
              call: 'wasJustDropped',
            },
          },
        },
      ],
    },
  },
};
