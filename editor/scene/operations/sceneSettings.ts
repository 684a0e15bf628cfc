import type { SceneEditor } from '../model/SceneEditor';

/** A variant has no scene: its properties are its area. */
export function openSceneProperties(editor: SceneEditor): void {
  const { layout } = editor.target;
  if (layout) editor.workbench.navigation.onOpenSceneProperties(layout, editor.onOpenMoreSettings);
  else editor.openDialog('variantArea', {});
}

export function openSceneVariables({ target, workbench }: SceneEditor): void {
  if (target.layout) workbench.navigation.onOpenSceneVariables(target.layout);
}
