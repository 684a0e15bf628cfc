import { declareSections } from '@core/tables/declareSections';
import { declareBehavior, makeExtension } from '@core/tables/extensionTable';
import type { JsExtension } from '../JsExtension';
import { bodyInstructions, collisionConditions } from './editor/bodyInstructions';
import { makeBodyImplementation, makeWorldImplementation } from './editor/implementations';
import { jointInstructions } from './editor/jointInstructions';
import { icon } from './editor/rows';

const inFolder = (...names: string[]) => names.map((name) => `Extensions/Physics2Behavior/${name}`);

export const createExtension: JsExtension['createExtension'] = (translate, vn) => {
  const extension = makeExtension(vn, translate, {
    name: 'Physics2',
    fullName: '2D physics engine',
    description: [
      'Simulates gravity, forces, collisions and joints. Floors and walls should usually be "Static", and movable objects "Dynamic" (the default). "Kinematic" objects are moved only by their velocity, and push others without being pushed.',
      'One meter is 100 pixels by default (the world scale), so a box of 100 by 100 pixels weighs 1 kilogram, and 9.8 newtons hold it in the air. Application points and the anchors of joints are positions in the scene.',
    ].join('\n\n'),
    shortDescription:
      '2D rigid-body physics behavior: gravity, forces, collisions, joints. Static/dynamic/kinematic bodies.',
    author: 'Game Engine',
    license: 'MIT',
    category: 'Movement',
    dimension: '2D',
    helpPath: '/behaviors/physics2',
    tags: 'physics, gravity, obstacle, collision, joint',
    groupIcon: icon,
  });
  const behavior = declareBehavior(extension, vn, translate, {
    name: 'Physics2Behavior',
    fullName: '2D physics engine',
    defaultName: 'Physics2',
    description:
      'Make an object fall, bounce and collide realistically with others that have this behavior. Choose the "Static" type for floors and walls.',
    icon,
    includeFiles: inFolder('box2d', 'physics2runtimebehavior'),
    implementation: makeBodyImplementation(vn, translate),
    sharedImplementation: makeWorldImplementation(vn),
    sections: bodyInstructions,
  }).markAsIrrelevantForChildObjects();
  declareSections(behavior, vn, translate, jointInstructions);
  declareSections(extension, vn, translate, collisionConditions, {
    includeFiles: inFolder('physics2tools', 'physics2runtimebehavior'),
  });
  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = (vn, extension) => {
  const metadata = extension.getBehaviorMetadata('Physics2::Physics2Behavior');
  const { ProjectHelper } = vn;
  return [
    ProjectHelper.sanityCheckBehaviorProperty(metadata.get(), 'density', '123'),
    ...['456', '9.8'].map((value) =>
      ProjectHelper.sanityCheckBehaviorsSharedDataProperty(
        metadata.getSharedDataInstance(),
        'gravityY',
        value,
      ),
    ),
  ];
};
