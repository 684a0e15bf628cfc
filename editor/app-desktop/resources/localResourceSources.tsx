/*
 * Builds the desktop's list of resource sources, grouped by maker and then by resource kind. The
 * source for local files can be used without any interface, through selectResourcesHeadless, or
 * through a button that hands the same source to runHeadlessSource.
 */
import type { ResourceSource } from '@editor/resources/ResourceSource';
import { allResourceKinds, type ResourceKindMetadata } from '@editor/resources/resourceKinds';
import {
  makeProjectResourcesSource,
  makeUrlResourceSource,
} from '@editor/resources/sources/commonResourceSources';
import { runHeadlessSource } from '@editor/resources/sources/runHeadlessSource';
import { localFileStorageProviderName } from '@editor/storage/storageProviderNames';
import { msg, t } from '@foundation/i18n';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Row } from '@ui/layout/Row';

function makeLocalFileOpenerResourceSource(kindMetadata: ResourceKindMetadata): ResourceSource {
  // The source needs a name because its own button refers to it. That works since the click
  // handler runs long after the constant is set.
  const source: ResourceSource = {
    name: `local-file-opener-${kindMetadata.kind}`,
    kind: kindMetadata.kind,
    displayName: msg('File(s) from your device'),
    displayTab: 'import',
    onlyForStorageProvider: localFileStorageProviderName,
    shouldCreateResource: true,
    shouldGuessAnimationsFromName: true,
    selectResourcesHeadless: async (context) =>
      (await import('./selectLocalFiles')).selectLocalFiles(kindMetadata, context),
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

/**
 * Makers are passed straight to map, so they also receive the index and the array as further
 * arguments. Each result is kept as it is, even an empty one.
 */
export const localResourceSources: ResourceSource[] = [
  makeLocalFileOpenerResourceSource,
  makeProjectResourcesSource,
  makeUrlResourceSource,
].flatMap((makeSource) => allResourceKinds.map(makeSource));
