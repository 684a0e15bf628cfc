/*
 * Opens the asset swapping dialog on the scene editor's current target, passing on the options it
 * was opened with.
 */
import { AssetSwappingDialog } from '@editor/stores/swapping/AssetSwappingDialog';
import { useSceneEditor } from '../model/useSceneEditor';
import type { SceneDialogProps } from './SceneEditorDialogsHost';

export const SceneAssetSwappingDialog = (props: SceneDialogProps<'assetSwapping'>) => (
  <AssetSwappingDialog place={useSceneEditor().target} {...props} />
);
