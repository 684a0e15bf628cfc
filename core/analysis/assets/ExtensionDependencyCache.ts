import { BoundObject } from '../../binding/BoundObject';
import type { EventsFunctionsExtension } from '../../events/extensions/EventsFunctionsExtension';
import type { vnObject } from '../../model/objects/vnObject';
import type { Project } from '../../project/Project';
import { ExtensionsScan } from '../usage/ExtensionsScan';

/** Caches which extensions of a project need which others, while several objects are exported. */
export class ExtensionDependencyCache extends BoundObject {
  private readonly needs = new Map<EventsFunctionsExtension, ReadonlySet<string>>();

  /** The extensions of the project without which an object wouldn't work, directly or through others. */
  findRequiredExtensions(project: Project, object: vnObject): Set<EventsFunctionsExtension> {
    const scan = new ExtensionsScan(project);
    scan.addObject(object);
    const required = new Set<EventsFunctionsExtension>();
    const add = (names: ReadonlySet<string>) => {
      for (const extension of project.extensions) {
        if (!names.has(extension.name) || required.has(extension)) continue;
        required.add(extension);
        add(this.findNeedsOf(project, extension));
      }
    };
    add(scan.found);
    return required;
  }

  private findNeedsOf(project: Project, extension: EventsFunctionsExtension): ReadonlySet<string> {
    const known = this.needs.get(extension);
    if (known) return known;
    const scan = new ExtensionsScan(project);
    scan.addExtension(extension);
    this.needs.set(extension, scan.found);
    return scan.found;
  }
}
