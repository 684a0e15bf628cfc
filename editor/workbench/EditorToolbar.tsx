import { keepFocusInEditor } from '@ui/keyboard/keepFocusInEditor';
import { createContext, type ReactNode, useContext } from 'react';
import { createPortal } from 'react-dom';

/** The place for the editor's tools in the toolbar of its pane. Null while another tab is shown. */
export const EditorToolbarSlotContext = createContext<HTMLElement | null>(null);

/**
 * Shows the editor's tools in the toolbar of its pane: `<EditorToolbar><ToolbarGroup lastChild>…`. Events of the tools
 * bubble to the components around it, so it goes beside elements that handle keys.
 */
export function EditorToolbar({ children }: { children: ReactNode }) {
  const slot = useContext(EditorToolbarSlotContext);
  if (!slot) return null;
  return createPortal(
    // The toolbar itself doesn't receive the events of a portal.
    <div role="none" style={{ display: 'contents' }} onMouseDown={keepFocusInEditor}>
      {children}
    </div>,
    slot,
  );
}
