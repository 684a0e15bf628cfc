import type { ResourceSource } from '@editor/resources/ResourceSource';
import { allResourceKinds } from '@editor/resources/resourceKinds';
import {
  makeProjectResourcesSource,
  makeUrlResourceSource,
} from '@editor/resources/sources/commonResourceSources';
import { makeUploadSource } from '@editor/resources/sources/makeUploadSource';

export const browserResourceSources: ResourceSource[] = [
  makeUploadSource,
  makeProjectResourcesSource,
  makeUrlResourceSource,
].flatMap((makeSource) => allResourceKinds.map(makeSource));
