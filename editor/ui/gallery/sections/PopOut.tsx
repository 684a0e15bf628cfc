/*
 * Opens a second browser window and renders a good part of the gallery into it through a portal.
 * The content stays in this window's React tree, so state and events work across the two, while
 * the providers around it are given the other window's document and size. Closing that window
 * clears the state, which removes the portal.
 */
import { useEffect, useState } from 'react';
import { createPortal } from 'react-dom';
import { FlatButton } from '../../buttons/FlatButton';
import { DragAndDropProvider } from '../../dragAndDrop/DragAndDropProvider';
import { UiThemeProvider } from '../../themes/UiThemeProvider';
import { PortalContainerContext } from '../../window/PortalContainerContext';
import { FixedWindowSizeProvider } from '../../window/WindowSizeProviders';
import { Example } from '../Example';
import { Dialogs } from './Dialogs';
import { Fields } from './Fields';
import { Lists } from './Lists';
import { TwoTrees } from './Trees';

/** Renders widgets into another window, as the main frame does with its tabs. */
export function PopOut() {
  // Null until a window is open. `window.open` also returns null when the browser blocks it, and
  // then nothing is rendered.
  const [popOut, setPopOut] = useState<Window | null>(null);
  useEffect(() => {
    if (!popOut) return;
    // The window can be closed without React knowing. Dropping it from the state unmounts the
    // content.
    const close = () => setPopOut(null);
    popOut.addEventListener('pagehide', close);
    return () => popOut.removeEventListener('pagehide', close);
  }, [popOut]);
  return (
    <Example title="Everything in another window">
      <FlatButton
        label="Open"
        onClick={() => setPopOut(window.open('', 'gallery-pop-out', 'popup,width=900,height=800'))}
      />
      {popOut && createPortal(<PopOutContent popOut={popOut} />, popOut.document.body)}
    </Example>
  );
}

/**
 * The theme is read from the query of the opening window, as the pop-out is opened with an empty
 * URL. `get` returns null for a missing parameter, which becomes undefined, as if no theme were
 * passed.
 */
const PopOutContent = ({ popOut }: { popOut: Window }) => (
  <PortalContainerContext value={popOut.document.body}>
    <FixedWindowSizeProvider innerWidth={popOut.innerWidth} innerHeight={popOut.innerHeight}>
      <UiThemeProvider
        forcedThemeName={new URLSearchParams(window.location.search).get('theme') ?? undefined}
      >
        <DragAndDropProvider window={popOut}>
          <main className="popped-out-frame" style={{ padding: 16 }}>
            <TwoTrees />
            <Dialogs />
            <Lists />
            <Fields />
          </main>
        </DragAndDropProvider>
      </UiThemeProvider>
    </FixedWindowSizeProvider>
  </PortalContainerContext>
);
