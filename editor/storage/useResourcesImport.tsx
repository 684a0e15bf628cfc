import { t } from '@foundation/i18n';
import { loadLater } from '@foundation/loadLater';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { type ReactNode, Suspense, useRef, useState } from 'react';
import type { ResourceTransferResult } from './ResourceTransfers';

const ResourcesImportDialog = loadLater(
  async () => (await import('./ResourcesImportDialog')).ResourcesImportDialog,
);

/** In milliseconds: shorter transfers show no dialog, which would only flash. */
const timeWithoutDialog = 300;

interface Run {
  isSlow: boolean;
  done: number;
  total: number;
  result: ResourceTransferResult | null;
  genericError: Error | null;
  /** Once the run has failed. */
  choices?: { onRetry(): void; onAbandon(): void };
}

const start: Run = { isSlow: false, done: 0, total: 0, result: null, genericError: null };

interface ResourcesImport<Options> {
  /** Resolves when all files are transferred, or when the user goes on without some. Never rejects. */
  ensureProcessIsDone(options: Options): Promise<void>;
  renderProcessDialog(): ReactNode;
}

/** Runs a resource transfer and shows its progress. */
export function useResourcesImport<Options>({
  onDoProcess,
  canBeCancelled = false,
}: {
  onDoProcess(
    options: Options,
    onProgress: (done: number, total: number) => void,
    signal: AbortSignal,
  ): Promise<ResourceTransferResult>;
  /** The process ends with the signal. Files that it hasn't brought yet count as failed. */
  canBeCancelled?: boolean;
}): ResourcesImport<Options> {
  const [run, setRun] = useState<Run | null>(null);
  const cancellation = useRef(new AbortController());

  const transfer = async (options: Options): Promise<void> => {
    setRun(start);
    cancellation.current = new AbortController();
    const timer = setTimeout(
      () => setRun((current) => current && { ...current, isSlow: true }),
      timeWithoutDialog,
    );
    let result: ResourceTransferResult | null = null;
    let genericError: Error | null = null;
    try {
      const showProgress = (done: number, total: number) =>
        setRun((current) => current && { ...current, done, total });
      result = await onDoProcess(options, showProgress, cancellation.current.signal);
    } catch (error) {
      console.error('Unable to bring the resources of the project along:', error);
      genericError = error instanceof Error ? error : new Error(String(error));
    }
    clearTimeout(timer);
    if (result?.erroredResources.length === 0) return setRun(null);
    // There is no user to choose when running from the command line.
    if (EditorWindow.isRunningCommandFromCli()) {
      for (const { resourceName, error } of result?.erroredResources ?? [])
        console.warn(`${resourceName}: ${error.message}`);
      return setRun(null);
    }

    const shouldRetry = await new Promise<boolean>((resolve) =>
      setRun((current) => ({
        ...(current ?? start),
        result,
        genericError,
        choices: { onRetry: () => resolve(true), onAbandon: () => resolve(false) },
      })),
    );
    if (shouldRetry) return transfer(options);
    setRun(null);
  };
  /** The dialog can only ask about one transfer: another one, such as that of a save, would wait for ever. */
  const lastTransfer = useRef(Promise.resolve());
  const ensureProcessIsDone = (options: Options): Promise<void> => {
    lastTransfer.current = lastTransfer.current.then(() => transfer(options));
    return lastTransfer.current;
  };

  const renderProcessDialog = () => {
    if (!run || !(run.isSlow || run.choices)) return null;
    const { done, total, result, genericError, choices } = run;
    return (
      <Suspense>
        <ResourcesImportDialog
          progress={choices ? 100 : total > 0 ? (done / total) * 100 : 0}
          message={total > 0 ? t('Resources: {0}/{1}', { 0: done, 1: total }) : undefined}
          result={result}
          genericError={genericError}
          onCancel={
            canBeCancelled && !choices
              ? () => cancellation.current.abort(new Error(t('It was cancelled.')))
              : undefined
          }
          {...choices}
        />
      </Suspense>
    );
  };
  return { ensureProcessIsDone, renderProcessDialog };
}
