import type { DebuggerId, PreviewDebuggerServer } from '@editor/preview/PreviewDebuggerServer';
import { EditorToolbar } from '@editor/workbench/EditorToolbar';
import { msg, t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { BlockingOverlay } from '@ui/dialogs/BlockingOverlay';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import type { EditorPanesMosaicHandle } from '@ui/mosaic/EditorPanesMosaic';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { Text } from '@ui/text/Text';
import { useEffect, useMemo, useRef, useState } from 'react';
import { DebuggerContent } from './DebuggerContent';
import { DebuggerSession, type DebuggerState, getSelectedGame } from './DebuggerSession';
import { DebuggerToolbar } from './DebuggerToolbar';
import { paneStyle } from './styles';

interface DebuggerSelectorProps extends Pick<DebuggerState, 'selectedId' | 'games'> {
  onChooseDebugger(id: DebuggerId): void;
}

function DebuggerSelector({ selectedId, games, onChooseDebugger }: DebuggerSelectorProps) {
  const listed = Object.entries(games).filter(([, { status }]) => status && !status.isInGameEdition);
  return (
    <SelectField
      id="debugger-selector"
      fullWidth
      value={listed.length > 0 ? selectedId : ''}
      disabled={listed.length === 0}
      onChange={(_event, _index, id) => onChooseDebugger(id)}
    >
      {listed.length > 0 ? (
        listed.map(([id, { status }]) => (
          <SelectOption
            key={id}
            value={id}
            label={msg('Game preview "{id}" ({0})', { id, 0: status?.isPaused ? t('Paused') : t('Playing') })}
          />
        ))
      ) : (
        <SelectOption
          value=""
          label={msg(
            'No preview running. Run a preview and you will be able to inspect it with the debugger',
          )}
        />
      )}
    </SelectField>
  );
}

export function Debugger({ previewDebuggerServer }: { previewDebuggerServer: PreviewDebuggerServer }) {
  const session = useMemo(() => new DebuggerSession(previewDebuggerServer), [previewDebuggerServer]);
  useEffect(() => session.connect(), [session]);
  const state = useStoreValue(session.store, (state) => state);
  const game = getSelectedGame(state);
  const mosaic = useRef<EditorPanesMosaicHandle>(null);

  const [shownPanes, setShownPanes] = useState<string[]>([]);

  return (
    <div
      id="debugger"
      style={{
        ...paneStyle,
        position: 'relative',
        backgroundColor: 'var(--theme-surface-window-background-color)',
      }}
    >
      <EditorToolbar>
        <DebuggerToolbar
          hasGame={!!game}
          isPaused={!!game?.status?.isPaused}
          onPlay={() => session.send('play')}
          onPause={() => session.send('pause')}
          shownPanes={game ? shownPanes : []}
          onTogglePane={(name) => mosaic.current?.toggleEditor(name, 'bottom')}
        />
      </EditorToolbar>
      <div style={{ padding: '0 8px' }}>
        <DebuggerSelector
          selectedId={state.selectedId}
          games={state.games}
          onChooseDebugger={(selectedId) => session.store.update({ selectedId })}
        />
      </div>
      {game ? (
        <div style={{ display: 'flex', flex: 1, minHeight: 0 }}>
          <DebuggerContent
            ref={mosaic}
            session={session}
            game={game}
            logsManager={session.getLogsManager(state.selectedId)}
            onOpenedEditorsChanged={() => setShownPanes(mosaic.current?.getOpenedEditorNames() ?? [])}
          />
        </div>
      ) : (
        <CenteredEmptyMessage>
          {t('Run a preview and you will be able to inspect it with the debugger.')}
        </CenteredEmptyMessage>
      )}
      {state.serverState === 'stopped' && state.serverError && (
        <BlockingOverlay>
          <Text>
            {t(
              'Unable to start the debugger server! Make sure that you are authorized to run servers on this computer.',
            )}
          </Text>
        </BlockingOverlay>
      )}
      {state.serverState === 'starting' && (
        <BlockingOverlay>
          <LoadingPlaceholder />
          <Text>{t('Debugger is starting...')}</Text>
        </BlockingOverlay>
      )}
    </div>
  );
}
