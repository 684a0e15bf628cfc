/*
 * Shows the effects of one container as rows in a 3D and a 2D section, or a placeholder when there
 * is no row to show. The effects are read from the container at each render, and the manager made
 * by `useManageEffects` carries out the changes for the rows, the menu actions and the dialog for
 * new effects. The rows share one ref that tells which effect is being dragged. Choosing a type
 * closes the dialog here, while adding an asset of the store leaves the closing to the dialog
 * itself.
 */
import type { Effect } from '@core/library';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { t } from '@foundation/i18n';
import { PasteIcon } from '@ui/icons/icons';
import { Column } from '@ui/layout/Column';
import { DismissableNoticeMessage } from '@ui/status/DismissableNoticeMessage';
import { EmptyStatePlaceholder } from '@ui/status/EmptyStatePlaceholder';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { Fragment, useRef, useState } from 'react';
import { PanelsList } from '../internal/PanelsList';
import {
  effectsHelpPagePaths,
  findEffectMetadataByType,
  getEffects,
  worksInDimension,
} from './effectsCatalogue';
import { EffectRow } from './internal/EffectRow';
import { NewEffectDialog } from './NewEffectDialog';
import { type ManageEffectsOptions, useManageEffects } from './useManageEffects';

/**
 * Extends the options of `useManageEffects`, so that the props can be handed to the manager, and
 * to each row, as they are.
 */
export interface EffectsListProps extends ManageEffectsOptions {
  /** "2d" for objects. */
  layerRenderingType: string;
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
  /** Only the values of the effects can be changed. */
  isListLocked?: boolean;
  /** The host renames the effect in events. */
  onEffectsRenamed(oldName: string, newName: string): void;
}

/**
 * The performance warning appears from the fourth effect on. It counts all effects of the
 * container, including those no section shows.
 */
const maxEffectsWithoutWarning = 3;

export function EffectsList(props: EffectsListProps) {
  const { effectsContainer, layerRenderingType } = props;
  const manager = useManageEffects(props);
  const { target, duplicatedUniqueEffectMetadata: duplicated } = manager;
  const [isAdding, setIsAdding] = useState(false);
  // A ref and not state, because the row where the drag begins writes it and the row that receives
  // the drop reads it, and neither needs a render in between.
  const draggedEffect = useRef<Effect | null>(null);

  // Not memoized: the container is changed in place and remains the same object, so a memo that
  // depends on it would keep an outdated list.
  const effects = getEffects(effectsContainer);
  // Undefined for a type that no extension declares. Such an effect passes the test of either
  // dimension and still gets a row.
  const findMetadata = (effect: Effect) =>
    findEffectMetadataByType(manager.allEffectMetadata, effect.getEffectType());
  // Any other rendering type means that the layer shows both dimensions. The sections then get
  // titles to tell them apart.
  const showsOneDimension = layerRenderingType === '2d' || layerRenderingType === '3d';
  // The 3D section comes first, and a section without rows is dropped. On a "2d" layer an effect
  // marked as 3D only gets no row, although it stays in the container. Where both sections are
  // shown, an effect with neither mark is a row in each.
  const sections = (['3d', '2d'] as const)
    .filter((dimension) => !showsOneDimension || dimension === layerRenderingType)
    .map((dimension) => ({
      dimension,
      rows: effects.filter((effect) => worksInDimension(findMetadata(effect), dimension)),
    }))
    .filter(({ rows }) => rows.length > 0);
  const canPaste = manager.isClipboardContainingEffects;

  // A locked list can't be added to, so it gets a plain message in place of the placeholder with
  // its add and paste buttons. The test looks at the sections, so a container whose effects are
  // all hidden by the dimension counts as empty.
  if (sections.length === 0 && props.isListLocked)
    return (
      <Column expand noMargin alignItems="center" justifyContent="center">
        <Text size="block-title">{t('No effect')}</Text>
        <Text noMargin>{t('There is no effect to set up for this object.')}</Text>
      </Column>
    );

  return (
    <>
      {sections.length === 0 ? (
        <Column expand noMargin justifyContent="center">
          <EmptyStatePlaceholder
            title={t('Add your first effect')}
            description={t('Effects create visual changes to the object.')}
            helpPagePath={effectsHelpPagePaths[target]}
            actionButtonId="add-effect-button"
            actionLabel={t('Add an effect')}
            onAction={() => setIsAdding(true)}
            secondaryActionLabel={canPaste ? t('Paste') : undefined}
            secondaryActionIcon={<PasteIcon />}
            onSecondaryAction={manager.pasteEffectsAtTheEnd}
          />
        </Column>
      ) : (
        <PanelsList
          copyAllLabel={t('Copy all effects')}
          addLabel={t('Add an effect')}
          addButtonId="add-effect-button"
          canPaste={canPaste}
          isListLocked={props.isListLocked}
          onCopyAll={manager.copyAllEffects}
          onPaste={manager.pasteEffectsAtTheEnd}
          onAdd={() => setIsAdding(true)}
        >
          {duplicated && (
            <NoticeMessage kind="error">
              {t('The "{0}" effect can only be applied once.', { 0: duplicated.fullName })}
            </NoticeMessage>
          )}
          {effects.length > maxEffectsWithoutWarning && (
            <DismissableNoticeMessage identifier="too-much-effects" kind="warning">
              {t(
                'Using a lot of effects can have a severe negative impact on the rendering performance, especially on low-end or mobile devices. Consider using less effects if possible. You can also disable and re-enable effects as needed using events.',
              )}
            </DismissableNoticeMessage>
          )}
          {sections.map(({ dimension, rows }) => (
            <Fragment key={dimension}>
              {!showsOneDimension && (
                <Text size="block-title">{dimension === '3d' ? t('3D effects') : t('2D effects')}</Text>
              )}
              {rows.map((effect, index) => (
                <EffectRow
                  key={effect.ptr}
                  list={props}
                  manager={manager}
                  effect={effect}
                  metadata={findMetadata(effect)}
                  dimension={dimension}
                  draggedEffect={draggedEffect}
                  onMove={(step) => {
                    // The neighbor comes from the rows of this section, so one step passes over
                    // effects of the other section that lie between the two in the container. At
                    // either end there is no neighbor and nothing moves.
                    const neighbor = rows[index + step];
                    // Both branches pass the lower row first and the upper one second. With rows
                    // A, B and C, moving B up and moving A down both call `moveEffect(B, A)`.
                    if (neighbor && step === -1) manager.moveEffect(effect, neighbor);
                    else if (neighbor) manager.moveEffect(neighbor, effect);
                  }}
                />
              ))}
            </Fragment>
          ))}
        </PanelsList>
      )}
      {isAdding && (
        <NewEffectDialog
          project={props.editTarget.place.project}
          effectsContainer={effectsContainer}
          target={target}
          layerRenderingType={layerRenderingType}
          onClose={() => setIsAdding(false)}
          onAddEffectAsset={manager.addEffectAsset}
          onChooseEffectType={(type) => {
            // The choice ends the dialog. The list then renders with the new effect, without the
            // dialog above it.
            setIsAdding(false);
            manager.addEffect(type);
          }}
        />
      )}
    </>
  );
}
