// @vitest-environment happy-dom
import '@editor/instructions/testing/loadCore';
import { eventTypes } from '@core/tables/eventTypes';
import { makeTestScope } from '@editor/instructions/testing/makeTestScope';
import { act, screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { PortalContainerContext } from '@ui/window/PortalContainerContext';
import { expect, onTestFinished, test, vi } from 'vitest';
import { followProject } from '../model/followProject';
import { Sheet } from '../model/Sheet';
import { SheetContext } from '../model/useSheet';
import { editEvent, undo } from '../operations/history';
import { SheetDialogs } from './SheetDialogs';

// They need the whole frame.
vi.mock('@editor/workbench/useExtensions', () => ({ useExtensions: () => ({}) }));
vi.mock('@editor/workbench/useNavigation', () => ({ useNavigation: () => ({}) }));
vi.mock('@editor/workbench/HotReloadPreviewButton', () => ({ HotReloadPreviewButton: () => null }));

/** A sheet with a loop that counts its rounds, one step after it was loaded. */
function openSheet() {
  const { layout, accessor } = makeTestScope();
  const events = layout.getEvents();
  // The counter is both the variable that is set and the operand of the expression, so a rename
  // has to reach a variable field and an expression.
  const action = { type: { value: 'SetNumberVariable' }, parameters: ['Round', '+', 'Round'] };
  events.load([
    {
      type: eventTypes.repeat,
      repeatExpression: '3',
      loopIndexVariable: 'Round',
      variables: [{ name: 'Round', type: 'number', value: 0 }],
      events: [{ type: eventTypes.standard, actions: [action] }],
    },
  ]);
  const sheet = new Sheet(() => ({ events, projectScopedContainersAccessor: accessor, isActive: true }));
  onTestFinished(followProject(sheet));
  const loop = events.events[0]!;
  // Saved before the loop is disabled, so that comparing with it later shows whether exactly the
  // steps that were expected have been undone.
  const original = events.save();
  // Gives the history one step that the dialogs didn't make: an undo too many would enable the
  // loop again.
  editEvent(sheet, loop, () => loop.setDisabled(true));

  // Without a layout, the rows of the list would count as scrolled out of view.
  const box = vi
    .spyOn(Element.prototype, 'getBoundingClientRect')
    .mockReturnValue(new DOMRect(0, 0, 800, 700));
  onTestFinished(() => box.mockRestore());
  const { user, unmount } = renderWidget(
    <PortalContainerContext value={document.body}>
      <SheetContext value={sheet}>
        <SheetDialogs />
      </SheetContext>
    </PortalContainerContext>,
  );
  return {
    unmount,
    sheet,
    loop,
    original,
    // The index counts the name fields in the order of the list, and Enter commits the new name.
    async rename(name = 'Lap', index = 0) {
      await user.clear((await screen.findAllByLabelText('Variable name'))[index]!);
      await user.keyboard(`${name}{Enter}`);
    },
    // Takes the last match, because a dialog opened on top of another adds a button of the same
    // name later in the page.
    press: async (name: string) => user.click((await screen.findAllByRole('button', { name })).at(-1)!),
  };
}

/**
 * Lists each counter name found anywhere in the saved events once. A lone 'Lap' means that the
 * declaration, the loop and the action were all renamed; a half-done rename would give both names.
 */
const readNames = (sheet: Sheet) => [...new Set(JSON.stringify(sheet.events.save()).match(/Round|Lap/g))];

test('renaming the counter of a loop is a step of the sheet, unless it is canceled', async () => {
  const { sheet, loop, original, rename, press, unmount } = openSheet();
  const openVariables = () =>
    act(() =>
      sheet.openDialog({ kind: 'localVariables', event: loop, variableName: 'Round', shouldCreate: false }),
    );
  openVariables();
  await rename();
  // The first Cancel only asks for confirmation, as there are changes to lose; the second one
  // answers that question.
  await press('Cancel');
  await screen.findByText('Cancel your changes?');
  await press('Cancel');
  // The dialog closes some time after the answer, so the state is polled instead of read once.
  await expect.poll(() => sheet.state.dialog).toBeNull();
  expect(readNames(sheet)).toEqual(['Round']);

  openVariables();
  await rename();
  await press('Apply');
  expect(readNames(sheet)).toEqual(['Lap']);
  act(() => undo(sheet));
  // Undoing the rename also selects the loop again, as its position was given as the context of
  // the change.
  expect([readNames(sheet), sheet.selection.selectedEvents]).toEqual([['Round'], [loop]]);

  // The second route to the same rename goes through the action inside the loop, with the
  // variables dialog opened from the instruction editor.
  const event = loop.subEvents.getEventAt(0);
  const instrsList = event.actions!;
  act(() =>
    sheet.openDialog({
      ...{ kind: 'instruction', event, instrsList, isCondition: false },
      instruction: instrsList.get(0),
    }),
  );
  await press('Edit variables...');
  await rename();
  // Apply closes the variables dialog and Ok the instruction editor beneath it, so both have to be
  // confirmed in this order.
  await press('Apply');
  await press('Ok');
  expect(readNames(sheet)).toEqual(['Lap']);
  // Two undos lead back to the saved original: the first takes back the rename made through the
  // nested dialogs, the second the disabling of the loop.
  act(() => undo(sheet));
  expect(readNames(sheet)).toEqual(['Round']);
  act(() => undo(sheet));
  expect(sheet.events.save()).toEqual(original);

  openVariables();
  await rename();
  // The sheet is unmounted while its window reports that it is closed. The rename that wasn't
  // applied must then leave no trace in the events.
  const closed = vi.spyOn(window, 'closed', 'get').mockReturnValue(true);
  unmount();
  closed.mockRestore();
  expect(sheet.events.save()).toEqual(original);
});

test('the counter of a loop can take the name that another variable had', async () => {
  const { sheet, loop, rename, press } = openSheet();
  // Goes to index 1, after the counter, so the list reads Round, Lap.
  editEvent(sheet, loop, () => loop.getVariables().insertNew('Lap', 1));
  act(() =>
    sheet.openDialog({ kind: 'localVariables', event: loop, variableName: 'Round', shouldCreate: false }),
  );
  // Frees the name first: the list goes from Round, Lap to Round, Best, and then to Lap, Best. The
  // loop has to follow its own counter to Lap and not the variable that had this name before.
  await rename('Best', 1);
  await rename('Lap');
  await press('Apply');
  expect(vn.asRepeatEvent(loop).getLoopIndexVariableName()).toBe('Lap');
});
