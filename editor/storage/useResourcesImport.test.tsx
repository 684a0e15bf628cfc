// @vitest-environment happy-dom
import { EditorWindow } from '@foundation/window/EditorWindow';
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, it, vi } from 'vitest';
import type { ResourceTransferResult } from './ResourceTransfers';
import { useResourcesImport } from './useResourcesImport';

interface ImportProps {
  process(options: null, onProgress: unknown, signal: AbortSignal): Promise<ResourceTransferResult>;
  onEnd(): void;
}
function Import({ process, onEnd }: ImportProps) {
  const { ensureProcessIsDone, renderProcessDialog } = useResourcesImport<null>({
    onDoProcess: process,
    canBeCancelled: true,
  });
  return (
    <>
      <button type="button" onClick={() => void ensureProcessIsDone(null).then(onEnd)}>
        Start
      </button>
      {renderProcessDialog()}
    </>
  );
}

it('lets the user retry, or go on without what failed', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const onEnd = vi.fn();
  const process = vi
    .fn<ImportProps['process']>()
    .mockRejectedValueOnce(new DOMException('signal timed out', 'TimeoutError'))
    .mockResolvedValue({ erroredResources: [{ resourceName: 'hero.png', error: new Error('Not found') }] });
  renderWidget(<Import process={process} onEnd={onEnd} />);
  fireEvent.click(screen.getByText('Start'));
  await screen.findByText(/could not be reached/);
  fireEvent.click(screen.getByText('Retry'));
  await screen.findByText('hero.png');
  expect(screen.queryByText(/could not be reached/)).toBeNull();
  expect(onEnd).not.toHaveBeenCalled();
  fireEvent.click(screen.getByText('Ignore and continue'));
  await waitFor(() => expect(onEnd).toHaveBeenCalled());
  await waitFor(() => expect(screen.queryByText('hero.png')).toBeNull());
  vi.restoreAllMocks();
});

it('can be cancelled while files are on their way, and then goes on without them', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const onEnd = vi.fn();
  const process: ImportProps['process'] = async (_, __, signal) => {
    await new Promise((resolve) => signal.addEventListener('abort', resolve));
    return { erroredResources: [{ resourceName: 'slow.png', error: signal.reason }] };
  };
  renderWidget(<Import process={process} onEnd={onEnd} />);
  fireEvent.click(screen.getByText('Start'));
  fireEvent.click(await screen.findByText('Cancel'));
  await screen.findByText('slow.png');
  fireEvent.click(screen.getByText('Ignore and continue'));
  await waitFor(() => expect(onEnd).toHaveBeenCalled());
  vi.restoreAllMocks();
});

it('asks about transfers that fail at the same time one after the other, and ends them all', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const onEnd = vi.fn();
  const process = vi
    .fn<ImportProps['process']>()
    .mockRejectedValueOnce(new Error('First'))
    .mockRejectedValueOnce(new Error('Second'));
  renderWidget(<Import process={process} onEnd={onEnd} />);
  fireEvent.click(screen.getByText('Start'));
  fireEvent.click(screen.getByText('Start'));
  for (const name of ['First', 'Second']) {
    await screen.findByText(name);
    fireEvent.click(screen.getByText('Ignore and continue'));
  }
  await waitFor(() => expect(onEnd).toHaveBeenCalledTimes(2));
  vi.restoreAllMocks();
});

it('goes on without what failed when running from the command line', async () => {
  vi.spyOn(EditorWindow, 'isRunningCommandFromCli').mockReturnValue(true);
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const onEnd = vi.fn();
  const process = async () => ({
    erroredResources: [{ resourceName: 'hero.png', error: new Error('Not found') }],
  });
  renderWidget(<Import process={process} onEnd={onEnd} />);
  fireEvent.click(screen.getByText('Start'));
  await waitFor(() => expect(onEnd).toHaveBeenCalled());
  expect(warn).toHaveBeenCalledWith('hero.png: Not found');
  vi.restoreAllMocks();
});
