// @vitest-environment happy-dom
import './testing/loadCore';
import type { Instruction } from '@core/library';
import { ObjectSelector } from '@editor/pickers/ObjectSelector';
import { edit } from '@editor/project/edits/edit';
import { ExtensionScopeContainers } from '@editor/project/scope/ExtensionScopeContainers';
import { act, screen, within } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { InstructionEditorDialog } from './InstructionEditorDialog';
import { InstructionEditorMenu } from './InstructionEditorMenu';
import { makeInstruction, makeTestScope } from './testing/makeTestScope';

// They need the whole frame.
vi.mock('@editor/workbench/useExtensions', () => ({ useExtensions: () => ({}) }));
vi.mock('@editor/workbench/HotReloadPreviewButton', () => ({ HotReloadPreviewButton: () => null }));
// Its list is virtualized, and has no rows without a layout.
vi.mock('@editor/objects/behaviors/NewBehaviorDialog', () => ({ NewBehaviorDialog: TweenChooser }));
/**
 * This must stay a function declaration. Vitest moves vi.mock above the imports, so the factory
 * can run before the statements of this module, when a const would not be initialized yet.
 */
function TweenChooser({ onChoose }: { onChoose(type: string, defaultName: string): void }) {
  return (
    <button type="button" onClick={() => onChoose('Tween::TweenBehavior', 'Tween')}>
      Choose the tween behavior
    </button>
  );
}

/**
 * Made anew for each test, because the tests add to the project, remove objects from it or replace
 * the accessor.
 */
let scope: ReturnType<typeof makeTestScope>;
// The dialog chooses its columns by the window size, so every test starts from the same wide
// window. A test that needs a narrow one stubs innerWidth again in its body, before it renders.
beforeEach(() => {
  scope = makeTestScope();
  vi.stubGlobal('innerWidth', 1600);
  vi.stubGlobal('innerHeight', 1000);
});

/**
 * In the syntax of user-event, {Control>} holds the key down until {/Control}, so Enter is pressed
 * together with Control.
 */
const submitKeys = '{Control>}{Enter}{/Control}';

/**
 * Opens the editor for an action. An instruction without a type counts as new and starts at the
 * choice of an object, while one with a type starts at its parameters. The instruction is changed
 * in place, so onSubmit records its type and parameters at the moment of the call.
 */
function openDialog(instruction: Instruction) {
  const submitted = vi.fn();
  const canceled = vi.fn();
  const { user } = renderWidget(
    <InstructionEditorDialog
      projectScopedContainersAccessor={scope.accessor}
      instruction={instruction}
      isCondition={false}
      isNewInstruction={instruction.getType() === ''}
      onSubmit={() => submitted(instruction.getType(), ...instruction.parameters)}
      onCancel={canceled}
      openInstructionOrExpression={() => {}}
    />,
  );
  return { user, submitted, canceled };
}

it("writes an object's action with the keyboard alone", async () => {
  const { user, submitted } = openDialog(makeInstruction());
  // The first Control+Enter comes before an action is chosen and must do nothing, which is why
  // exactly one call is expected. Then "her" finds Hero, "jump speed" finds the action, and Tab
  // goes on to the value, so the operator keeps its default "=".
  await user.keyboard(`${submitKeys}her{Enter}jump speed{Enter}{Tab}Score * 2${submitKeys}`);
  expect(submitted.mock.calls).toEqual([
    ['PlatformBehavior::PlatformerObjectBehavior::SetJumpSpeed', 'Hero', 'Jumper', '=', 'Score * 2'],
  ]);
});

it('asks before Escape throws away what was typed', async () => {
  const { user, canceled } = openDialog(
    makeInstruction('PlatformBehavior::PlatformerObjectBehavior::SetJumpSpeed', 'Hero', 'Jumper', '=', '1'),
  );
  // Nothing has been changed yet, so this Escape cancels without a question. The mock doesn't
  // unmount the dialog, which lets the test go on with the same one.
  await user.keyboard('{Escape}');
  expect(canceled).toHaveBeenCalledOnce();
  await user.type(screen.getAllByRole('textbox').at(-1)!, '1');
  // Tab commits the typed text, and only then does Escape meet a changed instruction.
  await user.keyboard('{Tab}{Escape}');
  await screen.findByText('Cancel your changes?', undefined, { timeout: 5000 });
  // Still the one call from before: the question holds the second one back.
  expect(canceled).toHaveBeenCalledOnce();
  // The dialog behind has a Cancel button too, so the last one found is taken, which belongs to
  // the question.
  await user.click(screen.getAllByRole('button', { name: 'Cancel' }).at(-1)!);
  // The answer comes through a promise, so the second call is polled for instead of expected at
  // once.
  await expect.poll(() => canceled.mock.calls.length).toBe(2);
});

it('keeps the action for another object that can do it, and drops it otherwise', async () => {
  const instruction = makeInstruction('PlatformBehavior::SimulateJumpKey', 'Hero', 'Jumper');
  const { user } = openDialog(instruction);
  // Coin can't do the jump action, so the type is emptied, and Ok is disabled as long as there is
  // no type.
  await user.click(screen.getByRole('treeitem', { name: 'Coin' }));
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Ok' }).disabled).toBe(true);
  await user.keyboard('delete{Enter}');
  // Delete works for the group Things as well, so the type stays and just the object parameter
  // changes from Coin to Things.
  await user.click(screen.getByRole('treeitem', { name: 'Things' }));
  expect([instruction.getType(), ...instruction.parameters]).toEqual(['Delete', 'Things']);
});

it('keeps the action for another object in a small window, which shows no parameters then', async () => {
  vi.stubGlobal('innerWidth', 400);
  // Coin gets a variable with the name that the action uses, but holding a text. Keeping the
  // action for Coin therefore means switching it from SetNumberObjectVariable to
  // SetStringObjectVariable, while "State", "+" and "1" stay.
  scope.layout.getObjects().getObject('Coin').getVariables().insertNew('State', 0).setString('');
  const { user, submitted } = openDialog(
    makeInstruction('SetNumberObjectVariable', 'Hero', 'State', '+', '1'),
  );
  // A small window shows one step at a time. The first Back leads from the parameters to the
  // actions of the object, the second one to the list of objects.
  for (const name of ['Back', 'Back']) await user.click(screen.getByRole('button', { name }));
  await user.click(screen.getByRole('treeitem', { name: 'Coin' }));
  await user.click(screen.getByRole('button', { name: 'Ok' }));
  expect(submitted.mock.calls).toEqual([['SetStringObjectVariable', 'Coin', 'State', '+', '1']]);
});

// Runs once for the tree of objects in the dialog, and once for the list of the object field,
// whose options exist only after the field is opened.
it.each(['treeitem', 'option'])('follows objects that are deleted elsewhere: %s', async (role) => {
  const { project, layout, accessor } = scope;
  if (role === 'treeitem') openDialog(makeInstruction());
  else {
    const { user } = renderWidget(
      <ObjectSelector value="" onChange={() => {}} projectScopedContainersAccessor={accessor} />,
    );
    await user.click(screen.getByRole('combobox'));
  }
  expect(screen.getByRole(role, { name: 'Coin' })).toBeTruthy();
  // The removal goes through edit, with the kind and the place of the change, because the widgets
  // have to learn of a change made outside them. act applies the renders that follow before the
  // row is looked for again.
  act(() =>
    edit({ kind: 'objects', place: { project, layout } }, () => layout.getObjects().removeObject('Coin')),
  );
  expect(screen.queryByRole(role, { name: 'Coin' })).toBeNull();
});

it('switches a variable action to the type of its variable', async () => {
  const { user, submitted } = openDialog(makeInstruction('SetNumberVariable', 'Score', '+', '1'));
  // An existing action opens with the focus in its first parameter, so the keys go straight to the
  // variable. "IsP" completes to IsPaused, a boolean, and the operator and the number give way to
  // the single value True.
  await user.keyboard(`IsP{Enter}${submitKeys}`);
  expect(submitted.mock.calls).toEqual([['SetBooleanVariable', 'IsPaused', 'True']]);
});

it('creates a variable for all the objects of a group without leaving the action', async () => {
  const { user } = openDialog(makeInstruction('SetNumberObjectVariable', 'Things'));
  // No variable has this name yet, so Enter opens the variables dialog of the group instead of
  // just accepting the text.
  await user.keyboard('Health{Enter}');
  await user.click(
    within(await screen.findByRole('dialog', { name: 'Things variables' })).getByText('Apply'),
  );
  const objects = scope.layout.getObjects();
  // Hero and Coin are the objects of Things. Each must have got its own variable, as the group
  // itself isn't what is checked.
  expect(['Hero', 'Coin'].map((name) => objects.getObject(name).getVariables().has('Health'))).toEqual([
    true,
    true,
  ]);
});

it("adds a behavior to the object on the way, and then lists the behavior's actions", async () => {
  const { user, submitted } = openDialog(makeInstruction());
  await user.keyboard('coin{Enter}');
  await user.click(screen.getByText('Add a new behavior to the object'));
  await user.click(screen.getByText('Choose the tween behavior'));
  // The new actions can be found only if the list was read again after the behavior was added.
  await user.type(screen.getByPlaceholderText('Search Coin actions'), `tween opacity{Enter}${submitKeys}`);
  // Only the action, the object and the behavior matter here. The parameters after them are the
  // defaults of the tween action.
  expect(submitted.mock.lastCall?.slice(0, 3)).toEqual([
    'Tween::TweenBehavior::AddObjectOpacityTween',
    'Coin',
    'Tween',
  ]);
});

it('leaves an action of a missing extension as it is', async () => {
  // No metadata exists for this type, so nothing says what its parameters mean. Opening the editor
  // and pressing Ok must neither drop them nor reset them.
  const { user, submitted } = openDialog(makeInstruction('Gone::Fly', 'Hero', '3'));
  await user.click(screen.getByRole('button', { name: 'Ok' }));
  expect(submitted.mock.calls).toEqual([['Gone::Fly', 'Hero', '3']]);
});

it('saves a custom curve as a named easing, and takes it back', async () => {
  const instruction = makeInstruction('Tween::TweenCameraZoom2');
  const { user } = openDialog(instruction);
  await user.click(screen.getByText('linear'));
  await user.click(screen.getByRole('option', { name: 'Custom curve...' }));
  await user.click(screen.getByRole('button', { name: 'Overshoot' }));
  await user.click(screen.getByText('Save as named easing...'));
  // The name "linear" is already taken, so the first Enter doesn't save and the text stays in the
  // field. "Pop" is then added to it, which makes linearPop.
  await user.keyboard('linear{Enter}Pop{Enter}');
  expect(instruction.parameters).toContain('"linearPop"');
  // 1.55 is the second number of the curve cubic-bezier(0.35, 1.55, 0.65, 1), the y of its first
  // control point.
  expect(scope.project.getNamedEasings().getNamedEasing('linearPop').getY1()).toBe(1.55);

  await user.click(screen.getByText('Delete'));
  await user.click(within(screen.getByRole('dialog', { name: 'Delete named easing' })).getByText('Delete'));
  // Deleting the easing writes its curve back into the parameter, so the action keeps its movement
  // without referring to a name that is gone.
  await expect.poll(() => instruction.parameters).toContain('"cubic-bezier(0.35, 1.55, 0.65, 1)"');
  expect(scope.project.getNamedEasings().getNamedEasingsCount()).toBe(0);
});

it('adds from the menu at once, but not while the arrow keys browse', async () => {
  const [instruction, onSubmit] = [makeInstruction(), vi.fn()];
  const { user } = renderWidget(
    <InstructionEditorMenu
      projectScopedContainersAccessor={scope.accessor}
      instruction={instruction}
      isCondition
      anchorEl={document.body}
      canPasteInstructions={false}
      onPasteInstructions={() => {}}
      onSubmit={onSubmit}
      onCancel={() => {}}
    />,
  );
  // The arrow keys only move the highlight. The first Enter chooses Coin, and the arrows after "x
  // position" pass over conditions that a submission on highlight would already have added.
  await user.keyboard('{ArrowDown}{ArrowDown}{Enter}x position{ArrowDown}{ArrowUp}');
  expect(onSubmit).not.toHaveBeenCalled();
  await user.keyboard('{Enter}');
  // One submission, with the chosen object and the defaults for the rest: the operator "=" and an
  // empty value.
  expect([onSubmit.mock.calls.length, ...instruction.parameters]).toEqual([1, 'Coin', '=', '']);
});

it("offers a function's parameters and its object's children, and nothing of the scene", async () => {
  const { project } = scope;
  const eventsFunctionsExtension = project.insertNewEventsFunctionsExtension('Tools', 0);
  const eventsBasedObject = eventsFunctionsExtension.getEventsBasedObjects().insertNew('Button', 0);
  eventsBasedObject.getObjects().insertNewObject(project, 'Sprite', 'Icon', 0);
  const eventsFunction = eventsBasedObject.getEventsFunctions().insertNewEventsFunction('Press', 0);
  eventsFunction.getParameters().addNewParameter('Object').setType('object');
  const functionScope = { project, eventsFunctionsExtension, eventsBasedObject, eventsFunction };
  // openDialog reads the accessor when it renders, so it has to be replaced before that call.
  scope.accessor = new ExtensionScopeContainers().makeAccessor(functionScope);

  const { user, submitted } = openDialog(makeInstruction());
  const rows = screen.getAllByRole('treeitem').map(({ textContent }) => textContent);
  // The headings are tree items too, so they count as rows. Comparing the whole list also proves
  // that Hero, Coin and Things are absent.
  expect(rows).toEqual(['Parameters', 'Object', "Object's children", 'Icon']);
  await user.keyboard(`object{Enter}delete{Enter}${submitKeys}`);
  expect(submitted.mock.calls).toEqual([['Delete', 'Object']]);
});

describe('in a function of a behavior', () => {
  // Runs after the outer beforeEach, so it extends a project that was just made, and then replaces
  // the accessor with that of the function.
  beforeEach(() => {
    const { project } = scope;
    const eventsFunctionsExtension = project.insertNewEventsFunctionsExtension('Tools', 0);
    const eventsBasedBehavior = eventsFunctionsExtension.getEventsBasedBehaviors().insertNew('Health', 0);
    eventsBasedBehavior.getPropertyDescriptors().insertNew('Points', 0).setType('Number');
    const eventsFunction = eventsBasedBehavior.getEventsFunctions().insertNewEventsFunction('Hit', 0);
    eventsFunction.getParameters().addNewParameter('Object').setType('object');
    const functionScope = { project, eventsFunctionsExtension, eventsBasedBehavior, eventsFunction };
    scope.accessor = new ExtensionScopeContainers().makeAccessor(functionScope);
  });

  it('finds the action that changes a property by the name of the property', async () => {
    const { user, submitted } = openDialog(makeInstruction());
    // The first "points" searches the actions and finds the one for properties, and "poi"
    // completes the name in its first parameter. The tabs then lead to the value. The result is
    // SetNumberVariable, since a property is written with the action for variables.
    await user.keyboard(`points{Enter}poi{Enter}{Tab}{Tab}{Tab}2${submitKeys}`);
    expect(submitted.mock.calls).toEqual([['SetNumberVariable', 'Points', '=', '2']]);
  });

  it('says how to add the behavior that an action needs', async () => {
    const { user, submitted } = openDialog(makeInstruction());
    await user.keyboard('tween opacity{Enter}');
    // getByText throws when nothing matches, so this line is a check of its own.
    screen.getByText(/clear the search, choose the object, and press "Add a new behavior to the object"/);
    // While a search is active, its results take the place of the objects, so it is cleared before
    // Object can be clicked.
    await user.click(screen.getByRole('button', { name: 'Clear the search' }));
    await user.click(screen.getByRole('treeitem', { name: 'Object' }));
    await user.click(screen.getByText('Add a new behavior to the object'));
    await user.click(screen.getByText('Choose the tween behavior'));
    await user.type(
      screen.getByPlaceholderText('Search Object actions'),
      `tween opacity{Enter}${submitKeys}`,
    );
    expect(submitted.mock.lastCall?.slice(0, 3)).toEqual([
      'Tween::TweenBehavior::AddObjectOpacityTween',
      'Object',
      'Tween',
    ]);
  });
});
