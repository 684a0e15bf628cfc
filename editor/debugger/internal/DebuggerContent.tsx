import { msg, t } from '@foundation/i18n';
import { HelpButton } from '@ui/buttons/HelpButton';
import { IconButton } from '@ui/buttons/IconButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { ScrollView } from '@ui/layout/ScrollView';
import {
  type EditorMosaicNode,
  EditorPanesMosaic,
  type EditorPanesMosaicHandle,
} from '@ui/mosaic/EditorPanesMosaic';
import { useSavedMosaicLayout } from '@ui/mosaic/useSavedMosaicLayout';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { Braces } from 'lucide-react';
import { type Ref, useDeferredValue, useMemo, useState } from 'react';
import { ConsoleLogs } from './console/ConsoleLogs';
import type { LogsManager } from './console/LogsManager';
import type { DebuggedGame, DebuggerSession } from './DebuggerSession';
import { getAtPath, type Path } from './inspectors/dump';
import { InspectorsList } from './inspectors/InspectorsList';
import {
  findInspector,
  getInspectorDescriptions,
  type InspectorDescription,
} from './inspectors/inspectorDescriptions';
import { RawDataInspector } from './inspectors/inspectors';
import { Profiler } from './profiler/Profiler';
import { bottomBarStyle, paneStyle } from './styles';

const RawIcon = outlineIcon(Braces);
const layoutName = 'debugger';
const defaultDebuggerLayout: EditorMosaicNode = {
  direction: 'column',
  splitPercentage: 65,
  first: { direction: 'row', splitPercentage: 25, first: 'inspectors', second: 'selected-inspector' },
  second: { direction: 'row', splitPercentage: 25, first: 'profiler', second: 'console' },
};

interface SelectedInspectorProps {
  session: DebuggerSession;
  gameData: unknown;
  inspector: InspectorDescription | undefined;
}

function SelectedInspector({ session, gameData, inspector }: SelectedInspectorProps) {
  const [isRaw, setRaw] = useState(false);

  function renderContent() {
    if (!inspector)
      return (
        <CenteredEmptyMessage>
          {gameData
            ? t('Choose an element to inspect in the list')
            : t('Pause the game (from the toolbar) or hit refresh (on the left) to inspect the game')}
        </CenteredEmptyMessage>
      );
    const Inspector = isRaw ? RawDataInspector : inspector.Inspector;
    if (!Inspector)
      return (
        <CenteredEmptyMessage>
          {t('No inspector, choose another element in the list or toggle the raw data view.')}
        </CenteredEmptyMessage>
      );
    const toFullPath = (path: Path) => [...inspector.path, ...path];
    return (
      <ScrollView key={inspector.id} id="selected-inspector">
        <div style={{ padding: '0 12px 12px' }}>
          <Inspector
            data={getAtPath(gameData, inspector.path)}
            onCall={(path, args) => session.call(toFullPath(path), args)}
            onEdit={(path, value) => session.set(toFullPath(path), value)}
          />
        </div>
      </ScrollView>
    );
  }

  return (
    <div style={paneStyle}>
      {renderContent()}
      <div style={{ ...bottomBarStyle, justifyContent: 'space-between' }}>
        <div>
          <HelpButton helpPagePath="/interface/debugger" />
        </div>
        <IconButton
          size="small"
          role="checkbox"
          aria-checked={isRaw}
          selected={isRaw}
          tooltip={msg('Raw data view')}
          onClick={() => setRaw(!isRaw)}
        >
          <RawIcon fontSize="small" />
        </IconButton>
      </div>
    </div>
  );
}

interface DebuggerContentProps {
  session: DebuggerSession;
  game: DebuggedGame;
  logsManager: LogsManager;
  onOpenedEditorsChanged(): void;
  ref: Ref<EditorPanesMosaicHandle>;
}

/** The panes for the selected game. What is inspected stays the same when another game is selected. */
export function DebuggerContent({
  session,
  game,
  logsManager,
  onOpenedEditorsChanged,
  ref,
}: DebuggerContentProps) {
  // Deferred, so that showing a large dump is spread over several tasks.
  const gameData = useDeferredValue(game.gameData);
  const savedLayout = useSavedMosaicLayout(layoutName, defaultDebuggerLayout);
  const [chosenId, setChosenId] = useState<string | null>(null);
  const inspectors = useMemo(() => getInspectorDescriptions(gameData), [gameData]);
  const inspector = useMemo(() => findInspector(inspectors, chosenId), [inspectors, chosenId]);

  return (
    <EditorPanesMosaic
      ref={ref}
      centralNodeId="selected-inspector"
      {...savedLayout}
      onOpenedEditorsChanged={onOpenedEditorsChanged}
      editors={{
        inspectors: {
          title: msg('Inspectors'),
          toolbarControls: [],
          renderEditor: () => (
            <div style={paneStyle}>
              <div style={{ alignSelf: 'center', padding: 8 }}>
                <RaisedButton primary label={t('Refresh')} onClick={() => session.send('refresh')} />
              </div>
              <InspectorsList
                inspectors={inspectors}
                chosen={inspector}
                onChooseInspector={({ id }) => setChosenId(id)}
              />
            </div>
          ),
        },
        'selected-inspector': {
          noTitleBar: true,
          renderEditor: () => (
            <SelectedInspector session={session} gameData={gameData} inspector={inspector} />
          ),
        },
        profiler: {
          title: msg('Profiler'),
          renderEditor: () => (
            <Profiler
              profilerOutput={game.profilerOutput}
              profilingInProgress={!!game.profilingInProgress}
              onStart={() => session.send('profiler.start')}
              onStop={() => session.send('profiler.stop')}
            />
          ),
        },
        console: { title: msg('Console'), renderEditor: () => <ConsoleLogs logsManager={logsManager} /> },
      }}
    />
  );
}
