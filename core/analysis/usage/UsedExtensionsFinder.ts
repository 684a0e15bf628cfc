import { BoundObject } from '../../binding/BoundObject';
import { SetString, VectorString } from '../../binding/collections';
import type { EventsFunctionsExtension } from '../../events/extensions/EventsFunctionsExtension';
import { walkSheets } from '../../events/walkEvents';
import type { Project } from '../../project/Project';
import type { EventsPlace } from '../../scopes/EventsPlace';
import { ExtensionsScan } from './ExtensionsScan';

/** The names of the extensions that something uses, built-in ones included. */
export class UsedExtensionsResult extends BoundObject {
  constructor(private readonly names: ReadonlySet<string>) {
    super();
  }
  getUsedExtensions(): SetString {
    return new SetString(new Set(this.names));
  }
}

export class UsedExtensionsFinder {
  static scanProject(project: Project): UsedExtensionsResult {
    const scan = new ExtensionsScan(project);
    scan.addProject();
    return new UsedExtensionsResult(scan.found);
  }
  static scanEventsFunctionsExtension(
    project: Project,
    extension: EventsFunctionsExtension,
  ): UsedExtensionsResult {
    const scan = new ExtensionsScan(project);
    scan.addExtension(extension);
    return new UsedExtensionsResult(scan.found);
  }

  /** The extensions of the project that use another one of them. */
  static findExtensionsDependentOn(project: Project, extension: EventsFunctionsExtension): VectorString {
    const isDependent = (candidate: EventsFunctionsExtension) => {
      const scan = new ExtensionsScan(project);
      scan.addExtension(candidate);
      return scan.found.has(extension.name);
    };
    return new VectorString(project.extensions.filter(isDependent).map(({ name }) => name));
  }

  /** The scenes and external events whose events call an extension. */
  static findSheetsDependentOn(project: Project, extension: EventsFunctionsExtension): EventsPlace[] {
    const places: EventsPlace[] = [];
    walkSheets(project, {
      sheet(events, scope) {
        const scan = new ExtensionsScan(project);
        scan.addEvents(events, scope);
        if (scan.found.has(extension.name)) places.push(scope.place);
        return false;
      },
    });
    return places;
  }
}
