// @vitest-environment happy-dom
import { screen } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { renderWidget } from '../testing/renderWidget';
import { ErrorBoundary } from './ErrorBoundary';
import { errorReporter } from './errorReporter';
import { Records } from './RecordBoundary';

const report = vi.spyOn(errorReporter, 'report');
beforeEach(() => {
  // The spy is shared by the whole file, so without this the calls of earlier tests would be
  // counted too.
  report.mockReset();
  vi.spyOn(console, 'error').mockReturnValue();
});

function Broken({ error }: { error: Error }): never {
  throw error;
}

/**
 * The message of an error is also its key, title and scope, so the messages must differ: "objects"
 * gives "objects panel" and the type "error-boundary_objects".
 */
const renderBroken = (...errors: Error[]) =>
  renderWidget([
    ...errors.map((error) => (
      <ErrorBoundary key={error.message} componentTitle={`${error.message} panel`} scope={error.message}>
        <Broken error={error} />
      </ErrorBoundary>
    )),
    <p key="rest">The rest</p>,
  ]);

test('each broken area shows the identifier that was reported for it, and the rest keeps working', () => {
  renderBroken(new Error('objects'), new Error('layers'));
  const reported = report.mock.calls.map(([, type, details]) => [type, details['uniqueErrorId']]);
  expect(reported.map(([type]) => type)).toEqual(['error-boundary_objects', 'error-boundary_layers']);
  expect(new Set(reported.map(([, id]) => id)).size).toBe(2);
  // `getByText` throws unless exactly one element matches, so it checks by itself.
  for (const [, id] of reported) screen.getByText(`Unique Error ID for debugging: ${id}`);
  screen.getByText('An error occurred in the objects panel.');
  screen.getByText('The rest');
});

test('an error of the core library is critical, and long details are cut', () => {
  // ".wasm" in the stack is what makes the error critical.
  const error = Object.assign(new Error('scene'), {
    stack: `Error: scene\n at libVN.wasm.js ${'x'.repeat(1000)}`,
    useAfterFreeContext: { freed: 'y'.repeat(1000) },
  });
  renderBroken(error);
  screen.getByText('A critical error occurred in the scene panel.');
  // 400 characters are kept and "..." adds 3.
  expect(screen.getByText(/^Error: scene/).textContent).toHaveLength(403);
  expect(screen.getByText(/"freed"/).textContent).toHaveLength(403);
});

test('a reporter that fails harms nothing', () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  // The boundary calls the reporter in `componentDidCatch`, where an uncaught error would take
  // down its fallback as well.
  report.mockImplementation(() => {
    throw new Error('offline');
  });
  renderBroken(new Error('objects'));
  screen.getByText('An error occurred in the objects panel.');
});

/**
 * A number has no `trim`, so 5 and 6 fail during rendering, both with the same message.
 */
const Title = ({ text }: { text: unknown }) => <p>{(text as string).trim()}</p>;

test('a faulty record leaves the others usable, is reported once, and shown as soon as it is right', () => {
  const show = (...texts: unknown[]) => (
    <Records>
      {texts.map((text, index) => (
        <Title key={String(index)} text={text} />
      ))}
    </Records>
  );
  const { rerender } = renderWidget(show('First', 5, 'Third'));
  // The index keys keep each boundary mounted, and with it the message it last reported. The 6 is
  // tried, fails like the 5 and isn't reported again.
  rerender(show('First', 6, 'Third'));
  screen.getByText('First');
  screen.getByText('This could not be loaded.');
  screen.getByText('Third');
  expect(report).toHaveBeenCalledTimes(1);
  rerender(show('First', 'Second', 'Third'));
  screen.getByText('Second');
  expect(screen.queryByText('This could not be loaded.')).toBeNull();
});
