/*
 * Keeps the release found last and takes it through two steps: `check` fetches the manifest and
 * has it verified, and `install` asks the user, downloads into a fresh temporary folder and has
 * the system open the file. The flags `isChecking` and `busy` keep the two from overlapping each
 * other or themselves. Both report through `tellState`, which broadcasts the version, the flag and
 * the percentage together.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { join } from 'node:path';
import type { DesktopShell, ShellWindow } from '@shell/api';
import type { Log } from '../log';
import { limitTime, readWhole } from '../requests';
import { download } from './download';
import type { ReleaseSource } from './releaseSource';
import { type Release, resolveRelease } from './resolveRelease';

/**
 * In bytes. `readWhole` returns null for anything longer, and the check then ends without a
 * change.
 */
const longestManifest = 16_384;
const shortestTimeBetweenChecks = 60_000;

export interface ReleaseState {
  /** The newer release; absent when there is none. */
  version?: string;
  busy: boolean;
  percent: number;
}

export interface RunningProgram {
  version: string;
  platform: string;
  arch: string;
}

/**
 * Looks for signed releases, and downloads, checks and opens an installer when the user asks for it. An editor without
 * a network works as before: a check that fails changes nothing.
 */
export class ReleaseUpdater {
  private release: Release | null = null;
  private isChecking = false;
  /**
   * Lets the first check through, whatever the clock says.
   */
  private lastCheck = Number.NEGATIVE_INFINITY;
  private busy = false;
  private percent = 0;

  constructor(
    private readonly shell: DesktopShell,
    private readonly source: ReleaseSource,
    private readonly program: RunningProgram,
    private readonly log: Log,
    private readonly broadcast: (state: ReleaseState) => void,
  ) {}

  async check(): Promise<void> {
    if (this.busy || this.isChecking || Date.now() - this.lastCheck < shortestTimeBetweenChecks)
      return this.tellState();
    this.isChecking = true;
    // Set before the request, so that a failed check also counts and the next one has to wait.
    this.lastCheck = Date.now();
    try {
      const manifest = await this.fetchManifest();
      if (!manifest) return;
      const { version, platform, arch } = this.program;
      // This throws before the assignment if the signature or the build is wrong, so the earlier
      // release stays. A valid manifest that offers nothing newer sets it to null.
      this.release = resolveRelease(JSON.parse(manifest), version, platform, arch, this.source.publicKey);
      this.tellState();
    } catch {
      // No network, or a manifest that isn't ours: what was found earlier stays.
    } finally {
      this.isChecking = false;
    }
  }

  async install(window: ShellWindow): Promise<void> {
    const release = this.release;
    if (this.busy || this.isChecking || !release) return;
    // Set before the first `await`: a second request to install returns at once, even while the
    // question is still open.
    this.busy = true;
    this.percent = 0;
    try {
      if (await this.isWanted(release, window)) await this.downloadAndOpen(release);
    } catch (error) {
      this.log.error('The update failed:', error);
      await this.shell.dialog.showMessageBox(window, {
        type: 'error',
        title: 'Kelvaro update',
        message: 'The installer could not be downloaded, verified or opened. Please retry.',
      });
    } finally {
      this.busy = false;
      this.tellState();
    }
  }

  private tellState(): void {
    this.broadcast({ version: this.release?.version, busy: this.busy, percent: this.percent });
  }

  private async fetchManifest(): Promise<string | null> {
    // One limit covers both the request and the reading of its body.
    const signal = limitTime(null, 12_000);
    const response = await fetch(`${this.source.baseUrl}latest.json`, {
      redirect: 'error',
      cache: 'no-store',
      signal,
    });
    const manifest = await readWhole(response, signal, longestManifest);
    // An empty body gives an empty string, which `check` treats like null.
    return response.ok && manifest ? manifest.toString() : null;
  }

  private async isWanted({ version }: Release, window: ShellWindow): Promise<boolean> {
    const answer = await this.shell.dialog.showMessageBox(window, {
      type: 'question',
      message: `Update Kelvaro to ${version}?`,
      detail:
        'Save your projects first. Kelvaro will download, verify and open the installer. Close the editor before replacing the app.',
      buttons: ['Download update', 'Cancel'],
      defaultId: 0,
      cancelId: 1,
    });
    return answer === 0;
  }

  private async downloadAndOpen({ filename, sha256 }: Release): Promise<void> {
    // Shows the windows that the install is busy at 0 percent, before the first bytes arrive.
    this.tellState();
    const folder = await mkdtemp(join(this.shell.app.getPath('temp'), 'Kelvaro-update-'));
    try {
      const signal = limitTime(null, 1_200_000);
      const response = await fetch(this.source.baseUrl + filename, { redirect: 'error', signal });
      const installer = join(folder, filename);
      // Throws unless size and digest fit, so the system never gets to open a file that failed the
      // check.
      await download(response, signal, installer, sha256, (percent) => {
        this.percent = percent;
        this.tellState();
      });
      // A text that isn't empty describes a failure. After a success the folder stays, since the
      // opened installer lies in it.
      const problem = await this.shell.system.openPath(installer);
      if (problem) throw new Error(problem);
    } catch (error) {
      // A folder that can't be removed must not hide the error that led here.
      await rm(folder, { recursive: true, force: true }).catch(() => {});
      throw error;
    }
  }
}
