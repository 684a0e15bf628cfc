import type { ResourceData } from '@core/tables/savedFormat';
import { loadFile } from './loadFile';
import type { ResourceLoader } from './ResourceManager';

/** Text files that extensions parse themselves: descriptions of bitmap fonts and texture atlases. */
export class TextLoader implements ResourceLoader {
  private readonly texts = new Map<string, string>();

  async load(resource: ResourceData, url: string): Promise<void> {
    this.texts.set(resource.name, await loadFile(url, 'text'));
  }
  unload(resource: ResourceData): void {
    this.texts.delete(resource.name);
  }
  /** Undefined when it isn't loaded. */
  get(name: string): string | undefined {
    return this.texts.get(name);
  }
}
