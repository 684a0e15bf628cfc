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
      // Nothing in the editor shows that a script has started: a double click must not start two.
      onClick={({ detail }) => {
        if (detail < 2) triggerNpmScripts(frame, [button]);
      }}
    >
      <span style={faceStyle}>{button.icon}</span>
    </IconButton>
  ));
}
