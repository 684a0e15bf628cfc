/*
 * Declares the Enemy AI extension for the editor: the instructions for a whole scene, the behavior
 * of an enemy and the behavior of its parts. One extension object is made first, each declaration
 * then adds to it, and it is returned at the end. Properties and instructions come from tables in
 * other modules, while the scripts that each declaration needs are listed here.
 */
import { declareSections } from '@core/tables/declareSections';
import { declareBehavior, makeExtension } from '@core/tables/extensionTable';
import type { JsExtension } from '../JsExtension';
import { getNavigationFiles } from '../NavMeshPathfinding/editor/includeFiles';
import { weaponsToolsFiles } from '../Weapons/editor/includeFiles';
import { enemyInstructions } from './editor/enemyInstructions';
import { icon, sceneInstructions } from './editor/sceneInstructions';
import { enemyProperties, partProperties } from './internal/properties';

/**
 * All three declarations list this script, so each of them works without the others.
 */
const toolsFile = 'Extensions/EnemyAI/A_enemyaitools';

/**
 * The helpers receive translate along with the texts, so the strings here stay plain English.
 */
export const createExtension: JsExtension['createExtension'] = (translate, vn) => {
  // The tools script registers its scene callbacks under this same name, so change both together.
  const extension = makeExtension(vn, translate, {
    name: 'EnemyAI',
    fullName: 'Enemy AI',
    description:
      'Enemies for 3D games with no events: add the "Enemy" behavior to a 3D object (it comes with "Shootable" for its health) and place it. It patrols or wanders, sees the player (view cone, distance, walls block the view), hears shots, gets suspicious, chases on a navigation mesh built from the scene, attacks (melee, or shoots with a "Weapon" behavior), searches where it lost the player, goes back to its post, reacts to hits (stagger, push back, turns to the attacker, alerts its friends) and dies (collapses or breaks apart). Build enemies from several 3D boxes with the "Enemy part" behavior: legs walk, the head looks around, the weapon aims, the eyes show the state. Conditions for every state, actions to force a state, set a target or a patrol route, and expressions such as the state, the distance to the target and the last seen position.',
    shortDescription:
      'Patrol, chase, attack, search, hit reactions and death for 3D enemies, with navigation and animated box-built bodies.',
    author: 'Game Engine',
    license: 'MIT',
    category: 'Movement',
    dimension: '3D',
    groupIcon: icon,
  });
  // Scene instructions bring the tools alone, which keeps navigation and weapons out of a game
  // that only asks about enemies.
  declareSections(extension, vn, translate, sceneInstructions, { includeFiles: [toolsFile] });
  // An enemy finds its way on the navigation mesh and may shoot, so the scripts for both are
  // listed ahead of its own.
  declareBehavior(extension, vn, translate, {
    name: 'Enemy',
    fullName: 'Enemy',
    description:
      'Patrols, sees and hears the player, chases around walls, attacks, searches, reacts to hits and dies, with no events. Add a "Weapon" behavior to make it shoot.',
    icon,
    includeFiles: [
      ...getNavigationFiles(),
      ...weaponsToolsFiles,
      toolsFile,
      'Extensions/EnemyAI/enemybehavior',
    ],
    properties: enemyProperties,
    sections: enemyInstructions,
  });
  // Parts list neither navigation nor weapons, as those come with the enemy that they are placed
  // on.
  declareBehavior(extension, vn, translate, {
    name: 'EnemyPart',
    fullName: 'Enemy part',
    description:
      'Makes a 3D object a part of the enemy that it is placed on: legs walk, the head looks around, the weapon aims, the eyes show the state.',
    icon,
    includeFiles: [toolsFile, 'Extensions/EnemyAI/enemypartbehavior'],
    properties: partProperties,
  });

  return extension;
};

/**
 * There is nothing to check, so the list of results is empty.
 */
export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];
