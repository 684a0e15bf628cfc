// @vitest-environment happy-dom
import '@editor/instructions/testing/loadCore';
import { addActions } from '@core/testing/actions';
import { makeTestScope } from '@editor/instructions/testing/makeTestScope';
import { canUndoEdit, edit } from '@editor/project/edits/edit';
import { act, screen } from '@testing-library/react';
import { commitTyping } from '@ui/keyboard/commitTyping';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, onTestFinished, test } from 'vitest';
import { followProject } from '../model/followProject';
import { Sheet } from '../model/Sheet';
import { SheetContext } from '../model/useSheet';
import { undo } from '../operations/history';
import { openInlineEditor } from '../operations/inlineEditing';
import { InlineEditor } from './InlineEditor';

/**
 * Opens the inline editor on the last parameter of an action and types into it without committing.
 * The sheet, the live instruction and the user come back, so that each test can choose how the
 * typing ends.
 */
async function typeInOperand(text: string) {
  const { layout, accessor } = makeTestScope();
  const events = layout.getEvents();
  // The parameters are separated by bars, so the operand 1 has index 2, the one that is opened
  // below.
  addActions(events, ['SetNumberVariable Score|+|1']);
  const sheet = new Sheet(() => ({ events, projectScopedContainersAccessor: accessor, isActive: true }));
  onTestFinished(followProject(sheet));
  const { user } = renderWidget(
    <SheetContext value={sheet}>
      <button type="button">1</button>
      <InlineEditor />
    </SheetContext>,
  );
  const event = events.events[0]!;
  const instrsList = event.actions!;
  const instruction = instrsList.get(0);
  const target = { kind: 'parameter', event, instrsList, isCondition: false, instruction } as const;
  act(() => openInlineEditor(sheet, { ...target, parameterIndex: 2 }, screen.getByRole('button')));
  // user.type clicks the field and types after what it holds, so '5' turns the operand 1 into 15.
  await user.type(await screen.findByRole('textbox'), text);
  // Typing alone must not add a step to the history, or the later check that a commit adds one
  // would prove nothing.
  expect(canUndoEdit(sheet.editTarget)).toBe(false);
  return { sheet, instruction, user };
}

test('what is being typed becomes a step when it is committed, and typing goes on', async () => {
  const { sheet, instruction, user } = await typeInOperand('5');
  act(commitTyping);
  expect([instruction.parameters[2], canUndoEdit(sheet.editTarget)]).toEqual(['15', true]);
  // The popover is still open and focused after the commit: 0 makes 150, and Enter then closes the
  // editor.
  await user.keyboard('0{Enter}');
  expect([instruction.parameters[2], sheet.state.inlineEditing]).toEqual(['150', null]);
});

test('what is being typed is kept, as a step, when an agent changes the same events', async () => {
  const { sheet, instruction } = await typeInOperand('5');
  // An edit of the same target from another origin first settles the pending typing and closes the
  // editor.
  act(() => edit(sheet.editTarget, undefined, { origin: 'tool' }));
  expect([instruction.parameters[2], sheet.state.inlineEditing]).toEqual(['15', null]);
  // One undo brings back 1, so the typed value was recorded as a step of its own.
  act(() => undo(sheet));
  expect(sheet.events.events[0]?.actions?.get(0).parameters[2]).toBe('1');
});
