import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { getGravatarUrl } from '@editor/account/collaborators/getGravatarUrl';
import { msg } from '@foundation/i18n';
import { styled } from '@mui/material/styles';
import { IconButton } from '@ui/buttons/IconButton';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { Undo2 } from 'lucide-react';
import type { ReactNode } from 'react';

const RestoreIcon = outlineIcon(Undo2);

const Line = styled('div')(({ theme }) => ({
  display: 'flex',
  alignItems: 'flex-end',
  gap: 4,
  // Long chats have hundreds of them.
  contentVisibility: 'auto',
  containIntrinsicSize: 'auto 60px',
  '&.user': { justifyContent: 'flex-end', paddingLeft: 32 },
  '& > .bubble': {
    minWidth: 0,
    padding: '5px 16px',
    borderRadius: 12,
    overflowWrap: 'anywhere',
    userSelect: 'text',
  },
  '&.user > .bubble': {
    backgroundColor: 'var(--theme-surface-alternate-canvas-light-background-color)',
    // In light themes the panel can have the same colour.
    boxShadow: 'inset 0 0 0 1px var(--theme-toolbar-separator-color)',
  },
  '&.assistant > .bubble': {
    flex: 1,
    background:
      theme.palette.mode === 'dark'
        ? 'linear-gradient(to right, #25252E 77%, #312442)'
        : 'linear-gradient(to right, #F5F5F7 77%, #EAE3FF)',
  },
  // A chat is no document.
  '& h1, & h2, & h3, & h4': { margin: '10px 0 4px', fontSize: 15 },
}));

interface ChatBubbleProps {
  author: 'user' | 'assistant';
  children: ReactNode;
  restoreProps?: { onRestore: () => void; disabled: boolean };
}

/** A message of the user on the right, or what the AI wrote and did. */
export const ChatBubble = ({ author, children, restoreProps }: ChatBubbleProps) => (
  <Line className={author}>
    {restoreProps && (
      <IconButton
        size="small"
        tooltip={msg('Restore project before this message')}
        disabled={restoreProps.disabled}
        onClick={restoreProps.onRestore}
      >
        <RestoreIcon style={{ fontSize: 14 }} />
      </IconButton>
    )}
    <div className="bubble">{children}</div>
    {author === 'user' && <UserAvatar />}
  </Line>
);

/** Whoever uses their own AI provider has no account, and needs no picture. */
function UserAvatar() {
  const email = useAuthenticatedUser(({ profile }) => profile?.email);
  return email === undefined ? null : (
    <img
      src={getGravatarUrl(email, { size: 40 })}
      alt=""
      width={20}
      height={20}
      style={{ borderRadius: 6 }}
    />
  );
}
