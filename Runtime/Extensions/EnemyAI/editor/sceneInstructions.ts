import { expression, yesNo } from '@core/tables/parameters';
import type { Section } from '@core/tables/sections';

export const icon = 'JsPlatform/Extensions/nav-mesh-character.svg';
const group = 'Enemies (all)';

export const sceneInstructions: Section[] = [
  {
    group,
    icon,
    tools: 'enemyAI',
    conditions: {
      StatesShown: {
        name: 'AI states are shown',
        help: 'Checks if the AI states of enemies are shown.',
        sentence: 'AI states of enemies are shown',
        call: 'statesShown',
      },
      AnyHunting: {
        name: 'An enemy is hunting',
        help: 'Checks if at least one enemy is chasing, attacking or searching (for music or a warning).',
        sentence: 'An enemy is hunting',
        call: 'anyHunting',
      },
    },
    actions: {
      ShowStates: {
        name: 'Show the AI states',
        help: 'Shows (or hides) the state of every enemy above its head, with its view cone and its path. For testing and tuning.',
        sentence: 'Show the AI states of enemies: {show}',
        parameters: { show: { ...yesNo('Show', 'yes'), isOptional: false } },
        call: 'showStates',
      },
      ShowNavigation: {
        name: 'Show the navigation mesh',
        help: 'Shows (or hides) the floor area enemies can walk on, computed from the 3D objects of the scene.',
        sentence: 'Show the navigation mesh of enemies: {show}',
        parameters: { show: { ...yesNo('Show', 'yes'), isOptional: false } },
        call: 'showNavigation',
      },
      UpdateNavigation: {
        name: 'Update the navigation',
        help: 'Builds the navigation mesh again (after walls or floors were created, moved or deleted). It is also updated by itself a moment after the level changes.',
        sentence: 'Update the navigation of enemies',
        call: 'updateNavigation',
      },
      MakeNoise: {
        name: 'Make a noise',
        help: 'Enemies that hear it (within the radius and their hearing distance) come to check where it came from. Shots of the player are heard without this action.',
        sentence: 'Make a noise at {x};{y};{z} heard within {radius} pixels',
        parameters: {
          x: expression('X'),
          y: expression('Y'),
          z: expression('Z', '0'),
          radius: expression('Radius (pixels)', '1000'),
        },
        call: 'makeNoise',
      },
      AlertAll: {
        name: 'Alert enemies near a position',
        help: 'Enemies within the radius know where the target is and come to fight (alarm, wave start).',
        sentence: 'Alert the enemies within {radius} pixels of {x};{y}',
        parameters: {
          x: expression('X'),
          y: expression('Y'),
          radius: expression('Radius (pixels, 0 = all enemies)', '0'),
        },
        call: 'alertAll',
      },
    },
    numbers: {
      EnemiesAlive: {
        name: 'Enemies alive',
        help: 'Number of living enemies in the scene.',
        call: 'enemiesAlive',
      },
      EnemiesHunting: {
        name: 'Enemies hunting',
        help: 'Number of enemies chasing, attacking or searching.',
        call: 'enemiesHunting',
      },
    },
  },
];
