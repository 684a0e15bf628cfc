// @vitest-environment happy-dom
import path from 'node:path';
import { createCoreLibrary } from '@core/initialize';
import type { Project } from '@core/library';
import type { ResourceManagementProps } from '@editor/resources/ResourceManagementProps';
import type { ResourceSource } from '@editor/resources/ResourceSource';
import { getResourceKindMetadata } from '@editor/resources/resourceKinds';
import { chooseResources } from '@editor/resources/sources/chooseResources';
import { useNewResourceDialog } from '@editor/resources/sources/useNewResourceDialog';
import type { StorageProvider } from '@editor/storage/StorageProvider';
import { screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, it, vi } from 'vitest';
import { setStoreOrigin } from '../install/addAssetToProject';
import { makeResourceStoreSource } from './makeResourceStoreSource';

// Puts the core library where the code expects it, as a global.
vi.stubGlobal('vn', createCoreLibrary());
// Vitest moves this above the imports, so the modules loaded there get the fake as well. Every
// file read gives the single byte 1, and a module other than path and fs counts as absent.
vi.mock('@foundation/optionalRequire', () => ({
  optionalRequire: (name: string) =>
    ({ path, fs: { promises: { readBytes: async () => new Uint8Array([1]) } } })[name] ?? null,
}));

const url = 'https://store.example.org/jump.wav';
/**
 * The real source, with only its availability and its component replaced: one button stands in for
 * the whole store and selects the fixed url.
 */
const source: ResourceSource = {
  ...makeResourceStoreSource(getResourceKindMetadata('audio')!)!,
  isAvailable: () => true,
  renderComponent: ({ onSelectUrl }) => (
    <button type="button" onClick={() => onSelectUrl?.(url)}>
      Jump
    </button>
  ),
};
const setting = {
  fileMetadata: null,
  // The cast lets a provider with nothing but a name pass for a whole one.
  getStorageProvider: () => ({ internalName: 'LocalFile' }) as StorageProvider,
  resourceSources: [source],
};

/**
 * Plays the part of a resource field: it starts the choice, renders the dialog that the hook
 * provides, and reports the chosen names, or undefined if there was no choice.
 */
function Field({ project, onChange }: { project: Project; onChange(names?: string[]): void }) {
  const { onChooseResource, renderNewResourceDialog } = useNewResourceDialog(project);
  const management = { ...setting, onChooseResource, onFetchNewlyAddedResources: async () => {} };
  const choose = async () => {
    const chosen = await chooseResources(project, management as unknown as ResourceManagementProps, source);
    onChange(chosen?.resourceNames);
  };
  return (
    <>
      <button type="button" onClick={() => void choose()}>
        Choose
      </button>
      {renderNewResourceDialog(setting)}
    </>
  );
}

it('stays open until a sound that the project has already is chosen', async () => {
  const project = new vn.Project();
  project.setProjectFile('/game/game.json');
  const sound = new vn.AudioResource();
  sound.setName('jump.wav');
  sound.setFile('assets/jump.wav');
  // Marks the project's sound as coming from the same url that the button selects, which is what
  // makes it one that the project has already.
  setStoreOrigin(sound, url);
  project.getResourcesManager().addResource(sound);
  const answers: ((response: Response) => void)[] = [];
  // Requests hang until the test resolves them, so that it can look at the dialog in the middle of
  // a download.
  vi.stubGlobal('fetch', () => new Promise((resolve) => answers.push(resolve)));

  const onChange = vi.fn();
  const { user } = renderWidget(<Field project={project} onChange={onChange} />);
  await user.click(screen.getByText('Choose'));
  await user.click(await screen.findByText('Jump'));
  await user.click(screen.getByRole('button', { name: 'Add to project' }));
  // Waits until the download has begun; before that, an open dialog would prove little.
  await expect.poll(() => answers).toHaveLength(1);
  // The user can't apply a dialog below it yet, which has the former sound.
  screen.getByRole('dialog');
  // The same byte that the faked file system returns, so the download equals the file in the
  // project.
  answers[0]!(new Response(new Uint8Array([1])));
  await expect.poll(() => screen.queryByRole('dialog')).toBeNull();
  // Exactly one call, with the name of the existing sound and not of a second copy.
  expect(onChange.mock.calls).toEqual([[['jump.wav']]]);
});
