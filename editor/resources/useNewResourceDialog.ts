import { msg } from '@foundation/i18n';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { useCallback } from 'react';
import type { ChooseResourceOptions, ChosenResources } from './ResourceSource';

/** Lets people choose new resources. The dialog isn't there yet: it says so, and nothing is chosen. */
export function useNewResourceDialog() {
  const { showAlert } = useAlertDialogs();
  const onChooseResource = useCallback(
    async ({ initialSourceName }: ChooseResourceOptions): Promise<ChosenResources> => {
      await showAlert({
        title: msg('New resource'),
        message: msg("Resources can't be added to projects yet."),
      });
      return { selectedResources: [], selectedSourceName: initialSourceName };
    },
    [showAlert],
  );
  return { onChooseResource };
}
