// @vitest-environment happy-dom

import { msg } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { renderWidget } from '../testing/renderWidget';
import { useAlertDialogs } from './useAlertDialogs';

afterEach(() => vi.restoreAllMocks());

type Dialogs = ReturnType<typeof useAlertDialogs>;
const question = { title: msg('Delete?'), message: msg('**Level 2**') };

interface AskerProps {
  showQuestion: (dialogs: Dialogs) => Promise<unknown>;
  answers: unknown[];
}

function Asker({ showQuestion, answers }: AskerProps) {
  const dialogs = useAlertDialogs();
  const ask = async () => answers.push(await showQuestion(dialogs));
  return (
    <button type="button" onClick={ask}>
      Ask
    </button>
  );
}

/** Returns what the question was answered with so far. */
function ask(showQuestion: AskerProps['showQuestion']) {
  const answers: unknown[] = [];
  return { answers, ...renderWidget(<Asker showQuestion={showQuestion} answers={answers} />) };
}

const kinds: Record<string, (dialogs: Dialogs) => Promise<unknown>> = {
  alert: ({ showAlert }) => showAlert(question),
  confirmation: ({ showConfirmation }) => showConfirmation(question),
  deletion: ({ showDeleteConfirmation }) => showDeleteConfirmation(question),
  'yes, no or cancel': ({ showYesNoCancel }) => showYesNoCancel(question),
};

test.each([
  ['alert', 'OK', undefined],
  ['alert', '{Escape}', undefined],
  ['confirmation', 'Confirm', true],
  ['confirmation', 'Cancel', false],
  ['confirmation', '{Escape}', false],
  ['confirmation', '{Control>}{Enter}', true],
  ['deletion', 'Confirm', true],
  ['deletion', 'Cancel', false],
  ['yes, no or cancel', 'Yes', 0],
  ['yes, no or cancel', 'No', 1],
  ['yes, no or cancel', 'Cancel', 2],
  ['yes, no or cancel', '{Escape}', 2],
  ['yes, no or cancel', '{Control>}{Enter}', 0],
])('%s answered with %s gives %s', async (kind, input, expected) => {
  const { answers, user } = ask(kinds[kind]!);
  await user.click(screen.getByText('Ask'));
  if (input.startsWith('{')) await user.keyboard(input);
  else await user.click(screen.getByRole('button', { name: input }));
  await expect.poll(() => answers).toEqual([expected]);
});

test.each([
  ['alert', undefined],
  ['confirmation', false],
  ['deletion', false],
  ['yes, no or cancel', 2],
])('the command line immediately gets the safe answer to a %s', async (kind, expected) => {
  vi.spyOn(EditorWindow, 'isRunningCommandFromCli').mockReturnValue(true);
  const { answers, user } = ask(kinds[kind]!);
  await user.click(screen.getByText('Ask'));
  expect(answers).toEqual([expected]);
  expect(screen.queryByRole('dialog')).toBeNull();
});

test('a deletion waits for the text that must be typed exactly', async () => {
  const { answers, user } = ask(({ showDeleteConfirmation }) =>
    showDeleteConfirmation({ ...question, confirmText: 'delete', fieldMessage: msg('Type "delete"') }),
  );
  await user.click(screen.getByText('Ask'));
  const field = screen.getByLabelText('Type "delete"');
  await user.type(field, 'Delete{Control>}{Enter}{/Control}');
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Confirm' }).disabled).toBe(true);
  await user.clear(field);
  await user.type(field, 'delete{Control>}{Enter}{/Control}');
  await expect.poll(() => answers).toEqual([true]);
});

test('a question replaced by another resolves with the safe answer', async () => {
  const { answers, user } = ask(async (dialogs) => {
    const first = dialogs.showConfirmation(question);
    const second = dialogs.showConfirmation({ ...question, title: msg('Second') });
    return [await first, await second];
  });
  await user.click(screen.getByText('Ask'));
  await user.click(screen.getByRole('button', { name: 'Confirm' }));
  await expect.poll(() => answers).toEqual([[false, true]]);
});
