// @vitest-environment happy-dom
import type { SaveAsLocation } from '@editor/storage/StorageProvider';
import { fireEvent, screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { LocalFileStorageProvider } from './LocalFileStorageProvider';

vi.mock('@foundation/optionalRequire', async () => {
  const { localModules } = await import('../testing/localModules');
  return {
    isDesktop: true,
    optionalRequire: (name: keyof typeof localModules) => localModules[name] ?? null,
  };
});

function Chooser({ onChange }: { onChange: (location: SaveAsLocation | null) => void }) {
  const [saveAsLocation, setSaveAsLocation] = useState<SaveAsLocation | null>(null);
  return LocalFileStorageProvider.renderNewProjectSaveAsLocationChooser!({
    projectName: 'Moon',
    saveAsLocation,
    newProjectsDefaultFolder: '/games/My project',
    setSaveAsLocation(location) {
      setSaveAsLocation(location);
      onChange(location);
    },
  });
}

it('takes the folder that is typed, and never one that only this start of the app knows', () => {
  const onChange = vi.fn();
  renderWidget(<Chooser onChange={onChange} />);
  const field = screen.getByRole<HTMLInputElement>('textbox');
  for (const [typed, folder] of [
    ['/other/disk', '/other/disk'],
    ['', '/games/My project'],
    ['Space', '/games/Space'],
  ]) {
    fireEvent.change(field, { target: { value: typed } });
    fireEvent.blur(field);
    expect(field.value).toBe(folder);
  }
  expect(onChange).toHaveBeenLastCalledWith({ fileIdentifier: '/games/Space/Moon.json' });
});

it('opens paths from the command line, and leaves URLs and ids to other providers', () => {
  const read = (project: string) =>
    LocalFileStorageProvider.getFileMetadataFromAppArguments!({ _: [project] });
  expect(read('games/a.json')).toEqual({ fileIdentifier: 'games/a.json' });
  expect(read('https://host.example/a.json')).toBeNull();
  expect(read('0b5e7c1a-3f9d-4c1e-8a52-6d1f0e9b7c24')).toBeNull();
});
