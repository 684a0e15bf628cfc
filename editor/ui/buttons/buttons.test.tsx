// @vitest-environment happy-dom
import { screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { renderWidget } from '../testing/renderWidget';
import { RaisedButton } from './RaisedButton';

it('does one thing at a time, and lets users stop it', async () => {
  const calls: string[] = [];
  let finish = () => {};
  const send = () => {
    calls.push('send');
    return new Promise<void>((resolve) => {
      finish = resolve;
    });
  };
  const { user, rerender } = renderWidget(<RaisedButton label="Send" onClick={send} />);
  const press = () => user.click(screen.getByRole('button'));
  await press();
  await press();
  expect(calls).toEqual(['send']);
  finish();
  await press();
  expect(calls).toEqual(['send', 'send']);
  rerender(<RaisedButton label="Stop" onClick={() => calls.push('stop')} />);
  await press();
  expect(calls).toEqual(['send', 'send', 'stop']);
});
