import type { EventsFunctionsExtension, Project } from '@core/library';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { msg, t } from '@foundation/i18n';
import { showInfoBox } from '@foundation/messageBoxes';
import { Store } from '@foundation/Store';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { AddIcon } from '@ui/icons/icons';
import { useWindowSize } from '@ui/window/useWindowSize';
import { useMemo, useState } from 'react';
import { type CatalogueEntry, type CatalogueSearch, TypeCatalogue } from '../internal/TypeCatalogue';
import {
  type BehaviorOwner,
  type EnumeratedBehaviorMetadata,
  enumerateBehaviorsMetadata,
  isBehaviorCompatible,
} from './enumerateBehaviorsMetadata';

interface NewBehaviorDialogProps extends BehaviorOwner {
  project: Project;
  eventsFunctionsExtension?: EventsFunctionsExtension | null;
  title?: string;
  onClose(): void;
  onChoose(type: string, defaultName: string): void;
  onCreateNewExtensionWithBehavior?(): void;
}

const search: CatalogueSearch = new Store({ searchText: '', category: '' });

function toEntry(behavior: EnumeratedBehaviorMetadata, owner: BehaviorOwner): CatalogueEntry {
  const isAlreadyAdded = owner.objectBehaviorsTypes.includes(behavior.type);
  const isCompatible = isBehaviorCompatible(behavior.type, owner);
  return {
    ...behavior,
    name: vn.PlatformExtension.getBehaviorNameFromFullBehaviorType(behavior.type),
    shortDescription: behavior.description,
    isDisabled: isAlreadyAdded || !isCompatible,
    chips: [
      ...(isAlreadyAdded ? [{ label: t('Already added') }] : []),
      ...(isCompatible ? [] : [{ label: t('Incompatible with the object') }]),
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
  const behaviors = useLazyValue(() =>
    enumerateBehaviorsMetadata(project.getCurrentPlatform(), project, props.eventsFunctionsExtension ?? null)
      .filter(({ behaviorMetadata }) => props.shouldShowCapabilityBehaviors || !behaviorMetadata.isHidden())
      .map((behavior) => ({
        entry: toEntry(behavior, props),
        defaultName: behavior.defaultName,
        isDeprecated: behavior.extension.isDeprecated(),
      })),
  );
  const entries = useMemo(
    () =>
      behaviors
        .filter(({ isDeprecated }) => showsDeprecated || !isDeprecated)
        .sort((a, b) => Number(a.isDeprecated) - Number(b.isDeprecated))
        .map(({ entry }) => entry),
    [behaviors, showsDeprecated],
  );

  function choose(type: string): void {
    const { defaultName, isDeprecated } = behaviors.find(({ entry }) => entry.type === type)!;
    if (isDeprecated)
      showInfoBox(t('This behavior is deprecated: it still works, but is no longer improved.'));
    search.update({ searchText: '' });
    props.onChoose(type, defaultName);
  }

  return (
    <Dialog
      open
      id="new-behavior-dialog"
      title={props.title ?? t('Add a new behavior to the object')}
      fullHeight
      flexBody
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
            click: () => setShowsDeprecated(!showsDeprecated),
          },
        ]}
        onChoose={choose}
      />
    </Dialog>
  );
}
