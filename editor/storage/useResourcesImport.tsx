import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { t } from '@foundation/i18n';
import { type ReactNode, useState } from 'react';
import { ResourcesImportDialog } from './ResourcesImportDialog';
import type { ResourceTransferResult } from './ResourceTransfers';

type OnProgress = (done: number, total: number) => void;

interface ResourcesImportOptions<Options> {
  onDoProcess: (options: Options, onProgress: OnProgress) => Promise<ResourceTransferResult>;
}

interface Import {
  done: number;
  total: number;
  result: ResourceTransferResult | null;
  genericError: Error | null;
  choose?: (choice: 'retry' | 'abandon') => void;
}

const begun: Import = { done: 0, total: 0, result: null, genericError: null };

/** Moves or fetches resources, and lets the person decide about those that fail. */
export function useResourcesImport<Options>({ onDoProcess }: ResourcesImportOptions<Options>) {
  const [state, setState] = useState<Import | null>(null);

  /** Resolves once all is there, or the person goes on without it. Never rejects. */
  const ensureProcessIsDone = useStableCallback(async (options: Options): Promise<void> => {
    for (;;) {
      setState(begun);
      const ended: Partial<Import> = await onDoProcess(options, (done, total) =>
        setState({ ...begun, done, total }),
      ).then(
        (result) => ({ result }),
        (error) => ({ genericError: error instanceof Error ? error : new Error(String(error)) }),
      );
      if (ended.result?.erroredResources.length === 0) break;
      const choice = await new Promise((choose) =>
        setState({ ...begun, done: 1, total: 1, ...ended, choose }),
      );
      if (choice === 'abandon') break;
    }
    setState(null);
  });

  const renderProcessDialog = (): ReactNode => {
    if (!state) return null;
    const { done, total, choose, ...outcome } = state;
    return (
      <ResourcesImportDialog
        {...outcome}
        progress={total > 0 ? (done / total) * 100 : 0}
        message={total > 0 && t('Resources: {0}/{1}', { 0: done, 1: total })}
        onRetry={choose && (() => choose('retry'))}
        onAbandon={choose && (() => choose('abandon'))}
      />
    );
  };
  return { ensureProcessIsDone, renderProcessDialog };
}
