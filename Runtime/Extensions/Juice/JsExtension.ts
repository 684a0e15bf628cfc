import { declareSections } from '@core/tables/declareSections';
import { declareBehavior, makeExtension } from '@core/tables/extensionTable';
import type { JsExtension } from '../JsExtension';
import { behaviors } from './editor/behaviors';
import { freeInstructions } from './editor/freeInstructions';

const toolsFile = 'Extensions/Juice/juicetools';

export const createExtension: JsExtension['createExtension'] = (translate, vn) => {
  const extension = makeExtension(vn, translate, {
    name: 'Juice',
    fullName: 'Juice (game feel)',
    description:
      'Makes hits, jumps and dashes feel good in a few clicks: screen shake, hit stop (a short freeze), flash on hit, squash & stretch, trails (afterimages), damage and score numbers, and a smooth camera with look-ahead, dead zone, level bounds and camera zones. Effects are visual only: hitboxes and collisions never change.',
    shortDescription:
      'Screen shake, hit stop, flash, squash & stretch, trails, damage numbers, smooth camera.',
    author: 'Game Engine',
    license: 'MIT',
    category: 'Visual effect',
    dimension: '2D',
    groupIcon: 'res/actions/camera24.png',
  });
  declareSections(extension, vn, translate, freeInstructions, { includeFiles: [toolsFile] });
  for (const behavior of behaviors)
    declareBehavior(extension, vn, translate, {
      ...behavior,
      includeFiles: [toolsFile, 'Extensions/Juice/juicebehaviors'],
    });
  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];
