import { useStableCallback } from '@foundation/hooks/useStableCallback';
import Paper from '@mui/material/Paper';
import Popper from '@mui/material/Popper';
import { isCancelKey, isSubmitKey, isValidateKey } from '@ui/keyboard/keys';
import { PortalContainerContext } from '@ui/window/PortalContainerContext';
import { isDialogOpen } from '@ui/window/pageElements';
import { useWindowSize } from '@ui/window/useWindowSize';
import { type KeyboardEvent, type ReactNode, useContext, useEffect, useRef } from 'react';

interface InlinePopoverProps {
  anchorEl: HTMLElement;
  onApply(): void;
  onRequestClose(): void;
  children: ReactNode;
}

const tabbable =
  ':is(input, textarea, select, button, [tabindex]):not(:disabled, [tabindex="-1"], [aria-hidden])';

/** Holds one field under a part of a sentence. Enter and a press elsewhere apply; Tab stays inside. */
export function InlinePopover({ anchorEl, onApply, onRequestClose, children }: InlinePopoverProps) {
  const container = useContext(PortalContainerContext);
  const { isMobile } = useWindowSize();
  /** Set through React, so that the lists and dialogs that the field opens in portals count as inside. */
  const pressInside = useRef<Event>(null);

  const onPress = useStableCallback((press: Event) => {
    // Other dialogs, such as those of the frame, keep the page from being pressed until they close.
    if (press !== pressInside.current && !isDialogOpen(anchorEl.ownerDocument)) onApply();
  });
  useEffect(() => {
    anchorEl.ownerDocument.addEventListener('pointerdown', onPress);
    return () => anchorEl.ownerDocument.removeEventListener('pointerdown', onPress);
  }, [anchorEl]);

  const onKeyDown = (press: KeyboardEvent<HTMLElement>) => {
    if (!press.currentTarget.contains(press.target as Node)) return;
    if (isCancelKey(press)) return onRequestClose();
    if (isSubmitKey(press) || (isValidateKey(press) && !(press.target as Element).closest('button'))) {
      press.preventDefault();
      return onApply();
    }
    if (press.key !== 'Tab' || press.defaultPrevented) return;
    const stops = [...press.currentTarget.querySelectorAll<HTMLElement>(tabbable)];
    if (press.shiftKey) stops.reverse();
    if (press.target !== stops.at(-1)) return;
    press.preventDefault();
    stops[0]?.focus();
  };

  return (
    <Popper open anchorEl={anchorEl} container={container} placement="bottom-start" style={{ zIndex: 5 }}>
      <Paper
        id="inline-popover"
        elevation={8}
        tabIndex={-1}
        style={{
          boxSizing: 'border-box',
          marginTop: 2,
          padding: 8,
          minWidth: isMobile ? undefined : 320,
          maxWidth: isMobile ? 320 : 600,
          maxHeight: 400,
          overflow: 'hidden auto',
          outline: 0,
          // A shadow alone doesn't set it off from a dark sheet.
          border: '1px solid var(--theme-text-disabled-color)',
        }}
        onPointerDownCapture={({ nativeEvent }) => {
          pressInside.current = nativeEvent;
        }}
        onKeyDown={onKeyDown}
      >
        {children}
      </Paper>
    </Popper>
  );
}
