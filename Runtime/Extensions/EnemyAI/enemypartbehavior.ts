import { ConfiguredBehavior, registerBehavior } from '@runtime/engine';
import type { RuntimeObject3D } from '../3D/A_RuntimeObject3D';
import { findNamedObjects } from '../internal/findNamedObjects';
import { is3D } from '../internal/objectKinds';
import { getSceneEnemies } from './A_enemyaitools';
import { partProperties } from './internal/properties';

/** In pixels, between centers and beyond the size of the enemy's main object. */
const reach = 200;

export class EnemyPartBehavior extends ConfiguredBehavior(partProperties)<RuntimeObject3D> {
  private isAttached = false;

  override doStepPreEvents(): void {
    if (!this.isAttached && is3D(this.owner)) getSceneEnemies(this.getScene()).looseParts.add(this);
  }

  /** Joins the closest enemy, in the pose that it has now. */
  attach(): void {
    const { owner, properties } = this;
    const named = properties.enemy.trim() ? findNamedObjects(this.getScene(), properties.enemy).flat() : null;
    const getDistance = (enemy: { owner: RuntimeObject3D }) => enemy.owner.getDistanceToObject3D(owner);
    const [closest] = [...getSceneEnemies(this.getScene()).enemies]
      .filter(
        (enemy) => enemy.state !== 'Dead' && enemy.owner !== owner && (named?.includes(enemy.owner) ?? true),
      )
      .filter(
        (enemy) =>
          getDistance(enemy) <=
          reach + Math.max(enemy.owner.getWidth(), enemy.owner.getHeight(), enemy.owner.getDepth()),
      )
      .sort((a, b) => getDistance(a) - getDistance(b));
    closest?.addPart(owner, properties.role);
    this.isAttached = !!closest;
  }
}

registerBehavior('EnemyAI::EnemyPart', EnemyPartBehavior);
