import type { PropertyRow } from '../tables/propertyTable';
import type { ExtensionDeclaration } from './declarations';

const icon = 'CppPlatform/Extensions/anchoricon.png';

const edge = (name: string, ends: readonly (readonly [string, string])[]): PropertyRow => ({
  name: `${name.toLowerCase()}EdgeAnchor`,
  type: 'string',
  value: 'None',
  label: `${name} edge`,
  description: 'What this edge of the object keeps its distance to when the window changes its size.',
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
      help: 'Keep the edges of an object at their distance from those of the window, so that buttons and bars fit on every screen.',
      icon,
      category: 'User interface',
      helpPath: '/behaviors/anchor',
      properties: [
        {
          name: 'relativeToOriginalWindowSize',
          type: 'boolean',
          value: true,
          label: 'Anchor relatively to original window size',
          description: 'Otherwise the size of the window when the object is created counts.',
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
