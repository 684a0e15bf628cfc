/*
 * Lets events ask about and steer all enemies of a scene at once. The functions work on one store
 * per scene, which holds the enemies and the level, and on a second one for the display switches.
 * In a scene without enemies, the questions answer false or 0 and the actions pass over an empty
 * list.
 */
import { evtTools, perScene, type RuntimeScene, registerExtensionCallbacks } from '@runtime/engine';
import type { EnemyPartBehavior } from './enemypartbehavior';
import type { Level } from './internal/Level';
import type { Mind } from './internal/Mind';

/** Events can ask about enemies in a game that has none, so this script needs neither navigation nor weapons. */
export const getSceneEnemies = perScene(() => ({
  enemies: new Set<Mind>(),
  /** The parts that wait for their enemy. */
  looseParts: new Set<EnemyPartBehavior>(),
  level: null as Level | null,
}));
export const getEnemyDisplays = perScene(() => ({ states: false, navigation: false }), 'EnemyAI displays');

/**
 * The copy lets an enemy leave the set while the list is being walked.
 */
const getLiving = (scene: RuntimeScene) =>
  [...getSceneEnemies(scene).enemies].filter(({ state }) => state !== 'Dead');
const enemiesHunting = (scene: RuntimeScene) => getLiving(scene).filter((enemy) => enemy.isHunting()).length;

evtTools['enemyAI'] = {
  showStates(scene: RuntimeScene, areShown: boolean): void {
    getEnemyDisplays(scene).states = areShown;
  },
  statesShown: (scene: RuntimeScene) => getEnemyDisplays(scene).states,
  showNavigation(scene: RuntimeScene, isShown: boolean): void {
    getEnemyDisplays(scene).navigation = isShown;
  },
  updateNavigation(scene: RuntimeScene): void {
    const { level } = getSceneEnemies(scene);
    // Only marks the level as outdated; nothing is rebuilt here.
    if (level) level.isOutdated = true;
  },
  // No distance is tested here: every living enemy gets the place and the radius.
  makeNoise(scene: RuntimeScene, x: number, y: number, z = 0, radius = 1000): void {
    for (const enemy of getLiving(scene)) enemy.hear({ x, y, z }, radius);
  },
  // A radius of 0 or less alerts the whole scene; 500 alerts those up to and including 500 away.
  alertAll(scene: RuntimeScene, x: number, y: number, radius = 0): void {
    for (const enemy of getLiving(scene))
      if (radius <= 0 || enemy.owner.getDistanceToPosition(x, y) <= radius) enemy.alert();
  },
  anyHunting: (scene: RuntimeScene) => enemiesHunting(scene) > 0,
  enemiesAlive: (scene: RuntimeScene) => getLiving(scene).length,
  enemiesHunting,
};

registerExtensionCallbacks('EnemyAI', {
  // Scenes that never got a level have nothing to dispose of.
  onSceneUnloading: (scene) => getSceneEnemies(scene).level?.world.dispose(),
});
