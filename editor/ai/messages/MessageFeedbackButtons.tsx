/*
 * Shows a row with a question, a copy button and two thumbs, where the parts appear depending on
 * which props are given. It stores nothing: a click reports the choice through onFeedback, and the
 * choice comes back as currentFeedback to colour the matching thumb.
 */
import { copyTextToSystemClipboard } from '@foundation/Clipboard';
import { msg, t } from '@foundation/i18n';
import { IconButton } from '@ui/buttons/IconButton';
import { CopyIcon } from '@ui/icons/icons';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { Text } from '@ui/text/Text';
import { ThumbsDown, ThumbsUp } from 'lucide-react';

/**
 * Both icons are created once, outside of the component: a component type made during rendering
 * would be new each time, and React would mount it again.
 */
const LikeIcon = outlineIcon(ThumbsUp);
const DislikeIcon = outlineIcon(ThumbsDown);

interface MessageFeedbackButtonsProps {
  /**
   * This affects the colours alone. The buttons stay enabled, so a click on the thumb that is
   * already coloured reports the same value again.
   */
  currentFeedback: 'like' | 'dislike' | undefined;
  /** Null where nobody would receive it. */
  onFeedback: ((feedback: 'like' | 'dislike') => void) | null;
  /**
   * When it is missing or empty, there is no copy button.
   */
  textToCopy?: string;
}

/** Below the last answer. */
export function MessageFeedbackButtons({
  currentFeedback,
  onFeedback,
  textToCopy,
}: MessageFeedbackButtonsProps) {
  // The text element is rendered even when it has no question to show, because its flex of 1 takes
  // up the free space and keeps the buttons at the right edge. A failed copy is logged to the
  // console, and the user isn't told.
  return (
    <div style={{ display: 'flex', alignItems: 'center', marginTop: 4 }}>
      <Text noMargin size="body-small" color="secondary" style={{ flex: 1 }}>
        {onFeedback && t('Did it work?')}
      </Text>
      {textToCopy && (
        <IconButton
          size="small"
          tooltip={msg('Copy')}
          onClick={() =>
            copyTextToSystemClipboard(textToCopy).catch((error) =>
              console.error('Unable to copy the answer:', error),
            )
          }
        >
          <CopyIcon style={{ fontSize: 16 }} />
        </IconButton>
      )}
      {onFeedback && (
        <>
          <IconButton size="small" tooltip={msg('This was helpful')} onClick={() => onFeedback('like')}>
            <LikeIcon
              style={{
                fontSize: 16,
                color: currentFeedback === 'like' ? 'var(--theme-message-valid-color)' : undefined,
              }}
            />
          </IconButton>
          <IconButton
            size="small"
            tooltip={msg('This needs improvement')}
            onClick={() => onFeedback('dislike')}
          >
            <DislikeIcon
              style={{
                fontSize: 16,
                color: currentFeedback === 'dislike' ? 'var(--theme-message-warning-color)' : undefined,
              }}
            />
          </IconButton>
        </>
      )}
    </div>
  );
}
