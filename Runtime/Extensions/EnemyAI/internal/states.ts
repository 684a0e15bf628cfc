import { getFlatDistance } from '../../internal/getFlatDistance';
import { getYaw } from '../../internal/space';
import type { Mind } from './Mind';
import { getRandomPointAround } from './Patrol';
import type { EnemyState } from './properties';

interface State {
  enter?(mind: Mind): void;
  step(mind: Mind, seconds: number): void;
}

/** In seconds. */
const pathPause = 0.3;
const searchPause = 1;
/** A walk that takes longer than this, beyond the time for its path, is given up. */
const patience = 4;
const searchRadius = 350;

/** Returns whether something has caught its eye. */
function watch(mind: Mind): boolean {
  if (mind.senses.seesTarget) mind.enter('Alert');
  return mind.senses.seesTarget;
}

/** Sets off, and allows the time for it. */
function walkTo(mind: Mind, goal: Mind['post']): void {
  mind.goTo(goal);
  const { path } = mind.findWay();
  const length = path.reduce((sum, node, index) => sum + getFlatDistance(node, path[index - 1] ?? node), 0);
  mind.wait = patience + (1.5 * length) / Math.max(1, mind.properties.walkSpeed || mind.properties.runSpeed);
}
const hasEndedWalk = ({ walker, wait }: Mind) => !walker.goal || wait <= 0;
const hasRounds = (mind: Mind) =>
  !mind.isTurret() && (mind.patrol.points.length > 0 || mind.properties.wanderRadius > 0);

export const states: Record<EnemyState, State> = {
  Idle: {
    enter(mind) {
      mind.wait = mind.properties.patrolWait;
    },
    step(mind, seconds) {
      if (watch(mind)) return;
      if (!hasRounds(mind)) mind.turnTo(mind.postYaw, seconds);
      else if (mind.wait <= 0) mind.enter('Patrol');
    },
  },

  Patrol: {
    step(mind, seconds) {
      if (watch(mind)) return;
      // Not on entering: events can force this state before the level is built.
      if (mind.stateTime <= seconds) {
        const goal = mind.patrol.getGoal(mind);
        if (goal) walkTo(mind, goal);
        if (mind.patrol.points.length > 0) mind.warnIfUnreachable('a point of its route');
      }
      mind.faceForward(seconds);
      if (!hasEndedWalk(mind)) return;
      mind.patrol.advance(mind.properties.patrolMode);
      mind.enter('Idle');
    },
  },

  Alert: {
    step(mind, seconds) {
      const { senses } = mind;
      mind.face(senses.lastSeen, seconds);
      if (senses.suspicion >= 1 && senses.seesTarget) mind.spot();
      else if (!senses.seesTarget && senses.suspicion <= 0 && mind.stateTime > 1) mind.enter('Return');
    },
  },

  Chase: {
    step(mind, seconds) {
      const { senses, attack, walker } = mind;
      const { target } = senses;
      if (!target || senses.unseenFor > mind.properties.memoryTime) {
        mind.enter(target ? 'Search' : 'Return');
        return;
      }
      if (senses.seesTarget && attack.getGap(mind, target) <= attack.getRange(mind)) {
        mind.enter('Attack');
        return;
      }
      if (mind.wait <= 0) {
        mind.wait = pathPause;
        mind.goTo(senses.lastSeen);
      }
      mind.warnIfUnreachable('its target');
      if (walker.goal && walker.getSpeed() > 10) mind.faceForward(seconds);
      else mind.face(senses.lastSeen, seconds);
    },
  },

  Attack: {
    step(mind, seconds) {
      const { senses, attack } = mind;
      const { target } = senses;
      const isInReach =
        target && senses.unseenFor < 0.4 && attack.getGap(mind, target) <= 1.15 * attack.getRange(mind);
      const isBlind = !senses.seesTarget && mind.properties.huntAtOnce;
      if (!target || ((!isInReach || isBlind) && !attack.isCommitted())) {
        mind.enter('Chase');
        return;
      }
      mind.face(senses.lastSeen, seconds);
      attack.step(mind, target, seconds);
    },
  },

  Search: {
    step(mind, seconds) {
      const { senses, walker } = mind;
      if (senses.seesTarget && senses.suspicion >= 0.5) {
        mind.spot();
        return;
      }
      if (mind.stateTime <= seconds) {
        walkTo(mind, senses.lastSeen);
        mind.searchesUntil = Number.POSITIVE_INFINITY;
      }
      if (senses.seesTarget || mind.isTurret()) mind.face(senses.lastSeen, seconds);
      else mind.faceForward(seconds);
      if (walker.goal && mind.wait > 0 && mind.time < mind.searchesUntil) return;

      // The time counts from its arrival.
      mind.searchesUntil = Math.min(mind.searchesUntil, mind.time + mind.properties.searchTime);
      walker.stop();
      mind.wait = Math.min(mind.wait, searchPause);
      if (mind.time >= mind.searchesUntil) mind.enter('Return');
      else if (mind.wait <= 0) walkTo(mind, getRandomPointAround(senses.lastSeen, searchRadius));
    },
  },

  Return: {
    step(mind, seconds) {
      if (watch(mind)) return;
      if (mind.stateTime <= seconds)
        walkTo(mind, (mind.patrol.points.length > 0 && mind.patrol.getGoal(mind)) || mind.post);
      mind.faceForward(seconds);
      if (hasEndedWalk(mind)) mind.enter('Idle');
    },
  },

  Hit: {
    step(mind, seconds) {
      if (mind.properties.turnToAttacker) mind.turnTo(getYaw(mind.hitDirection) + 180, 1.5 * seconds);
      if (mind.stateTime >= mind.properties.staggerTime) mind.enter('Chase');
    },
  },

  Dead: {
    enter(mind) {
      mind.walker.velocity = { x: 0, y: 0 };
      mind.senses.seesTarget = false;
      mind.senses.suspicion = 0;
      mind.play(mind.properties.deathSound);
      mind.figure.die(mind);
    },
    step() {},
  },
};
