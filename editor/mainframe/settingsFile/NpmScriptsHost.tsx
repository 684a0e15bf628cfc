/*
 * Connects the npm scripts of a project to the interface for as long as it is mounted. A run
 * waiting in the store as `pendingNpmScripts` brings up the dialog; agreeing goes to
 * `confirmNpmScripts`, and dismissing sets the field back to null, which removes the dialog.
 */
import { loadLater } from '@foundation/loadLater';
import { Suspense, useEffect } from 'react';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';
import { confirmNpmScripts, followScriptHooks } from './npmScripts';

/**
 * Imported separately, as few sessions need it. While it loads, the `Suspense` below shows
 * nothing.
 */
const NpmScriptConfirmDialog = loadLater(
  async () => (await import('./NpmScriptConfirmDialog')).NpmScriptConfirmDialog,
);

/** Fires the project's script hooks, and asks for consent before any script runs. */
export function NpmScriptsHost() {
  const { frame } = useMainFrame();
  const run = useMainFrameState(({ pendingNpmScripts }) => pendingNpmScripts);
  // Tied to the frame, so a render caused by a new question doesn't start the hooks again.
  useEffect(() => followScriptHooks(frame), [frame]);
  return (
    run && (
      <Suspense>
        <NpmScriptConfirmDialog
          run={run}
          onConfirm={(dontShowAgain) => confirmNpmScripts(frame, dontShowAgain)}
          onDismiss={() => frame.store.update({ pendingNpmScripts: null })}
        />
      </Suspense>
    )
  );
}
