/*
 * Shows which outside agents are connected: a chip with their names, inside a button that opens
 * the setup dialog. Both the agents and that action come from the context, so the component holds
 * no state of its own and renders nothing while no agent is connected.
 */
import { t } from '@foundation/i18n';
import ButtonBase from '@mui/material/ButtonBase';
import Tooltip from '@mui/material/Tooltip';
import { StatusChip, StatusChipDot } from '@ui/chips/StatusChip';
import { useContext } from 'react';
import { LiveMcpServerContext, listAgentNames } from './LiveMcpServerContext';

export function ConnectedAgentsIndicator() {
  const { connectedAgents, openSetupDialog } = useContext(LiveMcpServerContext);
  if (connectedAgents.length === 0) return null;
  // Agents with the same display name count once: two sessions of `cursor` give just "Cursor".
  const names = listAgentNames(connectedAgents);
  return (
    <Tooltip
      describeChild
      title={t('{names} can edit the project opened in this window. Click to manage the connection.', {
        names,
      })}
    >
      <ButtonBase
        className="title-bar-non-draggable-part"
        // A client chooses its own name, of any length.
        style={{
          flexShrink: 0,
          maxWidth: 240,
          justifyContent: 'flex-start',
          overflow: 'hidden',
          borderRadius: 999,
        }}
        onClick={openSetupDialog}
      >
        <StatusChip size="small" tone="success" icon={<StatusChipDot />} label={names} />
      </ButtonBase>
    </Tooltip>
  );
}
