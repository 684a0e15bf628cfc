import { keyframes, styled } from '@mui/material/styles';
import { AskAiIcon } from './AskAiIcon';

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
    // For the first seconds, so that it is noticed.
    '&:not(.turning)::before': { animation: `${turn} 3s linear 3` },
  },
});

/** The sign of the assistant. Its ring turns while the AI works. */
export const AiAvatar = ({ size, rotating }: { size: number; rotating: boolean }) => (
  <Ring className={rotating ? 'turning' : undefined} style={{ width: size, height: size }}>
    <span className="plate" />
    <AskAiIcon style={{ fontSize: size * 0.62 }} />
  </Ring>
);
