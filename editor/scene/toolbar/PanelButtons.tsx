import { IconButton } from '@ui/buttons/IconButton';
import { sceneEditorPanelIds, sceneEditorPanels } from '../display/panels';
import { useSceneEditor, useSceneEditorState } from '../model/useSceneEditor';

export function PanelButtons({ size }: { size: 'small' | 'medium' }) {
  const editor = useSceneEditor();
  const shownPanels = useSceneEditorState((state) => state.shownPanels);
  return sceneEditorPanelIds.map((id) => {
    const { Icon, buttonId, openTooltip, closeTooltip } = sceneEditorPanels[id];
    const isShown = shownPanels.includes(id);
    return (
      <IconButton
        key={id}
        id={buttonId}
        size={size}
        color="default"
        selected={isShown}
        tooltip={isShown ? closeTooltip : openTooltip}
        onClick={() => editor.toggleEditorView(id)}
      >
        <Icon fontSize={size} />
      </IconButton>
    );
  });
}
