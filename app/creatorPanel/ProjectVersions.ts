import { exists } from '../files/exists';

/** Which project file was made of which: each change of the panel is a new file, and the former one leads back. */
export class ProjectVersions {
  private readonly former = new Map<string, string>();
  private readonly newer = new Map<string, string>();

  add(original: string, copy: string): void {
    this.former.set(copy, original);
    this.newer.set(original, copy);
  }

  getFormer(file: string | null): Promise<string | null> {
    return findFile(this.former, file);
  }

  /** The latest of several. */
  getNewer(file: string | null): Promise<string | null> {
    return findFile(this.newer, file);
  }
}

/** The user may have deleted it. */
async function findFile(versions: ReadonlyMap<string, string>, file: string | null): Promise<string | null> {
  const found = file === null ? undefined : versions.get(file);
  return found !== undefined && (await exists(found)) ? found : null;
}
