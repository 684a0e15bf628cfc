/*
 * Implements a storage provider on top of a map that the caller hands over, with file identifiers
 * as keys and serialized projects as values. Opening reads from that map and both ways of saving
 * write to it through one helper, so a saved project can be opened again under the identifier that
 * the save returned.
 */
import type { Project } from '@core/library';
import { serializeToJSObject } from '@editor/project/serialization/serialization';
import type { StorageProvider } from '@editor/storage/StorageProvider';
import { msg } from '@foundation/i18n';

/** Keeps projects for as long as the page lives, by their names. */
export function makeMemoryStorageProvider(projects: Map<string, object>): StorageProvider {
  const save = (project: Project, fileIdentifier: string) => {
    projects.set(fileIdentifier, serializeToJSObject(project) as object);
    return {
      wasSaved: true,
      fileMetadata: { fileIdentifier, gameId: project.getProjectUuid(), lastModifiedDate: Date.now() },
    };
  };
  return {
    internalName: 'Memory',
    name: msg('Memory'),
    getFileMetadataFromAppArguments: ({ _: [fileIdentifier] }) =>
      fileIdentifier ? { fileIdentifier } : null,
    createOperations: () => ({
      onOpenWithPicker: async () => ({ fileIdentifier: [...projects.keys()][0]! }),
      async onOpen({ fileIdentifier }) {
        const content = projects.get(fileIdentifier);
        if (!content) throw new Error(`There is no project "${fileIdentifier}".`);
        return { content };
      },
      onSaveProject: async (project, { fileIdentifier }) => save(project, fileIdentifier),
      // A project named Lighthouse goes to the key "Lighthouse - Copy", and doing it a second time
      // replaces that entry.
      onSaveProjectAs: async (project) => save(project, `${project.getName()} - Copy`),
    }),
  };
}
