import { declareSections } from '@core/tables/declareSections';
import { declareBehavior, makeExtension } from '@core/tables/extensionTable';
import type { JsExtension } from '../JsExtension';
import { makeBodyImplementation } from './editor/bodyImplementation';
import { bodyInstructions, icon, pickingConditions } from './editor/bodyInstructions';
import { carBehavior } from './editor/carBehavior';
import { characterBehavior } from './editor/characterBehavior';
import { handlingBehavior } from './editor/handlingBehavior';
import { getIncludeFiles } from './editor/includeFiles';
import { worldProperties } from './internal/bodyProperties';

export const createExtension: JsExtension['createExtension'] = (translate, vn) => {
  const extension = makeExtension(vn, translate, {
    name: 'Physics3D',
    fullName: '3D physics engine',
    description: [
      'Simulates gravity, forces and collisions. Floors and walls should usually be "Static", and movable objects "Dynamic" (the default).',
      '"Kinematic" objects, typically players or controlled characters, are moved only by their linear and angular velocity. They push other objects without being moved by them.',
      'Forces and impulses in all conditions, actions and expressions are in newtons (N): typical forces are 10-200 N. One meter is 100 pixels by default (the world scale). Masses are in kilograms (kg).',
    ].join('\n\n'),
    shortDescription:
      '3D rigid-body physics behavior: gravity, forces, collisions, joints. Static/dynamic/kinematic bodies. Mass, damping.',
    author: 'Game Engine',
    license: 'MIT',
    category: 'Movement',
    dimension: '3D',
    helpPath: '/behaviors/physics3d',
    tags: 'physics, gravity, obstacle, collision',
    groupIcon: icon,
  });
  declareBehavior(extension, vn, translate, {
    name: 'Physics3DBehavior',
    fullName: '3D physics engine',
    defaultName: 'Physics3D',
    description:
      'Make a 3D object fall, bounce and collide realistically. Choose the "Static" type for floors and walls.',
    icon,
    includeFiles: getIncludeFiles(),
    implementation: makeBodyImplementation(vn, translate),
    sharedProperties: worldProperties,
    sections: bodyInstructions,
  }).markAsIrrelevantForChildObjects();
  for (const behavior of [characterBehavior, carBehavior, handlingBehavior])
    declareBehavior(extension, vn, translate, behavior);
  declareSections(extension, vn, translate, pickingConditions, {
    includeFiles: ['Extensions/Physics3DBehavior/Physics3DTools'],
  });
  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = (vn, extension) => {
  const metadata = extension.getBehaviorMetadata('Physics3D::Physics3DBehavior');
  const { ProjectHelper } = vn;
  return [
    ProjectHelper.sanityCheckBehaviorProperty(metadata.get(), 'density', '123'),
    ...['456', '0'].map((value) =>
      ProjectHelper.sanityCheckBehaviorsSharedDataProperty(
        metadata.getSharedDataInstance(),
        'gravityY',
        value,
      ),
    ),
  ];
};
