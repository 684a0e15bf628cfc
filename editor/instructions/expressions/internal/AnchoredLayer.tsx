import { useTheme } from '@mui/material/styles';
import { PortalContainerContext } from '@ui/window/PortalContainerContext';
import { type ReactNode, useContext, useEffect, useRef } from 'react';
import { createPortal } from 'react-dom';

const gap = 6;

/**
 * Floats its content under an element, or above it when there is no room. The kit's popper would force a layout on
 * every render, which makes a keystroke miss its frame; this one only measures right before a paint.
 */
export function AnchoredLayer({ anchorEl, children }: { anchorEl: HTMLElement; children: ReactNode }) {
  const container = useContext(PortalContainerContext) ?? anchorEl.ownerDocument.body;
  const zIndex = useTheme().zIndex.tooltip + 100;
  const layer = useRef<HTMLDivElement>(null);

  useEffect(() => {
    const view = anchorEl.ownerDocument.defaultView;
    const element = layer.current;
    if (!view || !element) return;
    // On every frame, because the anchor moves with scrolling, with wrapping text and with the popover around it.
    let frame = view.requestAnimationFrame(function follow() {
      const anchor = anchorEl.getBoundingClientRect();
      const { offsetWidth, offsetHeight } = element;
      const above = anchor.top - gap - offsetHeight;
      const top =
        anchor.bottom + gap + offsetHeight > view.innerHeight && above > 0 ? above : anchor.bottom + gap;
      const left = Math.max(0, Math.min(anchor.left, view.innerWidth - gap - offsetWidth));
      element.style.translate = `${Math.round(left)}px ${Math.round(top)}px`;
      frame = view.requestAnimationFrame(follow);
    });
    return () => view.cancelAnimationFrame(frame);
  }, [anchorEl]);

  return createPortal(
    // Off screen until it is measured.
    <div ref={layer} style={{ position: 'fixed', left: 0, top: 0, translate: '0 -100%', zIndex }}>
      {children}
    </div>,
    container,
  );
}
