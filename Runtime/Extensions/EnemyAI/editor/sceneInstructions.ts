import type { InstructionRow } from '@core/tables/instructionTable';

export const icon = 'JsPlatform/Extensions/nav-mesh-character.svg';
const group = 'Enemies (all)';

export const sceneInstructions: InstructionRow[] = [
  {
    kind: 'action',
    name: 'ShowStates',
    fullName: 'Show the AI states',
    description:
      'Shows (or hides) the state of every enemy above its head, with its view cone and its path. For testing and tuning.',
    sentence: 'Show the AI states of enemies: _PARAM1_',
    group,
    icon,
    parameters: [{ type: 'yesorno', label: 'Show', default: 'yes', isOptional: false }],
    call: 'vnrt.evtTools.enemyAI.showStates',
  },
  {
    kind: 'condition',
    name: 'StatesShown',
    fullName: 'AI states are shown',
    description: 'Checks if the AI states of enemies are shown.',
    sentence: 'AI states of enemies are shown',
    group,
    icon,
    call: 'vnrt.evtTools.enemyAI.statesShown',
  },
  {
    kind: 'action',
    name: 'ShowNavigation',
    fullName: 'Show the navigation mesh',
    description:
      'Shows (or hides) the floor area enemies can walk on, computed from the 3D objects of the scene.',
    sentence: 'Show the navigation mesh of enemies: _PARAM1_',
    group,
    icon,
    parameters: [{ type: 'yesorno', label: 'Show', default: 'yes', isOptional: false }],
    call: 'vnrt.evtTools.enemyAI.showNavigation',
  },
  {
    kind: 'action',
    name: 'UpdateNavigation',
    fullName: 'Update the navigation',
    description:
      'Builds the navigation mesh again (after walls or floors were created, moved or deleted). It is also updated by itself a moment after the level changes.',
    sentence: 'Update the navigation of enemies',
    group,
    icon,
    call: 'vnrt.evtTools.enemyAI.updateNavigation',
  },
  {
    kind: 'action',
    name: 'MakeNoise',
    fullName: 'Make a noise',
    description:
      'Enemies that hear it (within the radius and their hearing distance) come to check where it came from. Shots of the player are heard without this action.',
    sentence: 'Make a noise at _PARAM1_;_PARAM2_;_PARAM3_ heard within _PARAM4_ pixels',
    group,
    icon,
    parameters: [
      { type: 'expression', label: 'X' },
      { type: 'expression', label: 'Y' },
      { type: 'expression', label: 'Z', default: '0' },
      { type: 'expression', label: 'Radius (pixels)', default: '1000' },
    ],
    call: 'vnrt.evtTools.enemyAI.makeNoise',
  },
  {
    kind: 'action',
    name: 'AlertAll',
    fullName: 'Alert enemies near a position',
    description: 'Enemies within the radius know where the target is and come to fight (alarm, wave start).',
    sentence: 'Alert the enemies within _PARAM3_ pixels of _PARAM1_;_PARAM2_',
    group,
    icon,
    parameters: [
      { type: 'expression', label: 'X' },
      { type: 'expression', label: 'Y' },
      { type: 'expression', label: 'Radius (pixels, 0 = all enemies)', default: '0' },
    ],
    call: 'vnrt.evtTools.enemyAI.alertAll',
  },
  {
    kind: 'condition',
    name: 'AnyHunting',
    fullName: 'An enemy is hunting',
    description: 'Checks if at least one enemy is chasing, attacking or searching (for music or a warning).',
    sentence: 'An enemy is hunting',
    group,
    icon,
    call: 'vnrt.evtTools.enemyAI.anyHunting',
  },
  {
    kind: 'number',
    name: 'EnemiesAlive',
    fullName: 'Enemies alive',
    description: 'Number of living enemies in the scene.',
    group,
    icon,
    call: 'vnrt.evtTools.enemyAI.enemiesAlive',
  },
  {
    kind: 'number',
    name: 'EnemiesHunting',
    fullName: 'Enemies hunting',
    description: 'Number of enemies chasing, attacking or searching.',
    group,
    icon,
    call: 'vnrt.evtTools.enemyAI.enemiesHunting',
  },
];
