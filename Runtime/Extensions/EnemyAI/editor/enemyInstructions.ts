import { choice, oneObject, text } from '@core/tables/parameters';
import type { Section } from '@core/tables/sections';
import { forcibleStates } from '../internal/properties';
import { icon } from './sceneInstructions';

export const enemyInstructions: Section[] = [
  {
    group: 'State',
    icon,
    conditions: {
      IsIdle: {
        name: 'Is standing idle',
        help: 'Checks if the enemy is in the state "Idle".',
        sentence: '{object} is standing idle',
        call: 'isIdle',
      },
      IsPatrol: {
        name: 'Is patrolling',
        help: 'Checks if the enemy is in the state "Patrol".',
        sentence: '{object} is patrolling',
        call: 'isPatrol',
      },
      IsAlert: {
        name: 'Is suspicious',
        help: 'Checks if the enemy is in the state "Alert".',
        sentence: '{object} is suspicious',
        call: 'isAlert',
      },
      IsChase: {
        name: 'Is chasing',
        help: 'Checks if the enemy is in the state "Chase".',
        sentence: '{object} is chasing',
        call: 'isChase',
      },
      IsAttack: {
        name: 'Is attacking',
        help: 'Checks if the enemy is in the state "Attack".',
        sentence: '{object} is attacking',
        call: 'isAttack',
      },
      IsSearch: {
        name: 'Is searching',
        help: 'Checks if the enemy is in the state "Search".',
        sentence: '{object} is searching',
        call: 'isSearch',
      },
      IsReturn: {
        name: 'Is returning to its post',
        help: 'Checks if the enemy is in the state "Return".',
        sentence: '{object} is returning to its post',
        call: 'isReturn',
      },
      IsHit: {
        name: 'Is staggered',
        help: 'Checks if the enemy is in the state "Hit".',
        sentence: '{object} is staggered',
        call: 'isHit',
      },
      IsDead: {
        name: 'Is dead',
        help: 'Checks if the enemy is in the state "Dead".',
        sentence: '{object} is dead',
        call: 'isDead',
      },
    },
  },
  {
    group: 'Target',
    icon,
    conditions: {
      CanSeeTarget: {
        name: 'Sees its target',
        help: 'Checks if the target is in its view, with no wall between them.',
        sentence: '{object} sees its target',
        call: 'canSeeTarget',
      },
      HasJustSpotted: {
        name: 'Has just spotted its target',
        help: 'Checks if the enemy has started to hunt in this frame.',
        sentence: '{object} has just spotted its target',
        call: 'hasJustSpotted',
      },
    },
  },
  {
    group: 'State',
    icon,
    conditions: {
      HasJustBeenHitInWeakSpot: {
        name: 'Has just been hit in the weak spot',
        help: 'Checks if the enemy was hit in its weak spot in this frame.',
        sentence: '{object} has just been hit in the weak spot',
        call: 'hasJustBeenHitInWeakSpot',
      },
    },
    actions: {
      ForceState: {
        name: 'Force a state',
        help: 'Puts a living enemy in a state. It goes on from there by itself.',
        sentence: 'Put {object} in the state {state}',
        parameters: { state: { ...choice('State', forcibleStates, '"Chase"'), isOptional: false } },
        call: 'forceState',
      },
    },
  },
  {
    group: 'Target',
    icon,
    values: {
      DistanceToTarget: {
        name: 'Distance to the target',
        subject: 'the distance to the target (0 without a target)',
        get: 'getDistanceToTarget',
      },
    },
    actions: {
      SetTarget: {
        name: 'Set the target',
        help: 'Makes the enemy hunt this instance, for as long as it exists.',
        sentence: 'Make {target} the target of {object}',
        parameters: { target: oneObject('Target') },
        call: 'setTarget',
      },
    },
    numbers: {
      LastSeenX: {
        name: 'Last seen X position',
        help: 'Where the enemy has last seen or heard its target (X).',
        call: 'getLastSeenX',
      },
      LastSeenY: {
        name: 'Last seen Y position',
        help: 'Where the enemy has last seen or heard its target (Y).',
        call: 'getLastSeenY',
      },
      LastSeenZ: {
        name: 'Last seen Z position',
        help: 'Where the enemy has last seen or heard its target (Z).',
        call: 'getLastSeenZ',
      },
    },
  },
  {
    group: 'State',
    icon,
    actions: {
      SetPatrolRoute: {
        name: 'Set the patrol route',
        help: 'Changes the points that the enemy walks along. Empty: it wanders around its post.',
        sentence: 'Make {object} patrol along {patrolPoints}',
        parameters: { patrolPoints: text('Patrol points (object names or groups, separated by commas)') },
        call: 'setPatrolRoute',
      },
    },
    texts: {
      State: {
        name: 'State',
        help: 'State of the enemy: Idle, Patrol, Alert, Chase, Attack, Search, Return, Hit or Dead.',
        call: 'getState',
      },
    },
  },
];
