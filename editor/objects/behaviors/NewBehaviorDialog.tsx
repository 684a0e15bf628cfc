/*
 * Shows the behaviors that an object could receive, both those of the project's platform and those
 * of the store, and reports the chosen type to the host. The platform's behaviors are turned into
 * entries when the dialog opens; the store's are merged in once its registry is loaded, and
 * disabled when they don't suit the owner. Choosing a type goes through choose, which installs or
 * updates an extension first if needed, and calls onChoose at the end. An install that doesn't
 * succeed ends the choice there, without calling the host.
 */
import type { EventsFunctionsExtension, Project } from '@core/library';
import { useCatalogue, useCatalogueStatus } from '@editor/services/Catalogue';
import type { BehaviorShortHeader } from '@editor/services/extensionRegistry';
import type { ShownExtension } from '@editor/stores/extensions/ExtensionDetails';
import { ExtensionInstallDialog } from '@editor/stores/extensions/ExtensionInstallDialog';
import { mergeStoreEntries, sortByIds } from '@editor/stores/extensions/storeEntries';
import {
  type CatalogueEntry,
  type CatalogueSearch,
  TypeCatalogue,
} from '@editor/stores/extensions/TypeCatalogue';
import { useInstallStoreExtension } from '@editor/stores/extensions/useInstallStoreExtension';
import { useOfferExtensionUpdate } from '@editor/stores/extensions/useOfferExtensionUpdate';
import { stores } from '@editor/stores/stores';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { msg, t } from '@foundation/i18n';
import { showInfoBox } from '@foundation/messageBoxes';
import { Store } from '@foundation/Store';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { LoaderModal } from '@ui/dialogs/LoaderModal';
import { AddIcon } from '@ui/icons/icons';
import { useWindowSize } from '@ui/window/useWindowSize';
import { useMemo, useState } from 'react';
import {
  type BehaviorOwner,
  type EnumeratedBehaviorMetadata,
  enumerateBehaviorsMetadata,
  getBehaviorMetadata,
  getBehaviorRequirements,
  isBehaviorCompatible,
} from './enumerateBehaviorsMetadata';

interface NewBehaviorDialogProps extends BehaviorOwner {
  project: Project;
  /**
   * The extension being edited, if any: its private behaviors are then listed too.
   */
  eventsFunctionsExtension?: EventsFunctionsExtension | null;
  title?: string;
  onClose(): void;
  /**
   * Called after any installation, so the metadata of the type can be read by then.
   */
  onChoose(type: string, defaultName: string): void;
  /**
   * The button to create a behavior is only shown when this is given.
   */
  onCreateNewExtensionWithBehavior?(): void;
}

/**
 * Shared by the successive openings of the dialog: a search that ends without a choice is found
 * again next time.
 */
const search: CatalogueSearch = new Store({ searchText: '', category: '' });

/** What users look for whose characters ignore the keyboard: their descriptions only speak of "mappers". */
const searchWords: Partial<Record<string, string[]>> = {
  'FirstPerson::FirstPersonController': ['mapper', 'keyboard', 'controls'],
};

const getIncompatibleChip = () => ({ label: t('Incompatible with the object') });

/** Of the store: what the object can't have isn't worth its installation. */
function markIncompatible(
  entry: CatalogueEntry,
  headers: readonly BehaviorShortHeader[],
  owner: BehaviorOwner,
): CatalogueEntry {
  // An entry without a header can't be checked here, and is returned as it is.
  const header = headers.find(({ type }) => type === entry.type);
  if (!header || isBehaviorCompatible(header, owner)) return entry;
  // A copy, since the entry comes from the merge and may be used elsewhere. The chip goes first,
  // before those that the entry already has.
  return { ...entry, isDisabled: true, chips: [getIncompatibleChip(), ...entry.chips] };
}

/**
 * The entry of a behavior that the platform already knows. Its requirements come from the
 * metadata, whereas markIncompatible relies on what the store's header declares.
 */
function toEntry(behavior: EnumeratedBehaviorMetadata, owner: BehaviorOwner): CatalogueEntry {
  // Both reasons to disable are kept apart: a behavior that is already there and also unsuitable
  // gets two chips. Being deprecated adds a chip but doesn't disable.
  const isAlreadyAdded = owner.objectBehaviorsTypes.includes(behavior.type);
  const isCompatible = isBehaviorCompatible(getBehaviorRequirements(behavior.type), owner);
  const { type, fullName, previewIconUrl, category } = behavior;
  return {
    ...{ type, fullName, previewIconUrl, category },
    tags: [...behavior.tags, ...(searchWords[type] ?? [])],
    name: vn.PlatformExtension.getBehaviorNameFromFullBehaviorType(behavior.type),
    shortDescription: behavior.description,
    isDisabled: isAlreadyAdded || !isCompatible,
    chips: [
      ...(isAlreadyAdded ? [{ label: t('Already added') }] : []),
      ...(isCompatible ? [] : [getIncompatibleChip()]),
      ...(behavior.extension.isDeprecated() ? [{ label: t('Deprecated'), isFilled: true }] : []),
    ],
  };
}

/** Chooses a type of behavior. The host adds it. */
export function NewBehaviorDialog(props: NewBehaviorDialogProps) {
  const { project, onClose, onCreateNewExtensionWithBehavior } = props;
  const { isMobile } = useWindowSize();
  const [showsDeprecated, setShowsDeprecated] = useState(false);
  // The dialog is modal: neither the extensions nor the object change while it is open.
  const owner = useLazyValue<BehaviorOwner>(() => props);
  // Hidden behaviors are left out unless the owner asks for capabilities. The deprecated ones stay
  // in this list, with a flag, so that the menu can show them without listing everything again.
  const behaviors = useLazyValue(() =>
    enumerateBehaviorsMetadata(project.getCurrentPlatform(), project, props.eventsFunctionsExtension ?? null)
      .filter(({ behaviorMetadata }) => props.shouldShowCapabilityBehaviors || !behaviorMetadata.isHidden())
      .map((behavior) => ({
        entry: toEntry(behavior, owner),
        isDeprecated: behavior.extension.isDeprecated(),
      })),
  );
  const catalogue = stores.behaviors;
  const registry = useCatalogue(catalogue);
  const entries = useMemo(() => {
    // The filter makes a new array, so the sort doesn't reorder the list kept in behaviors. False
    // counts as 0 and true as 1: the deprecated ones go last, and the others keep their order.
    const shown = behaviors
      .filter(({ isDeprecated }) => showsDeprecated || !isDeprecated)
      .sort((a, b) => Number(a.isDeprecated) - Number(b.isDeprecated))
      .map(({ entry }) => entry);
    const headers = registry?.headers ?? [];
    const { installed, others } = mergeStoreEntries(shown, headers);
    // Taken from all the behaviors, not just the shown ones. When a deprecated behavior is hidden,
    // the merge doesn't know about it, and its header could come back among the others as if it
    // were still to install; this set keeps it out.
    const known = new Set(behaviors.map(({ entry }) => entry.type));
    const missing = others
      .filter(({ type }) => !known.has(type))
      .map((entry) => markIncompatible(entry, headers, owner));
    // What is already there comes before what the store adds, whose order follows the first ids of
    // the registry.
    return [...installed, ...sortByIds(missing, ({ type }) => type, registry?.firstIds)];
  }, [behaviors, showsDeprecated, registry, owner]);
  const { install, isInstalling, cancel } = useInstallStoreExtension();
  const offerUpdate = useOfferExtensionUpdate();
  const [shownExtension, setShownExtension] = useState<ShownExtension | null>(null);

  // Ends in one of three ways: adding directly, installing a missing extension first, or updating
  // the one that is there first.
  async function choose(type: string): Promise<void> {
    // A second choice during an installation would start another one.
    if (isInstalling) return;
    const entry = entries.find((each) => each.type === type);
    // An update is only offered when nothing has to be installed and the store has the extension.
    // Declining doesn't stop the choice: the behavior is added with the extension as it is.
    const isUpdated =
      !entry?.neededExtension &&
      !!entry?.storeExtension &&
      (await offerUpdate(project, entry.storeExtension));
    // The missing extension wins over the updated one. With neither, this is false or undefined,
    // and the installation is skipped.
    const extensionName = entry?.neededExtension ?? (isUpdated && entry?.storeExtension?.name);
    if (extensionName) {
      // Accepting the update counts as the confirmation. For a missing extension isUpdated is
      // false, so the request goes out unconfirmed.
      const request = { project, extensionName, reason: 'behavior', isConfirmed: isUpdated } as const;
      // Without a successful installation the type may not exist in the project, so the host isn't
      // told, and the search text stays.
      if (!(await install(request))) return;
    }
    // A type that was just installed from the store isn't in this list, made when the dialog
    // opened, and so brings no message.
    const behavior = behaviors.find((each) => each.entry.type === type);
    if (behavior?.isDeprecated)
      showInfoBox(t('This behavior is deprecated: it still works, but is no longer improved.'));
    search.update({ searchText: '' });
    // The default name has to be read here, after the installation: before it, the platform has no
    // metadata for a type that comes from the store.
    props.onChoose(type, getBehaviorMetadata(type).getDefaultName());
  }

  return (
    <Dialog
      open
      id="new-behavior-dialog"
      title={props.title ?? t('Add a new behavior to the object')}
      fullHeight
      flexBody
      cannotBeDismissed={isInstalling}
      onRequestClose={onClose}
      actions={[<FlatButton key="close" label={t('Close')} onClick={onClose} />]}
      secondaryActions={[
        <HelpButton key="help" helpPagePath="/behaviors" />,
        onCreateNewExtensionWithBehavior && (
          <FlatButton
            key="create"
            leftIcon={<AddIcon />}
            label={isMobile ? t('Create') : t('Create a new behavior')}
            onClick={onCreateNewExtensionWithBehavior}
          />
        ),
      ]}
    >
      <TypeCatalogue
        kind="behavior"
        {...useCatalogueStatus(catalogue)}
        entries={entries}
        search={search}
        searchBarId="extension-search-bar"
        searchPlaceholder={msg('Search behaviors')}
        tutorialId="intro-behaviors-and-functions"
        buildMenuTemplate={() => [
          {
            label: showsDeprecated
              ? t('Hide deprecated behaviors (prefer not to use anymore)')
              : t('Show deprecated behaviors (prefer not to use anymore)'),
            // The entries depend on this state, so the list is computed again, with no new
            // enumeration.
            click: () => setShowsDeprecated(!showsDeprecated),
          },
        ]}
        onChoose={choose}
        onShowDetails={setShownExtension}
      />
      {shownExtension && (
        <ExtensionInstallDialog
          project={project}
          extension={shownExtension}
          isReadOnly
          onClose={() => setShownExtension(null)}
        />
      )}
      <LoaderModal showImmediately={isInstalling} onCancel={cancel} />
    </Dialog>
  );
}
