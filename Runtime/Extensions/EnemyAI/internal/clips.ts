import type { RuntimeObject } from '@runtime/engine';
import { isModel } from '../../internal/objectKinds';
import { type ClipRole, type EnemyProperties, soughtClips } from './properties';

/** Returns the name of a clip in the 3D file. The object's own animations come first, then the clips of its file. */
export function findClip(object: RuntimeObject, properties: EnemyProperties, role: ClipRole): string | null {
  if (!isModel(object)) return null;
  const candidates = [
    ...(object.content.animations ?? []).map(({ name = '', source = '' }) => ({ name, source })),
    ...object.getModel().animations.map(({ name }) => ({ name, source: name })),
  ];
  const given = properties[role].trim();
  // Files often have names like "Armature|Walk" or "Zombie_Walk_01": the shortest one is the plainest.
  for (const sought of (given ? [given] : soughtClips[role]).map((name) => name.toLowerCase())) {
    const [found] = candidates
      .filter(({ name }) => name.toLowerCase().includes(sought))
      .sort((a, b) => a.name.length - b.name.length);
    if (found) return found.source;
  }
  return null;
}
