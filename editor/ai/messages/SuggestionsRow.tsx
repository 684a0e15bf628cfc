/*
 * Offers the suggestions attached to a request as buttons, and stores the message of the clicked
 * one as the draft of that request.
 */
import type { AiRequest } from '@editor/services/generation';
import { FlatButton } from '@ui/buttons/FlatButton';
import { useAiChats } from '../AiChats';
import { setDraft } from '../requests/aiRequestStorage';

/** What the user could ask for next. A click fills the input. */
export function SuggestionsRow({ aiRequest }: { aiRequest: AiRequest }) {
  const chats = useAiChats();
  // Suggestions count just on the last output, so they disappear once another output follows it.
  const last = aiRequest.output.at(-1);
  const suggestions = last && 'suggestions' in last ? last.suggestions?.suggestions : null;
  return suggestions?.map(({ title, suggestedMessage }) => (
    <FlatButton key={title} label={title} onClick={() => setDraft(chats, aiRequest.id, suggestedMessage)} />
  ));
}
