// @vitest-environment happy-dom

import { msg } from '@foundation/i18n';
import Dialog from '@mui/material/Dialog';
import { act, fireEvent, screen } from '@testing-library/react';
import { createRef, type ReactNode, useState } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { TagChips } from '../chips/TagChips';
import { CompactBitmaskField } from '../compactFields/CompactBitmaskField';
import { CompactColorField } from '../compactFields/CompactColorField';
import { CompactSemiControlledTextField } from '../compactFields/CompactSemiControlledTextField';
import { CompactTextField } from '../compactFields/CompactTextField';
import { renderWidget } from '../testing/renderWidget';
import { AutocompleteField } from './AutocompleteField';
import { ColorField } from './ColorField';
import { InlineRenameInput } from './InlineRenameInput';
import { SelectField } from './SelectField';
import { SelectOption } from './SelectOption';
import { SemiControlledTextField } from './SemiControlledTextField';
import { TextField } from './TextField';

/**
 * Shared by the tests below and read through calls(). Without the reset before each test, the
 * calls of one would be counted in the next.
 */
const onChange = vi.fn();
beforeEach(() => onChange.mockReset());

/**
 * Turns each call into one string: the arguments '255;0;0' and 1 become '255;0;0,1', and a single
 * text stays as it is. Numbers and strings look alike afterwards.
 */
const calls = () => onChange.mock.calls.map((args) => args.join());
const input = () => screen.getByRole<HTMLInputElement>('textbox');

test.each<[string, ReactNode, string[]]>([
  [
    'a field tells each change, and the text once more',
    <SemiControlledTextField key="" value="a" onChange={onChange} />,
    ['ab', 'abc', 'abc'],
  ],
  [
    'or only the text',
    <SemiControlledTextField key="" value="a" onChange={onChange} commitOnBlur />,
    ['abc'],
  ],
  [
    'a compact field the same',
    <CompactSemiControlledTextField key="" value="a" onChange={onChange} commitOnBlur />,
    ['abc'],
  ],
])('%s', async (_title, field, expected) => {
  const { user } = renderWidget(field);
  // Typing starts with a click and continues at the end of the text, so the two keys make 'ab' and
  // then 'abc'. Leaving the field adds the last report.
  await user.type(input(), 'bc');
  await user.tab();
  expect(calls()).toEqual(expected);
  // The test never passes the reported text back as the value, so the field returns to 'a' once it
  // drops what was typed.
  expect(input().value).toBe('a');
});

test.each<[string, (value: string) => ReactNode]>([
  ['text', (value) => <SemiControlledTextField value={value} onChange={onChange} />],
  ['compact', (value) => <CompactSemiControlledTextField value={value} onChange={onChange} />],
  ['autocomplete', (value) => <AutocompleteField value={value} onChange={onChange} dataSource={[]} />],
  ['color', (value) => <ColorField disableAlpha color={value} onChange={onChange} />],
  ['compact color', (value) => <CompactColorField disableAlpha color={value} onChange={onChange} />],
])('an untouched %s field follows its value, and has nothing to report', async (_kind, render) => {
  const { user, rerender } = renderWidget(render('1;2;3'));
  await user.click(screen.getByDisplayValue('1;2;3'));
  // The value changes while the field has the focus but nothing is typed. Focus alone must not
  // freeze the old text, and leaving the field must not send any text back.
  rerender(render('4;5;6'));
  expect(screen.queryByDisplayValue('4;5;6')).not.toBeNull();
  await user.tab();
  expect(calls()).toEqual([]);
});

test.each([
  ['text', SemiControlledTextField],
  ['compact', CompactSemiControlledTextField],
])('a %s field keeps the line breaks of its text', async (_kind, Field) => {
  const { user } = renderWidget(<Field commitOnBlur value={'one\ntwo'} onChange={onChange} />);
  // A single-line input removes line breaks from its value and would report 'onetwo!'. The field
  // has to use a text area here, which has the role textbox as well, so input() finds either.
  await user.type(input(), '!');
  await user.tab();
  expect(calls()).toEqual(['one\ntwo!']);
});

test('a press in the color chooser leaves the focus there, also inside of a label', async () => {
  const { user } = renderWidget(
    // biome-ignore lint/a11y/noLabelWithoutControl: the field has one
    <label>
      <CompactColorField color="1;2;3" onChange={onChange} />
    </label>,
  );
  // The hidden option also finds elements outside the accessibility tree, such as a dialog that is
  // not open.
  const chooser = screen.getByRole('dialog', { hidden: true });
  // A click inside a label normally moves the focus to the label's control, which here would take
  // it away from the chooser.
  await user.click(chooser);
  expect(document.activeElement).toBe(chooser);
});

test.each([ColorField, CompactColorField])('what is no color gives way to the old one', async (Field) => {
  const { user } = renderWidget(<Field disableAlpha color="1;2;3" onChange={onChange} />);
  // The color passed in stays '1;2;3' all along. 'blue' is dropped in favor of it, while the
  // hexadecimal color is converted and stays in the field after it was sent.
  for (const [typed, shown] of [
    ['blue', '1;2;3'],
    ['#ff0000', '255;0;0'],
  ] as const) {
    await user.clear(input());
    await user.type(input(), typed);
    await user.tab();
    expect(input().value).toBe(shown);
  }
  // Only the valid color is reported. The second argument is the alpha, sent as 1 although the
  // field has it disabled.
  expect(calls()).toEqual(['255;0;0,1']);
});

// Numbers are shown with at most two decimals here: 1 / 3 becomes 0.33, and 2.5 gets no trailing
// zero. Null leaves the field empty, and an expression is shown unchanged.
test.each([
  [2.5, '2.5'],
  [1 / 3, '0.33'],
  [null, ''],
  ['Width() / 2', 'Width() / 2'],
])('a compact field shows %s as "%s"', (value, shown) => {
  renderWidget(<CompactTextField value={value} onChange={onChange} />);
  expect(input().value).toBe(shown);
});

test('a field takes a value that is set from outside as if it was typed', () => {
  renderWidget(<SemiControlledTextField value="" onChange={onChange} />);
  fireEvent.focus(input());
  // As in-app tutorials do it.
  Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(input(), 'Player');
  // React tracks the last known text with a setter of its own on the element. The setter of the
  // prototype goes around it, so React sees a difference on this event; after a plain assignment
  // it would see none and call no onChange.
  input().dispatchEvent(new Event('input', { bubbles: true }));
  expect(calls()).toEqual(['Player']);
});

test('the label of a field leads to it, also if another one has the same id', async () => {
  const { user } = renderWidget(
    <>
      <TextField id="width" floatingLabelText="Behind" />
      <TextField id="width" floatingLabelText="Width" floatingLabelFixed />
      <SelectField id="width" value="2d" floatingLabelText="Kind">
        <SelectOption value="2d" label={msg('2D')} />
      </SelectField>
      <CompactTextField
        id="width"
        value=""
        leftIconTooltip="W"
        renderLeftIcon={() => 'W'}
        onChange={onChange}
      />
    </>,
  );
  // The field labeled 'Behind' is the first with the shared id, so a label that followed the id
  // would lead there. Looking up the focused element by name also checks that each label names its
  // own field.
  for (const label of ['Width', 'Kind', 'W']) {
    await user.click(screen.getByText(label));
    expect(document.activeElement).toBe(
      screen.getByRole(label === 'Kind' ? 'combobox' : 'textbox', { name: label }),
    );
  }
});

test('a select without its value among the options asks to choose one', async () => {
  const { user } = renderWidget(
    <SelectField value="4d" onChange={(_event, index, value) => onChange(index, value)}>
      {null}
      <SelectOption value="2d" label={msg('2D')} />
    </SelectField>,
  );
  const select = screen.getByRole<HTMLSelectElement>('combobox');
  // As '4d' is none of the options, a disabled one with an empty value stands in front and holds
  // the hint. The null child must not get in the way.
  expect([select.value, select.options[0]?.text, select.options[0]?.disabled]).toEqual([
    '',
    'Choose an option',
    true,
  ]);
  await user.selectOptions(select, '2d');
  // SelectField passes -1 as the index for any choice, which the joined arguments show in front of
  // the value.
  expect(calls()).toEqual(['-1,2d']);
});

test('a password is shown on request', async () => {
  const { user } = renderWidget(<TextField type="password" floatingLabelText="Password" />);
  // Found by its label, since a password input has no textbox role and input() would miss it.
  expect(screen.getByLabelText<HTMLInputElement>('Password').type).toBe('password');
  await user.click(screen.getByRole('button', { name: 'Show the password' }));
  expect(screen.getByLabelText<HTMLInputElement>('Password').type).toBe('text');
});

/**
 * The reset before each test covers only onChange, so a test that counts on no earlier calls of
 * this mock has to reset it itself.
 */
const create = vi.fn();

/**
 * Keeps the value in state, as a caller does, so a chosen suggestion comes back as the field's
 * text. The list mixes a plain suggestion, a separator and an entry that runs an action.
 */
function ObjectField() {
  const [value, setValue] = useState('');
  return (
    <AutocompleteField
      value={value}
      onChange={setValue}
      dataSource={[
        { text: 'Player', value: 'Player' },
        { type: 'separator' },
        { translatableValue: msg('Create...'), onClick: create },
      ]}
    />
  );
}

test('a suggestion is chosen, or runs its action and leaves the field as it is', async () => {
  const { user } = renderWidget(<ObjectField />);
  // The lower-case 'pl' has to find 'Player', so the search ignores case.
  await user.type(screen.getByRole('combobox'), 'pl');
  await user.click(screen.getByRole('option', { name: 'Player' }));
  expect(screen.getByRole<HTMLInputElement>('combobox').value).toBe('Player');
  await user.click(screen.getByRole('combobox'));
  await user.clear(screen.getByRole('combobox'));
  await user.click(screen.getByRole('option', { name: 'Create...' }));
  expect(create).toHaveBeenCalledOnce();
});

/**
 * A plain element that can take the focus from a script, thanks to its tabIndex of -1. It plays
 * the part of something else that holds the focus for a while.
 */
const blocker = createRef<HTMLDialogElement>();

/**
 * The field's only suggestion opens a real Material UI dialog, which returns the focus to the
 * field when it closes. The transition takes no time, so the test need not wait for an animation.
 */
function FieldWithDialog() {
  const [isDialogOpen, setIsDialogOpen] = useState(false);
  const openDialog = () => setIsDialogOpen(true);
  return (
    <>
      <AutocompleteField
        value=""
        onChange={onChange}
        dataSource={[{ translatableValue: msg('Create...'), onClick: openDialog }]}
      />
      <Dialog open={isDialogOpen} transitionDuration={0}>
        <button type="button" onClick={() => setIsDialogOpen(false)}>
          Done
        </button>
      </Dialog>
      <dialog ref={blocker} tabIndex={-1} />
    </>
  );
}

test('the list stays closed when a dialog or another window gives the focus back', async () => {
  const { user } = renderWidget(<FieldWithDialog />);
  const field = screen.getByRole('combobox');
  await user.click(field);
  await user.click(screen.getByRole('option'));
  await user.click(screen.getByRole('button', { name: 'Done' }));
  // The dialog gives the focus back some time after the click, so the check is repeated until it
  // has arrived.
  await expect.poll(() => document.activeElement).toBe(field);
  expect(screen.queryByRole('option')).toBeNull();

  // Inside act, React finishes the updates that the focus causes. A list that opened by mistake
  // would thus be in the document before the next check.
  act(() => {
    blocker.current?.focus();
    field.focus();
  });
  expect(screen.queryByRole('option')).toBeNull();

  // The field stays the active element of a window that loses the focus.
  fireEvent.blur(field);
  // fireEvent only sends the events and moves no focus, so the field is the active element before
  // and after.
  fireEvent.focus(field);
  expect(screen.queryByRole('option')).toBeNull();

  // The counterpart to the checks above: the click really takes the focus away, and when Tab
  // brings it back from there, the list does open.
  await user.click(document.body);
  await user.tab();
  expect(document.activeElement).toBe(field);
  expect(screen.getByRole('option')).toBeTruthy();
});

// The action's value is an empty string and so equals the text of the empty field. Enter must not
// take that for a typed name that matches a suggestion.
test('Enter in an empty field runs no action', async () => {
  const { user } = renderWidget(
    <AutocompleteField
      value=""
      onChange={onChange}
      dataSource={[{ value: '', translatableValue: msg('Create...'), onClick: create }]}
    />,
  );
  // Earlier tests may have called the shared mock, and the check below is that it has no calls at
  // all.
  create.mockReset();
  await user.click(screen.getByRole('combobox'));
  await user.keyboard('{Enter}');
  expect(create).not.toHaveBeenCalled();
});

// onApply takes the focus from the field while the choice is still being handled, before the
// caller has passed a new value.
test('a choice stays when the field is left at once', async () => {
  const { user } = renderWidget(
    <AutocompleteField
      value=""
      onChange={onChange}
      onApply={() => screen.getByRole('combobox').blur()}
      dataSource={[{ text: 'Player', value: 'Player' }]}
    />,
  );
  await user.type(screen.getByRole('combobox'), 'pl');
  await user.click(screen.getByRole('option'));
  // Both reports have to carry the chosen name. The typed 'pl' must not appear, neither as a
  // report of its own nor when the field loses the focus.
  expect(calls()).toEqual(['Player', 'Player']);
});

/**
 * onApply reads the value of the render it was created in. If the field applied before this
 * component had rendered with the new value, the mock would receive the old text, which the tests
 * below would notice.
 */
function AppliedObjectField() {
  const [value, setValue] = useState('');
  return (
    <AutocompleteField
      value={value}
      onChange={setValue}
      onApply={() => onChange(value)}
      completesTypedText
      dataSource={['MiniPlayer', 'Player', 'Enemy', 'EnemyBoss'].map((name) => ({ text: name, value: name }))}
    />
  );
}

// 'Play' is part of MiniPlayer and Player, and the arrow goes to the first of them. 'pla' is part
// of both as well, but only Player starts with it. 'Enemy' is also in EnemyBoss, yet equals one
// name as a whole. With Control held, Enter applies the typed text, even if an arrow key was
// pressed before.
test.each([
  ['a typed text', 'Play{Control>}{Enter}', 'Play'],
  ['a typed text that is also suggested', 'Player{ArrowDown}{Control>}{Enter}', 'Player'],
  ['a suggestion', 'Play{ArrowDown}{Enter}', 'MiniPlayer'],
  ['the only suggestion', 'min{Enter}', 'MiniPlayer'],
  ['the only suggestion that starts with the text', 'pla{Enter}', 'Player'],
  ['a whole name that others contain', 'Enemy{Enter}', 'Enemy'],
])('%s is applied once, when the caller has it', async (_what, keys, expected) => {
  const { user } = renderWidget(<AppliedObjectField />);
  await user.type(screen.getByRole('combobox'), keys);
  expect(calls()).toEqual([expected]);
  // The rows that hold Control check only what was applied; those with a plain Enter also check
  // that the list has closed.
  if (keys.endsWith('{Enter}') && !keys.includes('Control')) expect(screen.queryByRole('option')).toBeNull();
});

test('a text that can mean several suggestions keeps them open', async () => {
  const { user } = renderWidget(<AppliedObjectField />);
  await user.type(screen.getByRole('combobox'), 'e{Enter}');
  // All four names contain an 'e', and two of them start with it, so Enter finds no single match
  // and applies nothing.
  expect(screen.getAllByRole('option')).toHaveLength(4);
  expect(calls()).toEqual([]);
});

/**
 * The button gives way to the input on keydown, while the key is still held. Its release then goes
 * to the input.
 */
function RenamedByKey() {
  const [isRenaming, setIsRenaming] = useState(false);
  return isRenaming ? (
    <InlineRenameInput initialValue="Bat" onEndRenaming={onChange} />
  ) : (
    // Like menu items, which act on keydown.
    <button type="button" onKeyDown={() => setIsRenaming(true)} />
  );
}

test('the Enter that began the renaming does not end it', async () => {
  const { user } = renderWidget(<RenamedByKey />);
  screen.getByRole('button').focus();
  // The > keeps the key pressed until {/Enter} releases it, with the change of focus in between.
  await user.keyboard('{Enter>}');
  await expect.poll(() => document.activeElement).toBe(input());
  await user.keyboard('{/Enter}');
  expect(calls()).toEqual([]);
});

test.each([
  ['{Enter}', 'Enemy'],
  ['{Escape}', 'Bat'],
  ['{Tab}', 'Enemy'],
])('renaming ends with %s as %s, once', async (key, expected) => {
  const { user } = renderWidget(<InlineRenameInput initialValue="Bat" onEndRenaming={onChange} />);
  // The input takes the focus only after a moment, and the keyboard types into whatever has it.
  await expect.poll(() => document.activeElement).toBe(input());
  await user.keyboard('Enemy');
  await user.keyboard(key);
  // The input is still mounted, as the mock does not remove it. This blur must not report the name
  // a second time.
  input().blur();
  expect(calls()).toEqual([expected]);
});

test.each([
  ['', 'Oak'],
  ['Pine', 'Pine'],
])('a name that changes elsewhere stays unless another one is typed: "%s"', async (typed, expected) => {
  const render = (name: string) => <InlineRenameInput initialValue={name} onEndRenaming={onChange} />;
  const { user, rerender } = renderWidget(render('Tree'));
  await expect.poll(() => document.activeElement).toBe(input());
  rerender(render('Oak'));
  // Typing should replace the name, so the test waits until the selection starts at the front
  // again. With the caret behind 'Oak', the keys would add 'Pine' to it.
  await expect.poll(() => input().selectionStart).toBe(0);
  if (typed) await user.keyboard(typed);
  await user.tab();
  expect(calls()).toEqual([expected]);
});

// The 2 is above the largest alpha and is sent as 1. An empty field falls back to the 0.5 it was
// given.
test.each([
  ['2', '1;2;3,1'],
  ['', '1;2;3,0.5'],
])('an alpha of "%s" is sent as one that exists', async (typed, expected) => {
  const { user } = renderWidget(<ColorField color="1;2;3" alpha={0.5} onChange={onChange} />);
  const alpha = screen.getByLabelText('Alpha');
  await user.clear(alpha);
  if (typed) await user.type(alpha, typed);
  await user.tab();
  expect(calls()).toEqual([expected]);
});

test('each bit of a mask is a button', async () => {
  const { user } = renderWidget(
    <CompactBitmaskField label="Layers" value={1 << 8} firstBit={8} bitCount={16} onChange={onChange} />,
  );
  // Buttons count from 1 while bits count from 0: the first bit is 8, so the sixteen buttons read
  // 9 to 24.
  expect(screen.getAllByRole('button').map((button) => button.textContent)).toEqual(
    Array.from({ length: 16 }, (_, index) => String(index + 9)),
  );
  // Button 9 stands for bit 8, the only one set in 256, so pressing it gives 0. The value passed
  // in stays 256, so button 10 then adds bit 9 to it and gives 768.
  await user.click(screen.getByRole('button', { name: '9', pressed: true }));
  await user.click(screen.getByRole('button', { name: '10', pressed: false }));
  expect(calls()).toEqual(['0', String((1 << 8) | (1 << 9))]);
});

/**
 * Removes tags by their text, so the names have to differ for one press to remove one tag.
 */
function Tags() {
  const [tags, setTags] = useState(['a', 'b', 'c']);
  return <TagChips tags={tags} onRemove={(removed) => setTags(tags.filter((tag) => tag !== removed))} />;
}

test('the focus stays among the tags when one is removed by keyboard', async () => {
  const { user } = renderWidget(<Tags />);
  const press = async (tag: string) => {
    // The text sits in an inner element, and its parent is the one that takes the focus and the
    // key.
    screen.getByText(tag).parentElement?.focus();
    await user.keyboard('{Delete}');
    return document.activeElement?.textContent;
  };
  // The last tag has none after it, so the focus goes back to the one before.
  expect(await press('c')).toBe('b');
  // The first tag has none before it, so the focus goes to the one that takes its place.
  expect(await press('a')).toBe('b');
});
