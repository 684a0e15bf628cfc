import { anchorProperties } from '../tables/behaviorProperties';
import type { ExtensionDeclaration } from './declarations';

const icon = 'CppPlatform/Extensions/anchoricon.png';

export const anchor: ExtensionDeclaration = {
  name: 'AnchorBehavior',
  fullName: 'Anchor',
  help: 'Keep objects at the edges of the window, whatever its size.',
  category: 'User interface',
  icon,
  helpPath: '/behaviors/anchor',
  hasPrefix: true,
  behaviors: {
    AnchorBehavior: {
      name: 'Anchor',
      defaultName: 'Anchor',
      help: 'Attach the edges of an object to those of the window, so that buttons and bars fit on every screen.',
      icon,
      category: 'User interface',
      helpPath: '/behaviors/anchor',
      properties: anchorProperties,
    },
  },
};
