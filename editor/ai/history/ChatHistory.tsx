import { i18n, t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { ScrollView } from '@ui/layout/ScrollView';
import { useEffect } from 'react';
import { useAiChats, useAiChatsState } from '../AiChats';
import { getAiRequestTitle } from '../model/aiRequest';
import {
  fetchAiRequestSummaries,
  onLoadMoreAiRequestSummaries,
  selectAiRequest,
} from '../requests/aiRequestStorage';

/** The chats so far, the latest first. */
export function ChatHistory({ onChosen }: { onChosen: () => void }) {
  const chats = useAiChats();
  const summaries = useAiChatsState((state) => state.aiRequestSummaries);
  const hasMore = useAiChatsState((state) => !!state.nextPage);
  useEffect(() => void fetchAiRequestSummaries(chats), [chats]);
  return (
    <ScrollView>
      {[...summaries.values()]
        .sort((a, b) => b.updatedAt.localeCompare(a.updatedAt))
        .map((summary) => (
          <FlatButton
            key={summary.id}
            label={getAiRequestTitle(summary) || i18n.date(summary.createdAt)}
            onClick={() => {
              selectAiRequest(chats, summary.id);
              onChosen();
            }}
          />
        ))}
      {hasMore && (
        <FlatButton label={t('Load more')} onClick={() => void onLoadMoreAiRequestSummaries(chats)} />
      )}
    </ScrollView>
  );
}
