// @vitest-environment happy-dom
import { type ProjectFileState, ProjectFileStateContext } from '@editor/workbench/useProjectFiles';
import { PreferencesContext } from '@foundation/preferences/usePreference';
import { screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, test } from 'vitest';
import { AiChatsContext, getWorkingAiRequest } from './AiChats';
import { AskAiEditorContainer } from './AskAiEditorContainer';
import { rememberGameVersion } from './gameVersions';
import { isAutoEditEnabled, setAutoEditEnabled } from './operations/processFunctionCalls';
import { startChatRequest } from './operations/startChatRequest';
import { makeTestChats, reply } from './testing/makeTestChats';

test('a chat goes on in the next version of its game, and still asks before it edits', async () => {
  const { chats, project, preferences, stop } = makeTestChats(() => reply('Hi.'));
  setAutoEditEnabled(chats, project, false);
  await startChatRequest(chats, { userRequest: 'Hello' });
  // The answer has to be complete before the chats are stopped, so that the tab opens on a chat
  // with no work left.
  await expect.poll(() => getWorkingAiRequest(chats.store.getState())).toBeNull();
  stop();

  const formerId = project.getProjectUuid();
  // The project object stays the same and only its id changes, so the chat now belongs to a
  // different id than the open project.
  project.setProjectUuid('next version');
  const makeTab = () => (
    <PreferencesContext value={preferences}>
      <ProjectFileStateContext value={{} as ProjectFileState}>
        <AiChatsContext value={chats}>
          <AskAiEditorContainer
            {...{ ref: null, project, editorId: '', projectItemName: '' }}
            paneIdentifier="center"
            isActive
          />
        </AiChatsContext>
      </ProjectFileStateContext>
    </PreferencesContext>
  );
  // The elements are made anew for each render, because React may skip an element that is
  // identical to the last one.
  const { rerender } = renderWidget(makeTab());
  // The query returns null where nothing matches, so it can also prove that the placeholder is
  // gone.
  const isRefused = () => screen.queryByPlaceholderText(/re-open the project/) !== null;
  expect(isRefused()).toBe(true);
  rememberGameVersion(preferences, formerId, 'next version');
  rerender(makeTab());
  expect(isRefused()).toBe(false);
  // The choice was made under the former id, and must hold under the new one without being set
  // again.
  expect(isAutoEditEnabled(chats, project)).toBe(false);
});
