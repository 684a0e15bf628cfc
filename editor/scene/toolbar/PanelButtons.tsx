import { ActionButton } from '@editor/commands/ActionButton';
import { sceneEditorPanelIds, sceneEditorPanels } from '../display/panels';
import { useSceneEditor, useSceneEditorState } from '../model/useSceneEditor';

export function PanelButtons({ size }: { size: 'small' | 'medium' }) {
  const editor = useSceneEditor();
  const shownPanels = useSceneEditorState((state) => state.shownPanels);
  return sceneEditorPanelIds.map((id) => {
    const { command, buttonId, openTooltip, closeTooltip } = sceneEditorPanels[id];
    const isShown = shownPanels.includes(id);
    return (
      <ActionButton
        key={id}
        id={buttonId}
        action={command}
        size={size}
        selected={isShown}
        tooltip={isShown ? closeTooltip : openTooltip}
        onClick={() => command.handler?.(editor)}
      />
    );
  });
}
