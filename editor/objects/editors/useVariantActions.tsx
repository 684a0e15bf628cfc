/*
 * Holds the state and the actions behind the choice of a custom object's variant. Each action
 * changes the configuration or the project directly, then tells the host through
 * `onObjectUpdated`. Editing and duplicating meet in one dialog: a variant that can't be edited is
 * first duplicated there, and the edit then resumes on the copy. When the custom object's type
 * isn't found, `edit` and `remove` do nothing and there is no dialog.
 */
import type { CustomObjectConfiguration, Project } from '@core/library';
import { isVariantEditable } from '@editor/project/objects/isVariantEditable';
import {
  duplicateAndSelectVariant,
  findCustomObjectType,
  getUsedVariant,
  getVariantName,
  removeVariant,
} from '@editor/project/objects/variants';
import { msg, t } from '@foundation/i18n';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { useState } from 'react';
import { CreateVariantDialog } from './CreateVariantDialog';

interface VariantActionsOptions {
  project: Project;
  configuration: CustomObjectConfiguration;
  /** The configuration uses another variant now. */
  onObjectUpdated?(): void;
  /**
   * Receives names, not objects. When the host leaves it out, `edit` does nothing for a variant
   * that is already editable.
   */
  onOpenEventBasedObjectVariantEditor?(
    extensionName: string,
    eventsBasedObjectName: string,
    variantName: string,
  ): void;
}

/** Chooses, duplicates, deletes and opens the variant of a custom object. Render `dialog`. */
export function useVariantActions({
  project,
  configuration,
  onObjectUpdated,
  onOpenEventBasedObjectVariantEditor,
}: VariantActionsOptions) {
  const { showDeleteConfirmation } = useAlertDialogs();
  // Null while the dialog is closed. The flag remembers whether an attempt to edit opened it, so
  // that applying knows if it must go on to the editor.
  const [duplication, setDuplication] = useState<{ isBeforeEdition: boolean } | null>(null);
  const type = findCustomObjectType(project, configuration.getType());
  const variantName = getVariantName(type?.eventsBasedObject ?? null, configuration);

  function select(name: string): void {
    configuration.setVariantName(name);
    onObjectUpdated?.();
  }

  function edit(): void {
    if (!type) return;
    const { extension, eventsBasedObject } = type;
    // The test is made at each call and not kept from the render, because the configuration may
    // have switched to another variant since.
    if (!isVariantEditable(configuration, eventsBasedObject, extension))
      setDuplication({ isBeforeEdition: true });
    else
      onOpenEventBasedObjectVariantEditor?.(
        extension.getName(),
        eventsBasedObject.getName(),
        getVariantName(eventsBasedObject, configuration),
      );
  }

  async function remove(): Promise<void> {
    if (!type || !variantName) return;
    // Taken before the confirmation, so that the variant removed is the one the user was asked
    // about, even if the configuration changes meanwhile.
    const variant = getUsedVariant(type.eventsBasedObject, configuration);
    const isConfirmed = await showDeleteConfirmation({
      title: msg('Remove variant'),
      message: msg("Are you sure you want to remove this variant from your project? This can't be undone."),
    });
    // The project can change while the confirmation is open, so both objects must still be alive
    // before they are used again.
    if (!isConfirmed || !variant.isAlive || !configuration.isAlive) return;
    // The configuration lets go of the variant before it is removed, so that it doesn't name one
    // that is gone.
    configuration.setVariantName('');
    removeVariant(project, type, variant.getName());
    onObjectUpdated?.();
  }

  const dialog = type && duplication && (
    <CreateVariantDialog
      initialName={variantName || t('New variant')}
      isDuplicationBeforeEdition={duplication.isBeforeEdition}
      onCancel={() => setDuplication(null)}
      onApply={(name) => {
        setDuplication(null);
        duplicateAndSelectVariant(project, type, configuration, name);
        onObjectUpdated?.();
        // The configuration uses the copy by now, so this second call of `edit` tests and opens
        // the copy, not the variant that was refused.
        if (duplication.isBeforeEdition) edit();
      }}
    />
  );
  return {
    variantName,
    select,
    edit,
    remove,
    duplicate: () => setDuplication({ isBeforeEdition: false }),
    dialog,
  };
}
