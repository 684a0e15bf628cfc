/*
 * Keeps the frame's preview reports in step with the debugger server while the component is
 * mounted. A new connection is asked for its status, and the answer comes back through the message
 * callback, which updates the store and may also set whether the 3D renderer failed. Another store
 * or server subscribes anew.
 */
import type { PreviewDebuggerServer } from '@editor/preview/PreviewDebuggerServer';
import { setRendererCreationFailed } from '@editor/preview/webGLRendererStatus';
import { SafeExtractor } from '@foundation/SafeExtractor';
import { useEffect } from 'react';
import type { Frame } from '../state/Frame';
import { followMessage, forgetPreview, type PreviewReports } from '../state/previewReports';

/** Subscribes to messages from running games. */
export function usePreviewReports({ store }: Frame, server: PreviewDebuggerServer | null): void {
  useEffect(() => {
    const update = (change: (reports: PreviewReports) => PreviewReports) =>
      store.update(({ previewReports }) => ({ previewReports: change(previewReports) }));
    const stopListening = server?.registerCallbacks({
      onConnectionOpened: ({ id }) => server.sendMessage(id, { command: 'getStatus' }),
      onConnectionClosed: ({ id }) => update((reports) => forgetPreview(reports, id)),
      onHandleParsedMessage: ({ id, parsedMessage }) => {
        update((reports) => followMessage(reports, id, parsedMessage));
        // A status without `is3DRenderingAvailable` reads as null and must not count as a failure.
        const read = (name: string) => SafeExtractor.extractBooleanProperty(parsedMessage.payload, name);
        if (
          parsedMessage.command === 'status' &&
          read('isInGameEdition') &&
          read('is3DRenderingAvailable') !== null
        )
          setRendererCreationFailed(!read('is3DRenderingAvailable'));
      },
    });
    // The statuses are emptied since no closing would be noticed after unsubscribing.
    return () => {
      stopListening?.();
      update((reports) => ({ ...reports, statuses: {} }));
    };
  }, [store, server]);
}
