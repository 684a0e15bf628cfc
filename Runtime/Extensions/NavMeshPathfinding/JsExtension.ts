import { declareSections } from '@core/tables/declareSections';
import { declareBehavior, makeExtension } from '@core/tables/extensionTable';
import { yesNo } from '@core/tables/parameters';
import type { JsExtension } from '../JsExtension';
import { characterInstructions, icon } from './editor/characterInstructions';
import { getNavigationFiles } from './editor/includeFiles';
import { characterProperties, meshProperties, obstacleProperties } from './internal/properties';

const obstacleFile = 'NavMeshObstacleRuntimeBehavior';

export const createExtension: JsExtension['createExtension'] = (translate, vn) => {
  const extension = makeExtension(vn, translate, {
    name: 'NavMeshPathfinding',
    fullName: 'Navmesh pathfinding',
    description:
      'Pathfinding allows to compute an efficient path for objects, including crowds, following walkable floors and avoiding obstacles on the way.',
    shortDescription: 'Navmesh based pathfinding: compute path avoiding obstacles and handle crowds.',
    author: '',
    license: 'Open source (MIT License)',
    category: 'Movement',
    dimension: '2D/3D',
    helpPath: '/behaviors/nav-mesh-pathfinding',
    tags: 'pathfinding, obstacle, collision',
    groupIcon: icon,
  });
  declareBehavior(extension, vn, translate, {
    name: 'NavMeshCharacterBehavior',
    fullName: 'Pathfinding character (navmesh based)',
    defaultName: 'NavMeshCharacter',
    description:
      'Move objects to a target by following walkable floors and avoiding obstacles. Uses a flexible 2D/3D "navmesh"-based pathfinding.',
    icon,
    includeFiles: getNavigationFiles(obstacleFile, 'NavMeshCharacterRuntimeBehavior'),
    properties: characterProperties,
    sharedProperties: meshProperties,
    sections: characterInstructions,
  }).markAsIrrelevantForChildObjects();
  declareBehavior(extension, vn, translate, {
    name: 'NavMeshObstacleBehavior',
    fullName: 'Floor/obstacle for pathfinding (navmesh based)',
    defaultName: 'NavMeshObstacle',
    description: 'Flag objects as being walkable floors and/or obstacles for navmesh pathfinding.',
    icon: 'JsPlatform/Extensions/nav-mesh-obstacle.svg',
    includeFiles: getNavigationFiles(obstacleFile),
    properties: obstacleProperties,
    sharedProperties: [],
  }).markAsIrrelevantForChildObjects();
  declareSections(
    extension,
    vn,
    translate,
    [
      {
        icon: 'res/actions/planicon24.png',
        smallIcon: 'res/actions/planicon.png',
        actions: {
          EnableDebugDraw: {
            name: 'Draw pathfinding walkable area',
            help: 'This activates the display of the walkable area (in blue).',
            sentence: 'Enable debugging view of navmesh pathfinding: {enableDebugDraw}',
            parameters: { enableDebugDraw: { ...yesNo('Enable debug draw', 'yes'), isOptional: false } },
            call: 'vnrt.NavMeshObstaclesManager.enableDebugDraw',
          },
        },
      },
    ],
    { includeFiles: getNavigationFiles(obstacleFile, 'NavMeshDebugRenderer') },
  );
  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];
