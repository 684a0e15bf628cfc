import type { Project } from '@core/library';
import { loadLater } from '@foundation/loadLater';
import { Suspense, useCallback, useEffect, useRef, useState } from 'react';
import type { ChooseResourceOptions, ChosenResources } from '../ResourceSource';
import type { NewResourceDialogProps } from './NewResourceDialog';

const NewResourceDialog = loadLater(async () => (await import('./NewResourceDialog')).NewResourceDialog);

interface Request {
  id: number;
  options: ChooseResourceOptions;
  resolve(chosen: ChosenResources): void;
}

const nothingChosen = (): ChosenResources => ({ selectedResources: [], selectedSourceName: '' });

type DialogSetting = Pick<NewResourceDialogProps, 'fileMetadata' | 'getStorageProvider' | 'resourceSources'>;

/**
 * Returns `onChooseResource`, and the dialog that answers it. A second request cancels the first, and so does the end of the
 * project.
 */
export function useNewResourceDialog(project: Project | null) {
  const [request, setRequest] = useState<Request | null>(null);
  const lastRequest = useRef<Request>(null);

  const onChooseResource = useCallback(
    (options: ChooseResourceOptions) =>
      new Promise<ChosenResources>((resolve) => {
        lastRequest.current?.resolve(nothingChosen());
        lastRequest.current = { id: (lastRequest.current?.id ?? 0) + 1, options, resolve };
        setRequest(lastRequest.current);
      }),
    [],
  );

  useEffect(
    () => () => {
      lastRequest.current?.resolve(nothingChosen());
      setRequest(null);
    },
    [project],
  );

  const renderNewResourceDialog = (setting: DialogSetting) => {
    if (!request || !project) return null;
    const answer = (chosen: ChosenResources) => {
      setRequest((current) => (current === request ? null : current));
      request.resolve(chosen);
    };
    return (
      <Suspense key={request.id}>
        <NewResourceDialog
          {...setting}
          project={project}
          options={request.options}
          onChooseResources={answer}
          onClose={() => answer(nothingChosen())}
        />
      </Suspense>
    );
  };

  return { onChooseResource, renderNewResourceDialog };
}
