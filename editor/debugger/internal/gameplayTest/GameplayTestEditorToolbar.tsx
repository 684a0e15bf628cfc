/*
 * Draws the toolbar of the gameplay test editor: a button that either runs or stops the test, and
 * a toggle for the properties panel. It holds no state of its own. The parent passes the flags in
 * and gets the clicks back through callbacks, so the buttons change only when new props arrive.
 */
import { msg, t } from '@foundation/i18n';
import { RaisedButtonWithSplitMenu } from '@ui/buttons/buttonsWithSplitMenu';
import { IconButton } from '@ui/buttons/IconButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { PropertiesIcon, StopIcon } from '@ui/icons/icons';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { ToolbarGroup } from '@ui/layout/Toolbar';
import { FlaskConical } from 'lucide-react';

export const GameplayTestIcon = outlineIcon(FlaskConical);

interface GameplayTestEditorToolbarProps {
  isRunning: boolean;
  /**
   * Looked at only while no test runs; the stop button doesn't depend on it.
   */
  canRun: boolean;
  /**
   * A speedFactor of null means as quickly as possible, 1 is normal speed and 4 is four times
   * that.
   */
  onRunTest(options: { speedFactor: number | null }): void;
  onStopTest(): void;
  isPropertiesShown: boolean;
  onToggleProperties(): void;
}

export function GameplayTestEditorToolbar(props: GameplayTestEditorToolbarProps) {
  // Returns a handler instead of calling onRunTest at once, so runAt(4) can be given to a menu
  // entry and sends a speedFactor of 4 when clicked.
  const runAt = (speedFactor: number | null) => () => props.onRunTest({ speedFactor });
  return (
    <>
      <ToolbarGroup>
        {props.isRunning ? (
          <RaisedButton
            primary
            icon={<StopIcon fontSize="small" />}
            label={t('Stop the test')}
            onClick={props.onStopTest}
          />
        ) : (
          <RaisedButtonWithSplitMenu
            icon={<GameplayTestIcon fontSize="small" />}
            label={t('Run the test')}
            disabled={!props.canRun}
            onClick={runAt(null)}
            buildMenuTemplate={() => [
              { label: t('Run as quickly as possible'), click: runAt(null) },
              { label: t('Run at 4x speed'), click: runAt(4) },
              { label: t('Run at normal speed'), click: runAt(1) },
            ]}
          />
        )}
      </ToolbarGroup>
      <ToolbarGroup lastChild>
        <IconButton
          size="small"
          selected={props.isPropertiesShown}
          tooltip={props.isPropertiesShown ? msg('Close Properties Panel') : msg('Open Properties Panel')}
          onClick={props.onToggleProperties}
        >
          <PropertiesIcon fontSize="small" />
        </IconButton>
      </ToolbarGroup>
    </>
  );
}
