import type { PreparedGame, Project } from '@core/library';
import { prepareGame } from '@editor/preview/prepareGame';
import type { i18n } from '@foundation/i18n';
import type { ConfirmOptions } from '@ui/dialogs/AlertDialogContext';
import type { ReactNode } from 'react';

/** In the order of an export. Empty before the first one; a failure leaves the step where it happened. */
export type ExportStep =
  '' | 'register' | 'export' | 'resources-download' | 'compress' | 'upload' | 'waiting-for-build' | 'done';

export interface FallbackAuthor {
  id: string;
  username: string;
}

export interface ExportPipelineContext<State = unknown> {
  project: Project;
  exportState: State;
  i18n: typeof i18n;
  updateStepProgress(current: number, max: number): void;
  /** Absent when there is nobody to ask. */
  showConfirmation?(options: ConfirmOptions): Promise<boolean>;
  /** What takes long to make of the game: for `launchExport`, which uses it before the project can change. */
  game?: PreparedGame;
}

/** The work of an export. Each step gets the result of the one before. */
export interface ExportSteps<
  State = unknown,
  Prepared = unknown,
  Exported = unknown,
  Downloaded = unknown,
  Compressed = unknown,
> {
  /** The file or folder that the export writes, where another one could write it, too: those take turns. */
  getOutputPath?(context: ExportPipelineContext<State>): string;
  /** Whatever may take long: what is edited meanwhile is still exported. */
  prepareExporter(context: ExportPipelineContext<State>): Promise<Prepared>;
  /** Exports the game before anything is awaited: an edit would outdate the code of its extensions. */
  launchExport(
    context: ExportPipelineContext<State>,
    prepared: Prepared,
    fallbackAuthor: FallbackAuthor | null,
  ): Promise<Exported>;
  launchResourcesDownload(context: ExportPipelineContext<State>, exported: Exported): Promise<Downloaded>;
  launchCompression(context: ExportPipelineContext<State>, downloaded: Downloaded): Promise<Compressed>;
}

export interface ExportHeaderProps<State> {
  project: Project;
  exportState: State;
  updateExportState(update: (previous: State) => State): void;
  isExporting: boolean;
  exportStep: ExportStep;
}

export interface ExportFlowProps {
  disabled: boolean;
  launchExport(): void;
  isExporting: boolean;
  exportStep: ExportStep;
  stepCurrentProgress: number;
  stepMaxProgress: number;
}

/** One way to export a game: its steps, and the screens that `ExportLauncher` shows around them. */
export interface ExportPipeline<State = unknown, Compressed = unknown>
  extends ExportSteps<State, unknown, unknown, unknown, Compressed> {
  name: string;
  packageNameWarningType?: 'mobile' | 'desktop';
  getInitialExportState(project: Project): State;
  canLaunchBuild(exportState: State, errored: boolean, exportStep: ExportStep): boolean;
  /** Whether the dialog must stay open. */
  isNavigationDisabled(exportStep: ExportStep, errored: boolean): boolean;
  renderTutorial?(): ReactNode;
  renderHeader(props: ExportHeaderProps<State>): ReactNode;
  renderExportFlow(props: ExportFlowProps): ReactNode;
  renderDoneFooter?(props: { compressionOutput: Compressed; exportState: State }): ReactNode;
}

export interface RunOptions {
  fallbackAuthor?: FallbackAuthor | null;
  onStep?(step: ExportStep): void;
  /** Resolves when the code of the project's extensions is written, and rejects if it couldn't be. */
  ensureLoadSucceeded(): Promise<void>;
}

/** By output path: the last export into it, which may still wait for the ones before. */
const exportsInto = new Map<string, Promise<unknown>>();

/** Runs the steps in order. Rejects with the error of the first one that fails. */
export async function runExportSteps<State, Prepared, Exported, Downloaded, Compressed>(
  steps: ExportSteps<State, Prepared, Exported, Downloaded, Compressed>,
  context: ExportPipelineContext<State>,
  { fallbackAuthor = null, onStep, ensureLoadSucceeded }: RunOptions,
): Promise<Compressed> {
  const run = async () => {
    const prepared = await steps.prepareExporter(context);
    const game = await prepareGame(context.project, ensureLoadSucceeded);
    const exported = await steps.launchExport({ ...context, game }, prepared, fallbackAuthor);
    onStep?.('resources-download');
    const downloaded = await steps.launchResourcesDownload(context, exported);
    onStep?.('compress');
    return steps.launchCompression(context, downloaded);
  };
  onStep?.('export');
  const path = steps.getOutputPath?.(context);
  if (path === undefined) return run();
  const running = (exportsInto.get(path) ?? Promise.resolve()).catch(() => {}).then(run);
  exportsInto.set(path, running);
  try {
    return await running;
  } finally {
    if (exportsInto.get(path) === running) exportsInto.delete(path);
  }
}
