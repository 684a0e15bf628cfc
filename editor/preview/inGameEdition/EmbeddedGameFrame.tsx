import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { BlockingOverlay } from '@ui/dialogs/BlockingOverlay';
import { subscribeToOpenedDialogsCount } from '@ui/dialogs/openedDialogsCount';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { Text } from '@ui/text/Text';
import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { gameFrameSandbox, gameFrames } from '../gameFrames';
import { embeddedGameFrameDebuggerId } from '../PreviewDebuggerServer';
import { holeStore } from './EmbeddedGameFrameHole';
import { InGameEdition, type InGameEditionHost } from './InGameEdition';
import { ObjectsDropLayer } from './ObjectsDropLayer';
import { useInGameEditorSettings } from './useInGameEditorSettings';
import { sendViewCommand } from './visibleScreenArea';

/** The height of the tabs and the toolbar. */
const top = 78;

/**
 * The iframe in which scenes are edited in 3D. It lies below the editors, which show it through an
 * `EmbeddedGameFrameHole`. The host is read once. The children are notices at its bottom.
 */
export function EmbeddedGameFrame({ children, ...host }: InGameEditionHost & { children: ReactNode }) {
  const { server } = host;
  const edition = useLazyValue(() => new InGameEdition(host));
  const { url, status, isSwitching } = useStoreValue(edition.store, (state) => state);
  const hole = useStoreValue(holeStore, ({ rect }) => rect);
  const inGameEditorSettings = useInGameEditorSettings();
  const [hasDialogs, setHasDialogs] = useState(false);
  const iframe = useRef<HTMLIFrameElement>(null);

  useLayoutEffect(() => {
    edition.element = iframe.current;
    gameFrames.embeddedGameFrame = edition;
    const disconnect = edition.connect();
    return () => {
      disconnect();
      gameFrames.embeddedGameFrame = null;
    };
  }, [edition]);

  // Only a frame with a page cares: dialogs open often.
  useEffect(
    () =>
      url
        ? subscribeToOpenedDialogsCount(({ openedDialogsCount }) => setHasDialogs(openedDialogsCount > 0))
        : undefined,
    [url],
  );

  const sendSurroundings = useStableCallback(() => {
    edition.send({ command: 'setInGameEditorSettings', payload: { inGameEditorSettings } });
    edition.send({ command: 'setVisibleStatus', visible: !!hole && !hasDialogs });
    sendViewCommand(edition, 'setVisibleScreenArea');
  });
  useEffect(() => sendSurroundings(), [inGameEditorSettings, hole, hasDialogs]);
  useEffect(
    () =>
      server.registerCallbacks({
        onConnectionOpened: ({ id }) => id === embeddedGameFrameDebuggerId && sendSurroundings(),
      }),
    [server],
  );

  const takeFocus = () => {
    // Another frame may have a text field of its own.
    const isTyping = document.activeElement?.matches('input, textarea, [contenteditable="true"], iframe');
    if (!hasDialogs && !isTyping) iframe.current?.focus();
  };

  return (
    <div style={{ position: 'absolute', inset: `${top}px 0 0`, visibility: hole ? 'visible' : 'hidden' }}>
      <iframe
        ref={iframe}
        title={t('Game Preview')}
        sandbox={gameFrameSandbox}
        src={url || undefined}
        style={{
          display: 'block',
          width: '100%',
          height: '100%',
          border: 0,
          visibility: isSwitching ? 'hidden' : undefined,
        }}
        onPointerOver={takeFocus}
      />
      {hole && (
        <>
          {!isSwitching && <ObjectsDropLayer edition={edition} />}
          <div
            style={{
              position: 'absolute',
              top: hole.top - top,
              left: hole.left,
              width: hole.width,
              height: hole.height,
              pointerEvents: 'none',
            }}
          >
            {(status === 'loading' || (status === 'running' && isSwitching)) && (
              <LoadingPlaceholder style={{ position: 'absolute', inset: 0 }} />
            )}
            {status === 'failed' && (
              <BlockingOverlay>
                <ColumnStack alignItems="center">
                  <Text>{t('The game preview did not start.')}</Text>
                  <RaisedButton primary label={t('Reload')} onClick={() => edition.reload()} />
                </ColumnStack>
              </BlockingOverlay>
            )}
            <div
              style={{
                position: 'absolute',
                // Above the editor's guide.
                bottom: 60,
                left: '50%',
                transform: 'translateX(-50%)',
                pointerEvents: 'auto',
              }}
            >
              {children}
            </div>
          </div>
        </>
      )}
    </div>
  );
}
