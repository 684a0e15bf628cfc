import { msg } from '@foundation/i18n';
import { isDesktop } from '@foundation/optionalRequire';
import { definePreferences, preference } from '@foundation/preferences/preference';

export type ResourcesImporationBehavior = 'import' | 'relative' | 'ask';

export const resourcePreferences = definePreferences({
  /** By project file, then by kind of resource: the folder where one was last chosen. */
  projectLastUsedPaths: preference<Readonly<Record<string, Readonly<Record<string, string>>>>>({}),
  resourcesImporationBehavior: preference<ResourcesImporationBehavior>('ask', {
    section: 'dialogs',
    id: 'resources-importation-behavior',
    label: msg('Importing resources outside from the project folder'),
    choices: [
      ['import', msg('Copy them into the project folder')],
      ['relative', msg('Keep their original location')],
      ['ask', msg('Ask every time')],
    ],
    isShown: () => isDesktop,
  }),
  watchProjectFolderFilesForLocalProjects: preference(true, {
    section: 'other',
    id: 'watch-project-folder-files',
    label: msg(
      'Watch the project folder for file changes in order to refresh the resources used in the editor (images, 3D models, fonts, etc.)',
    ),
    isShown: () => isDesktop,
  }),
});
