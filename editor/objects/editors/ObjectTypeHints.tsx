/*
 * Looks up the notices for a type of object and renders one message for each, in the order of the
 * table. A type without an entry renders nothing.
 */
import { i18n, type MessageDescriptor, msg } from '@foundation/i18n';
import { type NoticeKind, NoticeMessage } from '@ui/status/NoticeMessage';

/**
 * The table holds message descriptors rather than translated text, so the translation happens at
 * render. The `undefined` in the type makes readers handle types without hints.
 */
const hintsByType: Record<string, { kind: NoticeKind; message: MessageDescriptor }[] | undefined> = {
  'Video::VideoObject': [
    {
      kind: 'info',
      message: msg(
        'Browsers may refuse to play a video with sound until the player has clicked or touched the game.',
      ),
    },
  ],
  'TextInput::TextInputObject': [
    { kind: 'info', message: msg('A text input is always shown above the other objects of the game.') },
  ],
};

/** What users should know about a type of object before they set it up. */
export const ObjectTypeHints = ({ objectType }: { objectType: string }) =>
  hintsByType[objectType]?.map(({ kind, message }) => (
    <NoticeMessage key={message.id} kind={kind}>
      {i18n._(message)}
    </NoticeMessage>
  ));
