import { msg } from '@foundation/i18n';
import { IconButton } from '@ui/buttons/IconButton';
import { triggerNpmScripts } from '../settingsFile/npmScripts';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';

const faceStyle = { width: 24, height: 24, fontSize: 16, lineHeight: '24px', overflow: 'hidden' };

/** The buttons that the project's settings file adds. */
export function ScriptButtons() {
  const { frame } = useMainFrame();
  const buttons = useMainFrameState(({ projectSettings }) => projectSettings?.toolbarButtons);
  return buttons?.map((button) => (
    <IconButton
      key={JSON.stringify(button)}
      size="small"
      color="default"
      tooltip={msg('{name}', { name: button.name })}
      onClick={() => triggerNpmScripts(frame, [button])}
    >
      <span style={faceStyle}>{button.icon}</span>
    </IconButton>
  ));
}
