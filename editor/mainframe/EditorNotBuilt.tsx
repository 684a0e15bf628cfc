import { i18n, type MessageDescriptor } from '@foundation/i18n';
import { CenteredEmptyMessage } from '@ui/EmptyMessage';

/** Stands in a tab whose editor isn't there yet, and says so in one sentence. */
export const EditorNotBuilt = ({ message }: { message: MessageDescriptor }) => (
  <CenteredEmptyMessage>{i18n._(message)}</CenteredEmptyMessage>
);
