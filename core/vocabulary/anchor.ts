import type { PropertyRow } from '../tables/propertyTable';
import type { ExtensionDeclaration } from './declarations';

const icon = 'CppPlatform/Extensions/anchoricon.png';

const edge = (name: string, ends: readonly (readonly [string, string])[]): PropertyRow => ({
  name: `${name.toLowerCase()}EdgeAnchor`,
  type: 'string',
  value: 'None',
  label: `${name} edge`,
  description: 'What this edge of the object stays attached to when the size of the window changes.',
  choices: [
    ['None', 'No anchor'],
    ...ends,
    ['WindowCenter', 'Window center'],
    ['Proportional', 'Proportional'],
  ],
  advanced: true,
});
const horizontal = [
  ['WindowLeft', 'Window left'],
  ['WindowRight', 'Window right'],
] as const;
const vertical = [
  ['WindowTop', 'Window top'],
  ['WindowBottom', 'Window bottom'],
] as const;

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
      properties: [
        {
          name: 'relativeToOriginalWindowSize',
          type: 'boolean',
          value: true,
          label: 'Use the original window size',
          description:
            'Distances are those of the scene editor. Otherwise, they are measured in the window when the object is created.',
          advanced: true,
        },
        edge('Left', horizontal),
        edge('Right', horizontal),
        edge('Top', vertical),
        edge('Bottom', vertical),
      ],
    },
  },
};
