import { BoundObject } from '../binding/BoundObject';
import type { Project } from '../project/Project';

export type PackageTarget = 'cordova' | 'electron' | 'facebookInstantGames';

/** What to export a whole game as. Without a target, it becomes a folder for any web server. */
export class ExportOptions extends BoundObject {
  static readonly cordova = 'cordova';
  static readonly electron = 'electron';
  static readonly facebookInstantGames = 'facebookInstantGames';

  target?: PackageTarget;
  fallbackAuthor?: { readonly id: string; readonly username: string };

  playServiceUrl = '';
  platformUrl = '';

  constructor(
    readonly project: Project,
    readonly folder: string,
  ) {
    super();
  }

  setTarget(target: string): void {
    const targets: readonly string[] = [
      ExportOptions.cordova,
      ExportOptions.electron,
      ExportOptions.facebookInstantGames,
    ];
    if (!targets.includes(target)) throw new RangeError(`Games can't be exported as "${target}".`);
    this.target = target as PackageTarget;
  }
  /** The fallback author, for projects that name none. */
  setFallbackAuthor(id: string, username: string): void {
    this.fallbackAuthor = { id, username };
  }
  /** Where players meet. Only games that are played together get it. */
  setPlayServiceUrl(url: string): void {
    this.playServiceUrl = url;
  }
  /** The games platform of the editor. Only games with a wallet get it. */
  setPlatformUrl(url: string): void {
    this.platformUrl = url;
  }
}
