import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Text } from '@ui/text/Text';
import { useAiChats, useAiChatsState } from '../AiChats';
import { resolveEditApproval } from '../requests/editApprovals';

/** Asks whether the calls that wait may change the project. */
export function EditApprovalRow({ aiRequestId }: { aiRequestId: string }) {
  const chats = useAiChats();
  const approval = useAiChatsState((state) => state.pendingEditApproval);
  const parentId = useAiChatsState(
    (state) => state.aiRequests.get(approval?.aiRequestId ?? '')?.parentAiRequestId,
  );
  if (!approval || (approval.aiRequestId !== aiRequestId && parentId !== aiRequestId)) return null;
  return (
    <div style={{ display: 'flex', alignItems: 'center', gap: 8, padding: 8 }}>
      <Text noMargin style={{ flex: 1 }}>
        {approval.label}
      </Text>
      <FlatButton label={t("Don't apply")} onClick={() => resolveEditApproval(chats, false)} />
      <RaisedButton primary label={t('Apply')} onClick={() => resolveEditApproval(chats, true)} />
    </div>
  );
}
