import { i18n, type MessageDescriptor, t } from '@foundation/i18n';
import MuiDialog from '@mui/material/Dialog';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { FlatButton } from '../buttons/FlatButton';
import { Spacer } from '../layout/Spacer';
import { CircularProgress } from '../status/CircularProgress';
import { Text } from '../text/Text';

interface LoaderModalProps {
  /** From 0 to 100; absent for a spinner. */
  progress?: number | null;
  message?: MessageDescriptor;
  showImmediately?: boolean;
  /** Short operations don't show the modal. */
  showAfterDelay?: boolean;
  /** For what may take long, and can still be given up. */
  onCancel?: () => void;
}

const delay = 150;

/** The desktop program embeds pages beside the body. The user may be typing in one while a project opens. */
const isEmbeddedPageFocused = (): boolean => !document.body.contains(document.activeElement);

export function LoaderModal({ showImmediately, showAfterDelay, onCancel, ...content }: LoaderModalProps) {
  const [isDelayOver, setIsDelayOver] = useState(false);
  useEffect(() => {
    if (!showAfterDelay) return;
    const timer = setTimeout(() => setIsDelayOver(true), delay);
    return () => {
      clearTimeout(timer);
      setIsDelayOver(false);
    };
  }, [showAfterDelay]);

  const isShown = Boolean(showImmediately || (showAfterDelay && isDelayOver));
  // It can still be seen while it fades out.
  const [lastContent, setLastContent] = useState(content);
  const { progress, message } = lastContent;
  if (isShown && (content.progress !== progress || content.message !== message)) setLastContent(content);

  const root = useRef<HTMLDivElement>(null);
  // The dialog's own way to restore the focus would also take it from a dialog that was opened over this one.
  const focusBefore = useRef<Element>(null);
  useLayoutEffect(() => {
    if (isShown) focusBefore.current = document.activeElement;
  }, [isShown]);
  useEffect(() => {
    if (!isShown) return;
    return () => {
      const { activeElement, body } = document;
      if (activeElement === body || root.current?.contains(activeElement))
        (focusBefore.current as HTMLElement | null)?.focus();
    };
  }, [isShown]);

  const isSpinning = progress === null || progress === undefined;
  return (
    <MuiDialog
      ref={root}
      open={isShown}
      onClose={(_event, reason) => reason === 'escapeKeyDown' && onCancel?.()}
      disableAutoFocus={isEmbeddedPageFocused()}
      disableRestoreFocus
      transitionDuration={{ enter: 0, exit: 150 }}
      // When it opens and closes at once, there is no transition to end, and the page would stay hidden from screen readers.
      closeAfterTransition={false}
      slotProps={{ paper: { 'aria-label': message ? i18n._(message) : t('Loading') } }}
    >
      <div
        style={{
          display: 'flex',
          flexDirection: 'column',
          alignItems: 'center',
          padding: 10,
          overflow: 'hidden',
          boxSizing: 'border-box',
          width: message ? 250 : undefined,
        }}
      >
        {isSpinning ? (
          <CircularProgress size={50} disableShrink />
        ) : (
          <CircularProgress size={50} variant="determinate" value={progress} />
        )}
        {message && (
          <>
            <Spacer />
            <Text align="center" noMargin>
              {i18n._(message)}
            </Text>
          </>
        )}
        {onCancel && isShown && <FlatButton label={t('Cancel')} onClick={onCancel} />}
      </div>
    </MuiDialog>
  );
}
