// @vitest-environment happy-dom
import { act, fireEvent, screen } from '@testing-library/react';
import { createRef, useState } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { renderWidget } from '../testing/renderWidget';
import { SearchBar, type SearchBarHandle } from './SearchBar';

const onChange = vi.fn();
beforeEach(() => {
  vi.useFakeTimers();
  onChange.mockReset();
});
afterEach(() => vi.useRealTimers());

const type = (value: string) => fireEvent.change(screen.getByRole('textbox'), { target: { value } });
const wait = (time: number) => act(() => vi.advanceTimersByTime(time));

test('typing is debounced', () => {
  renderWidget(<SearchBar value="" onChange={onChange} />);
  type('a');
  wait(200);
  type('ab');
  wait(249);
  expect(onChange).not.toHaveBeenCalled();
  wait(1);
  expect(onChange.mock.calls).toEqual([['ab']]);
});

test('clearing is reported immediately, and cancels the pending change', () => {
  renderWidget(<SearchBar value="" onChange={onChange} />);
  type('abc');
  fireEvent.click(screen.getByRole('button', { name: 'Clear the search' }));
  wait(1000);
  expect(onChange.mock.calls).toEqual([['']]);
});

test('on blur blank text is cleared, and an empty search stays as it is', () => {
  renderWidget(<SearchBar value="" onChange={onChange} />);
  fireEvent.focus(screen.getByRole('textbox'));
  fireEvent.blur(screen.getByRole('textbox'));
  expect(onChange).not.toHaveBeenCalled();
  type('  ');
  fireEvent.blur(screen.getByRole('textbox'));
  wait(1000);
  expect(onChange.mock.calls).toEqual([['']]);
});

test('a text that was kept from the last search is replaced by typing', () => {
  renderWidget(<SearchBar value="box" autoFocus="desktop" onChange={onChange} />);
  const { selectionStart, selectionEnd } = screen.getByRole<HTMLInputElement>('textbox');
  expect([selectionStart, selectionEnd]).toEqual([0, 3]);
});

test('another search is shown in the focused field, unless the user has typed', () => {
  const search = (value: string) => <SearchBar value={value} autoFocus="desktop" onChange={onChange} />;
  const { rerender } = renderWidget(search('box'));
  rerender(search(''));
  const input = screen.getByRole<HTMLInputElement>('textbox');
  expect(input.value).toBe('');
  type('a');
  wait(1000);
  rerender(search('late'));
  expect(input.value).toBe('a');
});

test('the Enter that requests a search does nothing else, such as pressing the button focused next', () => {
  const search = vi.fn();
  renderWidget(<SearchBar value="box" onChange={onChange} onRequestSearch={search} />);
  expect(fireEvent.keyDown(screen.getByRole('textbox'), { key: 'Enter' })).toBe(false);
  expect(search).toHaveBeenCalledWith('box');
});

function Search() {
  const [text, setText] = useState('');
  return <SearchBar value={text} onChange={setText} />;
}

test('the text is kept when the field blurs before the debounce ends', () => {
  renderWidget(<Search />);
  fireEvent.focus(screen.getByRole('textbox'));
  type('abc');
  fireEvent.blur(screen.getByRole('textbox'));
  const shown = () => screen.getByRole<HTMLInputElement>('textbox').value;
  expect(shown()).toBe('abc');
  wait(250);
  expect(shown()).toBe('abc');
});

test('with tags to choose from, the field takes the focus as well', () => {
  const searchBar = createRef<SearchBarHandle>();
  renderWidget(<SearchBar ref={searchBar} value="" onChange={onChange} tags={['2D']} />);
  act(() => searchBar.current?.focus());
  expect(document.activeElement).toBe(screen.getByRole('combobox'));
});
