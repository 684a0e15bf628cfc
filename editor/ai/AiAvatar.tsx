import { keyframes, styled } from '@mui/material/styles';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { Frown } from 'lucide-react';
import { AskAiIcon } from './AskAiIcon';

const SadIcon = outlineIcon(Frown);

const turn = keyframes({ to: { rotate: '1turn' } });

const Ring = styled('span')({
  position: 'relative',
  display: 'grid',
  placeItems: 'center',
  overflow: 'hidden',
  borderRadius: '30%',
  '&::before': {
    content: '""',
    position: 'absolute',
    // It covers the corners while it turns.
    inset: '-21%',
    background: 'conic-gradient(#8f6bff, #3bf7f4, #ff7ad9, #8f6bff)',
  },
  '& > *': { position: 'relative' },
  '& > .plate': {
    position: 'absolute',
    inset: 1.5,
    borderRadius: '27%',
    backgroundColor: 'var(--theme-surface-toolbar-background-color)',
  },
  '@media (prefers-reduced-motion: no-preference)': {
    '&.turning::before': { animation: `${turn} 3s linear infinite` },
    '&.briefly::before': { animation: `${turn} 3s linear 3` },
  },
});

interface AiAvatarProps {
  size: number;
  /** Whether its ring turns. "briefly" is for the first seconds, so that the avatar is noticed. */
  rotating?: boolean | 'briefly';
  /** Something keeps the AI from working. */
  sad?: boolean;
}

/** The sign of the assistant. */
export function AiAvatar({ size, rotating = false, sad = false }: AiAvatarProps) {
  const Icon = sad ? SadIcon : AskAiIcon;
  return (
    <Ring
      className={rotating === 'briefly' ? rotating : rotating ? 'turning' : undefined}
      style={{ width: size, height: size }}
    >
      <span className="plate" />
      <Icon style={{ fontSize: size * 0.62 }} />
    </Ring>
  );
}
