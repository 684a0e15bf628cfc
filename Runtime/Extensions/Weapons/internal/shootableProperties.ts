import type { PropertyRow } from '@core/tables/propertyTable';

export const shootableProperties = [
  {
    name: 'object3D',
    type: 'behavior',
    value: '',
    label: '3D capability',
    extraInfo: 'Scene3D::Base3DBehavior',
  },
  { name: 'maxHealth', type: 'number', value: 100, label: 'Health', group: 'Health' },
  {
    name: 'atZeroHealth',
    type: 'choice',
    value: 'FallOver',
    label: 'At 0 health',
    group: 'Health',
    choices: [
      ['FallOver', 'Falls over'],
      ['Disappear', 'Disappears'],
      ['Nothing', 'Nothing (events decide)'],
    ],
    description: 'A first-person player and a dynamic physics object never fall over by this setting.',
  },
  {
    name: 'respawn',
    type: 'boolean',
    value: true,
    label: 'Comes back with full health',
    group: 'Health',
    description: 'An enemy has its own setting for this.',
  },
  { name: 'respawnDelay', type: 'number', value: 3, label: 'Comes back after (seconds)', group: 'Health' },
  {
    name: 'flashTime',
    type: 'number',
    value: 0.12,
    label: 'Flashes for (seconds, 0 = off)',
    group: 'Hit reactions',
  },
  { name: 'flashColor', type: 'color', value: '255;255;255', label: 'Flash color', group: 'Hit reactions' },
  {
    name: 'knockback',
    type: 'number',
    value: 1,
    label: 'Knockback strength (0 = off)',
    group: 'Hit reactions',
    description: 'Players and dynamic physics objects are pushed; other objects rock.',
  },
] as const satisfies PropertyRow[];
