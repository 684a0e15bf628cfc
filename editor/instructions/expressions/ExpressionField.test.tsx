// @vitest-environment happy-dom
import '../testing/loadCore';
import { screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { makeTestScope } from '../testing/makeTestScope';
import { ExpressionField } from './ExpressionField';

const { accessor } = makeTestScope();

function Host(props: { expressionType: string; initialValue: string; onChange(text: string): void }) {
  const [value, setValue] = useState(props.initialValue);
  return (
    <ExpressionField
      expressionType={props.expressionType}
      projectScopedContainersAccessor={accessor}
      value={value}
      onChange={(text) => {
        props.onChange(text);
        setValue(text);
      }}
    />
  );
}

function renderField(expressionType: string, initialValue = '') {
  const onChange = vi.fn();
  /** The keys that reach the dialog or popover around the field. */
  const outerKeys: string[] = [];
  const { user } = renderWidget(
    <form onKeyDown={({ key }) => key.length > 1 && outerKeys.push(key)}>
      <Host expressionType={expressionType} initialValue={initialValue} onChange={onChange} />
    </form>,
  );
  return { user, onChange, outerKeys, input: screen.getByRole<HTMLTextAreaElement>('textbox') };
}

it.each([
  ['number', '1 + He{Tab}', '1 + Hero.|'],
  ['number', 'Hero.Jum{Enter}JumpSp{Enter}', 'Hero.Jumper::JumpSpeed()|'],
  ['number', 'Hero.P{Enter}', 'Hero.PointX(|)'],
  ['number', 'RandomInRa{Enter}', 'RandomInRange(|)'],
  ['number', 'RandomInRa(1, 2){ArrowLeft>6/}{Enter}', 'RandomInRange|(1, 2)'],
  ['string', '"x" + Hero.Angl{Enter}', '"x" + ToString(Hero.Angle()|)'],
  ['number', 'CameraWidth(Say{Enter}', 'CameraWidth("Say \\"hi\\""|'],
  ['variable', '{ArrowDown}{Enter}', 'IsPaused|'],
])('completes a %s: %s', async (type, keys, expected) => {
  const { user, input, outerKeys } = renderField(type);
  await user.type(input, keys);
  const caret = input.selectionStart;
  expect(`${input.value.slice(0, caret)}|${input.value.slice(caret)}`).toBe(expected);
  expect(outerKeys).not.toContain('Enter');
});

it('commits and lets Enter and Escape through once there is nothing to complete', async () => {
  const { user, input, onChange, outerKeys } = renderField('number');
  await user.type(input, 'Score');
  expect(onChange).not.toHaveBeenCalled();
  await user.keyboard('{Enter} + Sc{Escape}');
  expect([onChange.mock.calls, outerKeys]).toEqual([[['Score'], ['Score + Sc']], ['Enter']]);
  await user.keyboard('{Escape}');
  expect([onChange.mock.lastCall, outerKeys]).toEqual([['Score + Sc'], ['Enter', 'Escape']]);
});

it('tells what is wrong, and stops when it is fixed', async () => {
  const { user, input } = renderField('number', 'Scor + Nobody.X()');
  expect(screen.getByText(/^\[1\] .* \[2\] /)).toBeTruthy();
  expect([...document.querySelectorAll('span.error')].map((mark) => mark.textContent)).toEqual([
    'Scor',
    'Nobody',
  ]);
  await user.clear(input);
  await user.type(input, '2');
  await expect.poll(() => input.getAttribute('aria-invalid')).toBe('false');
});

it.each(['Coins: Score', 'Score: Score'])('says once that a text has no quotes: %s', (text) => {
  renderField('string', text);
  screen.getByText('Write texts in double quotes, and join them to values with a plus: "Score: " + Score');
});

it('takes an empty field for a mistake only once it was left', async () => {
  const { user, input } = renderField('number');
  screen.getByText('A number is missing here.');
  expect(input.getAttribute('aria-invalid')).toBe('false');
  const countLines = () => document.querySelectorAll('.MuiFormHelperText-root').length;
  expect(countLines()).toBe(1);
  await user.type(input, '1');
  expect(countLines()).toBe(1);
  await user.clear(input);
  await user.tab();
  expect(input.getAttribute('aria-invalid')).toBe('true');
});

it('inserts an expression from the list, with its parameters, converted to a text', async () => {
  const { user, input, onChange } = renderField('string', '"At " + ');
  input.setSelectionRange(8, 8);
  await user.click(screen.getByTitle('Choose an expression'));
  await user.type(await screen.findByPlaceholderText('Search'), 'x position{Enter}');
  await user.type(await screen.findByPlaceholderText('Choose an object'), 'Hero');
  await user.keyboard('{Control>}{Enter}{/Control}');
  expect(onChange).toHaveBeenLastCalledWith('"At " + ToString(Hero.X())');
});
