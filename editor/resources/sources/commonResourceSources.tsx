/** The sources that both variants have. */

import { msg, t } from '@foundation/i18n';
import { loadLater } from '@foundation/loadLater';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { Row } from '@ui/layout/Row';
import type { ResourceSource } from '../ResourceSource';
import type { ResourceKindMetadata } from '../resourceKinds';
import { runHeadlessSource } from './runHeadlessSource';

/**
 * Imported dynamically, which keeps the grid and its 3D preview out of the code that loads with
 * this module.
 */
const ProjectResourcesChooser = loadLater(
  async () => (await import('./ProjectResourcesChooser')).ProjectResourcesChooser,
);
const UrlResourceChooser = loadLater(async () => (await import('./UrlResourceChooser')).UrlResourceChooser);

/** Files of the user's computer, which each variant picks in its own way. */
export function makeDeviceFilesSource(
  name: string,
  kind: string,
  selectResourcesHeadless: NonNullable<ResourceSource['selectResourcesHeadless']>,
): ResourceSource {
  // Held in a constant because its own button passes the whole source to runHeadlessSource. The
  // reference is read on a click, long after the assignment.
  const source: ResourceSource = {
    name,
    kind,
    displayName: msg('File(s) from your device'),
    displayTab: 'import',
    shouldCreateResource: true,
    shouldGuessAnimationsFromName: true,
    selectResourcesHeadless,
    // Drawn when the dialog started with another source. As the initial source, NewResourceDialog
    // runs it directly and shows no button.
    renderComponent: (props) => (
      <Row justifyContent="center">
        <RaisedButton
          primary
          label={props.options.multiSelection ? t('Choose one or more files') : t('Choose a file')}
          onClick={() => runHeadlessSource(source, props)}
        />
      </Row>
    ),
  };
  return source;
}

export function makeProjectResourcesSource({ kind }: ResourceKindMetadata): ResourceSource {
  // Contains the kind, as in "project-resources-image", and is reported with each choice so that
  // askForResources can find this source again.
  const name = `project-resources-${kind}`;
  // The chosen resources already belong to the project. With shouldCreateResource false,
  // chooseResources just returns their names, and chooseNewFile doesn't delete the one that it
  // copied from.
  return {
    name,
    kind,
    displayName: msg('Project resources'),
    displayTab: 'standalone',
    shouldCreateResource: false,
    shouldGuessAnimationsFromName: false,
    hideInResourceEditor: true,
    // In a host that keeps no selection, clicks have no effect, but a double click still chooses.
    renderComponent: ({
      project,
      options,
      selectedResources = [],
      onResourcesSelected,
      onChooseResources,
    }) => (
      <ProjectResourcesChooser
        project={project}
        resourceKind={kind}
        multiSelection={options.multiSelection}
        selectedResources={selectedResources}
        onResourcesSelected={(resources) => onResourcesSelected?.(resources)}
        onChoose={(chosen) => onChooseResources({ selectedResources: chosen, selectedSourceName: name })}
      />
    ),
    // Works on the selection that the host holds, as it is rendered apart from the grid.
    renderPrimaryAction: ({ selectedResources, onChooseResources }) => (
      <DialogPrimaryButton
        key="select"
        primary
        label={
          selectedResources.length > 1
            ? t('Select {0} resources', { 0: selectedResources.length })
            : t('Select resource')
        }
        disabled={selectedResources.length === 0}
        onClick={() => onChooseResources({ selectedResources, selectedSourceName: name })}
      />
    ),
  };
}

export function makeUrlResourceSource({ kind, createNewResource }: ResourceKindMetadata): ResourceSource {
  const name = `url-chooser-${kind}`;
  // These resources are new: chooseResources adds them to the project, while chooseNewFile copies
  // the file and origin of the first and then deletes it.
  return {
    name,
    kind,
    displayName: msg('Use a public URL'),
    displayTab: 'import',
    shouldCreateResource: true,
    shouldGuessAnimationsFromName: false,
    renderComponent: ({ options, onChooseResources }) => (
      <UrlResourceChooser
        multiSelection={options.multiSelection}
        createNewResource={createNewResource}
        onChooseResources={(selectedResources) =>
          onChooseResources({ selectedResources, selectedSourceName: name })
        }
      />
    ),
  };
}
