/*
 * Finds the gameplay test that the tab's item name refers to, and joins its editor to the test
 * runner, the project's edits and the AI panel. The name is parsed into a scope and a test name,
 * which serve the lookup, running and editing alike. The test is looked up at each render, so a
 * removed or renamed one leads to the message that none was found.
 */
import { stopGameplayTests } from '@editor/preview/gameplayTests/runner';
import {
  forgetGameplayTestResult,
  runGameplayTest,
  useGameplayTestRunState,
} from '@editor/preview/gameplayTests/userRuns';
import { edit } from '@editor/project/edits/edit';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { findGameplayTest, parseGameplayTestProjectItemName } from '@editor/project/items/gameplayTests';
import type { EditorContainerProps } from '@editor/workbench/EditorContainerProps';
import { EditorToolbar } from '@editor/workbench/EditorToolbar';
import { useNavigation } from '@editor/workbench/useNavigation';
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { t } from '@foundation/i18n';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { useEffect, useImperativeHandle, useRef, useState } from 'react';
import {
  GameplayTestEditor,
  type GameplayTestEditorHandle,
} from './internal/gameplayTest/GameplayTestEditor';
import { GameplayTestEditorToolbar } from './internal/gameplayTest/GameplayTestEditorToolbar';

/** The tab of one gameplay test. */
export function GameplayTestEditorContainer({ project, projectItemName, ref }: EditorContainerProps) {
  const { onOpenAskAi } = useNavigation();
  const editor = useRef<GameplayTestEditorHandle>(null);
  const forceUpdateEditor = useForceUpdate();
  // Renders again after edits of these kinds, as the lookup below reads project data that React
  // doesn't watch.
  useEditRevision(['test', 'projectItems', 'extensions']);
  const reference = parseGameplayTestProjectItemName(projectItemName);
  const { scope, testName } = reference;
  const test = project && findGameplayTest(project, reference);
  const runState = useGameplayTestRunState(test);
  // Does nothing on opening. The returned cleanup drops the result when the tab closes or the name
  // leads to another test.
  useEffect(() => (test ? () => forgetGameplayTestResult(test) : undefined), [test]);

  const togglePropertiesPanel = () => editor.current?.togglePropertiesPanel();
  useImperativeHandle(ref, () => ({ forceUpdateEditor, togglePropertiesPanel }));

  const [isPropertiesShown, setPropertiesShown] = useState(true);
  // Without a mounted editor the panel counts as shown, which matches the initial state.
  const followPanels = useStableCallback(() =>
    setPropertiesShown(editor.current?.isPropertiesPanelShown() ?? true),
  );
  // Made before the early return so that both outcomes have a toolbar; without a test, canRun is
  // false.
  const toolbar = (
    <EditorToolbar>
      <GameplayTestEditorToolbar
        isRunning={runState.isRunning}
        canRun={!!test}
        onRunTest={({ speedFactor }) => project && void runGameplayTest(project, reference, speedFactor)}
        onStopTest={stopGameplayTests}
        isPropertiesShown={isPropertiesShown}
        onToggleProperties={togglePropertiesPanel}
      />
    </EditorToolbar>
  );

  if (!project || !test)
    return (
      <>
        {toolbar}
        <CenteredEmptyMessage>
          {t('No gameplay test called {projectItemName} was found.', { projectItemName })}
        </CenteredEmptyMessage>
      </>
    );

  // Completes the request for the AI, which ends in "to " for the user to continue, such as: Edit
  // the gameplay test "Jump" of the project to
  const owner = scope.type === 'project' ? 'of the project' : `in the extension "${scope.extensionName}"`;
  const eventsFunctionsExtension =
    scope.type === 'project' ? null : project.getEventsFunctionsExtension(scope.extensionName);
  // The key is the test's pointer, so another test gets a fresh editor and no state of the former.
  return (
    <>
      {toolbar}
      <GameplayTestEditor
        key={test.ptr}
        ref={editor}
        test={test}
        scope={scope}
        {...runState}
        onEditTest={(change) =>
          edit({ kind: 'test', place: { project, eventsFunctionsExtension }, testName }, change)
        }
        onEditWithAi={() =>
          onOpenAskAi({ prefilledUserRequest: `Edit the gameplay test "${testName}" ${owner} to ` })
        }
        onOpenedEditorsChanged={followPanels}
      />
    </>
  );
}
