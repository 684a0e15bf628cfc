/*
 * Draws a round button that switches between play and pause, in colours from the sound player part
 * of the theme.
 */
import { t } from '@foundation/i18n';
import Fab from '@mui/material/Fab';
import { useContext } from 'react';
import { PauseIcon, PlayIcon } from '../icons/icons';
import { UiThemeContext } from '../themes/UiThemeContext';

interface PlayButtonProps {
  primary?: boolean;
  /**
   * The caller owns this state: a click only calls `onClick`, and the icon changes when the new
   * value comes in.
   */
  isPlaying: boolean;
  onClick: () => void;
}

export function PlayButton({ primary, isPlaying, onClick }: PlayButtonProps) {
  const { playButton } = useContext(UiThemeContext).soundPlayer;
  // Both variants have to define the same colours, including those for hovering.
  const { color, backgroundColor, borderColor, hover } = primary ? playButton.primary : playButton.secondary;
  return (
    <Fab
      size="small"
      aria-label={isPlaying ? t('Pause') : t('Play')}
      onClick={onClick}
      sx={{
        flexShrink: 0,
        boxShadow: 'none',
        color,
        backgroundColor,
        outline: `2px solid ${borderColor}`,
        // Without a seam between the two.
        outlineOffset: '-1px',
        '&:hover': { backgroundColor: hover.backgroundColor, outlineColor: hover.borderColor },
      }}
    >
      {isPlaying ? <PauseIcon fontSize="small" /> : <PlayIcon fontSize="small" />}
    </Fab>
  );
}
