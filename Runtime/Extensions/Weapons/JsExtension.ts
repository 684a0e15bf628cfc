import { declareSections } from '@core/tables/declareSections';
import { declareBehavior, makeExtension } from '@core/tables/extensionTable';
import type { JsExtension } from '../JsExtension';
import { shootableInstructions, weaponInstructions } from './editor/behaviorInstructions';
import { hitInstructions, icon } from './editor/hitInstructions';
import { weaponsToolsFiles } from './editor/includeFiles';
import { shootableProperties } from './internal/shootableProperties';
import { weaponProperties } from './internal/weaponProperties';

export const createExtension: JsExtension['createExtension'] = (translate, vn) => {
  const extension = makeExtension(vn, translate, {
    name: 'Weapons',
    fullName: 'Weapons',
    description:
      'Weapons for 3D shooters in a few clicks. Add a "Weapon" behavior per weapon to the player, with the first-person controller (left click shoots, right click aims, R reloads, 1-9 or the mouse wheel switch weapons): hitscan or projectiles, fire rate, spread, recoil, ammo and reload, a weapon made of 3D objects drawn in front of the camera and never through walls, muzzle flash, tracers, impacts, bullet holes, hit marker and sounds. Add "Shootable" to targets and enemies: health, flash, knockback, fall over and respawn, with no events needed.',
    shortDescription:
      'Hitscan and projectile weapons, recoil, ammo, viewmodel, impacts, hit marker, and shootable targets.',
    author: 'Game Engine',
    license: 'MIT',
    category: 'Game mechanic',
    dimension: '3D',
    groupIcon: 'res/conditions/3d_box.svg',
  });
  declareSections(extension, vn, translate, hitInstructions, { includeFiles: weaponsToolsFiles });
  declareBehavior(extension, vn, translate, {
    name: 'Weapon',
    fullName: 'Weapon',
    description:
      'A gun or a launcher for a first-person player, an enemy or a turret. Add it once per weapon.',
    icon,
    includeFiles: [...weaponsToolsFiles, 'Extensions/Weapons/weaponbehavior'],
    properties: weaponProperties,
    sections: weaponInstructions,
  });
  declareBehavior(extension, vn, translate, {
    name: 'Shootable',
    fullName: 'Shootable',
    description:
      'Gives a 3D object health. It flashes and is knocked back when weapons or explosions hit it, falls over at 0 health and comes back.',
    icon,
    includeFiles: [...weaponsToolsFiles, 'Extensions/Weapons/shootablebehavior'],
    properties: shootableProperties,
    sections: shootableInstructions,
  });

  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];
