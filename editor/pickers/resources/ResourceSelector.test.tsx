// @vitest-environment happy-dom
import { createCoreLibrary } from '@core/initialize';
import type { Project } from '@core/library';
import { makeResourceExternalEditors } from '@editor/resources/externalEditors/externalEditors';
import { ResourceManagementContext } from '@editor/resources/ResourceManagementContext';
import type { ResourceManagementProps } from '@editor/resources/ResourceManagementProps';
import type { ResourceSource } from '@editor/resources/ResourceSource';
import { addResourcesToProject } from '@editor/resources/resourceEdits';
import { getResourceKindMetadata } from '@editor/resources/resourceKinds';
import { makeUrlResourceSource } from '@editor/resources/sources/commonResourceSources';
import { useNewResourceDialog } from '@editor/resources/sources/useNewResourceDialog';
import type { StorageProvider } from '@editor/storage/StorageProvider';
import { msg } from '@foundation/i18n';
import { screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import type { ReactNode } from 'react';
import { expect, it, vi } from 'vitest';
import { ResourceSelector } from './ResourceSelector';

vi.stubGlobal('vn', createCoreLibrary());
// The URL is verified while the test goes on.
vi.stubGlobal('fetch', async () => new Response());

const urlSource = makeUrlResourceSource(getResourceKindMetadata('image')!);
const selectFiles = vi.fn();
const editExternally = vi.fn(async () => null);
const resourceSources: ResourceSource[] = [
  urlSource,
  {
    ...urlSource,
    name: 'files',
    displayName: msg('Files'),
    selectResourcesHeadless: selectFiles,
    renderComponent: () => null,
  },
  { ...urlSource, name: 'upload', displayName: msg('Upload'), onlyForStorageProvider: 'Cloud' },
];
const getStorageProvider = () => ({ internalName: 'LocalFile' }) as StorageProvider;
const makeImage = (name: string) => Object.assign(new vn.ImageResource(), { name, file: name });

function Frame({ project, children }: { project: Project; children: ReactNode }) {
  const { onChooseResource, renderNewResourceDialog } = useNewResourceDialog(project);
  const value: ResourceManagementProps = {
    getStorageProvider,
    getStorageProviderResourceOperations: () => null,
    resourceSources,
    resourceExternalEditors: makeResourceExternalEditors(editExternally),
    resourceCustomPropertyConfigs: [],
    onChooseResource,
    // The name of a resource is in the field before its file has arrived.
    onFetchNewlyAddedResources: () => new Promise(() => {}),
  };
  return (
    <ResourceManagementContext value={value}>
      {children}
      {renderNewResourceDialog({ fileMetadata: null, getStorageProvider, resourceSources })}
    </ResourceManagementContext>
  );
}

function show() {
  const project = new vn.Project();
  addResourcesToProject(project, [makeImage('hero.png'), makeImage('sky.png')]);
  const onChange = vi.fn();
  const { user } = renderWidget(
    <Frame project={project}>
      <ResourceSelector
        project={project}
        resourceKind="image"
        initialResourceName="hero.png"
        onChange={onChange}
      />
    </Frame>,
  );
  const chooseFrom = async (source: string) => {
    await user.click(await screen.findByRole('button', { name: 'Replace' }));
    expect(screen.queryByText('Upload')).toBeNull();
    await user.click(screen.getByRole('option', { name: source }));
  };
  return { project, user, onChange, chooseFrom, field: screen.getByRole<HTMLInputElement>('combobox') };
}

it.each(['{Enter}', '{Tab}'])('takes the only name that a typed text can mean with %s', async (key) => {
  const { user, field, onChange } = show();
  await user.tripleClick(field);
  await user.keyboard(`SK${key}`);
  expect(onChange.mock.calls).toEqual([['sky.png']]);
  expect(field.value).toBe('sky.png');
});

it('only reports names that exist', async () => {
  const { user, field, onChange } = show();
  await user.tripleClick(field);
  await user.keyboard('.png{Enter}');
  screen.getByText('This resource does not exist in the game');
  expect(onChange).not.toHaveBeenCalled();

  await user.click(screen.getByRole('option', { name: 'sky.png' }));
  expect(onChange.mock.calls).toEqual([['sky.png']]);
  expect(screen.queryByText('This resource does not exist in the game')).toBeNull();
});

it('adds what a source gives, and keeps its value when a source fails or is canceled', async () => {
  const alert = vi.fn();
  vi.stubGlobal('alert', alert);
  const { project, user, field, onChange, chooseFrom } = show();
  selectFiles.mockRejectedValueOnce(new Error('Unreadable'));
  await chooseFrom('Files');
  await expect.poll(() => alert).toHaveBeenCalledWith(expect.stringContaining('Unreadable'));
  await chooseFrom('Use a public URL');
  await user.click(await screen.findByRole('button', { name: 'Cancel' }));
  expect(field.value).toBe('hero.png');

  await chooseFrom('Use a public URL');
  await user.type(await screen.findByLabelText('Resource URL'), 'https://a.test/big%20tree.png?v=2');
  await user.click(screen.getByRole('button', { name: 'Choose' }));
  await expect.poll(() => field.value).toBe('big tree.png');
  await user.click(document.body);
  expect(onChange.mock.calls).toEqual([['big tree.png']]);
  expect(project.getResourcesManager().getResource('big tree.png').getFile()).toBe(
    'https://a.test/big%20tree.png?v=2',
  );
});

it.each([
  ['Create with Chirp', 'a recording', '', ''],
  ['Edit with Chirp', 'a sound that was made with it', '{"jfxr":{"data":"{}"}}', 'hit.ogg'],
])('offers "%s" for %s', async (label, _, metadata, editedName) => {
  const project = new vn.Project();
  const sound = Object.assign(new vn.AudioResource(), { name: 'hit.ogg', file: 'hit.ogg', metadata });
  addResourcesToProject(project, [sound]);
  const { user } = renderWidget(
    <Frame project={project}>
      <ResourceSelector
        project={project}
        resourceKind="audio"
        initialResourceName="hit.ogg"
        onChange={() => {}}
      />
    </Frame>,
  );
  await user.click(screen.getByRole('button', { name: label }));
  expect(editExternally).toHaveBeenLastCalledWith(
    expect.objectContaining({ name: 'chirp' }),
    expect.objectContaining({
      resourceNames: [editedName],
      extraOptions: expect.objectContaining({ name: editedName, existingMetadata: metadata }),
    }),
  );
});
