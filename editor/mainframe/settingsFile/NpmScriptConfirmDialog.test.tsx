// @vitest-environment happy-dom
import { act, fireEvent, screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, it, onTestFinished, vi } from 'vitest';
import { NpmScriptConfirmDialog } from './NpmScriptConfirmDialog';

it('takes no consent from a click that was meant for a game', () => {
  // Must come before rendering, so that the timer started by the dialog is a fake one.
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const onConfirm = vi.fn();
  const run = { fileMetadata: { fileIdentifier: '/game.json' }, requests: [{ script: 'build' }] };
  renderWidget(<NpmScriptConfirmDialog run={run} onConfirm={onConfirm} onDismiss={vi.fn()} />);
  const button = screen.getByText('I trust this project');
  // Tries both ways to agree, the button and the keyboard, while the waiting time is still
  // running.
  fireEvent.click(button);
  fireEvent.keyDown(button, { key: 'Enter', ctrlKey: true });
  expect(onConfirm).not.toHaveBeenCalled();
  // Exactly the dialog's waiting time; `act` applies the state change that enables the button.
  act(() => vi.advanceTimersByTime(1000));
  fireEvent.click(button);
  // One call means that the early attempts weren't kept for later. The `false` is the unticked
  // checkbox.
  expect(onConfirm).toHaveBeenCalledExactlyOnceWith(false);
});
