import { loadLater } from '@foundation/loadLater';
import { Suspense, useCallback, useRef, useState } from 'react';
import type { ChooseResourceOptions, ChosenResources } from '../ResourceSource';
import type { NewResourceDialogProps } from './NewResourceDialog';

const NewResourceDialog = loadLater(async () => (await import('./NewResourceDialog')).NewResourceDialog);

interface Request {
  id: number;
  options: ChooseResourceOptions;
  resolve(chosen: ChosenResources): void;
}

const nothingChosen = (): ChosenResources => ({ selectedResources: [], selectedSourceName: '' });

type DialogSetting = Pick<
  NewResourceDialogProps,
  'fileMetadata' | 'getStorageProvider' | 'resourceSources'
> & {
  project: NewResourceDialogProps['project'] | null;
};

/** Returns `onChooseResource`, and the dialog that answers it. A second request cancels the first. */
export function useNewResourceDialog() {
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

  const renderNewResourceDialog = ({ project, ...setting }: DialogSetting) => {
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
