import { expression, oneObject } from '@core/tables/parameters';
import type { Section } from '@core/tables/sections';
import { icon } from './hitInstructions';

export const weaponInstructions: Section[] = [
  {
    group: 'Controls',
    icon,
    actions: {
      Fire: {
        name: 'Pull the trigger',
        help: 'Holds the trigger for a frame. The weapon shoots if it is in hand, loaded and ready.',
        sentence: 'Pull the trigger of {behavior} of {object}',
        call: 'fire',
      },
      Reload: {
        name: 'Reload',
        help: 'Starts to reload, if the magazine is not full and there is ammo in reserve.',
        sentence: 'Reload {behavior} of {object}',
        call: 'reload',
      },
      SimulateAim: {
        name: 'Aim down the sight',
        help: 'Aims for a frame, like holding the right mouse button.',
        sentence: 'Aim down the sight of {behavior} of {object}',
        call: 'simulateAim',
      },
      Equip: {
        name: 'Take in hand',
        help: 'Switches to this weapon.',
        sentence: '{object} takes {behavior} in hand',
        call: 'equip',
      },
    },
  },
  {
    group: 'Aiming',
    icon,
    actions: {
      AimAtPosition: {
        name: 'Aim at a position',
        help: 'For weapons whose shots start from the object: they go toward this position from now on.',
        sentence: 'Aim {behavior} of {object} at {x};{y};{z}',
        parameters: { x: expression('X'), y: expression('Y'), z: expression('Z') },
        call: 'aimAtPosition',
      },
      AimAtObject: {
        name: 'Aim at an object',
        help: 'For weapons whose shots start from the object: they go toward where this object is now.',
        sentence: 'Aim {behavior} of {object} at {target}',
        parameters: { target: oneObject('Target') },
        call: 'aimAtObject',
      },
      AimForward: {
        name: 'Aim forward',
        help: 'Shots go where the object looks again.',
        sentence: 'Aim {behavior} of {object} forward',
        call: 'aimForward',
      },
    },
  },
  {
    group: 'State',
    icon,
    conditions: {
      HasJustFired: {
        name: 'Has just fired',
        help: 'Checks if the weapon has shot in this frame.',
        sentence: '{behavior} of {object} has just fired',
        call: 'hasJustFired',
      },
      IsReloading: {
        name: 'Is reloading',
        help: 'Checks if the weapon is being reloaded.',
        sentence: '{behavior} of {object} is reloading',
        call: 'isReloading',
      },
      IsAiming: {
        name: 'Is aiming',
        help: 'Checks if the weapon is aimed down its sight.',
        sentence: '{behavior} of {object} is aiming',
        call: 'isAiming',
      },
      IsEquipped: {
        name: 'Is in hand',
        help: 'Checks if this is the weapon in hand.',
        sentence: '{object} has {behavior} in hand',
        call: 'isEquipped',
      },
    },
  },
  {
    group: 'Ammo',
    icon,
    values: {
      Ammo: {
        name: 'Ammo in the magazine',
        subject: 'the ammo in the magazine',
        get: 'getAmmo',
        set: 'setAmmo',
      },
      Reserve: { name: 'Reserve ammo', subject: 'the reserve ammo', get: 'getReserve', set: 'setReserve' },
    },
  },
  {
    group: 'Settings',
    icon,
    values: {
      Damage: { name: 'Damage per hit', subject: 'the damage per hit', get: 'getDamage', set: 'setDamage' },
      FireRate: {
        name: 'Fire rate',
        subject: 'the fire rate (shots per second)',
        get: 'getFireRate',
        set: 'setFireRate',
      },
    },
  },
  {
    group: 'State',
    icon,
    values: {
      Spread: { name: 'Current spread', subject: 'the current spread (degrees)', get: 'getSpread' },
    },
    texts: {
      WeaponName: { name: 'Weapon name', help: 'Name of the weapon.', call: 'getWeaponName' },
    },
  },
  {
    group: 'Ammo',
    icon,
    values: {
      ReloadProgress: {
        name: 'Reload progress',
        subject: 'the reload progress (0 to 1)',
        get: 'getReloadProgress',
      },
    },
  },
];

export const shootableInstructions: Section[] = [
  {
    group: 'Health',
    icon,
    values: {
      Health: { name: 'Health', subject: 'the health', get: 'getHealth', set: 'setHealth' },
      MaxHealth: {
        name: 'Maximum health',
        subject: 'the maximum health',
        get: 'getMaxHealth',
        set: 'setMaxHealth',
      },
    },
    conditions: {
      IsDead: {
        name: 'Has no health left',
        help: 'Checks if the health is 0.',
        sentence: '{object} has no health left',
        call: 'isDead',
      },
    },
    actions: {
      Revive: {
        name: 'Bring back',
        help: 'Gives the object its full health back, and puts it back on its feet.',
        sentence: 'Bring {object} back with full health',
        call: 'revive',
      },
    },
  },
];
