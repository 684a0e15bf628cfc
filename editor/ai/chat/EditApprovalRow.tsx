import type { Project } from '@core/library';
import { t } from '@foundation/i18n';
import { Card } from '@ui/layout/Card';
import { Text } from '@ui/text/Text';
import { useAiChats, useAiChatsState } from '../AiChats';
import { ChatActionButton } from '../messages/ChatActionButton';
import { getPendingEditApproval, resolveEditApproval } from '../operations/editApprovals';
import { setAutoEditEnabled } from '../operations/processFunctionCalls';

interface EditApprovalRowProps {
  project: Project | null;
  aiRequestId: string;
}

/** Asks whether the calls that wait may change the project. */
export function EditApprovalRow({ project, aiRequestId }: EditApprovalRowProps) {
  const chats = useAiChats();
  const approval = useAiChatsState((state) => getPendingEditApproval(state, aiRequestId));
  if (!approval) return null;
  return (
    // The AI waits for the answer, also while the user reads further up.
    <div key={approval.callIds.join()} style={{ position: 'sticky', bottom: 0, zIndex: 1 }}>
      <Card>
        <div role="alert">
          <Text noMargin size="body-small" color="secondary">
            {t('The AI wants to edit your project')}
          </Text>
          <Text style={{ fontWeight: 600, overflowWrap: 'anywhere' }}>{approval.label}</Text>
        </div>
        <div style={{ display: 'flex', flexWrap: 'wrap', gap: 8 }}>
          <ChatActionButton
            emphasis="primary"
            label={t('Apply')}
            onClick={() => resolveEditApproval(chats, true)}
          />
          <ChatActionButton
            label={t('Always apply')}
            tooltip={t(
              'Apply this change and turn on auto edit, so the next changes are applied without asking.',
            )}
            onClick={() => {
              if (project) setAutoEditEnabled(chats, project, true);
              resolveEditApproval(chats, true);
            }}
          />
          <ChatActionButton
            emphasis="quiet"
            label={t("Don't apply")}
            onClick={() => resolveEditApproval(chats, false)}
          />
        </div>
      </Card>
    </div>
  );
}
