/*
 * Lists the effects of a container that work in one dimension, 2D or 3D, and lets the user add,
 * remove, hide and configure them. Changes go through a manager hook, which also remembers the
 * effect added last so that its panel can be scrolled into view. Fold state has two homes: that of
 * the section is in the panel state, that of an effect on the effect itself. Adding starts in a
 * dialog whose answers return to the manager.
 */
import {
  effectsHelpPagePaths,
  findEffectMetadataByType,
  getEffects,
  worksInDimension,
} from '@editor/objects/effects/effectsCatalogue';
import { NewEffectDialog } from '@editor/objects/effects/NewEffectDialog';
import { type ManageEffectsOptions, useManageEffects } from '@editor/objects/effects/useManageEffects';
import { CompactPropertiesEditorByVisibility } from '@editor/properties/compact/CompactPropertiesEditor';
import { msg, t } from '@foundation/i18n';
import { DeleteIcon, VisibilityIcon, VisibilityOffIcon } from '@ui/icons/icons';
import { scrollIntoViewThen } from '@ui/layout/scrollIntoViewThen';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import { FoldableItemPanel, FoldableSection, TitleBarButton } from './FoldableSection';
import { Hint, TextWithHelpLink } from './PanelParts';
import { usePanelState } from './usePanelState';

interface CompactEffectsSectionProps extends ManageEffectsOptions {
  title: string;
  /** A message whose marked words link to the help. */
  emptyMessageId: string;
  /**
   * Decides which effects are listed, what the dialog offers and under which key the folding is
   * kept.
   */
  layerRenderingType: '2d' | '3d';
  persistedPanelStateId: string;
  /** Only the values of the effects can be changed. */
  isListLocked?: boolean;
  onOpenFullEditor(): void;
}

export function CompactEffectsSection(props: CompactEffectsSectionProps) {
  const { effectsContainer, layerRenderingType, isListLocked } = props;
  const { project } = props.editTarget.place;
  const manager = useManageEffects(props);
  // The key contains the dimension, '2d-effects' or '3d-effects', so two sections with the same
  // persisted id fold independently.
  const folding = usePanelState('layer', props.persistedPanelStateId).getFolding(
    `${layerRenderingType}-effects`,
  );
  const [isAdding, setIsAdding] = useState(false);
  // A folded section doesn't render its items, so without this the added effect would stay out of
  // sight and its scroll would not run. An open section must be left alone, as toggling would
  // close it.
  const showAdded = () => {
    if (folding.isFolded) folding.toggleFolded();
  };
  // The metadata is looked up first because the filter needs it. It can be missing for an unknown
  // type, and an effect that still passes the filter then shows its raw type and no parameter
  // fields.
  const listed = getEffects(effectsContainer)
    .map((effect) => ({
      effect,
      metadata: findEffectMetadataByType(manager.allEffectMetadata, effect.getEffectType()),
    }))
    .filter(({ metadata }) => worksInDimension(metadata, layerRenderingType));
  // Hiding an effect changes a value and not the list, so that button stays when the list is
  // locked, while Add and Remove go. The toggle runs inside editEffects, whereas the parameter
  // fields have already written their value when they call it without a function. Effects are
  // keyed by native address, so renaming one keeps its panel.
  return (
    <>
      <FoldableSection
        title={props.title}
        {...folding}
        onOpenFullEditor={props.onOpenFullEditor}
        onAdd={isListLocked ? undefined : () => setIsAdding(true)}
      >
        {listed.length === 0 && (
          <Hint>
            <TextWithHelpLink id={props.emptyMessageId} helpPagePath={effectsHelpPagePaths[manager.target]} />
          </Hint>
        )}
        {listed.map(({ effect, metadata }) => (
          <FoldableItemPanel
            key={effect.ptr}
            ref={
              manager.justAddedEffectName === effect.getName()
                ? scrollIntoViewThen(manager.resetJustAddedEffectName)
                : undefined
            }
            item={effect}
            titleBarButtons={
              <>
                <TitleBarButton
                  id="effect-visibility"
                  icon={effect.isEnabled() ? VisibilityIcon : VisibilityOffIcon}
                  label={effect.isEnabled() ? msg('Hide effect') : msg('Show effect')}
                  onClick={() => manager.editEffects(() => effect.setEnabled(!effect.isEnabled()))}
                />
                {!isListLocked && (
                  <TitleBarButton
                    id="remove-effect"
                    icon={DeleteIcon}
                    label={msg('Remove effect')}
                    onClick={() => manager.removeEffect(effect)}
                  />
                )}
              </>
            }
          >
            <Text noMargin size="body2" color="secondary" allowBrowserAutoTranslate={false}>
              {metadata?.fullName ?? effect.getEffectType()}
            </Text>
            {metadata && (
              <CompactPropertiesEditorByVisibility
                project={project}
                schema={metadata.parametersSchema}
                instances={[effect]}
                placeholder={t('Nothing to configure for this effect.')}
                onInstancesModified={() => manager.editEffects()}
              />
            )}
          </FoldableItemPanel>
        ))}
      </FoldableSection>
      {isAdding && (
        <NewEffectDialog
          project={project}
          effectsContainer={effectsContainer}
          target={manager.target}
          layerRenderingType={layerRenderingType}
          onClose={() => setIsAdding(false)}
          onAddEffectAsset={(asset, effectName) => {
            // This path doesn't close the dialog itself, unlike the choice of a type below. The
            // section is unfolded after the effect was added.
            manager.addEffectAsset(asset, effectName);
            showAdded();
          }}
          onChooseEffectType={(type) => {
            // Choosing a type completes the dialog's task, so it closes before the effect is added
            // and shown.
            setIsAdding(false);
            manager.addEffect(type);
            showAdded();
          }}
        />
      )}
    </>
  );
}
