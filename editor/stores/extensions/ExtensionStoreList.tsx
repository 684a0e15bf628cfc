/*
 * Lists the store's extensions and lets the user install the chosen one. The registry from the
 * context is turned into catalogue entries, and a choice is kept as a name that leads back to its
 * header. Wide screens show the details beside the list, and mobile ones open them in a dialog.
 * Installing itself is left to the parent: the request goes up through onInstall, and isInstalling
 * comes back down.
 */
import type { Project } from '@core/library';
import { ExtensionStoreContext } from '@editor/extensions/install/ExtensionStoreContext';
import { isExtensionFromStore } from '@editor/project/extensions';
import { useCatalogue, useCatalogueStatus } from '@editor/services/Catalogue';
import type { ExtensionShortHeader } from '@editor/services/extensionRegistry';
import { msg, t } from '@foundation/i18n';
import { Store } from '@foundation/Store';
import { DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { ScrollView } from '@ui/layout/ScrollView';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { useWindowSize } from '@ui/window/useWindowSize';
import { useContext, useMemo, useState } from 'react';
import { ExtensionDetails, findInstalledExtension, getInstallLabel, isCompatible } from './ExtensionDetails';
import { ExtensionInstallDialog } from './ExtensionInstallDialog';
import { sortByIds, translateStoreText } from './storeEntries';
import { type CatalogueEntry, TypeCatalogue } from './TypeCatalogue';

interface ExtensionStoreListProps {
  project: Project;
  initialSearchText: string | undefined;
  /**
   * Disables the install button, and its changes also make the entries be computed again.
   */
  isInstalling: boolean;
  onCancelInstallation(): void;
  /** Resolves to whether the project has it now. */
  onInstall(extensionName: string): Promise<boolean>;
}

/**
 * An incompatible extension isn't disabled here: it can still be chosen, and its details then
 * explain why it can't be installed.
 */
function toEntry(project: Project, header: ExtensionShortHeader): CatalogueEntry {
  const installed = findInstalledExtension(project, header.name);
  // Stays null for an extension the project lacks, which gives no chip. An extension of the same
  // name from elsewhere gets a different label, since installing would replace it.
  const installedLabel =
    installed && (isExtensionFromStore(installed) ? t('Already installed') : t('Already in project'));
  // The name serves as the type too, so what the list reports as chosen can be looked up in
  // registry.byName.
  return {
    type: header.name,
    name: header.name,
    fullName: translateStoreText(header.fullName),
    shortDescription: translateStoreText(header.shortDescription),
    previewIconUrl: header.previewIconUrl,
    category: header.category,
    tags: header.tags,
    tier: header.tier,
    chips: [
      ...(installedLabel ? [{ label: installedLabel }] : []),
      ...(header.tier === 'experimental' ? [{ label: t('Experimental extension'), isFilled: true }] : []),
    ],
    isDisabled: false,
    authors: header.authors?.map(({ username }) => username).join(', '),
  };
}

/** The extensions of the store, with what it says about the chosen one beside them. */
export function ExtensionStoreList({
  project,
  isInstalling,
  onInstall,
  onCancelInstallation,
  ...props
}: ExtensionStoreListProps) {
  const { isMobile } = useWindowSize();
  const catalogue = useContext(ExtensionStoreContext);
  const registry = useCatalogue(catalogue);
  // Created once per mount: the initial text only fills the search at first, and a later change of
  // that prop doesn't overwrite what the user typed.
  const [search] = useState(() => new Store({ searchText: props.initialSearchText ?? '', category: '' }));
  const [chosenName, setChosenName] = useState<string | null>(null);
  // isInstalling isn't read inside, yet it is needed: installing alters the project in place, so
  // without it the same project reference would keep the old 'Already installed' chips.
  const entries = useMemo(() => {
    // Until the registry is loaded there are no headers, and the list is empty.
    const { headers = [], firstIds } = registry ?? {};
    return sortByIds(headers, ({ name }) => name, firstIds).map((header) => toEntry(project, header));
  }, [project, registry, isInstalling]);
  // Derived on each render instead of being stored, so it follows a reloaded registry, and a name
  // that is no longer there counts as no choice.
  const chosen = (chosenName && registry?.byName[chosenName]) || null;

  // For the mobile dialog only. Success clears the choice, which closes that dialog; after a
  // failure or a cancellation it stays open for another try. The wide layout calls onInstall
  // directly and keeps the details in view, where the button label then changes.
  async function installChosen({ extensionName }: { extensionName: string }): Promise<boolean> {
    const isInstalled = await onInstall(extensionName);
    if (isInstalled) setChosenName(null);
    return isInstalled;
  }

  return (
    <div style={{ display: 'flex', flex: 1, gap: 16, minHeight: 0, minWidth: 0 }}>
      <div style={{ display: 'flex', flex: 1, minWidth: 0 }}>
        <TypeCatalogue
          kind="extension-list"
          entries={entries}
          {...useCatalogueStatus(catalogue)}
          search={search}
          searchBarId="extension-search-bar"
          searchPlaceholder={msg('Search extensions')}
          tutorialId="intro-behaviors-and-functions"
          onChoose={setChosenName}
        />
      </div>
      {isMobile ? (
        chosen && (
          <ExtensionInstallDialog
            project={project}
            extension={chosen}
            installation={{ install: installChosen, isInstalling, cancel: onCancelInstallation }}
            onClose={() => setChosenName(null)}
          />
        )
      ) : (
        <div style={{ display: 'flex', flex: 1, minWidth: 0 }}>
          {chosen ? (
            <ScrollView key={chosen.name}>
              <ExtensionDetails project={project} extension={chosen}>
                <div>
                  <DialogPrimaryButton
                    primary
                    id="install-extension-button"
                    label={isInstalling ? t('Installing...') : getInstallLabel(project, chosen)}
                    disabled={isInstalling || !isCompatible(chosen)}
                    onClick={() => onInstall(chosen.name)}
                  />
                </div>
              </ExtensionDetails>
            </ScrollView>
          ) : (
            <CenteredEmptyMessage>{t('Select an extension')}</CenteredEmptyMessage>
          )}
        </div>
      )}
    </div>
  );
}
