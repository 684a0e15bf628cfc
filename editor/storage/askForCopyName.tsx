/*
 * Shows the save-as dialog and turns its answer into the location and options that a storage
 * provider returns from its own chooser. The returned promise stays pending while the dialog is
 * open and goes on after either button. Nothing is saved here: the caller gets only the choice.
 */
import type { Project } from '@core/library';
import type { MessageDescriptor } from '@foundation/i18n';
import { SaveProjectAsDialog } from './SaveProjectAsDialog';
import type { StorageProvider, StorageProviderOperations } from './StorageProvider';

/**
 * These types are derived from the provider's interface, so they follow its signatures.
 */
type Dialogs = Pick<Parameters<StorageProvider['createOperations']>[0], 'setDialog' | 'closeDialog'>;
type Options = Parameters<NonNullable<StorageProviderOperations['onChooseSaveProjectAsLocation']>>[0];
type Choice = Awaited<ReturnType<NonNullable<StorageProviderOperations['onChooseSaveProjectAsLocation']>>>;

/**
 * A project "Tower" that is stored somewhere is suggested as "Tower - Copy"; one without file
 * metadata keeps its name.
 */
const getSuggestion = (project: Project, isCopy: boolean): string =>
  isCopy ? `${project.getName()} - Copy` : project.getName();

/** Asks for the name of a copy, as far as all places where projects are stored do. */
export async function askForCopyName(
  { setDialog, closeDialog }: Dialogs,
  { project, fileMetadata, displayOptionToGenerateNewProjectUuid }: Options,
  labels: { nameMaxLength?: number; mainActionLabel?: MessageDescriptor } = {},
): Promise<Choice> {
  // Cancelling resolves with null and doesn't reject, so the dialog is closed below in both cases.
  const choice = await new Promise<{ name: string; generateNewProjectUuid: boolean } | null>((resolve) =>
    setDialog(() => (
      <SaveProjectAsDialog
        {...labels}
        nameSuggestion={getSuggestion(project, fileMetadata !== null)}
        displayOptionToGenerateNewProjectUuid={displayOptionToGenerateNewProjectUuid}
        onSave={resolve}
        onCancel={() => resolve(null)}
      />
    )),
  );
  closeDialog();
  // After a cancel both fields are null, as `&&` passes the null on.
  return {
    saveAsLocation: choice && { name: choice.name },
    saveAsOptions: choice && { generateNewProjectUuid: choice.generateNewProjectUuid },
  };
}
