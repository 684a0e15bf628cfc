import { BoundObject } from '../binding/BoundObject';
import type { PlatformExtension } from './PlatformExtension';

/** The metadata of a type, and the extension that declares it. */
export class ExtensionAndMetadata<Metadata> extends BoundObject {
  constructor(
    readonly extension: PlatformExtension,
    readonly metadata: Metadata,
  ) {
    super();
  }
  getExtension(): PlatformExtension {
    return this.extension;
  }
  getMetadata(): Metadata {
    return this.metadata;
  }
}
