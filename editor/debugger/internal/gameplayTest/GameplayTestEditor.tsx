/*
 * Shows the script of a gameplay test next to its properties, in a mosaic of panes or, on mobile,
 * as two tabs. The same two render functions serve both layouts, so only the placing of the panels
 * differs. Which panel is shown is kept in currentPane on mobile and in the mosaic otherwise, and
 * the imperative handle hides that difference from the parent. Script changes go out through
 * onEditTest, while a click on a line number in the properties comes back here as goToLine.
 */
import { CodeEditor, type CodeEditorHandle } from '@editor/code-editor/CodeEditor';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { msg, t } from '@foundation/i18n';
import { PropertiesIcon } from '@ui/icons/icons';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { EditorsWithBottomTabBar } from '@ui/layout/EditorsWithBottomTabBar';
import {
  type EditorMosaicNode,
  EditorPanesMosaic,
  type EditorPanesMosaicHandle,
} from '@ui/mosaic/EditorPanesMosaic';
import { useSavedMosaicLayout } from '@ui/mosaic/useSavedMosaicLayout';
import { useWindowSize } from '@ui/window/useWindowSize';
import { Code } from 'lucide-react';
import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { GameplayTestProperties, type GameplayTestPropertiesProps } from './GameplayTestProperties';

const CodeIcon = outlineIcon(Code);
const layoutName = 'gameplay-test-editor';
/**
 * The two ids must match the keys of the editors passed to EditorPanesMosaic below, or the layout
 * would name panes that don't exist there.
 */
const defaultLayout: EditorMosaicNode = {
  direction: 'row',
  first: 'test-code',
  second: 'test-properties',
  splitPercentage: 70,
};
/** The script is the body of an async function. */
const suppressedDiagnosticsMessages = ['only allowed within an async function'];

export interface GameplayTestEditorHandle {
  togglePropertiesPanel(): void;
  isPropertiesPanelShown(): boolean;
}

/**
 * onGoToLine is left out because this component supplies its own, which needs the ref of the code
 * editor.
 */
interface GameplayTestEditorProps extends Omit<GameplayTestPropertiesProps, 'onGoToLine'> {
  onOpenedEditorsChanged(): void;
  ref: Ref<GameplayTestEditorHandle>;
}

export function GameplayTestEditor({ ref, onOpenedEditorsChanged, ...props }: GameplayTestEditorProps) {
  const { test, onEditTest } = props;
  const savedLayout = useSavedMosaicLayout(layoutName, defaultLayout);
  const { isMobile } = useWindowSize();
  const mosaic = useRef<EditorPanesMosaicHandle>(null);
  const codeEditor = useRef<CodeEditorHandle>(null);
  // Only the mobile tabs and the handle's mobile answers depend on this; the mosaic is not driven
  // by it.
  const [currentPane, setCurrentPane] = useState<'test-code' | 'test-properties'>('test-properties');

  // Without a dependency list the handle is rebuilt on each render, so its methods read the latest
  // isMobile and currentPane.
  useImperativeHandle(ref, () => ({
    togglePropertiesPanel() {
      if (isMobile) setCurrentPane(currentPane === 'test-code' ? 'test-properties' : 'test-code');
      else mosaic.current?.toggleEditor('test-properties', 'right');
    },
    isPropertiesPanelShown: () =>
      isMobile
        ? currentPane === 'test-properties'
        : !!mosaic.current?.getOpenedEditorNames().includes('test-properties'),
  }));
  // Covers tab switches and changes of layout, which the mosaic's own callback doesn't report.
  // React attaches the new handle before it runs effects, so a parent that calls
  // isPropertiesPanelShown from this callback gets the updated answer.
  useEffect(() => onOpenedEditorsChanged(), [currentPane, isMobile, onOpenedEditorsChanged]);

  const goToLine = useStableCallback((line: number) => {
    // A hidden editor can't take the focus.
    flushSync(() => setCurrentPane('test-code'));
    // Must come after the flush: with an ordinary state update, the code tab would not be rendered
    // as the current one yet.
    codeEditor.current?.goToLine(line);
  });
  const renderProperties = () => <GameplayTestProperties {...props} onGoToLine={goToLine} />;
  const renderCode = () => (
    <CodeEditor
      ref={codeEditor}
      width="100%"
      height="100%"
      value={test.getSource()}
      onChange={(source) => onEditTest(() => test.setSource(source))}
      suppressedDiagnosticsMessages={suppressedDiagnosticsMessages}
    />
  );

  return isMobile ? (
    <EditorsWithBottomTabBar<typeof currentPane>
      currentTab={currentPane}
      onChangeTab={setCurrentPane}
      tabs={[
        {
          value: 'test-properties',
          label: t('Properties'),
          getIcon: (icon) => <PropertiesIcon {...icon} />,
          renderEditor: renderProperties,
        },
        {
          value: 'test-code',
          label: t('Code'),
          getIcon: (icon) => <CodeIcon {...icon} />,
          renderEditor: renderCode,
        },
      ]}
    />
  ) : (
    <EditorPanesMosaic
      ref={mosaic}
      centralNodeId="test-code"
      {...savedLayout}
      onOpenedEditorsChanged={onOpenedEditorsChanged}
      editors={{
        'test-code': { noTitleBar: true, renderEditor: renderCode },
        'test-properties': { title: msg('Test properties'), renderEditor: renderProperties },
      }}
    />
  );
}
