/*
 * Maps a type of behavior to the React component that edits it, with the generic properties editor
 * as the fallback. The physics editors are imported on demand, so whoever renders them needs a
 * Suspense boundary.
 */
import { loadLater } from '@foundation/loadLater';
import type { ComponentType } from 'react';
import { AnchorBehaviorEditor } from './anchor/AnchorBehaviorEditor';
import type { BehaviorEditorProps } from './BehaviorEditorProps';
import { DefaultBehaviorEditor } from './DefaultBehaviorEditor';

/**
 * Declared once because two types share it: the character and the car get the same component, and
 * the same loading.
 */
const Mover3DBehaviorEditor = loadLater(
  async () => (await import('./physics/Mover3DBehaviorEditor')).Mover3DBehaviorEditor,
);
const editors = new Map<string, ComponentType<BehaviorEditorProps>>([
  ['AnchorBehavior::AnchorBehavior', AnchorBehaviorEditor],
  [
    'Physics2::Physics2Behavior',
    loadLater(async () => (await import('./physics/Physics2BehaviorEditor')).Physics2BehaviorEditor),
  ],
  [
    'Physics3D::Physics3DBehavior',
    loadLater(async () => (await import('./physics/Physics3DBehaviorEditor')).Physics3DBehaviorEditor),
  ],
  ['Physics3D::PhysicsCharacter3D', Mover3DBehaviorEditor],
  ['Physics3D::PhysicsCar3D', Mover3DBehaviorEditor],
]);

/**
 * An unlisted type isn't an error: it gets the default editor.
 */
export const BehaviorEditorsRegistry = {
  getEditor: (behaviorType: string): ComponentType<BehaviorEditorProps> =>
    editors.get(behaviorType) ?? DefaultBehaviorEditor,
};
