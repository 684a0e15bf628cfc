/*
 * Builds one flat list of sources by asking each maker for each resource kind. Entries are ordered
 * by maker first and by kind second, and a maker that returns nothing for a kind adds no entry.
 */
import type { ResourceSource } from '@editor/resources/ResourceSource';
import { allResourceKinds } from '@editor/resources/resourceKinds';
import {
  makeProjectResourcesSource,
  makeUrlResourceSource,
} from '@editor/resources/sources/commonResourceSources';
import { makeUploadSource } from '@editor/resources/sources/makeUploadSource';
import { makeResourceStoreSource } from '@editor/stores/resources/makeResourceStoreSource';

export const browserResourceSources: ResourceSource[] = [
  makeUploadSource,
  makeResourceStoreSource,
  makeProjectResourcesSource,
  makeUrlResourceSource,
].flatMap((makeSource) => allResourceKinds.flatMap((kind) => makeSource(kind) ?? []));
