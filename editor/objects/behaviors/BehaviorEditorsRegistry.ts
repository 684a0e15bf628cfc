import type { ComponentType } from 'react';
import { AnchorBehaviorEditor } from './anchor/AnchorBehaviorEditor';
import type { BehaviorEditorProps } from './BehaviorEditorProps';
import { DefaultBehaviorEditor } from './DefaultBehaviorEditor';

const editors = new Map<string, ComponentType<BehaviorEditorProps>>([
  ['AnchorBehavior::AnchorBehavior', AnchorBehaviorEditor],
]);

export const BehaviorEditorsRegistry = {
  getEditor: (behaviorType: string): ComponentType<BehaviorEditorProps> =>
    editors.get(behaviorType) ?? DefaultBehaviorEditor,
};
