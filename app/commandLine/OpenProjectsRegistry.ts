import { mkdirSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { writeAtOnce } from '../files/moveAndRemove';
import { isProcessAlive } from './isProcessAlive';

/** Normalizes a project path, identically in every process of the app. URLs stay as they are. */
export function normalizeFileIdentifier(
  identifier: string | null | undefined,
  platform: string = process.platform,
): string | null {
  if (!identifier) return null;
  if (/^[a-z][a-z\d+.-]+:\/\//i.test(identifier)) return identifier;
  const path = resolve(identifier);
  return platform === 'win32' ? path.toLowerCase() : path;
}

/**
 * Which project each editor window has open. Every process writes a file of its own, named after its pid, so that a run
 * from the command line can see what the others have open; files of exited processes don't count.
 */
export class OpenProjectsRegistry {
  private readonly folder: string;
  private readonly ownFile: string;
  /** As the pages name them: the id of a project in the cloud would be lost as a path. */
  private readonly windows = new Map<number, string>();

  constructor(userDataFolder: string) {
    this.folder = join(userDataFolder, 'open-projects');
    this.ownFile = join(this.folder, `${process.pid}.json`);
  }

  getWindowFileIdentifier(windowId: number): string | null {
    return this.windows.get(windowId) ?? null;
  }

  setWindowFileIdentifier(windowId: number, fileIdentifier: string | null): void {
    if (fileIdentifier) this.windows.set(windowId, fileIdentifier);
    else this.windows.delete(windowId);
    this.store();
  }

  clearWindowFileIdentifier(windowId: number): void {
    if (this.windows.delete(windowId)) this.store();
  }

  readOpenProjectFileIdentifiers(): string[] {
    let files: string[];
    try {
      files = readdirSync(this.folder);
    } catch {
      return [];
    }
    return files
      .filter((name) => isProcessAlive(Number.parseInt(name, 10)))
      .flatMap((name) => readList(join(this.folder, name)));
  }

  private store(): void {
    if (this.windows.size === 0) {
      rmSync(this.ownFile, { force: true });
      return;
    }
    const identifiers = [...this.windows.values()].map((identifier) => normalizeFileIdentifier(identifier));
    mkdirSync(this.folder, { recursive: true });
    writeAtOnce(this.ownFile, JSON.stringify(identifiers));
  }
}

function readList(path: string): string[] {
  try {
    const list: unknown = JSON.parse(readFileSync(path, 'utf8'));
    return Array.isArray(list) ? list.filter((item) => typeof item === 'string') : [];
  } catch {
    // Its process has just exited, and removed it.
    return [];
  }
}
