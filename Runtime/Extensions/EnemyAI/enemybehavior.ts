import {
  guard,
  perScene,
  type RuntimeObject,
  registerBehavior,
  registerExtensionCallbacks,
  registerSavedClasses,
} from '@runtime/engine';
import { getSharedTime } from '../internal/getSharedTime';
import { is3D } from '../internal/objectKinds';
import { combat } from '../Weapons/A_weaponstools';
import { getEnemyDisplays, getSceneEnemies } from './A_enemyaitools';
import { Attack } from './internal/Attack';
import { Body } from './internal/Body';
import { Displays, showPlans } from './internal/Displays';
import { Figure } from './internal/Figure';
import { Mind } from './internal/Mind';
import { Patrol } from './internal/Patrol';
import { forcibleStates } from './internal/properties';
import { Senses } from './internal/Senses';

/** What events can do with an enemy. */
export class EnemyBehavior extends Mind {
  override doStepPostEvents(): void {
    if (!is3D(this.owner)) return;
    this.figure.show(this);
    if (getEnemyDisplays(this.getScene()).states && !this.isDead()) showPlans(this);
  }

  forceState(name: string): void {
    const state = forcibleStates.find((candidate) => candidate.toLowerCase() === name.trim().toLowerCase());
    if (!state || this.isDead() || !is3D(this.owner)) return;
    this.prepare();
    if (state === 'Chase' || state === 'Alert' || state === 'Search') this.senses.locateTarget();
    if (state !== this.state) this.enter(state);
  }
  setTarget(target: RuntimeObject | null): void {
    if (!is3D(this.owner)) return;
    this.senses.chosenTarget = target && is3D(target) ? target : null;
    this.senses.chooseTarget(this);
  }
  setPatrolRoute(names: string): void {
    if (names === this.properties.patrolRoute) return;
    this.properties.patrolRoute = names;
    this.patrol.chooseRoute(this);
    if (this.isPatrol()) this.enter('Patrol');
  }

  getState(): string {
    return this.state;
  }
  isIdle(): boolean {
    return this.state === 'Idle';
  }
  isPatrol(): boolean {
    return this.state === 'Patrol';
  }
  isAlert(): boolean {
    return this.state === 'Alert';
  }
  isChase(): boolean {
    return this.state === 'Chase';
  }
  isAttack(): boolean {
    return this.state === 'Attack';
  }
  isSearch(): boolean {
    return this.state === 'Search';
  }
  isReturn(): boolean {
    return this.state === 'Return';
  }
  isHit(): boolean {
    return this.state === 'Hit';
  }
  isDead(): boolean {
    return this.state === 'Dead';
  }
  canSeeTarget(): boolean {
    return this.senses.seesTarget;
  }
  hasJustSpotted(): boolean {
    return this.isSpottingShown;
  }
  hasJustBeenHitInWeakSpot(): boolean {
    return combat.getHits(this.getScene()).current.some((hit) => hit.object === this.owner && hit.isWeakSpot);
  }
  getLastSeenX(): number {
    return this.senses.lastSeen.x;
  }
  getLastSeenY(): number {
    return this.senses.lastSeen.y;
  }
  getLastSeenZ(): number {
    return this.senses.lastSeen.z;
  }
}

registerBehavior('EnemyAI::Enemy', EnemyBehavior);
registerSavedClasses({
  EnemyAttack: Attack,
  EnemyBody: Body,
  EnemyFigure: Figure,
  EnemyPatrol: Patrol,
  EnemySenses: Senses,
});

const getDisplays = perScene((scene) => new Displays(scene));

registerExtensionCallbacks('EnemyAI behaviors', {
  onScenePreEvents(scene) {
    const shared = getSceneEnemies(scene);
    const enemies = [...shared.enemies];
    const seconds = getSharedTime(scene, enemies);
    for (const part of shared.looseParts) part.attach();
    shared.looseParts.clear();
    // Another player can own one, and tell nonsense of it: the others go on.
    const forEach = (act: (enemy: Mind) => void) => {
      for (const enemy of enemies) guard(`"${enemy.owner.name}" failed`, () => act(enemy));
    };
    forEach((enemy) => enemy.prepare());
    const level = enemies[0]?.getLevel();
    if (level && seconds > 0) {
      level.update(enemies, seconds);
      forEach((enemy) => enemy.think(seconds));
      level.world.step(seconds);
    }
    forEach((enemy) => enemy.act(seconds));
  },
  onBeforeDraw: (scene) => getDisplays(scene).beforeDraw(),
  onAfterDraw: (scene) => getDisplays(scene).afterDraw(),
  onSceneUnloading: (scene) => getDisplays(scene).dispose(),
});
